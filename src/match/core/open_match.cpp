/*
 * Turns the actions of each new record into turns and hands them to whoever waits for them.
 * UpdateRecord first decides whether the record is refused, restarts the match or continues it;
 * ReadTurns then adds the turns that aren't in _turns yet. GetTurn and GetOpponentTurn answer from
 * _turns, or leave a callback that NotifyOfTurn calls later. Callbacks may call back into the
 * match, so state is updated before they run, and the current record is compared again afterwards.
 */
#include "match/core/open_match.h"

#include "match/board/api/board_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

std::vector<Ref<ActionBase>> ActionsOf(const GameDetailDto& game) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return classic ? classic->Actions : std::vector<Ref<ActionBase>>();
}

// Actions that fail these tests are skipped by ReadTurns. An opponent's boost is dropped, and so
// is an automatic pass in multiplayer, while a player who leaves counts only in multiplayer.
static bool BecomesTurn(const Ref<ActionBase>& action, bool isMultiplayer, int ownId) {
    if (action.Is<BoostUsageAction>()) return action->UserId == ownId;
    if (action.Is<CompleteTurnActionBase>()) return !isMultiplayer || !action.Is<AutoPassAction>();
    return action.Is<GameOverAction>() || (isMultiplayer && action.Is<PlayerLeaveAction>());
}

OpenMatch::OpenMatch(int ownId) : Data(Make<LexaroGameData>(ownId)) {}

// ---- New records ----

void OpenMatch::Open(Ref<GameDetailDto> record) {
    UnregisterCallbacks();
    _turns.clear();
    _nextOwnTurnIndex = 0;
    UnconfirmedTurn = nullptr;
    // Without a known record, UpdateRecord skips its checks of the id, the version and the end of
    // the game. As _turns is empty too, AreTurnsWrong finds nothing wrong, so a restart can't lead
    // to another restart.
    _record = nullptr;
    UpdateRecord(std::move(record));
}

void OpenMatch::RestartFrom(Ref<GameDetailDto> record) {
    if (record) Open(record);
    LexaroBoardResetEvent::Raise(record, true);
}

static int64_t CountExtensions(const GameDetailDto& game) {
    return std::ranges::count_if(
        ActionsOf(game), [](auto& action) { return action.template Is<ExtendGameAction>(); });
}

void OpenMatch::UpdateRecord(Ref<GameDetailDto> record) {
    if (!record) return Log::Warn("There is no record of the match");
    if (_record && _record->GameId != record->GameId) {
        return Log::Warn(
            "Mismatch between game ID's", {{"game_id_1", _record->GameId}, {"game_id_2", record->GameId}});
    }
    // An equal version passes. Reading the same record twice adds no turns, because ReadTurns
    // skips those it knows.
    if (_record && record->Version < _record->Version) return Log::Warn("Old Stale DTO");
    if (_record && _record->IsGameOver() && !record->IsGameOver()) {
        // Where each move is sent at once, this may only be a late answer to an earlier move.
        const bool isLate = !GameModeExtensions::IsPlayedOffline(record->GameMode);
        // A finished game may go on if it was extended: one extension known and two in the new
        // record means it was reopened.
        const bool isExtended = CountExtensions(*record) > CountExtensions(*_record);
        // Otherwise, the server has refused the player's last move.
        if (!isLate && !isExtended) return RestartFrom(record);
        // The record is taken over without reading its turns or raising OnNewRecord. Its version
        // can only stay or go down here: if 5 was known and this one has 7, it is kept as 5, so a
        // later record with 5 or 6 isn't refused as old.
        record->Version = _record->Version;
        _record = record;
        return;
    }
    // Set before the turns are read, because callbacks receive _record and ReadTurns stops as soon
    // as it is no longer the one being read.
    _record = record;
    if (AreTurnsWrong(*record)) {
        RestartFrom(record);
        return Log::Warn("Incorrect turns found");
    }
    ReadTurns(record);
    // If a callback has brought another record meanwhile, the signal is left to that record's own
    // update.
    if (_record == record) OnNewRecord.Raise();
}

