// The part of GameDataService that keeps the list of games in step with the server's.
#include "match/core/game_data_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/measured_step.h"
#include "framework/mvvm/server_clock.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/api/records/settings.h"
#include "match/core/game_data.h"
#include "match/core/open_match.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/pusher_service.h"
#include "platform/services/api/user_events.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/player_actions.h"

namespace Lexaro {

// Holds the player's games in memory and decides which records from disk, from waiting moves and
// from the server may enter that list. Init fills the list from the cache, lays the records of
// waiting moves over it and only then subscribes to events. After that, events and callers ask
// either for the whole list or for one game, and both kinds of answer are checked for age and for
// membership before the list is changed, saved and announced. Records that contain unconfirmed
// moves stay visible in the list, but are neither saved nor reported to the server as known.
static const CacheKey GamesKey("HxGamesService_Games", 2);

// A game leaves the list when it was declined, when it was given up before the first turn, or when the player
// has seen its result.
static bool BelongsInList(const Ref<GameDetailDto>& game) {
    if (!game) return false;
    // Games of such modes go as soon as they are over. In the other modes a finished game stays
    // until one of the checks below drops it.
    if (!GameModeExtensions::IsListedWhenOver(game->GameMode)) return !game->IsGameOver();
    if (game->Status == GameStatus::Rejected) return false;
    auto rules = GetParcel<GameRulesDataParcel>(game->Data);
    // Without the rules parcel, neither the turns nor the seen mark can be read, so the game
    // stays.
    if (!rules) return true;
    if (game->Status == GameStatus::Resigned && rules->TurnCount() == 0) return false;
    int ownId = OwnUserId();
    bool hasDeclined = std::ranges::any_of(rules->Actions, [&](auto& action) {
        return action->UserId == ownId && action.template Is<PlayerLeaveByRejectAction>();
    });
    bool hasSeenResult = std::ranges::any_of(
        rules->Players, [&](auto& player) { return player->UserId == ownId && player->SeenGameResults; });
    return !hasDeclined && !hasSeenResult;
}

// A game counts only while it is the player's own turn. One that waits for the opponent doesn't.
bool IGameDataService::HasAnyActivePvPGame() const {
    return std::ranges::any_of(Games(), [ownId = OwnUserId()](auto& game) {
        return !game->IsGameOver() && game->CurrentPlayerId == ownId &&
            GameModeExtensions::IsPersistentPvP(game->GameMode);
    });
}

// ---- Starting ----

GameDataService::GameDataService()
    : _pendingMoves([this](const auto&... settled) { OnMovesSettled(settled...); }) {}

void GameDataService::Init() {
    // A restart of the client has dropped all requests.
    _requestedGameIds.Clear();
    _outdatedGameIds.Clear();
    _isListOutdated = false;
    _pendingNudges.Clear();
    _refreshTimeout.Dispose();
    // Must come before the cache is read, because the callback below takes the records of the
    // waiting moves from here.
    _pendingMoves.Load(OwnUserId());
    OnInitCallback = Measured("GameDataService.LoadCache", std::move(OnInitCallback));
    _cache->GetAsync<GameList>(GamesKey, [self = Weak(this)](const GameList& games) {
        if (!self) return;
        self->_games.clear();
        // The filter runs again on what was saved, and also drops null entries, which the code
        // below would dereference.
        std::ranges::copy_if(games, std::back_inserter(self->_games), &BelongsInList);
        // These come after the cached games so that, where both have the same id, the record with
        // the player's moves wins.
        for (auto& game : self->_pendingMoves.Games()) self->AddUnconfirmedGame(game);
        self->SubscribeToEvents();
        self->ResendNudges();
        const auto onInit = std::exchange(self->OnInitCallback, nullptr);
        onInit();
    });
}

void GameDataService::SubscribeToEvents() {
    _connections.Clear();  // Init may have been called again before the disk answered
    _connections += DomainEvents::RegisterDomainEventHandler<GameUpdateDomainEvent>([this](auto& event) {
        GetGameFromServer(event.GameId, /*callback=*/nullptr, /*fromGameUpdate=*/true);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (!event.IsPaused) Refresh();
    });
    // Refresh does nothing more than post moves while a list is awaited, so the flag makes the
    // callback of that request ask once more. It has to be set before Refresh, which starts the
    // timeout itself: the other way round, every event would cause two requests.
    auto refreshAnew = [this](auto&) {
        _isListOutdated = bool(_refreshTimeout);
        Refresh();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>(refreshAnew);
    // The clocks of the games have moved with the server's date.
    _connections += DomainEvents::RegisterDomainEventHandler<ServerDateMovedEvent>(refreshAnew);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([this](auto&) { ClearGames(); });
    _connections += DomainEvents::RegisterDomainEventHandler<RefreshCacheEvent>([this](auto&) {
        ClearGames();
        // Saves the emptied list, so that a restart before the answer doesn't bring the old games
        // back from disk.
        SaveGames();
        Refresh();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
        [this](auto& event) { _pendingMoves.Load(event.User->Id); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) {
        _pendingMoves.Unload();
        _pendingNudges.Clear();
        SaveNudges();
        ClearGames();
    });
}

// ---- The list ----

void GameDataService::AddOrUpdateGame(Ref<GameDetailDto> game) {
    // From here on the record counts as the server's own, so it is saved and its version is
    // reported again.
    _unconfirmedGameIds.Remove(game->GameId);
    AddOrReplace(std::move(game));
}

void GameDataService::AddUnconfirmedGame(Ref<GameDetailDto> game) {
    _unconfirmedGameIds.Add(game->GameId);
    AddOrReplace(std::move(game));
}

void GameDataService::AddOrReplace(Ref<GameDetailDto> game) {
    auto listedGame = std::ranges::find(_games, game->GameId, [](auto& other) { return other->GameId; });
    if (listedGame != _games.end()) {
        *listedGame = std::move(game);
    } else {
        _games.push_back(std::move(game));
        // Raised only for a game that is new to the list, not when a record is replaced.
        EventCardClearEvent::Raise();
    }
}

void GameDataService::RemoveGame(const Text& gameId) {
    const auto removedCount = std::erase_if(_games, [id = gameId](auto& game) { return game->GameId == id; });
    if (removedCount > 0) GameRemovedEvent::Raise(gameId);
}

// Takes a finished game off the list. If it is open on the board, the board still gets its last record.
void GameDataService::RemoveFinishedGame(const Ref<GameDetailDto>& game) {
    if (auto match = Service<ILexaroGameService>()->Match(); match && match->Data->GameId() == game->GameId) {
        // Has to happen before the game is removed, so that the board has its final record when
        // GameRemovedEvent is raised.
        match->UpdateRecord(game);
    }
    RemoveGame(game->GameId);
}

void GameDataService::ClearGames() {
    // The list is emptied before the first event, so handlers find no games in it, and may add
    // some without disturbing this loop.
    for (auto& game : std::exchange(_games, {})) GameRemovedEvent::Raise(game->GameId);
}

void GameDataService::ClearGamesByGameMode(GameMode mode) {
    for (auto& game : GetGamesForGameMode(mode, false)) RemoveGame(game->GameId);
    SaveGames();
}

void GameDataService::SaveGames() {
    // Games with unconfirmed moves are left out. After a restart, Init gets them back from the
    // waiting moves.
    _cache->Set(GamesKey, ConfirmedGames());
    GameCacheUpdatedEvent::Raise();
}

GameDataService::GameList GameDataService::ConfirmedGames() const {
    GameList games;
    std::ranges::copy_if(_games, std::back_inserter(games),
        [&](auto& game) { return !_unconfirmedGameIds.Contains(game->GameId); });
    return games;
}

// Whether the list should take this record from the server. It shouldn't while the player's moves in the game
// are on their way, because the listed record has them already. Nor should it take an older version, since
// answers may arrive out of order.
bool GameDataService::IsNewerRecord(const GameDetailDto& game) const {
    // Versions aren't compared for such a game: once no moves are waiting, the next record from
    // the server replaces the local one.
    if (_unconfirmedGameIds.Contains(game.GameId)) return !_pendingMoves.HasMoves(game.GameId);
    auto listedGame = GetGameById(game.GameId);
    // An equal version is accepted too. If version 7 is listed, 7 and 8 are taken and 6 is
    // dropped.
    return !listedGame || listedGame->Version <= game.Version;
}

static void RaiseGamesUpdated(const IGameDataService::GameList& games) {
    if (games.empty()) return;
    GamesUpdatedEvent event;
    OrderedSet<int> opponents;
    for (auto& game : games) {
        event.GameIds.push_back(game->GameId);
        for (auto& player : game->Players) {
            // The set keeps an opponent from being named twice when several of the games are
            // against the same one.
            if (player->UserId > 0 && player->UserId != OwnUserId()) opponents.Add(player->UserId);
        }
    }
    event.GameDtos = games;
    event.Opponents.assign(opponents.begin(), opponents.end());
    DomainEvents::Raise(event);
}

// If prizes are paid at the end of a match, fetches the inventory after one has ended.
static void FetchPrizesOfFinishedGames(const IGameDataService::GameList& games) {
    if (!Settings::MatchPrizesAtItsEnd()) return;
    const bool hasAnyEnded = std::ranges::any_of(games, [](auto& game) { return game->IsGameOver(); });
    if (hasAnyEnded) Service<ILexaroProfileService>()->RefreshInventory();
}

// ---- All games ----

void GameDataService::Refresh() {
    // Stands before the check below, so waiting moves are posted even when no new list is
    // requested.
    _pendingMoves.PostAll();
    if (_refreshTimeout) return;
    auto request = Make<LexaroGameListRequest>();
    // An unconfirmed record isn't named here, because it differs from what the server has.
    for (auto& game : ConfirmedGames()) request->ExistingGames.Set(game->GameId, game->Version);
    request->LastDateTime = DateTime::Min();
    constexpr double timeoutSeconds = 5;  // after that, Refresh asks again
    // The timer has no action of its own; that it is running is what blocks further requests. With
    // no answer, a call after 3 seconds is ignored and one after 6 seconds sends a new request.
    _refreshTimeout = TickerTimeout(timeoutSeconds, [] {});
    _requests->SendNetworkRequest(
        Api::ListGames(request).At(NetworkRequestPriority::Alone), [self = Weak(this)](const auto& answer) {
            if (!self) return;
            // Must precede the repeated Refresh below, which would otherwise return at its check
            // of the timeout.
            self->_refreshTimeout.Dispose();
            if (answer->IsSuccess && answer->Data) self->OnList(*answer->Data);
            // Raised after a failure as well, so listeners learn that the attempt has ended.
            GamesListUpdatedEvent::Raise();
            if (std::exchange(self->_isListOutdated, false)) self->Refresh();
        });
}

void GameDataService::OnList(const HarbixGamesListResponse& answer) {
    for (auto& gameId : answer.RemovedGameIds) {
        // A game with waiting moves stays, even if the server no longer lists it.
        if (!_pendingMoves.HasMoves(gameId)) RemoveGame(gameId);
    }
    GameList updatedGames, finishedGames, unlistedGames;
    for (auto& game : answer.Games) {
        if (!game || !IsNewerRecord(*game)) continue;
        // The games are sorted into groups before any is applied, since the second test depends on
        // the list as it was.
        if (BelongsInList(game)) {
            updatedGames.push_back(game);
        } else if (GetGameById(game->GameId)) {
            finishedGames.push_back(game);
        } else {
            unlistedGames.push_back(game);
        }
    }
    for (auto& game : updatedGames) AddOrUpdateGame(game);
    for (auto& game : finishedGames) RemoveFinishedGame(game);
    // The server would send these with every list until their results count as seen.
    for (auto& game : unlistedGames) OnGameResultsShown(game->GameId, nullptr);
    GameList changedGames = finishedGames;
    // Updated games are included because some modes keep a finished game listed until its result
    // was seen.
    changedGames.insert(changedGames.end(), updatedGames.begin(), updatedGames.end());
    FetchPrizesOfFinishedGames(changedGames);
    SaveGames();
    RaiseGamesUpdated(updatedGames);
}

// ---- One game ----

void GameDataService::GetGameFromServer(const Text& gameId, GameAnswer callback, bool fromGameUpdate) {
    if (!_network->HasNetworkConnectivity()) {
        auto listedGame = GetGameById(gameId);
        if (!listedGame || !GameModeExtensions::IsPlayedOffline(listedGame->GameMode)) return;
        auto answer = Make<ResponseOf<GameDetailDto>>();
        // The answer is marked as failed although it carries the listed record, so a caller has to
        // look at Data as well.
        answer->IsSuccess = false;
        answer->Data = listedGame;
        return callback(answer);
    }
    // Callers that ask for the same game while a request is under way share its answer.
    if (callback) _callbacksByGame[gameId].push_back(std::move(callback));
    const bool isUnderWay = _requestedGameIds.Contains(gameId) || _pendingMoves.IsPosting(gameId);
    if (fromGameUpdate && isUnderWay) _outdatedGameIds.Add(gameId);
    if (_pendingMoves.HasMoves(gameId)) {
        return _pendingMoves.Post(gameId);  // the answer to the moves contains the game
    }
    FetchGame(gameId, fromGameUpdate);
}

void GameDataService::FetchGame(const Text& gameId, bool fromGameUpdate) {
    // Add fails if a request for this game is already under way. Its answer will serve the
    // callbacks queued meanwhile.
    if (!_requestedGameIds.Add(gameId)) return;
    auto request = Api::GetGame(gameId);
    if (fromGameUpdate) request.AddParameter("fromGameUpdate", "true");
    _requests->SendNetworkRequest(std::move(request), [self = Weak(this), gameId](const Response& answer) {
        if (!self) return;
        // Has to be cleared first, because OnGameReceived may fetch the game again, and FetchGame
        // would refuse while the id is still in the set.
        self->_requestedGameIds.Remove(gameId);
        self->OnGameReceived(gameId, answer);
    });
}

// After a failure, the callbacks go on waiting for the next answer that contains the game.
void GameDataService::OnGameReceived(const Text& gameId, const Response& answer) {
    // Stands before the check for failure, so a change reported during the request is fetched even
    // if this answer is useless.
    if (_outdatedGameIds.Remove(gameId)) FetchGame(gameId, true);
    if (!answer->IsSuccess || !answer->Data) {
        Log().WithDimension("game_id", gameId).Error("GetGameFromServer failed");
        return;
    }
    auto& game = answer->Data;
    // A record that is too old leaves the list alone, but the callbacks below still receive it.
    if (IsNewerRecord(*game)) {
        FetchPrizesOfFinishedGames({game});
        if (BelongsInList(game)) {
            AddOrUpdateGame(game);
            SaveGames();
            RaiseGamesUpdated({game});
        } else if (GetGameById(gameId)) {
            RemoveFinishedGame(game);
            SaveGames();
        }
    }
    // The callbacks are taken out of the map before they run. One that asks for the same game
    // again starts a new entry instead of changing the list being walked.
    if (auto callbacks = _callbacksByGame.extract(gameId)) {
        for (auto& callback : callbacks.mapped()) callback(answer);
    }
}

}
