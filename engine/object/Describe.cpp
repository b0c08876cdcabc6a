#include "engine/object/Describe.h"

#include <cassert>
#include <cstdlib>
#include <memory>
#include <unordered_map>

#include "engine/object/Component.h"
#include "engine/platform/Log.h"

namespace {

struct Classes {
  std::unordered_map<const void*, ClassMaker> makers;
  std::unordered_map<const void*, std::unique_ptr<ClassInfo>> infos;  // described at first use
  std::unordered_map<std::string_view, const void*> names;
};

Classes& All() {
  static auto* classes = new Classes;
  return *classes;
}

std::string_view ShortName(std::string_view name) {
  const size_t colon = name.rfind(':');
  return colon == name.npos ? name : name.substr(colon + 1);
}

const ClassInfo& Describe(const ClassMaker& maker) {
  auto& info = All().infos[maker.key];
  if (info) return *info;
  info = std::make_unique<ClassInfo>();
  info->name = ShortName(maker.name);
  info->key = maker.key;
  info->make = maker.make;
  info->callbacks = maker.callbacks;
  if (maker.baseKey != &kClassKey<Component>) {
    auto base = All().makers.find(maker.baseKey);
    if (base == All().makers.end()) {
      Error(maker.name, "its base class is not registered");
      std::abort();
    }
    info->base = &Describe(base->second);
  }
  if (!maker.make) return *info;
  const std::unique_ptr<Component> sample(maker.make());
  std::vector<const ClassMaker*> chain;  // from the base to the class itself
  for (const ClassInfo* c = info.get(); c; c = c->base)
    chain.insert(chain.begin(), &All().makers.at(c->key));
  FieldList fields(sample.get(), info->fields);
  std::vector<Operation> operations;
  for (const ClassMaker* one : chain) {
    std::vector<Operation> own;
    OperationList list(own);
    one->describe(*sample, fields, list);
    operations.insert(operations.begin(), own.begin(), own.end());
  }
  info->operations = std::move(operations);
  return *info;
}

}  // namespace

void FieldList::AddOne(std::string_view& names, const void* member, const TypeInfo& type) {
  const size_t comma = names.find(',');
  std::string_view name = names.substr(0, comma);
  names.remove_prefix(comma == names.npos ? names.size() : comma + 1);
  while (!name.empty() && name.front() == ' ') name.remove_prefix(1);
  while (!name.empty() && name.back() == ' ') name.remove_suffix(1);
  constexpr std::string_view kOptional = "Optional(";
  const bool optional = name.starts_with(kOptional);
  if (optional) name = name.substr(kOptional.size(), name.size() - kOptional.size() - 1);
  fields_.push_back(
      {std::string(name),
       static_cast<size_t>(static_cast<const char*>(member) - static_cast<const char*>(owner_)),
       &type, optional});
}

bool AddClass(const ClassMaker& maker) {
  All().makers[maker.key] = maker;
  const bool fresh = All().names.emplace(ShortName(maker.name), maker.key).second;
  if (!fresh) Error(maker.name, "two classes have this name");
  return true;
}

const ClassInfo& ClassByKey(const void* key, const char* name) {
  auto maker = All().makers.find(key);
  if (maker == All().makers.end()) {
    Error(name, "this class is not registered: its .cpp needs REGISTER(Class, Base)");
    std::abort();
  }
  return Describe(maker->second);
}

bool IsRegistered(const void* key) { return All().makers.contains(key); }

const ClassInfo* FindClass(std::string_view name) {
  auto found = All().names.find(name);
  return found == All().names.end() ? nullptr : &Describe(All().makers.at(found->second));
}

const Field* ClassInfo::FindField(std::string_view wanted) const {
  for (const Field& field : fields)
    if (field.name == wanted) return &field;
  return nullptr;
}

const Operation* ClassInfo::FindOperation(std::string_view wanted) const {
  for (const Operation& operation : operations)
    if (operation.name == wanted) return &operation;
  return nullptr;
}

void Invoke(const Calls& calls) {
  const Calls copy = calls;  // a call may destroy the button it came from
  for (const Call& call : copy) {
    if (SceneObject* object = call.object.get())
      object->Send(call.operation, call.argument);
    else
      Error("a bound call", "the object of '{}' is gone", call.operation);
  }
}
