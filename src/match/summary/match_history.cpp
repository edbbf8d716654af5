/*
 * Keeps the list of the player's finished matches, shows it in a popup and opens a chosen match
 * again. The service asks the server only for changes, merges them into _history and raises
 * MatchHistoryEvent, from which the list view fills its rows. A tap on a row goes back to the
 * service, which fetches the whole match behind a loading screen and then either opens its board
 * or shows a toast. The registration functions at the end connect the service, the popup and the
 * lobby card that leads to it.
 */
#include "match/summary/match_history.h"

#include "app/games/api/start_match.h"
#include "app/games/cards/game_card_kinds.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/popups/api/toasts.h"
#include "engine/parts.h"
#include "framework/assets/api/localization_service.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_config.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "match/summary/summary_builder.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/game_queries.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/records/profile.h"

namespace Lexaro {

using MatchState = MatchHistoryItemModel::MatchState;

// Tells the result from the player's side. A status other than Resigned and Won gives DRAW,
// Expired included; the item's IsExpired tells that case apart.
static MatchState StateOf(const GameSummaryDto& game, int myId) {
    // Has to come before the next test, which would make a win or a loss of a resigned game
    // without a winner.
    if (game.Status == GameStatus::Resigned && game.WinningPlayerId == 0) return MatchState::CANCELLED;
    if (game.Status == GameStatus::Resigned) {
        return game.ResigningPlayerId == myId ? MatchState::LOSS : MatchState::WIN;
    }
    if (game.Status == GameStatus::Won) {
        return game.WinningPlayerId == myId ? MatchState::WIN : MatchState::LOSS;
    }
    return MatchState::DRAW;
}

// The game must have exactly two players, one of them `myId`, because both are read without a
// check; Matches() sorts out the others. A game without a last turn is dated with the server's
// present time.
MatchHistoryItemModel::MatchHistoryItemModel(const GameSummaryDto& game, int myId)
    : GameId(game.GameId),
      MatchGameMode(game.GameMode),
      Date(game.LastTurnDate.value_or(Clock::Instance()->ServerTime())),
      State(StateOf(game, myId)),
      IsExpired(game.Status == GameStatus::Expired),
      MyScore(game.Player(myId)->Score) {
    // If the player's own entry is at index 0, the opponent is at 1; otherwise the opponent is at
    // 0.
    const size_t opponentIndex = game.Players[0]->UserId == myId ? 1 : 0;
    auto& opponent = *game.Players[opponentIndex];
    OpponentID = opponent.UserId;
    OpponentScore = opponent.Score;
}

// ---- The service ----

void MatchHistoryService::Init() {
    // Only marks the cache. The new list is loaded when it is next asked for, for example when the
    // list view is enabled.
    auto markOutdated = [this](auto&) { ServiceCache().SetDirty(); };
    _connections += DomainEvents::RegisterDomainEventHandler<GameCompletedDomainEvent>(markOutdated);
    // A match that ends without a summary is only removed from the list.
    _connections += DomainEvents::RegisterDomainEventHandler<GameRemovedEvent>(markOutdated);
    // With the history gone, the next request names no known games, and MergeHistory starts from
    // an empty list.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([this](auto&) { _history = nullptr; });
    ServiceCache().StaleCacheTimeSpan = TimeSpan::FromHours(1);
    ServiceCache().ExpiredCacheTimeSpan = TimeSpan::FromDays(1);
}

Ref<IDiskCacheProxy> MatchHistoryService::MakeCacheProxy() {
    return Make<DiskCacheProxy<HarbixGameHistory>>(
        CacheKey("MatchHistoryService.Refresh", 2), [this](NetworkRequestPriority) {
            auto request = Make<LexaroGameListRequest>();
            request->LastDateTime = DateTime::Min();
            // The server refuses requests of more than a megabyte, which has room for 24,000 matches. It
            // sends those again that the request doesn't name.
            static constexpr size_t MaxKnownGames = 20'000;
            // Names the known games with their versions, so that the answer can be limited to what
            // has changed. MergeHistory appends what it receives, so with 20,500 games the 500 at
            // the end go unnamed. They come again, but replace their old entries and make no
            // duplicates.
            if (_history) {
                for (auto& game : _history->Games | std::views::take(MaxKnownGames)) {
                    request->ExistingGames.Set(game->GameId, game->Version);
                }
            }
            return Api::ListGameHistory(request);
        });
}

// Needs no callback, since OnLoad announces the result to the views through MatchHistoryEvent.
void MatchHistoryService::RefreshMatchHistoryGames() {
    ServiceCache().GetOrCreateAsync(
        /*done=*/nullptr, /*lazyLoadOnCache=*/false, NetworkRequestPriority::Low);
}

// Merges a successful answer and then raises the event in both cases. After a failure _history
// stays as it was, so the event still carries the matches known so far, together with the failed
// flag.
void MatchHistoryService::OnLoad(const HarbixResponse<Ref<HarbixGameHistory>>& response,
    Harbix::ServiceCache<HarbixGameHistory>::Store store) {
    const bool failed = !response.IsSuccess() || !response.Data;
    if (failed) {
        Log::Info("Game History Requested - failed");
    } else {
        MergeHistory(*response.Data);
    }
    // Stores the merged history, not just the changes from this answer. The cache gets a copy of
    // its own because MergeHistory alters _history in place.
    if (store) store(failed ? nullptr : DeepCopy(_history));
    MatchHistoryEvent::Raise(Matches(), failed);
}

// Brings the history up to date by id. If it holds A and B, and the changes contain a newer A and
// name B as removed, only the newer A is left.
void MatchHistoryService::MergeHistory(const HarbixGameHistory& changes) {
    std::set<Text> replacedIds(changes.RemovedGameIds.begin(), changes.RemovedGameIds.end());
    for (auto& game : changes.Games) replacedIds.insert(game->GameId);
    if (!_history) _history = Make<HarbixGameHistory>();
    // Old entries must go before the new ones are added, as both have the same ids and the new
    // ones would be erased too.
    std::erase_if(_history->Games, [&](auto& game) { return replacedIds.contains(game->GameId); });
    _history->Games.insert(_history->Games.end(), changes.Games.begin(), changes.Games.end());
    _history->LastRefresh = changes.LastRefresh;
}

// Builds new items from the history at each call, leaving out what the list can't or shouldn't
// show. Without a history the result is empty.
std::vector<Ref<MatchHistoryItemModel>> MatchHistoryService::Matches() const {
    std::vector<Ref<MatchHistoryItemModel>> matches;
    if (!_history) return matches;
    const bool onlyClassic = Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    for (auto& game : _history->Games) {
        if (game->Status == GameStatus::Rejected) continue;  // never played
        // The item's constructor relies on this check: it reads the player's own entry and one
        // opponent.
        if (game->Players.size() != 2 || !game->Player(OwnUserId())) continue;
        if (onlyClassic && !GameModeExtensions::IsStreamline(game->GameMode)) continue;
        matches.push_back(Make<MatchHistoryItemModel>(*game, OwnUserId()));
    }
    return matches;
}

// ---- Opening a finished match ----

static void ShowToast(const LocalizableString& title, const LocalizableString& message) {
    auto toast = Make<LexaroToastModel>();
    toast->ToastType = ToastType::Notification;
    toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
    toast->RefId = "PastGame";
    toast->Title = title;
    toast->Message = message;
    Service<IToastService>()->ShowToast(toast);
}

static void ShowUnavailable() {
    ShowToast("MATCHHISTORY_UNAVAILABLE_TITLE"_text, "MATCHHISTORY_UNAVAILABLE"_text);
}

// `game` is null if the server couldn't send the match.
static void OpenFinishedMatch(const Ref<GameDetailDto>& game) {
    if (!game) return ShowUnavailable();
    Service<IGameDataService> games;
    // There is no board to show for a duel, and nothing on the board of a match that was given up at once.
    const bool hasBoard = games->GetGameById(game->GameId) != nullptr;
    // Neither a board nor a summary will open for this match, so its results are reported as shown
    // here, before the toast explains why.
    if (!hasBoard || !IGameDataService::ShouldShowMatchSummary(*game)) {
        games->OnGameResultsShown(game->GameId);
        return ShowToast("MATCHHISTORY_RESULT_ONLY_TITLE"_text, "MATCHHISTORY_RESULT_ONLY"_text);
    }
    // Duels have already returned above for lack of a board, so classic data is expected from here
    // on.
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game->Data);
    for (auto& player : classic->Players) player->SeenGameResults = true;
    // Marks all turns as shown, so that the board doesn't replay them.
    Service<ILexaroTurnService>()->SaveTurn(game->GameId, Concat(classic->TurnCount()));
    Service<INavigationService>()->NavigateToGame(game);
}

