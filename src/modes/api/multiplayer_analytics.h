// The player's way into, through and out of games of three or four, as it is reported. `from` is the screen before.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct ScreenNameAndCategory {
    Text Name = "", Category = "";
};

namespace MultiplayerAnalytics {

using From = const ScreenNameAndCategory&;

ScreenNameAndCategory GetScreenNameAndCategory(const Text& navigationPath);  // a NavigationModel's text
ScreenNameAndCategory CurrentScreen();

// ---- Ways in ----
void LobbyCardEntry();  // in the carousel
void EOTTEntry(From from);  // the card among the games, at home or after a turn
void BigBannerEntry(From from);
void SmallBannerEntry(From from);
void StartGamePopup();
void StartMatchStartGamesPopup(From from);

// ---- The lobby ----
void PlayWithFriend(From from);
void StartMatchPlayWithFriend(From from);
void MatchMePlayWithFriend(From from);

// ---- The versus screen ----
void MatchScreenShow(From from, const Text& screenName);
void MatchScreenInteract(From from, const Text& interactionObject, const Text& screenName);

// ---- The summary, also of games of two ----
void RematchMatchSummary(From from, bool won, const Text& category);
void ResultScreenInteract(
    From from, const Text& screenName, const Text& interactionObject, const Text& category);
void SharePopup(From from, const Text& category);
void GameStatsScreen(From from, const Text& category);

}

}
