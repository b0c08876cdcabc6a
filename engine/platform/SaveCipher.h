// How saved progress looks on disk and in the cloud: UTF-8 text under AES with the build's save
// key, in Base64. What earlier builds wrote with one of `earlierSaveKeys` can be read too.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/platform/Build.h"

std::optional<std::string> EncipherSave(std::string_view text,
                                        const std::string& key = Build::Text("saveKey"));
std::optional<std::string> DecipherSave(std::string_view saved);
std::optional<std::string> DecipherSave(std::string_view saved, const std::string& key);

// It is whole, but from a build with another key. A damaged text still has some readable blocks.
bool HasUnknownKey(std::string_view saved);
