/*
 * Loads the project settings at their first use in a run, and looks up layer numbers and masks in
 * them.
 */
#include "engine/scene/project.h"

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

constexpr char kAddress[] = "project.json";

struct Loaded : Project {
  Loaded() {
    // Without the JSON, the lists stay empty and no layer name is found.
    if (const auto json = ReadContentJson(kAddress)) Read<Project>(*this, *json, {.file = kAddress});
  }
};

PerRun<Loaded> project;

}  // namespace

void Project::Describe(Type<Project>& type) {
  type.Fields<&Project::layers, &Project::tags, &Project::scenes>();
}
DESCRIBED(Project);

const Project& Project::Current() { return *project; }

int LayerNumber(std::string_view name) {
  const auto found = std::ranges::find(project->layers, name);
  return found == project->layers.end() ? -1 : static_cast<int>(found - project->layers.begin());
}

LayerMask MaskOf(std::initializer_list<std::string_view> layerNames) {
  LayerMask mask = 0;
  // An unknown name gives -1, for which LayerBit returns 0, so it adds nothing to the mask.
  for (std::string_view name : layerNames) mask |= LayerBit(LayerNumber(name));
  return mask;
}

}  // namespace engine