// Whether the record lacks a turn that was known before: then the server's history is a different one.
bool OpenMatch::AreTurnsWrong(const GameDetailDto& game) const {
    // Without a board there are no actions to compare with, and every known turn would seem to be
    // lacking.
    if (!GetParcel<ClassicLexaroDataParcel>(game.Data)) return false;
    auto actions = ActionsOf(game);
    // In real-time modes, boosts reach the server only together with the turn.
    bool postsBoosts = !GameModeExtensions::IsRealTime(game.GameMode);
    // A boost is found by its id alone, but a complete turn needs an action of the type
    // COMPLETE_TURN as well. Turns of other kinds aren't checked.
    return std::ranges::any_of(_turns, [&](auto& turn) {
        const bool isBoost = turn->TurnType == TurnType::BOOST && postsBoosts;
        if (!turn->IsCompleteTurn() && !isBoost) return false;
        return std::ranges::none_of(actions, [&](auto& action) {
            return action->Id == turn->ActionId &&
                (isBoost || action->ActionType() == ActionType::COMPLETE_TURN);
        });
    });
}

// ---- Reading a record ----

void OpenMatch::ReadTurns(const Ref<GameDetailDto>& game) {
    const int ownId = Data->SelfUserId;
    const auto keepAlive = RefTo(this);  // keeps this alive if a callback leaves the match
    NotifyOpponentFound(*game);
    // ActionsOf returns a copy, because a callback may play the next turn.
    for (auto& action : ActionsOf(*game)) {
        if (_record != game) return;  // a callback has brought another record
        // This comes before the check for known turns, so each record that still lists the action
        // calls the callback again.
        if (action.Is<ResolveAntesAction>() && _antesResolvedCallback) _antesResolvedCallback();
        if (!BecomesTurn(action, game->IsMultiplayer(), ownId)) continue;
        // Without the test for an empty id, an unconfirmed turn that has no id would match any
        // action that has none.
        if (UnconfirmedTurn && !action->Id.Empty() && UnconfirmedTurn->ActionId == action->Id) {
            UnconfirmedTurn = nullptr;
        }
        if (std::ranges::any_of(_turns, [&](auto& turn) { return turn->ActionId == action->Id; })) continue;
        auto turn = CreateTurn(action, *game);
        // Stored before the callbacks run, so that they can find the turn with GetTurn, and a
        // nested update treats it as known.
        _turns.push_back(turn);
        NotifyOfTurn(turn, action->UserId == ownId);
    }
}

void OpenMatch::NotifyOpponentFound(const GameDetailDto& game) {
    auto opponent = std::ranges::find_if(game.Players, [&](auto& player) {
        return player->UserId != Data->SelfUserId && Constants::UserConstants::IsRealUser(player->UserId);
    });
    if (opponent == game.Players.end() || !_opponentFoundCallback) return;
    const int userId = GameModeExtensions::IsDuel(game.GameMode) ? (*opponent)->UserId : 0;
    // Taken out before the call, so one registration is answered once, and the callback may
    // register another.
    const auto callback = std::exchange(_opponentFoundCallback, nullptr);
    callback(userId);
}

Ref<LexaroTurnData> OpenMatch::CreateTurn(const Ref<ActionBase>& action, const GameDetailDto& game) {
    GameLocale locale = game.GameLocale().value_or(GameLocale::Unknown);
    auto gameOver = action.As<GameOverAction>();
    const bool isGameOver = bool(gameOver);
    const bool isTie = gameOver && gameOver->ResultingStatus == GameStatus::Tied;  // names no winner
    auto boost = action.As<BoostUsageAction>();
    // A game that ended by resignation is credited to the player who resigned; an id of 0 means
    // that nobody did.
    int userId = isGameOver && game.ResigningPlayerId ? game.ResigningPlayerId : action->UserId;
    // Only the player's own turns are numbered, without boosts and the end of the game.
    int index = -1;
    // Own turn, own boost, opponent's turn, own turn get the indexes 0, -1, -1, 1. The counter
    // moves on here, so an action must not be passed to CreateTurn twice.
    if (!isGameOver && !boost && userId == Data->SelfUserId) index = _nextOwnTurnIndex++;
    auto player =
        isTie ? Service<ILexaroGameService>()->Self() : PlayerOf(userId, action->recordType().Name());
    auto turn = Make<LexaroTurnData>(index, player, action, locale);
    if (boost) turn->HydrateBoostData(*boost, locale);
    if (isGameOver) turn->CloseGame = IsCloseGame(game);
    return turn;
}

