// The feature entry of the arenas, which src/all_features.h lists, and the functions that register their
// views.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ArenasFeature;

// register.cpp calls these. Each is defined in the file of its name, such as arena_board.cpp.
void RegisterArenaBoard();
void RegisterArenaLobby();
void RegisterArenaGameCards();
void AddArenaGameCards();
void RegisterArenaResults();

}
