#pragma once

#include "engine/interface/rectangle.h"

namespace engine {

class Painter;

// What a canvas draws. Its object gets a rectangle if it has none.
class Graphic : public Component {
 public:
  Color Colour() const { return colour_; }
  void SetColour(Color colour);
  bool CatchesTouches() const { return catchesTouches_; }
  void SetCatchesTouches(bool catches);

  // In its object's space. Called only for a picture, and only after something on the canvas has changed.
  virtual void Paint(Painter& painter, const Rect& rect) = 0;
  // Takes touches only as a control or within one, so that a badge or a pointing finger hides no button.
  virtual bool IsDecoration() const { return true; }

  static void Describe(Type<Graphic>& type);
  void OnWake() override;
  void OnEnable() override { Changed(); }
  void OnDisable() override { Changed(); }

 protected:
  void Changed();  // it looks different from now on

 private:
  Color colour_;
  bool catchesTouches_ = true;
};

}  // namespace engine
