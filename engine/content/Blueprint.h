// Scenes and templates are XML under content/: content/Scene/MainUIScene.xml,
// content/Prefab/.../X.xml.
//
//   <template like="Prefab/Monster/Zombie" tag="Monster" model="runner" speed="5">
//     <Figure model="$model"/>                         upper case: a component with its fields
//     <Agent speed="$speed"/>
//     <object name="Bar" at="0 3.5 0"/>                a child
//     <button name="Go" text="FIGHT" click="Panel.Open 3"/>  a part: content/parts/button.xml
//   </template>
//
// An object's own attributes are name, at, turn, scale, tag, layer, active, once (left out when a
// kept object has that name), keep, use or like (a template). All others are parameters of the
// template, or fields of the component that has them. Children and components that a template has
// already are changed, others are added; remove="yes" takes one away, <Runner replaces="Walker"/>
// puts another class in its place, which keeps the fields. <each i="1 2 3"> repeats. A template may
// say by <inside/> where the children go that its users add; else they come last.
//
// A field that links names an object: a child, or a child of an object further up, or a template.
// docs/adding.md tells the whole.
#pragma once
#include <functional>
#include <string>

namespace pugi {
class xml_node;
}
namespace recipe {
class Parameters;
}
class Component;
struct Argument;

bool BuildScene(const std::string& name);  // content/Scene/<name>.xml into the world; false: none
const std::string& ContentFolder();
void UseContentFolder(std::string folder);  // tests bring small scenes of their own

// Builds a template, or "Scene/<name>", anew and outside the world, and shows each of its
// components. What is complained of meanwhile names the component's line. False: no such file.
bool Inspect(const std::string& path, const std::function<void(Component&)>& look);

// What a file gives to an operation. A number keeps its text, for one that takes a text.
Argument ArgumentFrom(const std::string& written);

// The file that serves a resource path, by itself or by a pattern of content/patterns.xml.
bool HasTemplate(const std::string& path);

// The root element of that file, for other kinds of recipes; the parameters are what the pattern
// found. An empty node when there is none.
pugi::xml_node FindRecipe(const std::string& path, recipe::Parameters& parameters);
