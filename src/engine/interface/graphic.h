#pragma once

#include "engine/interface/rectangle.h"

namespace engine {

class Painter;

// The base class of everything that a canvas draws. Its object gets a rectangle if it has none.
class Graphic : public Component {
 public:
  Color Colour() const { return colour_; }
  void SetColour(Color colour);
  bool CatchesTouches() const { return catchesTouches_; }
  void SetCatchesTouches(bool catches);

  // Draws in its object's space. Only called for drawn frames, after something on the canvas has changed.
  virtual void Paint(Painter& painter, const Rect& rect) = 0;
  // If true, it only catches touches if it is a control or part of one. So a badge never blocks the button
  // behind it.
  virtual bool IsDecoration() const { return true; }

  static void Describe(Type<Graphic>& type);
  void OnWake() override;
  void OnEnable() override { Changed(); }
  void OnDisable() override { Changed(); }

 protected:
  void Changed();  // call this after a change to how it looks

 private:
  Color colour_;
  bool catchesTouches_ = true;
};

}  // namespace engine
