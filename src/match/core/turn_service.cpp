/*
 * Answers queries about the open match by scanning its list of turns, mostly from the newest back,
 * and keeps a little progress for each game in the device's preferences. The match belongs to the
 * game service; with none open, the turn list is empty and the record null. Records from the
 * server pass a guard for moves still under way before they reach the match. Two separate marks
 * are saved for a game: under its id the count of opponent turns shown, and under a second key a
 * position in the turn list.
 */
#include "match/core/turn_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/api/board_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/game_data.h"
#include "match/core/open_match.h"
#include "match/core/player_data.h"
#include "match/core/saved_tiles.h"
#include "match/core/turn_data.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

namespace {

// A longest word has to beat this number, so it needs at least five letters, whereas exactly 20
// points are enough for a best word.
constexpr int LongestWordQualifier = 4;  // letters
constexpr int BestWordQualifier = 20;    // points

// The bare id is already the key for the count of opponent turns, hence the suffix.
Text LastSeenKey(const Text& gameId) {
    return gameId + "-lastSeenTurn";
}

}

// An entry left under the id would keep HasGame true, and CanShowMatchTransition would take the
// game for one already shown.
void ForgetGame(const Text& gameId) {
    PlayerPrefsProxy::DeleteKey(gameId);
    PlayerPrefsProxy::DeleteKey(LastSeenKey(gameId));
    DeleteSavedTiles(gameId);
}

LexaroTurnService::LexaroTurnService() {
    // This handler captures `this`, so its registration is kept with the service. The one below
    // uses no state of the service and works for games that aren't open.
    _lasting += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(
        [this](auto& event) { OnGamesUpdated(event); });
    _lasting += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>(
        [](auto& event) { ForgetGame(event.GameId); });
}

const LexaroTurnService::TurnList& LexaroTurnService::Turns() const {
    // A reference is returned, so the empty list must outlive the call.
    static const TurnList none;
    auto match = _gameService->Match();
    return match ? match->Turns() : none;
}

Ref<GameDetailDto> LexaroTurnService::GameDetailDto() const {
    auto match = _gameService->Match();
    return match ? match->Record() : nullptr;
}

// ---- From the server ----

// Whether the open match should take records from the server. While the player's moves are on their way, its
// own record is newer.
bool LexaroTurnService::AcceptsServerRecords() const {
    auto game = GameDetailDto();
    return game && !_gameData->HasPendingAction(game->GameId) &&
        !_gameData->HasProcessingAction(game->GameId);
}

void LexaroTurnService::Refresh(Answer<bool> callback) {
    if (!AcceptsServerRecords()) return;
    _gameData->GetGameFromServer(
        GameDetailDto()->GameId, [self = Weak(this), callback = std::move(callback)](const auto& response) {
            // The answer comes later. By then the service may be gone, the match closed or a new
            // move under way, so the guard is asked again, and the callback isn't run if it
            // refuses.
            if (!self || !self->AcceptsServerRecords()) return;
            // A failed request reaches the match too, as a null record, before the callback learns
            // the outcome.
            self->_gameService->Match()->UpdateRecord(response->IsSuccess ? response->Data : nullptr);
            callback(response->IsSuccess);
        });
}

void LexaroTurnService::OnGamesUpdated(const GamesUpdatedEvent& event) {
    if (!AcceptsServerRecords()) return;
    // The event carries a list of games, of which just the open one matters here.
    auto found =
        std::ranges::find(event.GameDtos, GameDetailDto()->GameId, [](auto& game) { return game->GameId; });
    if (found == event.GameDtos.end()) return;
    auto game = *found;
    // The game service takes the new data first, then the match its record. A game that is neither
    // multiplayer nor PvP goes straight to the record.
    if (game->IsMultiplayer()) {
        _gameService->Refresh(game);
    } else if (GameModeExtensions::IsPvP(game->GameMode)) {
        _gameService->RefreshGameData(game);
    }
    _gameService->Match()->UpdateRecord(game);
    // Only now is it known which turns are still to be shown.
    if (game->IsMultiplayer()) _gameService->RefreshUI();
}

// ---- Looking back ----

bool LexaroTurnService::GetPendingLocalTurn() const {
    auto match = _gameService->Match();
    return match && match->UnconfirmedTurn && match->UnconfirmedTurn->IsCompleteTurn();
}

