#pragma once

// The faults that keep a person from playing like a machine. By default there are none.
struct HumanTraits {
  // At the stick
  float reactsAfter = 0;  // seconds
  float thumbWavers = 0;  // degrees to either side
  float pauses = 0;       // length of a pause, in seconds
  float secondsToPause = 10;
  float setsOutWrongly = 0;     // fraction of walks that start in a wrong direction
  float seesFullBagAfter = 0;   // seconds
  float leavesDogAt = 1;        // how awake the dog may get before the player steps back; 1 is awake
  float keepsOffDinosaurs = 0;  // units
  float pace = 1;               // share of the full speed
  float strollsFirst = 0;       // seconds of walking straight ahead before looking for work
  bool grabsAnywhere = false;   // drags begin anywhere in the lower half

  // With buttons and windows
  float leavesOpen = 0;  // seconds before an open window is closed
  bool tapsTwice = false;
};

inline constexpr HumanTraits kGoodPlayer{.reactsAfter = 0.08f,
                                         .thumbWavers = 6,
                                         .pauses = 0.4f,
                                         .secondsToPause = 18,
                                         .setsOutWrongly = 0.03f,
                                         .seesFullBagAfter = 0.3f,
                                         .leavesDogAt = 0.5f,
                                         .keepsOffDinosaurs = 3};
inline constexpr HumanTraits kOrdinaryPlayer{.reactsAfter = 0.16f,
                                             .thumbWavers = 13,
                                             .pauses = 0.7f,
                                             .secondsToPause = 12,
                                             .setsOutWrongly = 0.06f,
                                             .seesFullBagAfter = 0.6f,
                                             .leavesDogAt = 0.7f,
                                             .keepsOffDinosaurs = 2,
                                             .grabsAnywhere = true};
inline constexpr HumanTraits kClumsyPlayer{.reactsAfter = 0.25f,
                                           .thumbWavers = 22,
                                           .pauses = 1,
                                           .secondsToPause = 8,
                                           .setsOutWrongly = 0.1f,
                                           .seesFullBagAfter = 1,
                                           .leavesDogAt = 0.85f,
                                           .keepsOffDinosaurs = 1.2f,
                                           .strollsFirst = 1,
                                           .grabsAnywhere = true,
                                           .leavesOpen = 4,
                                           .tapsTwice = true};
