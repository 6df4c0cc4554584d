#pragma once

// What keeps a person from playing like a machine. As it stands: nothing.
struct HumanTraits {
  // At the stick
  float reactsAfter = 0;  // seconds
  float thumbWavers = 0;  // degrees to either side
  float pauses = 0;       // seconds, every so often
  float secondsToPause = 10;
  float setsOutWrongly = 0;     // share of his ways
  float seesFullBagAfter = 0;   // seconds
  float leavesDogAt = 1;        // how far it may stir before he steps back
  float keepsOffDinosaurs = 0;  // units
  float pace = 1;               // share of the full speed
  float strollsFirst = 0;       // seconds straight ahead before he looks for the work
  bool grabsAnywhere = false;   // his drags begin anywhere in the lower half

  // With buttons and windows
  float leavesOpen = 0;  // seconds that a window stands before he minds it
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
