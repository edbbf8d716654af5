// The feature entry of the game rooms' tournaments, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature TournamentsFeature;

// Each registers the views of one source file.
void RegisterTournamentLobby();
void RegisterTournamentCards();
void RegisterTournamentForm();

}
