// Classifies games by their start context, mode and outcome.
#pragma once
#include "platform/foundation/start_context.h"

namespace Kindrel {

// Whether the game has suggested the opponent.
inline bool IsPromoted(StartContext context) {
    using enum StartContext;
    // The contexts are named one by one and don't form a range, so a start context that is new to
    // the enum counts as not promoted until it is added here.
    return context == PromotedBuddy || context == MatchOfTheDay || context == MainLobbyStartGamesMotd ||
        context == MainLobbyStartGamesPromotedBuddy || context == EotoMotd;
}

// Whether the opponent is a Facebook friend who doesn't play yet.
inline bool IsPhantom(StartContext context) {
    using enum StartContext;
    return context == PhantomFacebookFriend || context == PhantomNUXGame ||
        context == EotoNewGamePhantomFacebook || context == OverflowMenuNewGamePhantomFacebook ||
        context == MainLobbyNewGamePhantomFacebook || context == MainLobbyStartGamesPhantomFacebook ||
        context == FriendsNewGamePhantomFacebook;
}

inline bool IsBotChallengeRequested(StartContext context) {
    return context == StartContext::BotChallengeRequested;
}

inline bool IsSitAndGo(StartContext context) {
    return context == StartContext::SitAndGoEventLobby || context == StartContext::SitAndGoStandings;
}

inline bool IsRematch(StartContext context) {
    using enum StartContext;
    // Rematches that a bot has initiated count too, as do those from deeplinks.
    return context == PostGameRematch || context == RematchList || context == BotInitiatedRematch ||
        context == AfterTurnOverlayRematchList || context == EndOfGameRematch ||
        context == EotoNewGameRematch || context == OverflowMenuNewGameRematch ||
        context == MainLobbyNewGameRematch || context == MainLobbyTurnsListRematch ||
        context == FriendsNewGameRematch || context == DeeplinkNewGameRematch;
}

// Whether the player has started the game without choosing an opponent.
inline bool HasNoOpponent(StartContext context) {
    using enum StartContext;
    // Phantom friends belong here although IsPhantom also reports them by themselves, so one
    // context can satisfy both functions. The part from DailyPuzzle to LexaroTournament is a
    // closed range over the enum's order: a context inserted between the two is included without a
    // change here, and one moved out of it drops out silently.
    return IsRandom(context) || IsTournament(context) || IsPhantom(context) ||
        (context >= DailyPuzzle && context <= LexaroTournament) || context == LiveMatchMe ||
        context == LiveOnlineNow || context == GameRoomMatchMe;
}

// This is a closed range too, so it relies on the order of the enumerators in GameMode, and a mode
// inserted between the two ends becomes single-player.
inline bool IsSinglePlayer(GameMode mode) {
    return mode >= GameMode::Tournament && mode <= GameMode::TreeClimb;
}
inline bool IsTimeLimited(GameMode mode) {
    return mode == GameMode::TreeClimb;
}
// Outcomes are seen from the player's side, so a resignation by the opponent is a win. Any outcome
// that neither this function nor IsLoss names makes both false, so !IsWin doesn't mean a loss.
inline bool IsWin(GameOutcome outcome) {
    return outcome == GameOutcome::Won || outcome == GameOutcome::OpponentResigned;
}
inline bool IsLoss(GameOutcome outcome) {
    return outcome == GameOutcome::Lost || outcome == GameOutcome::Resigned;
}

}