// Fetches a match and opens it, unless the player gives up or 15 seconds pass first. One match at
// a time is waited for: _openingGameId names it, and a later call replaces it. The request itself
// isn't cancelled, so its answer has to find out whether it is still wanted.
void MatchHistoryService::OpenMatch(const Text& gameId) {
    static constexpr double MaxWaitSeconds = 15;
    Service<IGameDataService> games;
    // Must be read before the request, because the answer itself puts the match into the list.
    const bool wasListed = games->GetGameById(gameId) != nullptr;
    _openingGameId = gameId;
    _openingTimeout = TickerTimeout(MaxWaitSeconds, [this] {
        StopOpening();
        ShowUnavailable();
    });
    Service<ILoadingScreenService>()->StartLoading(this, {this, &MatchHistoryService::StopOpening});
    // The id alone doesn't show which request an answer belongs to. If the player opens a match,
    // stops and opens it again, the first answer has the right id but number 1, while
    // _openingCount is 2; it is ignored, and the second one opens the match.
    games->GetGameFromServer(gameId,
        [self = Weak(this), gameId, wasListed, number = ++_openingCount](
            const Ref<ResponseOf<GameDetailDto>>& answer) {
            if (!self) return;
            if (self->_openingGameId != gameId) {
                // The player has stopped waiting, or has chosen another match. The answer has put this match
                // into the list of games, where it doesn't belong.
                Service<IGameDataService> games;
                // A match that was in the list before the request is left there, since it didn't
                // get in through this answer.
                if (!wasListed && games->GetGameById(gameId)) games->OnGameResultsShown(gameId);
            } else if (number ==
                self->_openingCount) {  // otherwise, the player has opened it again meanwhile
                // Ends the timeout and the loading screen before the board or a toast appears, so
                // the "unavailable" toast can't follow later.
                self->StopOpening();
                OpenFinishedMatch(answer ? answer->Data : nullptr);
            }
        });
}

