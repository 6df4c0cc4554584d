#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

// The picture of a skin on the background of its grade. Every card of the wardrobe, the album, the exchange
// and the gift boxes has one (Assets/Greenhold/wardrobe/skin_picture.prefab).
class SkinPicture : public Component {
 public:
  Ref<engine::Image> quailtySprite;  // the background
  Ref<engine::Image> img_icon, img_rarity, img_special_frame;
  Ref<engine::Text> caption;

  void Show(int skinId);  // icon and special frame appear once they are loaded

  static void Describe(Type<SkinPicture>& type);

 private:
  void ShowWhenLoaded(engine::Image* image, const std::string& address);

  int skinId_ = -1;
};
