#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature EventsFeature;

// Its families of views, each in a file of its own.
void RegisterEventsLobbyViews();
void RegisterEventCardViews();
void RegisterModePopups();
void RegisterAlertSpots();

void RegisterEventCardServices();
void NameModePopups();  // for the server's rules

}
