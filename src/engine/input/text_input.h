#pragma once

#include <glm/glm.hpp>

#include <optional>
#include <string>

#include "engine/scene/per_run.h"

namespace engine {

// What a text field and the window tell each other. Finished and pasted text comes through Input::FeedText.
struct TextInput {
  // In pixels from the lower left, while a field has the keyboard. The window then shows a phone's keyboard
  // or puts the input method's candidates there, and the keys don't steer.
  static inline PerRun<std::optional<glm::vec2>> caret;
  static inline PerRun<std::string> composing;  // what the input method has not yet made a word of
};

}  // namespace engine
