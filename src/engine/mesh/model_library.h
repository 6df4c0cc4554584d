#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/mesh/model_node.h"
#include "engine/mesh/recipe.h"

// The files of content/models/. Each is read once per run, when it is first requested. An unknown name is
// reported at `place` and returns null.
namespace engine {

struct FoundModel {
  const ModelNode* file = nullptr;
  const ModelNode* variant = nullptr;  // null if only the file was requested
};
FoundModel FindModel(std::string_view name, const JsonPlace& place);  // "tree" or "tree/tall"
std::vector<std::string> ModelNames();  // all variants, and the files that have none

std::shared_ptr<const Outline> FindOutline(ModelPart::Kind kind, const std::string& name,
                                           const JsonPlace& place);

struct Person {
  std::string body = "male";
  float scale = 1;
  std::vector<std::string> wear;
  std::vector<std::string> bare;  // hair that shows only without a hat
  ColourSet colours;

  JsonPlace source;

  bool Read(const Json& json, const JsonPlace& place);
  static void Describe(Type<Person>& type);
};
const Person* FindPerson(const std::string& who, const JsonPlace& place);

// Positions of the bones that are in a different place in this body than in the skeleton.
const OrderedMap<std::string, Vec3>* FindBody(const std::string& name, const JsonPlace& place);

// All parts that a person wears, with `more` clothes on top. `person` may be null.
std::vector<const PartNode*> WornParts(const Person* person, const std::vector<std::string>& more,
                                       const JsonPlace& place);

}  // namespace engine