template <class Condition>
Ref<LexaroTurnData> LexaroTurnService::FindNewestTurn(const Condition& condition) const {
    // New turns are at the end of the list, so the first hit from behind is the newest.
    for (auto& turn : std::views::reverse(Turns())) {
        if (condition(*turn)) return turn;
    }
    return nullptr;
}

bool LexaroTurnService::HasTurns() const {
    // A boost alone doesn't count as a turn, but a game over does.
    return FindNewestTurn([](auto& turn) { return turn.TurnType != TurnType::BOOST; }) != nullptr;
}

bool LexaroTurnService::IsMyTurn() const {
    auto game = GameDetailDto();
    return game && game->CurrentPlayerId == OwnUserId();
}

Ref<LexaroTurnData> LexaroTurnService::GetLastNoticableTurn() const {
    return FindNewestTurn([](auto& turn) { return turn.IsCompleteTurn(); });
}

Ref<LexaroTurnData> LexaroTurnService::GetLastWordPlayedTurn() const {
    return FindNewestTurn([](auto& turn) { return turn.TurnType == TurnType::PLAY; });
}

Ref<LexaroTurnData> LexaroTurnService::GetGameOverTurn() const {
    return FindNewestTurn([](auto& turn) { return turn.TurnType == TurnType::GAME_OVER; });
}

LexaroTurnService::TurnList LexaroTurnService::GetBoostsUsed() const {
    TurnList boosts;
    for (auto& turn : std::views::reverse(Turns())) {
        // Goes back as far as the last word or the opponent's last turn; the player's own passes
        // and swaps don't stop it. After a word, boost A and boost B, the result is B, A.
        if (turn->CurrentPlayer() != CurrentPlayer::SELF || turn->TurnType == TurnType::PLAY) break;
        if (turn->TurnType == TurnType::BOOST) boosts.push_back(turn);
    }
    return boosts;
}

Ref<LexaroTurnData> LexaroTurnService::GetBoostUsed(BoostType type) const {
    using enum TurnType;
    for (auto& turn : std::views::reverse(Turns())) {
        // A game over or a play without words doesn't mark the start of the current turn, so the
        // search looks past it.
        const bool isSkipped = turn->TurnType == GAME_OVER || (turn->TurnType == PLAY && turn->Words.empty());
        if (isSkipped) continue;
        // Unlike in GetBoostsUsed, an own pass or swap ends the search too, because a boost from
        // before it belongs to an earlier turn.
        const bool isEarlierTurn = turn->CurrentPlayer() != CurrentPlayer::SELF || turn->TurnType == PLAY ||
            turn->TurnType == PASS || turn->TurnType == SWAP;
        if (isEarlierTurn) break;
        if (turn->BoostType == type) return turn;
    }
    return nullptr;
}

Ref<LexaroTurnData> LexaroTurnService::GetCelebrationTurnType(CelebrationTurnType type) const {
    Ref<LexaroTurnData> found;
    // The bar starts at the qualifier and rises with each hit. Scores of 25, 18, 31 and 31 give
    // the fourth turn; word lengths of 5, 7 and 7 give the second. In the switch, `continue`
    // rejects a turn, while `break` lets it be recorded.
    int best = type == CelebrationTurnType::BEST_WORD ? BestWordQualifier : LongestWordQualifier;
    for (auto& turn : Turns()) {
        switch (type) {
            case CelebrationTurnType::BEST_WORD:  // of equally good ones, the last
                if (turn->TurnScore < best) continue;
                best = turn->TurnScore;
                break;
            case CelebrationTurnType::LONGEST_WORD:  // of equally long ones, the first
                if (turn->CalculateWordLength() <= best) continue;
                best = turn->CalculateWordLength();
                break;
            case CelebrationTurnType::GAME_OVER:
                if (found || turn->TurnType != TurnType::GAME_OVER) continue;
                break;
            default: return nullptr;
        }
        found = turn;
    }
    return found;
}

Ref<LexaroPlayerData> LexaroTurnService::GetNextActivePlayerData(int currentUserId) const {
    auto players = _gameService->Players();
    auto current =
        std::ranges::find_if(players, [&](auto& player) { return player->UserId == currentUserId; });
    if (current != players.end()) {
        // Puts the current player last: from A, B, C with B current comes C, A, B. The search thus
        // wraps around the table, and returns the current player if the others have left.
        std::ranges::rotate(players, current + 1);
        auto next = std::ranges::find_if(players, [](auto& player) { return !player->HasLeft(); });
        if (next != players.end()) return *next;
    }
    Log().WithDimension("user_id", currentUserId).Error("couldnt retrieve next available user from userId");
    return nullptr;
}

