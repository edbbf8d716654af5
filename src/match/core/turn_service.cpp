#include "match/core/turn_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/api/board_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/game_data.h"
#include "match/core/open_match.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

namespace {

constexpr int longestWordQualifier = 4;
constexpr int bestWordQualifier = 20;

Text LastSeenKey(const GameDetailDto& game) { return game.GameId + "-lastSeenTurn"; }

std::vector<Ref<ActionBase>> ActionsOf(const GameDetailDto& game) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return classic ? classic->Actions : std::vector<Ref<ActionBase>>();
}

bool BecomesTurn(const Ref<ActionBase>& action, bool isMultiplayer, int ownId) {
    if (action.Is<BoostUsageAction>()) return action->UserId == ownId;
    if (action.Is<CompleteTurnActionBase>()) return !isMultiplayer || !action.Is<AutoPassAction>();
    return action.Is<GameOverAction>() || (isMultiplayer && action.Is<PlayerLeaveAction>());
}

// Hands over a callback that is called once, before the call, in which another may be registered.
template <class F>
F Take(F& callback) { return std::exchange(callback, nullptr); }

}

LexaroTurnService::LexaroTurnService() {
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](auto& event) { OnGamesUpdated(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>([](auto& event) { PlayerPrefsProxy::DeleteKey(event.GameId); });
}

void LexaroTurnService::RegisterDto(Ref<::Lexaro::GameDetailDto> game) {
    if (auto match = _gameService->Match()) match->Record = std::move(game);
}

void LexaroTurnService::Init() {
    auto match = _gameService->Match();
    match->Turns.clear();
    match->Unconfirmed = nullptr;
    _nextOwnIndex = 0;
    OnDtoHydrate(Response::Success<::Lexaro::GameDetailDto>(std::exchange(match->Record, nullptr)));
}

void LexaroTurnService::Destroy() {
    _nextOwnIndex = 0;
    UnregisterCallbacks();
    Forget();
}

void LexaroTurnService::Forget() {
    auto match = _gameService->Match();
    if (!match) return;
    match->Turns.clear();
    match->Record = nullptr;
}

const LexaroTurnService::TurnList& LexaroTurnService::Turns() const {
    static const TurnList none;
    auto match = _gameService->Match();
    return match ? match->Turns : none;
}

Ref<GameDetailDto> LexaroTurnService::GameDetailDto() const {
    auto match = _gameService->Match();
    return match ? match->Record : nullptr;
}

void LexaroTurnService::UnregisterCallbacks() {
    for (auto* callback : {&_selfCallback, &_opponentCallback, &_gameOverCallback}) *callback = nullptr;
    _opponentFound = nullptr;
    _antesResolved = nullptr;
}

// ---- Reading a record ----

void LexaroTurnService::OnDtoHydrate(const Ref<ResponseOf<::Lexaro::GameDetailDto>>& response) {
    if (!response || !response->IsSuccess || !response->Data) {
        Log().WithDimension("object_error", response ? Ref<Object>(response->Error) : nullptr).Warn("OnDtoHydrate - failed");
        return;
    }
    auto game = response->Data;
    auto match = _gameService->Match();
    if (!match) return;
    auto& known = match->Record;
    if (known && known->GameId != game->GameId) {
        Log().WithDimension("game_id_1", known->GameId).WithDimension("game_id_2", game->GameId).Warn("Mismatch between game ID's");
        return;
    }
    if (known && known->IsGameOver() && !game->IsGameOver()) {
        game->Version = known->Version;
        known = game;
        return;
    }
    if (known && game->Version < known->Version) {
        Log().Warn("Old Stale DTO");
        return;
    }
    known = game;
    if (AreTurnsWrong(*game)) {
        ClearTurns(game);
        LexaroBoardResetEvent::Raise(game, true, false);
        Log().Warn("Incorrect turns found");
        return;
    }
    Read(*match, game);
    if (known == game) OnNewRecord.Raise();
}

// The server's history is another one when it lacks a turn that is shown.
bool LexaroTurnService::AreTurnsWrong(const ::Lexaro::GameDetailDto& game) const {
    if (!GetParcel<ClassicLexaroDataParcel>(game.Data)) return false;
    auto actions = ActionsOf(game);
    bool postsBoosts = !ModeOf(game.GameMode).IsRealTime;  // elsewhere the server gets them only with the turn
    return std::ranges::any_of(Turns(), [&](auto& turn) {
        bool isBoost = turn->TurnType == TurnType::BOOST && postsBoosts;
        return (turn->IsCompleteTurn() || isBoost) && std::ranges::none_of(actions, [&](auto& action) {
            return action->Id == turn->ActionId && (isBoost || action->ActionType() == ActionType::COMPLETE_TURN);
        });
    });
}

void LexaroTurnService::ClearTurns(const Ref<::Lexaro::GameDetailDto>& game) {
    if (!game) return;
    UnregisterCallbacks();
    Forget();
    OnDtoHydrate(Response::Success<::Lexaro::GameDetailDto>(game));
}

void LexaroTurnService::Read(OpenMatch& match, const Ref<::Lexaro::GameDetailDto>& game) {
    const int ownId = match.Data->SelfUserId;
    TellOpponentFound(*game, ownId);
    for (auto& action : ActionsOf(*game)) {  // a copy: callbacks may play the next turn
        if (match.Record != game) return;    // or leave the game
        if (action.Is<ResolveAntesAction>() && _antesResolved) _antesResolved();
        if (!BecomesTurn(action, game->IsMultiplayer(), ownId)) continue;
        if (match.Unconfirmed && !action->Id.Empty() && match.Unconfirmed->ActionId == action->Id) match.Unconfirmed = nullptr;
        if (std::ranges::any_of(match.Turns, [&](auto& turn) { return turn->ActionId == action->Id; })) continue;
        auto turn = TurnOf(action, *game, ownId);
        match.Turns.push_back(turn);
        TellTurn(match, turn, action->UserId == ownId);
    }
}

void LexaroTurnService::TellOpponentFound(const ::Lexaro::GameDetailDto& game, int ownId) {
    if (game.Players.size() < 2 || !_opponentFound) return;
    auto opponent = std::ranges::find_if(game.Players, [&](auto& player) { return player->UserId != ownId; });
    bool isDuel = ModeOf(game.GameMode).IsDuel && opponent != game.Players.end();
    Take(_opponentFound)(isDuel ? (*opponent)->UserId : 0);
}

Ref<LexaroTurnData> LexaroTurnService::TurnOf(const Ref<ActionBase>& action, const ::Lexaro::GameDetailDto& game, int ownId) {
    GameLocale locale = game.GameLocale().value_or(GameLocale::Unknown);
    bool isGameOver = action.Is<GameOverAction>();
    auto boost = action.As<BoostUsageAction>();
    int userId = isGameOver && game.ResigningPlayerId ? game.ResigningPlayerId : action->UserId;
    int index = !isGameOver && !boost && userId == ownId ? _nextOwnIndex++ : -1;
    auto turn = Make<LexaroTurnData>(index, PlayerOf(userId, action->recordType().Name()), action, locale);
    if (boost) turn->HydrateBoostData(*boost, locale);
    if (isGameOver) turn->CloseGame = IsCloseGame(game);
    return turn;
}

Ref<LexaroPlayerData> LexaroTurnService::PlayerOf(int userId, std::string_view what) const {
    auto& players = _gameService->Players();
    auto found = std::ranges::find_if(players, [&](auto& player) { return player->UserId == userId; });
    if (found != players.end()) return *found;
    Log().WithDimension("game_id", GameDetailDto()->GameId).Error(Concat("Player null in ", what));
    return _gameService->Self();
}

bool LexaroTurnService::IsCloseGame(const ::Lexaro::GameDetailDto& game) const {
    auto self = _gameService->Self(), opponent = _gameService->Opponent();
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return self && opponent && std::abs(self->Score - opponent->Score) <= classic->CloseGameScoreDeltaThreshold;
}

void LexaroTurnService::TellTurn(OpenMatch& match, const Ref<LexaroTurnData>& turn, bool isOwn) {
    TurnUpdateModel update{turn, match.Record};
    if (turn->TurnType == TurnType::GAME_OVER && _gameOverCallback) _gameOverCallback(update);
    if (turn->TurnType == TurnType::BOOST) return;
    auto& waiting = isOwn ? _selfCallback : _opponentCallback;
    if (!waiting) return;
    if (isOwn) match.Unconfirmed = nullptr;
    Take(waiting)(update);
}

// ---- From the server ----

// While moves are on their way, the player's record is the newer one.
bool LexaroTurnService::TakesNews() const {
    auto game = GameDetailDto();
    return game && !_gameData->HasPendingAction(game->GameId) && !_gameData->HasProcessingAction(game->GameId);
}

void LexaroTurnService::Refresh(Answer<bool> callback) {
    if (!TakesNews()) return;
    _gameData->GetGameFromServer(GameDetailDto()->GameId, [self = Weak(this), callback = std::move(callback)](const auto& response) {
        if (!self || !self->TakesNews()) return;
        self->OnDtoHydrate(response);
        callback(response->IsSuccess);
    });
}

void LexaroTurnService::OnGamesUpdated(const GamesUpdatedEvent& event) {
    if (!TakesNews()) return;
    auto found = std::ranges::find(event.GameDtos, GameDetailDto()->GameId, [](auto& game) { return game->GameId; });
    if (found == event.GameDtos.end()) return;
    auto game = *found;
    if (game->IsMultiplayer()) {
        _gameService->Refresh(game);
        _gameService->RefreshUI();
    } else if (ModeOf(game->GameMode).IsPvP) {
        _gameService->RefreshGameData(game);
    }
    OnDtoHydrate(Response::Success<::Lexaro::GameDetailDto>(game));
}

// ---- Waiting ----

void LexaroTurnService::GetTurn(int turnIndex, TurnCallback callback) {
    auto turn = turnIndex < 0 ? nullptr : Newest([&](auto& turn) { return turn.TurnIndex == turnIndex; });
    if (!turn) _selfCallback = std::move(callback);
    else if (callback) callback({turn, GameDetailDto()});
}

void LexaroTurnService::GetOpponentTurn(const Text& afterActionId, TurnCallback callback) {
    auto turn = FindOpponentTurn(afterActionId);
    if (!turn) _opponentCallback = std::move(callback);
    else if (callback) callback({turn, GameDetailDto()});
}

Ref<LexaroTurnData> LexaroTurnService::FindOpponentTurn(const Text& afterActionId) const {
    using enum TurnType;
    auto from = Turns().begin();
    if (!afterActionId.Empty()) {
        from = std::ranges::find_if(Turns(), [&](auto& turn) { return turn->ActionId == afterActionId; });
        if (from != Turns().end()) ++from;
    }
    auto found = std::find_if(from, Turns().end(), [](auto& turn) {
        return turn->IsCompleteTurn() || turn->TurnType == GAME_OVER || turn->TurnType == MULTIPLAYER_LEAVE || turn->TurnType == MULTIPLAYER_LEAVE_OUT_OF_TURN;
    });
    return found == Turns().end() ? nullptr : *found;
}

void LexaroTurnService::SetPendingLocalTurn(Ref<LexaroTurnData> turn) {
    if (auto match = _gameService->Match()) match->Unconfirmed = std::move(turn);
}

bool LexaroTurnService::GetPendingLocalTurn() const {
    auto match = _gameService->Match();
    return match && match->Unconfirmed && match->Unconfirmed->IsCompleteTurn();
}

// ---- Looking back ----

template <class Condition>
Ref<LexaroTurnData> LexaroTurnService::Newest(const Condition& condition) const {
    for (auto& turn : std::views::reverse(Turns())) {
        if (condition(*turn)) return turn;
    }
    return nullptr;
}

bool LexaroTurnService::HasTurns() const {
    return Newest([](auto& turn) { return turn.TurnType != TurnType::BOOST; }) != nullptr;
}

bool LexaroTurnService::IsMyTurn() const {
    auto game = GameDetailDto();
    return game && game->CurrentPlayerId == OwnUserId();
}

Ref<LexaroTurnData> LexaroTurnService::GetLastNoticableTurn() const {
    return Newest([](auto& turn) { return turn.IsCompleteTurn(); });
}

Ref<LexaroTurnData> LexaroTurnService::GetLastWordPlayedTurn() const {
    return Newest([](auto& turn) { return turn.TurnType == TurnType::PLAY; });
}

Ref<LexaroTurnData> LexaroTurnService::GetGameOverTurn() const {
    return Newest([](auto& turn) { return turn.TurnType == TurnType::GAME_OVER; });
}

LexaroTurnService::TurnList LexaroTurnService::GetBoostsUsed() const {
    TurnList boosts;
    for (auto& turn : std::views::reverse(Turns())) {
        if (turn->CurrentPlayer() != CurrentPlayer::SELF || turn->TurnType == TurnType::PLAY) break;
        if (turn->TurnType == TurnType::BOOST) boosts.push_back(turn);
    }
    return boosts;
}

Ref<LexaroTurnData> LexaroTurnService::GetBoostUsed(BoostType type) const {
    using enum TurnType;
    for (auto& turn : std::views::reverse(Turns())) {
        if (turn->TurnType == GAME_OVER || (turn->TurnType == PLAY && turn->Words.empty())) continue;
        if (turn->CurrentPlayer() != CurrentPlayer::SELF || turn->TurnType == PLAY || turn->TurnType == PASS || turn->TurnType == SWAP) break;
        if (turn->BoostType == type) return turn;
    }
    return nullptr;
}

Ref<LexaroTurnData> LexaroTurnService::GetCelebrationTurnType(CelebrationTurnType type) const {
    Ref<LexaroTurnData> found;
    int best = type == CelebrationTurnType::BEST_WORD ? bestWordQualifier : longestWordQualifier;
    for (auto& turn : Turns()) {
        switch (type) {
        case CelebrationTurnType::BEST_WORD:  // the last of the best
            if (turn->TurnScore < best) continue;
            best = turn->TurnScore;
            break;
        case CelebrationTurnType::LONGEST_WORD:  // the first of the longest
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
    auto current = std::ranges::find_if(players, [&](auto& player) { return player->UserId == currentUserId; });
    if (current != players.end()) {
        std::ranges::rotate(players, current + 1);
        auto next = std::ranges::find_if(players, [](auto& player) { return !player->HasLeft(); });
        if (next != players.end()) return *next;
    }
    Log().WithDimension("user_id", currentUserId).Error("couldnt retrieve next available user from userId");
    return nullptr;
}

// ---- What the board has shown ----

bool LexaroTurnService::HasGame(const Text& gameId) const { return PlayerPrefsProxy::HasKey(gameId); }

void LexaroTurnService::SaveTurn(const Text& gameId, const Text& opponentTurnsShown) { PlayerPrefsProxy::PutString(gameId, opponentTurnsShown); }

int LexaroTurnService::GetTurnIndex(const Text& gameId) const {
    return HasGame(gameId) ? ParseNumber<int>(PlayerPrefsProxy::GetString(gameId)).value_or(0) : -1;
}

// The board may have been left before it showed what the player then saw elsewhere.
void LexaroTurnService::ValidateSavedTurn(const Text& gameId, int opponentUserId) {
    int shown = GetTurnIndex(gameId);
    auto game = GameDetailDto();
    if (shown < 0 || !game) return;
    int made = int(std::ranges::count_if(Turns(), [](auto& turn) {
        return turn->CurrentPlayer() == CurrentPlayer::OPPONENT && turn->TurnType != TurnType::BOOST && turn->TurnType != TurnType::GAME_OVER;
    }));
    auto actions = ActionsOf(*game);
    bool othersFollowed = actions.size() > 1 && actions.back()->UserId != opponentUserId;
    if (shown < made - 1 || othersFollowed) SaveTurn(gameId, Concat(made));
}

void LexaroTurnService::SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) {
    auto turn = std::ranges::find_if(Turns(), [&](auto& turn) { return turn->ActionId == actionId; });
    PlayerPrefsProxy::PutInt(LastSeenKey(*game), turn == Turns().end() ? -1 : int(turn - Turns().begin()));
    PlayerPrefsProxy::Save();
}

int LexaroTurnService::GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) {
    int seen = PlayerPrefsProxy::GetInt(LastSeenKey(*game));
    auto own = Newest([](auto& turn) { return turn.CurrentPlayer() == CurrentPlayer::SELF; });
    int last = int(std::ranges::find(Turns(), own) - Turns().begin());
    if (!own || last <= std::max(seen, 0)) return seen;
    PlayerPrefsProxy::PutInt(LastSeenKey(*game), last);
    PlayerPrefsProxy::Save();
    return last;
}

bool LexaroTurnService::CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const {
    if (_livePvp->IsNavigatingToBoard() || _livePvp->IsSearchingForMatch()) return false;
    if (game->IsGameOver() || HasGame(game->GameId) || !ModeOf(game->GameMode).IsPersistentPvP) return false;
    return std::ranges::none_of(ActionsOf(*game), [own = OwnUserId()](auto& action) { return action->UserId == own && action.template Is<CompleteTurnActionBase>(); });
}

bool LexaroTurnService::IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const {
    return ModeOf(game->GameMode).IsPersistentPvP && !game->Players.empty() && game->Players.front()->UserId == OwnUserId();
}

}
