/*
 * Keeps the size and insets of the drawing surface for the current run, and counts a revision up
 * when a setter really changes one of them, so that a reader can compare one number instead of all
 * values.
 */
#include "engine/host/screen.h"

#include <algorithm>

#include "engine/scene/per_run.h"

namespace engine {
namespace {

struct ScreenState {
  glm::ivec2 size{Screen::kDefaultWidth, Screen::kDefaultHeight};
  ScreenInsets insets;
  int revision = 1;
};

PerRun<ScreenState> state;

}  // namespace

int Screen::Width() { return state->size.x; }
int Screen::Height() { return state->size.y; }
glm::vec2 Screen::Size() { return state->size; }
glm::vec2 Screen::SafeMin() { return {state->insets.left, state->insets.bottom}; }
// The y axis points up, so the top inset is taken off the upper corner and the bottom inset forms
// the lower one.
glm::vec2 Screen::SafeMax() { return Size() - glm::vec2(state->insets.right, state->insets.top); }
int Screen::Revision() { return state->revision; }

void Screen::SetSize(int width, int height) {
  // Neither side can become 0, so dividing by the size stays possible.
  const glm::ivec2 size(std::max(width, 1), std::max(height, 1));
  if (size == state->size) return;
  state->size = size;
  ++state->revision;
}

void Screen::SetInsets(const ScreenInsets& insets) {
  if (insets == state->insets) return;
  state->insets = insets;
  ++state->revision;
}

}  // namespace engine
