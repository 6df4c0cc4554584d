/*
 * Tells the object when a graphic's look changes, and ignores a colour that is already set.
 */
#include "engine/interface/graphic.h"

#include "engine/assets/describe.h"

namespace engine {

void Graphic::SetColour(Color colour) {
  if (colour == colour_) return;
  colour_ = colour;
  Changed();
}

// Reports no change, as the picture stays the same.
void Graphic::SetCatchesTouches(bool catches) { catchesTouches_ = catches; }

void Graphic::OnWake() { Object()->GetOrAdd<Rectangle>(); }

void Graphic::Changed() { Object()->NoteChange(); }

void Graphic::Describe(Type<Graphic>& type) { type.Fields<&Graphic::colour_, &Graphic::catchesTouches_>(); }
DESCRIBED(Graphic);

}  // namespace engine
