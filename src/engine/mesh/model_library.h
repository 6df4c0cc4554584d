#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/mesh/model_node.h"
#include "engine/mesh/recipe.h"

// The files of content/models/. Each is read once in a run, when it is first asked for.
// A name that leads nowhere is reported at `place` and gives none.
namespace engine {

struct FoundModel {
  const ModelNode* file = nullptr;
  const ModelNode* variant = nullptr;  // none when only the file was asked for
};
FoundModel FindModel(std::string_view name, const JsonPlace& place);  // "tree" or "tree/tall"
std::vector<std::string> ModelNames();                                // of all files and variants

std::shared_ptr<const Outline> FindOutline(ModelPart::Kind kind, const std::string& name,
                                           const JsonPlace& place);

struct Person {
  std::string body = "male";
  float scale = 1;
  std::vector<std::string> wear;
  std::vector<std::string> bare;  // hair that shows only without a hat
  ColourSet colours;

  static void Describe(Type<Person>& type);
};
const Person* FindPerson(const std::string& who, const JsonPlace& place);

// The bones that stand elsewhere in this body than in the skeleton.
const OrderedMap<std::string, Vec3>* FindBody(const std::string& name, const JsonPlace& place);

// All parts that a person (may be none) shows with `more` clothes on.
std::vector<const PartNode*> WornParts(const Person* person, const std::vector<std::string>& more,
                                       const JsonPlace& place);

}  // namespace engine
