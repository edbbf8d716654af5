// Gauntlets, arenas and duels.
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/core/api/game_modes.h"
#include "match/core/player_data.h"
#include "metagame/api/local_inventory_event.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/gauntlet_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"

namespace Lexaro {

using enum BoardManagerStates;
using namespace BoardTiming;

// ---- From board to board ----

GauntletBoards::GauntletBoards(BoardManager& manager) : BoardFlow(manager) {
    // In modes that keep one board, nothing is registered and these events have no effect.
    if (!ModeOf(manager.Game->GameMode()).ChangesBoards) return;
    _connections += DomainEvents::RegisterDomainEventHandler<GauntletTurnEvent>([this](auto&) { _manager.StartInState(AwaitNextBoard()); });
    _connections += DomainEvents::RegisterDomainEventHandler<GauntletTransitionStartEvent>([this](auto&) {
        _isInTransition = true;
        _manager.Board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::GAUNTLET_OFF_TRANSITION);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GauntletTransitionFinishedEvent>([this](auto&) { OnTransitionFinished(); });
    _connections += DomainEvents::RegisterDomainEventHandler<GauntletRoundOverTransitionFinishedEvent>([this](auto&) { Win(); });
}

// A reset ends this wait.
Routine GauntletBoards::AwaitNextBoard() {
    _manager.SetBusy(true);
    // The event that starts a transition may be raised later in the same frame as the turn.
    // Waiting one frame lets it set _isInTransition before the flag is tested.
    co_await NextFrame();
    if (_isInTransition) co_await Until([this] { return _isWon; }, TransitionLimit);
    // The wait may have ended at its time limit. Clearing the flag keeps AwaitWin from waiting for
    // the same transition again.
    _isInTransition = false;
    if (_manager.Board.IsGameOver()) _manager.Reenter(READY_SELF_PLAYER);  // the last board stays, and the round ends
    else _manager.Sync.Reset(false);
}

void GauntletBoards::OnTransitionFinished() {
    _isInTransition = false;
    _manager.Board.Tiles.UpdateTileAnimationState(TileLayer::RACK, TileAnimationType::NEW_TILE);
    // In another state the busy mark isn't this method's to remove. In READY_SELF_PLAYER it takes
    // back the mark that AwaitNextBoard set.
    if (!_manager.IsIn(READY_SELF_PLAYER)) return;
    _manager.SetBusy(false);
    _manager.Sync.ShowTurnMessage();
}

void GauntletBoards::Win() {
    // Both the end of the transition and AwaitWin come here; the exchange lets just the first of
    // them report the win.
    if (!std::exchange(_isWon, true)) Service<IGauntletService>()->WonGame();
}

// The boards that were not needed are counted as a bonus first.
Routine GauntletBoards::AwaitWin() {
    // If the transition doesn't report its end within TransitionLimit, the win is reported anyway
    // and the summary isn't held up.
    if (_isInTransition) co_await Until([this] { return _isWon; }, TransitionLimit);
    Win();
}

// ---- Waiting for the server ----

namespace {

// Counts the refreshes, not the searches: Arena looks for the room at tries 0, 1, 2 and 3, with a
// refresh after each of the first three, and then gives up.
constexpr int MAX_REFRESH_FOR_SUMMARY_RETRIES = 3;

// A callback that only notes that it was called.
struct Answered {
    // Copies share this flag, so the copy given to a service and the one that is waited on agree.
    // An answer that comes after the waiting routine has ended still has a valid place to write
    // to.
    std::shared_ptr<bool> flag = std::make_shared<bool>();
    void operator()(auto&&...) const { *flag = true; }
};

}

// Takes shared ownership of the flag for as long as it waits. It also returns when the loading
// screen is ended elsewhere, so the flag may still be false afterwards.
Routine ModeSummaries::BehindLoadingScreen(std::shared_ptr<bool> answered) {
    if (*answered) co_return;
    Service<ILoadingScreenService> loading;
    loading->StartLoading(&_manager, [] {});
    co_await Until([&] { return *answered || !loading->IsLoading(&_manager); });
    loading->StopLoading(&_manager);
}

Routine ModeSummaries::AwaitResults() {
    Service<IGameDataService> games;
    Answered seen;
    games->TryPostPendingGameActions(_manager.Board.GameId());
    games->OnGameResultsShown(_manager.Board.GameId(), seen);
    // Without a connection the summary follows at once, without waiting for an answer.
    if (NetworkHealthHelper::IsInternetReachable()) co_await BehindLoadingScreen(seen.flag);
}

static Routine OnceAlone(Action<> call) {
    co_await PopupsGone();
    call();
}

// ---- The summaries ----

Routine ModeSummaries::Duel() {
    Answered seen;
    Service<IGameDataService>()->OnGameResultsShown(_manager.Board.GameId(), seen);
    // A duel waits without a loading screen and for no longer than ResultsLimit. Its summary is
    // shown even if no answer has come by then.
    if (!*seen.flag) co_await Until([seen] { return *seen.flag; }, ResultsLimit);
    _manager.Exit.ShowDuelsSummary();
}

Routine ModeSummaries::Arena() {
    Service<ILexaroArenaService> arenas;
    auto parcel = _manager.Game->SitNGoDataParcel;
    // Without a parcel the loop is skipped and the player goes straight to the arena lobby, as
    // after the last failed try.
    for (int tries = 0; parcel; ++tries) {
        co_await AwaitResults();
        Answered refreshed;
        if (auto room = arenas->GetRoomByID(parcel->RoomId)) {
            // Read before the score is refreshed, so the summary learns whether there was a
            // connection when the request was sent.
            bool isOnline = NetworkHealthHelper::IsInternetReachable();
            arenas->RefreshScore(room, refreshed);
            co_await BehindLoadingScreen(refreshed.flag);
            co_return ShowArena(room, isOnline);
        }
        Log::Warn("Couldn't find the room of a game in the arenas", {{"room_id", parcel->RoomId}, {"tries", tries + 1}});
        if (tries == MAX_REFRESH_FOR_SUMMARY_RETRIES) break;
        // The room may be missing because the list on this device is old, so the list is fetched
        // again before the next search.
        arenas->Refresh(refreshed);
        co_await BehindLoadingScreen(refreshed.flag);
    }
    _manager.Exit.Leave(NavigationViews::LOBBY_ARENA, "LEXARO");
}

void ModeSummaries::ShowArena(const Ref<LexaroArenaModel>& room, bool isOnline) {
    // Comes before the test for a score of zero, because counted rewards have to be taken back
    // even if no summary opens.
    CheckStarRewardsShouldBeReverted();
    auto close = _manager.Guard([this, id = _manager.Game->SitNGoDataParcel->RoomId] { _manager.Exit.Leave(NavigationViews::LOBBY_ARENA, id); });
    if (_manager.GameService->Self()->Score == 0) return close();
    Service<ILexaroArenaService> arenas;
    // The last callback doesn't close directly: OnceAlone first waits until no popup is left.
    arenas->OpenSummary({_manager.Board.Rules().Game, room, isOnline, close, [arenas, room](Action<bool> bought) { arenas->Purchase(room, bought); },
                         _manager.Guard([this, close] { _manager.StartInState(OnceAlone(close)); })});
}

// They were counted on this device as they were reached; the summary hands them out.
void ModeSummaries::CheckStarRewardsShouldBeReverted() {
    int ends = 0;
    LocalInventoryEvent taken;
    for (auto& action : _manager.Board.Rules().Classic->Actions) {
        // Each end adds 1 and each extension takes 1 away. End, extension, end gives 1, so the
        // round is over; end, extension gives 0, so it is still being played and nothing is taken
        // back.
        ends += action.Is<GameOverAction>() - action.Is<ExtendGameAction>();
        auto reached = action.As<ThresholdRewardAction>();
        if (!reached) continue;
        for (auto& line : reached->Rewards) {
            auto& key = line->CommodityKey;
            // Rewards of other kinds stay as they were counted.
            if (key == "Stars" || key == "LexaroTrophies" || key == "Gems") taken.Debits.push_back({key, line->Quantity});
        }
    }
    if (ends > 0 && !taken.Debits.empty()) DomainEvents::Raise(taken);
}

Routine ModeSummaries::Gauntlet() {
    auto game = _manager.Board.Rules().Game;
    // A win has to be reported before the results are awaited and the summary opened. Other
    // reasons for the end have no winning transition to wait for.
    if (game->GameOverReason == GameOverReason::TARGET_SCORE_REACHED) co_await _manager.Gauntlet.AwaitWin();
    co_await AwaitResults();
    auto target = GetParcel<TargetScoreDataParcel>(game->Data);
    // If the summary couldn't be opened, nothing else would lead the player off the board.
    auto orLeave = _manager.Guard([this](bool opened) {
        if (!opened) _manager.Exit.NavigateHome();
    });
    // A game without target data is shown with a target of 0.
    Service<IGauntletService>()->OpenMatchSummary(game->GameOverReason, game->Players.front()->Score, target ? target->TargetScore : 0, orLeave);
    GauntletGameFinalizedEvent::Raise(game->GameOverReason);
}

}
