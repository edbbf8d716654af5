// Registers the cards of games and the popups that start games.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature GamesFeature;

// Each registers the views of one source file.
void RegisterCardViews();
void RegisterExpressPopup();
void RegisterFriendGamePopups();
void RegisterGamesTray();
void RegisterLivePopups();
void RegisterMatchOfTheDayCard();
void RegisterMultiplayerPopups();
void RegisterQuestionPopups();
void RegisterDifficultyPopups();

}
