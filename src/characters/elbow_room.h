#pragma once

// How far people keep from each other, from middle to middle. All who make room ask here, at work and at
// home.
struct ElbowRoom {
  static constexpr float kBody = 0.45f;         // any nearer, and one stands inside the other
  static constexpr float kInPicture = 0.65f;    // close together, as for a photo
  static constexpr float kAtStation = 0.65f;    // whoever heads there still walks round who rests there
  static constexpr float kBesideWorker = 0.8f;  // side by side, or past somebody, with room for one's arms
  static constexpr float kBesidePlayer = 1;     // for who trails him, comes to see him or lets him pass
};
