#pragma once

namespace Lexaro {

void RegisterEventsLobbyViews();
void RegisterEventCardViews();
void RegisterModePopups();
void RegisterAlertSpots();
inline void RegisterEvents() { RegisterEventsLobbyViews(), RegisterEventCardViews(), RegisterModePopups(), RegisterAlertSpots(); }

void RegisterEventsLobbyService();
void RegisterEventCardServices();
void NameModePopups();  // for the server's rules

}
