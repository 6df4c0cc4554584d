#pragma once

#include <memory>
#include <string_view>

namespace engine {

class Sprite;

// An icon or widget of content/interface/kit.json as a sprite for an Image: its shapes without its texts.
// Logs an error and returns null if the name is unknown.
std::shared_ptr<Sprite> KitSprite(std::string_view name);

}  // namespace engine
