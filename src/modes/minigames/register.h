#pragma once

namespace Lexaro {

void RegisterMinigameServices();
void RegisterMinigames();  // with these:
void RegisterMinigameHud();
void RegisterWordFindViews();
void RegisterTumblerViews();

}
