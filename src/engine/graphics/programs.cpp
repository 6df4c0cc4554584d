/*
 * Compiles shader programs and keeps them for the graphics context in use. A ProgramName is the
 * index of its sources in kSources and of its slot in the array of compiled programs. UseProgram
 * fills an empty slot when a program is needed; MakeNextProgram does so ahead of time, one program
 * per call, so that the cost can be spread.
 */
#include "engine/graphics/programs.h"

#include <array>
#include <optional>

namespace engine {
namespace {

struct Source {
  std::string_view vertex, fragment, define = "";
};

// In the order of ProgramName.
constexpr Source kSources[] = {
    {"solid.vert", "solid.frag"},
    {"solid.vert", "solid.frag", "BONES"},
    {"solid.vert", "solid.frag", "PAINTED"},
    {"solid.vert", "solid.frag", "PICTURED"},
    {"solid.vert", "depth.frag"},
    {"solid.vert", "depth.frag", "BONES"},
    {"solid.vert", "height.frag"},
    {"solid.vert", "height.frag", "BONES"},
    {"screen.vert", "blur.frag"},
    {"screen.vert", "shadow_cache.frag"},
    {"screen.vert", "upscale.frag"},
    {"solid.vert", "lawn.frag"},
    {"solid.vert", "surface.frag"},
    {"solid.vert", "water.frag"},
    {"tufts.vert", "tufts.frag", "FIELD"},
    {"tufts.vert", "tufts.frag"},
    {"blades.vert", "tufts.frag"},
    {"ground.vert", "ground.frag"},
    {"marks.vert", "marks.frag"},
    {"sky.vert", "sky.frag"},
    {"solid.vert", "solid.frag", "LEAVES"},
    {"solid.vert", "depth.frag", "LEAVES"},
    {"solid.vert", "height.frag", "LEAVES"},
};
// Checks only the number of entries; a swapped pair would still compile and draw with the wrong
// program.
static_assert(std::size(kSources) == size_t(ProgramName::Count));

struct Programs {
  std::array<std::optional<gpu::Program>, std::size(kSources)> compiled;
};
gpu::PerContext<Programs> programs;

void Make(size_t index) {
  const Source& source = kSources[index];
  programs->compiled[index].emplace(source.vertex, source.fragment, source.define);
}

}  // namespace

bool MakeNextProgram() {
  for (size_t index = 0; index < std::size(kSources); index++) {
    if (programs->compiled[index]) continue;
    Make(index);
    return true;
  }
  return false;
}

const gpu::Program& UseProgram(ProgramName name, const glm::mat4& viewProjection) {
  const std::optional<gpu::Program>& program = programs->compiled[size_t(name)];
  // `program` refers to the slot itself, so it sees what Make puts there.
  if (!program) Make(size_t(name));
  program->Use();
  program->Set("uView", viewProjection);
  return *program;
}

}  // namespace engine
