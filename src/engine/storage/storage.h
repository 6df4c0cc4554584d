#pragma once

#include "engine/storage/saves.h"
