#pragma once

// How many times longer than on the machine that the budgets were set on a fixed piece of work takes just
// now; never less than 1. A limit in milliseconds is multiplied by it, so that it judges the game, not the
// machine.
double MachineSlowness();
