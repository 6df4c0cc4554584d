#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

// A skin on the ground of its grade: what every card of wardrobe, album, exchange and gift box shows.
// It is Assets/Greenhold/wardrobe/skin_picture.prefab.
class SkinPicture : public Component {
 public:
  Ref<engine::Image> quailtySprite;  // the ground
  Ref<engine::Image> img_icon, img_rarity, img_special_frame;
  Ref<engine::Text> caption;

  void Show(int skinId);  // icon and special frame follow when they are loaded

  static void Describe(Type<SkinPicture>& type);

 private:
  void ShowWhenLoaded(engine::Image* image, const std::string& address);

  int skinId_ = -1;
};
