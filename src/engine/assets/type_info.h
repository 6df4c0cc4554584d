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

// Arguments of an operation called by name. Numbers are converted; enumerations may be given as text.
using Args = std::span<const std::any>;

// Everything that is known about a described class.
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
  const ComponentClass* componentClass = nullptr;     // only for components
  std::shared_ptr<Asset> (*createAsset)() = nullptr;  // only for assets
};

// A row of a table of types. TYPE(T) also declares the class, so a table needs no headers.
using TypeRow = const TypeInfo& (*)();
#define TYPE(T) &::engine::TypeOf<class T>

std::span<const TypeRow> EngineTypes();
void AddTypes(std::span<const TypeRow> rows);    // appends them to AllTypes until the game ends
const std::vector<const TypeInfo*>& AllTypes();  // in the order of their tables
const TypeInfo* FindType(std::string_view name);

class SceneObject;

// Calls an operation listed with Type::Call, and logs what it throws. False if there is no operation of that
// name.
bool CallByName(Component* component, std::string_view name, Args args = {});
bool CallByName(SceneObject* object, std::string_view name, Args args = {});  // on each component that has it

std::string NameOfClass(const std::type_info& id);  // without its namespace

}  // namespace engine
