#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ArenasFeature;

// Its families of views, each in the file of that name.
void RegisterArenaLobby();
void RegisterArenaGameCards();
void AddArenaGameCards();
void RegisterArenaResults();

}