Ref<LexaroPlayerData> OpenMatch::PlayerOf(int userId, std::string_view actionName) const {
    Service<ILexaroGameService> service;
    auto& players = service->Players();
    auto found = std::ranges::find_if(players, [&](auto& player) { return player->UserId == userId; });
    if (found != players.end()) return *found;
    // While the opponent for a duel is being searched for, it's normal that a player is missing.
    if (service->Match().Get() == this) {
        Log::Error(Concat("Player null in ", actionName), {{"game_id", _record->GameId}});
    }
    return service->Self();
}

// The scores come from the service, not from the record. The record must have a classic parcel,
// which holds for ReadTurns, as its actions come from there. The limit is included: with a
// threshold of 20, 310 to 290 is close and 311 to 290 isn't.
bool OpenMatch::IsCloseGame(const GameDetailDto& game) const {
    Service<ILexaroGameService> service;
    auto self = service->Self();
    auto opponent = service->Opponent();
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return self && opponent &&
        std::abs(self->Score - opponent->Score) <= classic->CloseGameScoreDeltaThreshold;
}

// ---- Callbacks ----

// A callback for a turn is removed before it is called, because it may register the next one.
void OpenMatch::NotifyOfTurn(const Ref<LexaroTurnData>& turn, bool isOwn) {
    TurnUpdateModel update{turn, _record};
    // This callback stays registered. The end of the game then also goes to the callback that
    // waits for a turn.
    if (turn->TurnType == TurnType::GAME_OVER && _gameOverCallback) _gameOverCallback(update);
    if (turn->TurnType == TurnType::BOOST) return;
    auto& registeredCallback = isOwn ? _ownTurnCallback : _opponentTurnCallback;
    if (!registeredCallback) return;
    // Cleared before the call, so that an unconfirmed turn set by the callback remains.
    if (isOwn) UnconfirmedTurn = nullptr;
    const auto callback = std::exchange(registeredCallback, nullptr);
    callback(update);
}

void OpenMatch::GetTurn(int turnIndex, TurnCallback callback) {
    auto turn = std::ranges::find(_turns, turnIndex, &LexaroTurnData::TurnIndex);
    // Turns without a number have the index -1, so a negative index must not match them. A
    // callback that has to wait replaces the earlier one, and gets the next own turn without
    // another look at its index.
    if (turnIndex < 0 || turn == _turns.end()) {
        _ownTurnCallback = std::move(callback);
    } else if (callback) {
        callback({*turn, _record});
    }
}

void OpenMatch::GetOpponentTurn(const Text& afterActionId, TurnCallback callback) {
    auto turn = FindOpponentTurn(afterActionId);
    if (!turn) {
        _opponentTurnCallback = std::move(callback);
    } else if (callback) {
        callback({turn, _record});
    }
}

// An empty id searches from the oldest turn, and an unknown id finds nothing. Who took the turn
// isn't checked: with the complete turns A, B and C, the answer after A is B, and after C it is
// null.
Ref<LexaroTurnData> OpenMatch::FindOpponentTurn(const Text& afterActionId) const {
    using enum TurnType;
    auto from = _turns.begin();
    if (!afterActionId.Empty()) {
        from = std::ranges::find(_turns, afterActionId, [](auto& turn) { return turn->ActionId; });
        if (from != _turns.end()) ++from;
    }
    auto found = std::find_if(from, _turns.end(), [](auto& turn) {
        return turn->IsCompleteTurn() || turn->TurnType == GAME_OVER || turn->TurnType == MULTIPLAYER_LEAVE ||
            turn->TurnType == MULTIPLAYER_LEAVE_OUT_OF_TURN;
    });
    return found == _turns.end() ? nullptr : *found;
}

// Listeners of OnNewRecord stay connected, also when Open calls this.
void OpenMatch::UnregisterCallbacks() {
    for (auto* callback : {&_ownTurnCallback, &_opponentTurnCallback, &_gameOverCallback}) {
        *callback = nullptr;
    }
    _opponentFoundCallback = nullptr;
    _antesResolvedCallback = nullptr;
}

}
