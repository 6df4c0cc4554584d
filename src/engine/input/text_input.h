#pragma once

#include <glm/glm.hpp>

#include <optional>
#include <string>

#include "engine/scene/per_run.h"

namespace engine {

// Data that text fields and the window exchange. Finished and pasted text goes through Input::FeedText.
struct TextInput {
  // The caret's position, in pixels from the lower left, while a text field has the keyboard. The window then
  // shows a phone's keyboard, or the input method's suggestions at the caret, and the keys don't move the
  // player.
  static inline PerRun<std::optional<glm::vec2>> caret;
  static inline PerRun<std::string> composing;  // text that the input method is still composing
};

}  // namespace engine
