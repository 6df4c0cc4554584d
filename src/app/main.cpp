#include "app/types.h"
#include "engine/engine.h"

int main() { engine::Engine game({.types = GameTypes()}); }
