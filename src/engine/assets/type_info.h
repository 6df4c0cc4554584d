#pragma once

#include <any>
#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/assets/type.h"

namespace engine {

class Asset;
struct ComponentClass;
struct ValueType;

// Arguments of an operation called by name. Numbers convert among each other; a text serves for an
// enumeration.
using Args = std::span<const std::any>;

// All that is known of a described class.
struct TypeInfo {
  struct Field {
    std::string_view name;
    std::ptrdiff_t offset;
    const ValueType* type;

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
  };
  struct Operation {
    std::string_view name;
    std::function<void(void* self, Args)> call;  // throws when the arguments don't fit
  };

  const Field* FindField(std::string_view fieldName) const;
  const Operation* FindCall(std::string_view callName) const;
  const Operation* FindReceiver(std::string_view descriptor) const;

  std::string name;  // without its namespace
  const std::type_info* id = nullptr;
  std::vector<Field> fields;
  std::vector<Operation> calls;
  std::vector<Operation> receivers;
  std::vector<std::string_view> launchScenes;
  bool launchAlways = false;
  const ComponentClass* componentClass = nullptr;     // of a component
  std::shared_ptr<Asset> (*createAsset)() = nullptr;  // of an asset
};

// A row of a table of types. TYPE(T) declares the class as it names it, so a table includes no headers.
using TypeRow = const TypeInfo& (*)();
#define TYPE(T) &::engine::TypeOf<class T>

std::span<const TypeRow> EngineTypes();
void AddTypes(std::span<const TypeRow> rows);    // for this run, behind those known already
const std::vector<const TypeInfo*>& AllTypes();  // in the order of their tables
const TypeInfo* FindType(std::string_view name);

class SceneObject;

// Calls an operation listed with Type::Call, guarded. False when there is none of that name.
bool CallByName(Component* component, std::string_view name, Args args = {});
bool CallByName(SceneObject* object, std::string_view name, Args args = {});  // on each component that has it

std::string NameOfClass(const std::type_info& id);  // without its namespace

}  // namespace engine
