/*
 * Offers two bar colours; a value-initialised EBarColor is 普通色.
 */
#pragma once

enum class EBarColor { 普通色, 彩色 };
