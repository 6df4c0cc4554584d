#pragma once

// How many goods (stacks, bags, shares of a lawn) the running level or special order has in total.
int LevelGoods();
