#pragma once

namespace Lexaro {

void RegisterArenaServices();
void RegisterArenas();  // with these:
void RegisterArenaLobby();
void RegisterArenaResults();

}
