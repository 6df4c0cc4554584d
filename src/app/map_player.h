#pragma once

// What an automatic player does on the world map besides pressing Play.
class MapPlayer {
 public:
  // Takes the offline earnings, or drives on to the next city. False when the map asks for neither.
  static bool Attend();
};
