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

static const CacheKey gamesKey("HxGamesService_Games", 2);

// A game leaves the list when it was declined, when it was given up before the first turn, or when the player
// has seen its result.
static bool BelongsInList(const Ref<GameDetailDto>& game) {
    if (!game) return false;
    if (!GameModeExtensions::IsListedWhenOver(game->GameMode)) return !game->IsGameOver();
    if (game->Status == GameStatus::Rejected) return false;
    auto rules = GetParcel<GameRulesDataParcel>(game->Data);
    if (!rules) return true;
    if (game->Status == GameStatus::Resigned && rules->TurnCount() == 0) return false;
    int own = OwnUserId();
    bool declined = std::ranges::any_of(rules->Actions, [&](auto& action) {
        return action->UserId == own && action.template Is<PlayerLeaveByRejectAction>();
    });
    bool seen = std::ranges::any_of(
        rules->Players, [&](auto& player) { return player->UserId == own && player->SeenGameResults; });
    return !declined && !seen;
}

bool IGameDataService::HasAnyActivePvPGame() const {
    return std::ranges::any_of(Games(), [own = OwnUserId()](auto& game) {
        return !game->IsGameOver() && game->CurrentPlayerId == own &&
            GameModeExtensions::IsPersistentPvP(game->GameMode);
    });
}

// ---- Starting ----

GameDataService::GameDataService() : _moves([this](const auto&... settled) { OnMovesSettled(settled...); }) {}

void GameDataService::Init() {
    // A restart of the client has dropped all requests.
    _fetching.Clear();
    _overtaken.Clear();
    _isListOvertaken = false;
    _nudges.Clear();
    _refreshTimeout.Dispose();
    _moves.Load(OwnUserId());
    OnInitCallback = Measured("GameDataService.LoadCache", std::move(OnInitCallback));
    _cache->GetAsync<GameList>(gamesKey, [self = Weak(this)](const GameList& games) {
        if (!self) return;
        self->_games.clear();
        std::ranges::copy_if(games, std::back_inserter(self->_games), &BelongsInList);
        for (auto& game : self->_moves.Games()) self->PutOwn(game);
        self->Listen();
        self->ResumeNudges();
        const auto onInit = std::exchange(self->OnInitCallback, nullptr);
        onInit();
    });
}

void GameDataService::Listen() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<GameUpdateDomainEvent>([this](auto& event) {
        GetGameFromServer(event.GameId, /*callback=*/nullptr, /*fromGameUpdate=*/true);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (!event.IsPaused) Refresh();
    });
    auto refreshAnew = [this](auto&) {
        _isListOvertaken = bool(_refreshTimeout);
        Refresh();
    };
    _connections += DomainEvents::RegisterDomainEventHandler<NewsMissedEvent>(refreshAnew);
    // The clocks of the games have moved with the server's date.
    _connections += DomainEvents::RegisterDomainEventHandler<ServerDateMovedEvent>(refreshAnew);
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([this](auto&) { ClearGames(); });
    _connections += DomainEvents::RegisterDomainEventHandler<RefreshCacheEvent>([this](auto&) {
        ClearGames();
        Save();
        Refresh();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
        [this](auto& event) { _moves.Load(event.User->Id); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) {
        _moves.Forget();
        _nudges.Clear();
        KeepNudges();
        ClearGames();
    });
}

// ---- The list ----

void GameDataService::AddOrUpdateGame(Ref<GameDetailDto> game) {
    _ownRecords.Remove(game->GameId);
    Put(std::move(game));
}

void GameDataService::PutOwn(Ref<GameDetailDto> game) {
    _ownRecords.Add(game->GameId);
    Put(std::move(game));
}

void GameDataService::Put(Ref<GameDetailDto> game) {
    auto listed = std::ranges::find(_games, game->GameId, [](auto& other) { return other->GameId; });
    if (listed != _games.end()) {
        *listed = std::move(game);
    } else {
        _games.push_back(std::move(game));
        EventCardClearEvent::Raise();
    }
}

void GameDataService::RemoveGame(const Text& gameId) {
    const auto removed = std::erase_if(_games, [id = gameId](auto& game) { return game->GameId == id; });
    if (removed > 0) GameRemovedEvent::Raise(gameId);
}

// Takes a finished game off the list. If it is open on the board, the board still gets its last record.
void GameDataService::Drop(const Ref<GameDetailDto>& game) {
    if (auto match = Service<ILexaroGameService>()->Match(); match && match->Data->GameId() == game->GameId) {
        match->Take(game);
    }
    RemoveGame(game->GameId);
}

void GameDataService::ClearGames() {
    for (auto& game : std::exchange(_games, {})) GameRemovedEvent::Raise(game->GameId);
}

void GameDataService::ClearGamesByGameMode(GameMode mode) {
    for (auto& game : GetGamesForGameMode(mode, false)) RemoveGame(game->GameId);
    Save();
}

void GameDataService::Save() {
    _cache->Set(gamesKey, FromServer());
    GameCacheUpdatedEvent::Raise();
}

GameDataService::GameList GameDataService::FromServer() const {
    GameList games;
    std::ranges::copy_if(
        _games, std::back_inserter(games), [&](auto& game) { return !_ownRecords.Contains(game->GameId); });
    return games;
}

