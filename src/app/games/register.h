#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature GamesFeature;

// Its families of views, each in a file of its own.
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