// ---- What the board has shown ----

bool LexaroTurnService::HasGame(const Text& gameId) const {
    return PlayerPrefsProxy::HasKey(gameId);
}

void LexaroTurnService::SaveTurn(const Text& gameId, const Text& opponentTurnsShown) {
    PlayerPrefsProxy::PutString(gameId, opponentTurnsShown);
}

int LexaroTurnService::GetTurnIndex(const Text& gameId) const {
    // Text that isn't a number counts as 0 turns shown, while -1 means that nothing was saved.
    return HasGame(gameId) ? ParseNumber<int>(PlayerPrefsProxy::GetString(gameId)).value_or(0) : -1;
}

// The player may have left the board before it showed the last turns, and have seen them on another device.
void LexaroTurnService::ValidateSavedTurn(const Text& gameId, int opponentUserId) {
    int shownCount = GetTurnIndex(gameId);
    auto game = GameDetailDto();
    // A game without a saved count stays without one, since writing it here would make HasGame
    // true.
    if (shownCount < 0 || !game) return;
    int opponentTurnCount = int(std::ranges::count_if(Turns(), [](auto& turn) {
        return turn->CurrentPlayer() == CurrentPlayer::OPPONENT && turn->TurnType != TurnType::BOOST &&
            turn->TurnType != TurnType::GAME_OVER;
    }));
    auto actions = ActionsOf(*game);
    // If somebody else has acted after the opponent, the opponent's turns are regarded as seen.
    bool othersFollowed = actions.size() > 1 && actions.back()->UserId != opponentUserId;
    // Being one turn behind is normal, as the board may still show the newest one. With 3 opponent
    // turns, a saved 1 becomes 3, but a saved 2 stays unless others followed.
    if (shownCount < opponentTurnCount - 1 || othersFollowed) SaveTurn(gameId, Concat(opponentTurnCount));
}

void LexaroTurnService::SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) {
    auto turn = std::ranges::find_if(Turns(), [&](auto& turn) { return turn->ActionId == actionId; });
    // The position in the whole list, not the TurnIndex of the turn; -1 if no turn has this
    // action.
    const int index = turn == Turns().end() ? -1 : int(turn - Turns().begin());
    PlayerPrefsProxy::PutInt(LastSeenKey(game->GameId), index);
    PlayerPrefsProxy::Save();
}

int LexaroTurnService::GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) {
    int seenIndex = PlayerPrefsProxy::GetInt(LastSeenKey(game->GameId));
    auto ownTurn = FindNewestTurn([](auto& turn) { return turn.CurrentPlayer() == CurrentPlayer::SELF; });
    int ownTurnIndex = int(std::ranges::find(Turns(), ownTurn) - Turns().begin());
    // The player has seen the board up to their own newest turn, so the mark moves forward to it,
    // and never back. Without an own turn the position above is just the end of the list, hence
    // the null check.
    if (!ownTurn || ownTurnIndex <= std::max(seenIndex, 0)) return seenIndex;
    PlayerPrefsProxy::PutInt(LastSeenKey(game->GameId), ownTurnIndex);
    PlayerPrefsProxy::Save();
    return ownTurnIndex;
}

bool LexaroTurnService::CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const {
    if (_livePvp->IsNavigatingToBoard() || _livePvp->IsSearchingForMatch()) return false;
    // A saved count means that the board has already shown this game.
    if (game->IsGameOver() || HasGame(game->GameId) || !GameModeExtensions::IsPersistentPvP(game->GameMode)) {
        return false;
    }
    return std::ranges::none_of(ActionsOf(*game), [ownId = OwnUserId()](auto& action) {
        return action->UserId == ownId && action.template Is<CompleteTurnActionBase>();
    });
}

bool LexaroTurnService::IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const {
    // The challenger is the player listed first; the check for an empty list protects the access
    // to it.
    return GameModeExtensions::IsPersistentPvP(game->GameMode) && !game->Players.empty() &&
        game->Players.front()->UserId == OwnUserId();
}

}