// Whether the list should take this record from the server. It shouldn't while the player's moves in the game
// are on their way, because the listed record has them already. Nor should it take an older version, since
// answers may arrive out of order.
bool GameDataService::IsNews(const GameDetailDto& game) const {
    if (_ownRecords.Contains(game.GameId)) return !_moves.Has(game.GameId);
    auto listed = GetGameById(game.GameId);
    return !listed || listed->Version <= game.Version;
}

static void RaiseUpdated(const IGameDataService::GameList& games) {
    if (games.empty()) return;
    GamesUpdatedEvent event;
    OrderedSet<int> opponents;
    for (auto& game : games) {
        event.GameIds.push_back(game->GameId);
        for (auto& player : game->Players) {
            if (player->UserId > 0 && player->UserId != OwnUserId()) opponents.Add(player->UserId);
        }
    }
    event.GameDtos = games;
    event.Opponents.assign(opponents.begin(), opponents.end());
    DomainEvents::Raise(event);
}

// If prizes are paid at the end of a match, fetches the inventory after one has ended.
static void TakePrizes(const IGameDataService::GameList& games) {
    if (!Settings::MatchPrizesAtItsEnd()) return;
    const bool hasAnyEnded = std::ranges::any_of(games, [](auto& game) { return game->IsGameOver(); });
    if (hasAnyEnded) Service<ILexaroProfileService>()->RefreshInventory();
}

// ---- All games ----

void GameDataService::Refresh() {
    _moves.PostAll();
    if (_refreshTimeout) return;
    auto request = Make<LexaroGameListRequest>();
    for (auto& game : FromServer()) request->ExistingGames.Set(game->GameId, game->Version);
    request->LastDateTime = DateTime::Min();
    constexpr double timeoutSeconds = 5;  // after that, Refresh asks again
    _refreshTimeout = TickerTimeout(timeoutSeconds, [] {});
    _requests->SendNetworkRequest(
        Api::ListGames(request).At(NetworkRequestPriority::Alone), [self = Weak(this)](const auto& answer) {
            if (!self) return;
            self->_refreshTimeout.Dispose();
            if (answer->IsSuccess && answer->Data) self->OnList(*answer->Data);
            GamesListUpdatedEvent::Raise();
            if (std::exchange(self->_isListOvertaken, false)) self->Refresh();
        });
}

void GameDataService::OnList(const HarbixGamesListResponse& answer) {
    for (auto& gameId : answer.RemovedGameIds) {
        if (!_moves.Has(gameId)) RemoveGame(gameId);
    }
    GameList news, gone, others;
    for (auto& game : answer.Games) {
        if (!game || !IsNews(*game)) continue;
        if (BelongsInList(game)) {
            news.push_back(game);
        } else if (GetGameById(game->GameId)) {
            gone.push_back(game);
        } else {
            others.push_back(game);
        }
    }
    for (auto& game : news) AddOrUpdateGame(game);
    for (auto& game : gone) Drop(game);
    // The server would send these with every list until their results count as seen.
    for (auto& game : others) OnGameResultsShown(game->GameId, nullptr);
    GameList changedGames = gone;
    changedGames.insert(changedGames.end(), news.begin(), news.end());
    TakePrizes(changedGames);
    Save();
    RaiseUpdated(news);
}

// ---- One game ----

void GameDataService::GetGameFromServer(const Text& gameId, GameAnswer callback, bool fromGameUpdate) {
    if (!_network->HasNetworkConnectivity()) {
        auto listed = GetGameById(gameId);
        if (!listed || !GameModeExtensions::IsPlayedOffline(listed->GameMode)) return;
        auto answer = Make<ResponseOf<GameDetailDto>>();
        answer->IsSuccess = false;
        answer->Data = listed;
        return callback(answer);
    }
    if (callback) _waiting[gameId].push_back(std::move(callback));
    const bool isUnderWay = _fetching.Contains(gameId) || _moves.IsPosting(gameId);
    if (fromGameUpdate && isUnderWay) _overtaken.Add(gameId);
    if (_moves.Has(gameId)) return _moves.Post(gameId);  // the answer to the moves contains the game
    Fetch(gameId, fromGameUpdate);
}

void GameDataService::Fetch(const Text& gameId, bool fromGameUpdate) {
    if (!_fetching.Add(gameId)) return;
    auto request = Api::GetGame(gameId);
    if (fromGameUpdate) request.AddParameter("fromGameUpdate", "true");
    _requests->SendNetworkRequest(std::move(request), [self = Weak(this), gameId](const Response& answer) {
        if (!self) return;
        self->_fetching.Remove(gameId);
        self->OnGame(gameId, answer);
    });
}

// After a failure, the callbacks go on waiting for the next answer that contains the game.
void GameDataService::OnGame(const Text& gameId, const Response& answer) {
    if (_overtaken.Remove(gameId)) Fetch(gameId, true);
    if (!answer->IsSuccess || !answer->Data) {
        Log().WithDimension("game_id", gameId).Error("GetGameFromServer failed");
        return;
    }
    auto& game = answer->Data;
    if (IsNews(*game)) {
        TakePrizes({game});
        if (BelongsInList(game)) {
            AddOrUpdateGame(game);
            Save();
            RaiseUpdated({game});
        } else if (GetGameById(gameId)) {
            Drop(game);
            Save();
        }
    }
    if (auto waiting = _waiting.extract(gameId)) {
        for (auto& callback : waiting.mapped()) callback(answer);
    }
}

}