// Shared by the timeout, the loading screen and the answer. Clearing the id is what makes an
// answer that comes later count as unwanted.
void MatchHistoryService::StopOpening() {
    _openingGameId = nullptr;
    _openingTimeout.Dispose();
    Service<ILoadingScreenService>()->StopLoading(this);
}

// ---- The views ----

namespace {

// Holds all received matches in _matchHistory and shows the part that passes the filter in
// _matches. A change of filter therefore needs no new request.
class MatchHistoryListVM final : public ObservableBehaviour {
    enum class MatchHistoryFilter : int32_t { LEXARO = 0, DUELS = 1 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _matches, _filter, _toggleFilter, _showMatches, _showDuels, _isLoading, _emtpy, _failed);
    }
    void OnEnabled() override {
        _isLoading.Set(true);
        // Listens before it asks for the refresh, so that an event raised during that call isn't
        // missed.
        _historyConnection = DomainEvents::RegisterDomainEventHandler<MatchHistoryEvent>([this](auto& e) {
            // The newest match is on top. Of several with the same date, it is the one received last.
            _matchHistory.assign(e.Matches.rbegin(), e.Matches.rend());
            // The sort has to be stable to keep the reversed order among matches with the same
            // date.
            std::ranges::stable_sort(
                _matchHistory, [](auto& match, auto& other) { return match->CompareTo(*other) < 0; });
            // An error is shown only if there is nothing else to show; older matches stay visible
            // after a failed refresh. UpdateFilter reads _failed, so it has to be set before that
            // call.
            _failed.Set(e.Failed && e.Matches.empty());
            _isLoading.Set(false);
            UpdateFilter();
        });
        Service<MatchHistoryService>()->RefreshMatchHistoryGames();
    }
    void OnDisabled() override { _historyConnection = {}; }
    void ToggleFilter() {
        ChangeFilter(
            _filter == MatchHistoryFilter::LEXARO ? MatchHistoryFilter::DUELS : MatchHistoryFilter::LEXARO);
    }
    void ChangeFilter(MatchHistoryFilter filter) {
        if (filter == _filter) return;
        _filter.Set(filter);
        UpdateFilter();
    }
    bool PassesFilter(GameMode mode) const {
        return _filter == MatchHistoryFilter::DUELS ? GameModeExtensions::IsDuel(mode)
                                                    : GameModeExtensions::IsInHistory(mode);
    }
    void UpdateFilter() {
        _matches.Clear(false);
        for (auto& match : _matchHistory) {
            if (PassesFilter(match->MatchGameMode)) _matches.Add(match);
        }
        // Refers to the filtered list: a player who has only played duels sees the other filter as
        // empty. After a failure the error is shown instead.
        _emtpy.Set(!_matches.Any() && !_failed);
    }

