#pragma once

namespace Lexaro {

void RegisterGames();       // what screen files may name
void RouteNewGamePopups();  // which popup each view opens

// Of RegisterGames.
void RegisterCardViews();
void RegisterDifficultyPopups();

}
