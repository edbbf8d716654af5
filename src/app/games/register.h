#pragma once

namespace Lexaro {

void RegisterGames();       // what screen files may name
void NameNewGamePopups();  // for the server's rules
void RouteNewGamePopups();  // which popup each view opens

// Of RegisterGames.
void RegisterCardViews();
void RegisterExpressPopup();
void RegisterFriendGamePopups();
void RegisterLivePopups();
void RegisterMultiplayerPopups();
void RegisterQuestionPopups();
void RegisterDifficultyPopups();

}
