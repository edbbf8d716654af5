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

using PreviousScreen = const ScreenNameAndCategory&;

// `navigationPath` comes from NavigationModel::ToString.
ScreenNameAndCategory GetScreenNameAndCategory(const Text& navigationPath);
ScreenNameAndCategory CurrentScreen();

// ---- Ways in ----
void TrackLobbyCard();      // the card in the home lobby's carousel
void TrackGameListCard(
    PreviousScreen from);  // the card among the player's games, in the lobby or after a turn
void TrackBigBanner(PreviousScreen from);
void TrackSmallBanner(PreviousScreen from);
void TrackStartGamePopup();
void TrackStartFromPopup(PreviousScreen from);

// ---- The lobby ----
void TrackLobbyOpened(PreviousScreen from);
void TrackStartFromLobby(PreviousScreen from);
void TrackMatchMeFromLobby(PreviousScreen from);

// ---- The versus screen ----
void TrackVersusScreen(PreviousScreen from, const Text& screenName);
void TrackVersusScreenTap(PreviousScreen from, const Text& interactionObject, const Text& screenName);

// ---- The match summary, also for two players ----
void TrackRematch(PreviousScreen from, bool won, const Text& category);
void TrackSummaryTap(
    PreviousScreen from, const Text& screenName, const Text& interactionObject, const Text& category);
void TrackSharePopup(PreviousScreen from, const Text& category);
void TrackGameStats(PreviousScreen from, const Text& category);

}

}
