#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ArenasFeature;

// Its board, and its families of views, each in the file of that name.
void RegisterArenaBoard();
void RegisterArenaLobby();
void RegisterArenaGameCards();
void AddArenaGameCards();
void RegisterArenaResults();

}
