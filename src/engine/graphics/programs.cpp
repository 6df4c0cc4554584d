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
    {"solid.vert", "depth.frag"},
    {"solid.vert", "depth.frag", "BONES"},
    {"solid.vert", "height.frag"},
    {"solid.vert", "height.frag", "BONES"},
    {"screen.vert", "blur.frag"},
    {"solid.vert", "lawn.frag"},
    {"solid.vert", "surface.frag"},
    {"solid.vert", "water.frag"},
    {"tufts.vert", "tufts.frag", "FIELD"},
    {"tufts.vert", "tufts.frag"},
    {"ground.vert", "ground.frag"},
    {"marks.vert", "marks.frag"},
};
static_assert(std::size(kSources) == size_t(ProgramName::Count));

struct Programs {
  std::array<std::optional<gpu::Program>, std::size(kSources)> compiled;
};
gpu::PerContext<Programs> programs;

}  // namespace

const gpu::Program& UseProgram(ProgramName name, const glm::mat4& viewProjection) {
  std::optional<gpu::Program>& program = programs->compiled[size_t(name)];
  const Source& source = kSources[size_t(name)];
  if (!program) program.emplace(source.vertex, source.fragment, source.define);
  program->Use();
  program->Set("uView", viewProjection);
  return *program;
}

}  // namespace engine
