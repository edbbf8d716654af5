// The feature entry of the events lobby and of the home lobby's carousel, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature EventsFeature;

// Each of these registers the views of one source file.
void RegisterEventsLobbyViews();
void RegisterEventCardViews();
void RegisterModePopups();
void RegisterAlertSpots();

void RegisterEventCardServices();
void RegisterModePopupNames();  // so that the server's rules can open popups by their names

}
