#pragma once

// The engine calls these to start the interface and to update it in each frame.
namespace engine::detail {

void StartInterface();
void BeginInterfaceFrame();  // adapts to the screen's size and dispatches pointer events
void EndInterfaceFrame();    // after the cameras: updates pins, bubbles, pressed buttons and layouts

}  // namespace engine::detail