    std::vector<Ref<MatchHistoryItemModel>> _matchHistory;  // sorted, and each match only once
    ObservableList<Ref<MatchHistoryItemModel>> _matches{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<MatchHistoryFilter> _filter;
    Observable<bool> _isLoading, _emtpy, _failed;
    Observable<Action<>> _toggleFilter{{this, &MatchHistoryListVM::ToggleFilter}};
    Observable<Action<>> _showMatches{[this] { ChangeFilter(MatchHistoryFilter::LEXARO); }};
    Observable<Action<>> _showDuels{[this] { ChangeFilter(MatchHistoryFilter::DUELS); }};
    Connection _historyConnection;
};

// One row of the list. The match data is there at once, while the opponent's profile may arrive
// later and is filled in by ShowOpponent.
class MatchHistoryItemVM final : public ViewModel<MatchHistoryItemModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _profile, _opponentsName, _playerSocialState, _lastPlayedDateArgs, _finalScore,
            _state, _isExpired, _gameMode, _rematchVisible, _startMatchData, _canOpen, _openMatch);
        ViewModel::Fields(binder);
    }
    // The rows appear one after the other.
    void OnStarted() override {
        // The fourth row, index 3, starts after 0.15 seconds. From index 8 on the delay stays at
        // 0.4 seconds, so rows far down don't keep the player waiting.
        const float delay = 0.05f * float(std::min(node->SiblingIndex(), 8));
        node->Add<Tweener>().Tween(0.27f, delay).SetEquation(EquationEnum::CubicEaseOut).ScaleFrom(0.9f);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& match = *Model();
        _lastPlayedDateArgs.Set(FormatShortDate(match.Date.ToLocalTime()));
        _finalScore.Set(Concat(match.MyScore, '-', match.OpponentScore));
        _state.Set(match.State);
        _isExpired.Set(match.IsExpired);
        // The mode for a rematch, which _startMatchData below takes over, so it must be set first.
        // Whether the row can be opened depends on the mode of the match itself.
        _gameMode.Set(RematchModeOf(match.MatchGameMode));
        _canOpen.Set(!GameModeExtensions::IsDuel(match.MatchGameMode));  // a duel has no board to show
        node->Get<TouchManager>()->isDisabled = !_canOpen;
        _startMatchData.Set(Make<StartMatchData>(
            StartMatchData{.StartContext = StartContext::RematchList, .GameMode = _gameMode}));

        // Placeholders until the opponent is known, so that a row given another match doesn't keep
        // the old name or rematch button. They are set before GetPlayer, or they would overwrite a
        // profile that is delivered at once.
        _opponentsName.Set("…");
        _rematchVisible.Set(false);
        // By the time the player arrives, the row may be gone or show another match; comparing the
        // ids keeps a wrong opponent out of it.
        _profile.Set(Service<ILexaroPlayerService>()->GetPlayer(
            match.OpponentID, [self = Weak(this)](Ref<LexaroPlayerModel> player) {
                if (self && player && self->Model() && self->Model()->OpponentID == player->UserId) {
                    self->ShowOpponent(*player);
                }
            }));
    }
    void ShowOpponent(const LexaroPlayerModel& opponent) {
        Service<IBotService> bots;
        _opponentsName.Set(opponent.DisplayName());
        _playerSocialState.Set(opponent.SocialState());
        // A practice bot can be challenged only while no bot game is active. With other opponents
        // the button is hidden if they have blocked the player or the rematch would be a duel.
        _rematchVisible.Set(bots->IsPracticeBot(opponent.UserId)
                ? !bots->IsAnyBotGameActive()
                : !opponent.HasBlockedMe && !GameModeExtensions::IsDuel(_gameMode));
    }
    void OpenMatch() {
        if (Model() && _canOpen) Service<MatchHistoryService>()->OpenMatch(Model()->GameId);
    }

    Observable<Ref<LexaroPlayerModel>> _profile;
    Observable<Text> _opponentsName, _lastPlayedDateArgs, _finalScore;
    Observable<PlayerSocialState> _playerSocialState{PlayerSocialState::OTHER_PLAYER};
    Observable<MatchState> _state;
    Observable<bool> _isExpired, _rematchVisible, _canOpen;
    Observable<GameMode> _gameMode;
    Observable<Ref<StartMatchData>> _startMatchData;
    Observable<Action<>> _openMatch{{this, &MatchHistoryItemVM::OpenMatch}};
};

// Decides whether the lobby offers the history card. Missing statistics count as no finished game.
bool HasFinishedAGame() {
    auto stats = Service<ILexaroProfileService>()->Self()->Stats;
    return stats && stats->UserStats.Get("GamesPlayed") != 0;
}

}

void RegisterMatchHistory() {
    REGISTER_PARTS(MatchHistoryListVM, MatchHistoryItemVM);
}

void RegisterMatchHistoryService() {
    // Registered under its own type, as the views in this file ask for MatchHistoryService
    // directly.
    CommonServiceFactory::Register<MatchHistoryService, MatchHistoryService>();
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_MATCH_HISTORY,
        [](auto&) { return Make<PopupConfig>("MatchHistoryPopupContent", "popups/matchhistory.ab"); });
    Service<GameCardKinds> kinds;
    kinds->AddSingleCardKind({.kind = GameCardTemplates::MATCH_HISTORY,
        .section = HomeLobbyCards::MATCHHISTORY,
        .isAvailable = HasFinishedAGame});
    // A tap on the card opens the popup that was added above under the same view name.
    kinds->AddHandler(GameCardTemplates::MATCH_HISTORY,
        [](auto&) { Service<INavigationService>()->Navigate(NavigationViews::POPUP_MATCH_HISTORY); });
}

}
