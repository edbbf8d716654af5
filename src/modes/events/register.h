#pragma once

namespace Lexaro {

void RegisterEventsLobbyViews();
void RegisterEventCardViews();
void RegisterModePopups();
inline void RegisterEvents() { RegisterEventsLobbyViews(), RegisterEventCardViews(), RegisterModePopups(); }

void RegisterEventsLobbyService();
void RegisterEventCardServices();
void NameModePopups();  // for the server's rules

}
