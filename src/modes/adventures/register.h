#pragma once

namespace Lexaro {

void RegisterAdventures();
void RegisterAdventuresServices();  // with its board, its card and its route
void NameAdventuresPopups();        // for the server's rules

}
