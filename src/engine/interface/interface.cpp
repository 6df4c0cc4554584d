/*
 * Registers the interface's readers and passes, and runs its steps at both ends of a frame.
 */
#include "engine/interface/interface.h"

#include "engine/interface/button.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/element_reader.h"
#include "engine/interface/interface_pass.h"
#include "engine/interface/keep_on_screen.h"
#include "engine/interface/layout.h"

namespace engine::detail {

void StartInterface() {
  AddElementReaders();
  AddInterfacePasses();
}

void BeginInterfaceFrame() {
  CanvasWalk::FollowScreen();
  DispatchPointer();
}

void EndInterfaceFrame() {
  WorldPin::FollowAll();
  KeepOnScreen::FollowAll();
  Button::AnimateAll();
  // Comes last, so that layouts take in what the pins, bubbles and buttons have just changed.
  for (Canvas* canvas : CanvasWalk::All()) CanvasWalk::Arrange(*canvas);
}

}  // namespace engine::detail
