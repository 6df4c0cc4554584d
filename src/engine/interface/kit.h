#pragma once

#include <memory>
#include <string_view>

namespace engine {

class Sprite;

// An icon or widget of content/interface/kit.json as a sprite for an Image: its shapes without its texts.
// Null, with an error in the log, if there is none of that name.
std::shared_ptr<Sprite> KitSprite(std::string_view name);

}  // namespace engine
