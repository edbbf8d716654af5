// Tells analytics how players come to matches with three or four players, and what they do there. `from` is
// the previous screen.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct ScreenNameAndCategory {
    Text Name = "", Category = "";
};

namespace MultiplayerAnalytics {

using From = const ScreenNameAndCategory&;

// `navigationPath` comes from NavigationModel::ToString.
ScreenNameAndCategory GetScreenNameAndCategory(const Text& navigationPath);
ScreenNameAndCategory CurrentScreen();

// ---- Ways in ----
void LobbyCardEntry();      // the card in the home lobby's carousel
void EOTTEntry(From from);  // the card among the player's games, in the lobby or after a turn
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

// ---- The match summary, also for two players ----
void RematchMatchSummary(From from, bool won, const Text& category);
void ResultScreenInteract(
    From from, const Text& screenName, const Text& interactionObject, const Text& category);
void SharePopup(From from, const Text& category);
void GameStatsScreen(From from, const Text& category);

}

}
