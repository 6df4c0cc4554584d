#pragma once

// The interface's share of a run and of a frame.
namespace engine::detail {

void StartInterface();
void BeginInterfaceFrame();  // follows the screen's size and hands out the pointer's events
void EndInterfaceFrame();    // after the cameras: pins, bubbles, pressed buttons and layouts

}  // namespace engine::detail
