#pragma once

// How many goods (stacks, bags, shares of a lawn) the running level, or the special order, gives in all.
int LevelGoods();
