#pragma once

#include <memory>

#include "engine/interface/graphic.h"

namespace engine {

class Sprite;

// Draws a sprite, multiplied by its colour. The sprite is a texture, the picture of a model, or an icon or
// widget of the kit (see kit.h). Without a sprite it draws a plain box.
class Image : public Graphic {
 public:
  // The direction in which it fills up; a circle fills clockwise from the top.
  enum class FillMode { Right, Left, Up, Down, Circle };

  const std::shared_ptr<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(std::shared_ptr<Sprite> sprite);
  void SetNativeSize();  // gives the rectangle the size of the sprite

  float Fill() const { return fill_; }
  void SetFill(float fill);  // clamped to between 0 and 1
  void SetFillMode(FillMode mode);

  void Paint(Painter& painter, const Rect& rect) override;
  bool IsDecoration() const override { return isDecoration_; }
  static void Describe(Type<Image>& type);

 private:
  friend class ElementReader;

  std::shared_ptr<Sprite> sprite_;
  float fill_ = 1;
  FillMode fillMode_ = FillMode::Right;
  bool keepsAspect_ = false;  // whether a texture keeps its aspect ratio; icons always do
  bool isDecoration_ = false;
};
DESCRIBED_ENUM(Image::FillMode, Right, Left, Up, Down, Circle)

}  // namespace engine
