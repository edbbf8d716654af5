#pragma once
#include "rules/modes/arena_prizes.h"
