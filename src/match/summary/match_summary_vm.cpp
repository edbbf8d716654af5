/*
 * Turns a MatchSummaryModel into observable values for the end-of-match screen, and turns button
 * presses into the registered callbacks. OnModelBind sets up the values and subscribes to events,
 * while OnModelUpdate refreshes names, tournament results and the mute state. The crown and the
 * celebration wait until the animator signals that the winner is revealed. Callbacks have to be
 * registered before a model is bound, because OnModelBind reads them to decide whether chat and
 * sharing are offered. The subscriptions last until OnModelUnBind.
 */
#include "match/summary/match_summary_vm.h"

#include "education/api/education_service.h"
#include "engine/parts.h"
#include "framework/assets/api/audio_service.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "match/summary/match_summary_animator.h"
#include "match/summary/summary_builder.h"
#include "match/summary/summary_panels.h"
#include "metagame/api/player_model.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/multiplayer_analytics.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

void MatchSummaryVM::Describe(PartFields& f) {
    PART_FIELDS(
        f, MatchSummaryVM, _matchSummaryPlayerVMs, _matchSummaryGameStatsSummary, _matchSummaryAnimator);
}

void MatchSummaryVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _winState, _outcome, _gameOverReason, _gameMode, _playersCount, _winnerUserName,
        _lastTilePlayerName, _endMatchResigningPlayerName, _isSelfPlayerWinner, _canRematch,
        _opponentHasAlreadyRematched, _canShare, _isTournament, _tournamentMatchResult,
        _tournamentMatchResultFinishState, _chatRoomId, _hasChat, _isChatMuted, _isPlayingLivePVP,
        _educationEnabled, _hasGameStats, _isInGameStats, _isCelebrating, _viewBoardActive,
        _onToggleViewBoard, _onClosePressed, _onRematchPressed, _onChatPressed, _onSharePressed,
        _onGameStatsPressed, _onLeaveGameStatsPressed, _onEducationPressed, _skipAnimation);
    ViewModel::Fields(binder);
}

// The actions don't depend on a model, so they are set once here and outlast a change of model.
// Their handlers read Model() at the moment of the press.
void MatchSummaryVM::OnCreated() {
    _onToggleViewBoard.Set({this, &MatchSummaryVM::OnToggleViewBoardState});
    _onClosePressed.Set({this, &MatchSummaryVM::CloseMatchSummary});
    _onRematchPressed.Set({this, &MatchSummaryVM::OnRematchPressed});
    _onChatPressed.Set({this, &MatchSummaryVM::OnChatPressed});
    _onSharePressed.Set({this, &MatchSummaryVM::OnSharePressed});
    _onGameStatsPressed.Set({this, &MatchSummaryVM::OnGameStatsPressed});
    _onLeaveGameStatsPressed.Set({this, &MatchSummaryVM::OnLeaveGameStatsPressed});
    _onEducationPressed.Set({this, &MatchSummaryVM::OnEducationPressed});
    _skipAnimation.Set({this, &MatchSummaryVM::OnSkipAnimation});
}

// ---- Showing the result ----

void MatchSummaryVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& summary = *Model();
    // This is the mode that RematchModeOf returns, which needn't be the mode just played. Code
    // that needs the latter reads Model()->GameMode, as OnEducationPressed does.
    _gameMode.Set(RematchModeOf(summary.GameMode));
    _winState.Set(summary.WinState);
    // Cancellation overrides the win state here only. A cancelled match whose WinState is WIN gets
    // 4 as its outcome, yet _winState stays WIN and _isSelfPlayerWinner becomes true, so
    // RevealWinner has to test IsCancelled again.
    _outcome.Set(summary.IsCancelled ? CANCELLED : int(summary.WinState));
    _isSelfPlayerWinner.Set(summary.WinState == MatchSummaryWinStates::WIN);
    _gameOverReason.Set(summary.GameOverReason);
    _playersCount.Set(int(summary.PlayerModels.size()));
    _isTournament.Set(summary.IsTournament());
    _canRematch.Set(summary.CanRematch);
    auto updateRematchState = [this](auto&...) {
        auto rematch = GetRematchOf(Model()->GameId);
        // The first player in a game is the one who has started it.
        _opponentHasAlreadyRematched.Set(rematch && rematch->Players.front()->UserId != OwnUserId());
    };
    // A rematch may already exist when the summary opens, so the state is worked out at once and
    // then again after each games update. The lambda takes any arguments so that it can serve both
    // calls.
    updateRematchState();
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>(updateRematchState);
    _canShare.Set(_callbacks.OnShare && summary.CanShareMatch());
    _chatRoomId.Set(summary.ChatRoomId);
    _hasChat.Set(_callbacks.OnChat && Service<IChatRoomLexaroService>()->HasRoom(summary.ChatRoomId));
    _educationEnabled.Set(Service<IEducationService>()->IsFeatureActive());
    // GameStatsModel is read only if there is no EducationStatsModel, and must not be null then.
    // One best word or a longest word is enough to offer the statistics.
    _hasGameStats.Set(summary.EducationStatsModel || !summary.GameStatsModel->BestWords.empty() ||
        summary.GameStatsModel->LongestWord);
    // These three describe the screen and not the match, so each binding resets them.
    _isInGameStats.Set(false);
    _isCelebrating.Set(false);
    _viewBoardActive.Set(ViewBoardStatus::DISABLED);

    Service<ILivePVPService> live;
    _isPlayingLivePVP.Set(live->IsConnected());
    _connections +=
        live->OnSessionStatusChanged.Connect([this, live] { _isPlayingLivePVP.Set(live->IsConnected()); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomUserMuteStateChanged>([this](auto& change) {
            if (Model()->GetPlayerModel(change.UserId)) ShowMuteState();
        });
    // isOffered keeps the value from the time of binding, so unblocking restores a rematch only
    // where there was one. If it was true, a block makes it false and an unblock true again; if it
    // was false, it stays false. The model is changed too, because DoRematch reads it there.
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>(
        [this, isOffered = summary.CanRematch](auto& change) {
            if (Model()->IsMultiplayer() || !Model()->GetPlayerModel(change.UserId)) return;
            Model()->CanRematch = isOffered && !change.IsBlocked;
            _canRematch.Set(Model()->CanRematch);
        });
    _connections += PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& back) {
        // Popups and the board handle the button themselves.
        if (Service<IPopupsService>()->IsPopupOpen() || _viewBoardActive == ViewBoardStatus::ENABLED) return;
        // Set only when the summary handles the press itself. After the early return above, the
        // event goes on to the other handlers.
        back.stopPropagation = true;
        OnBackButton();
    });

    _connections += _matchSummaryAnimator->OnWinnerRevealed.Connect([this] { RevealWinner(); });
    BindRows();
    _matchSummaryGameStatsSummary->Bind(summary.GameStatsModel);
    // The animator gets the model last, when the rows are bound and the handlers of
    // OnWinnerRevealed and OnTileCounted are connected, so that none of its signals is missed.
    _matchSummaryAnimator->SetMatchSummaryModel(Model());
}

// With more than two players, the highest score comes first, and players who have left come last.
void MatchSummaryVM::BindRows() {
    // A copy, so sorting the rows leaves the order in the model as it is.
    auto players = Model()->PlayerModels;
    if (Model()->IsMultiplayer()) {
        // Pairs are compared by eligibility first and score second, both descending. Scores of 280
        // and 310 from eligible players and 400 from one who isn't give the order 310, 280, 400.
        // Equal pairs keep the model's order.
        std::ranges::stable_sort(players, std::greater(),
            [](auto& player) { return std::pair(player->IsPlayerEligibleForRematch, player->FinalScore); });
    }
    std::vector<Weak<MatchSummaryPlayerVM>> rows;
    // Rows are filled from the front, and the rest are hidden and bound to null: with two players
    // and four rows, the last two are unused. RevealWinner relies on that null to skip them.
    for (auto& row : _matchSummaryPlayerVMs) {
        const bool isUsed = rows.size() < players.size();
        row->node->SetActive(isUsed);
        row->Bind(isUsed ? players[rows.size()] : nullptr);
        if (isUsed) rows.push_back(row);
    }
    // If no row belongs to CollectorUserId, the search returns rows.end() and no tiles are sent.
    auto collector =
        std::ranges::find(rows, Model()->CollectorUserId, [](auto& row) { return row->Model()->UserId; });
    for (auto& row : rows) {
        if (collector != rows.end()) row->SendTilesTo(**collector);
        _connections += row->Model()->OnChange([this] { ShowNames(); });
        row->ShowRack(Model()->ScoreAdjustmentMode != MatchSummaryScoreAdjustmentMode::NONE);
        // The row is captured by value because rows is a local vector, which is gone when the
        // animator counts tiles. Each signal sets the score that the player has reached at that
        // tile.
        _connections += _matchSummaryAnimator->OnTileCounted.Connect([this, row](int index) {
            row->SetScore(Model()->GetPlayerScoreAtTileIndex(*row->Model(), index));
        });
    }
}

void MatchSummaryVM::RevealWinner() {
    for (auto& row : _matchSummaryPlayerVMs) {
        // A rejected or cancelled match has no winner.
        if (row->Model() && Model()->WinState != MatchSummaryWinStates::UNKNOWN && !Model()->IsCancelled) {
            row->ShowCrown();
        }
    }
    // Other outcomes, including a cancelled match with WinState WIN, play the plain end sound.
    _isCelebrating.Set(_isSelfPlayerWinner && !Model()->IsCancelled);
    Service<IAudioService>()->PlayCachedSound(_isCelebrating ? "match_won" : "match_over");
}

void MatchSummaryVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    // Handlers call Model(), so they must not outlive the binding. Assigning an empty set drops
    // them all.
    _connections = {};
}

void MatchSummaryVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _tournamentMatchResult.Set(Model()->TournamentMatchResult);
    _tournamentMatchResultFinishState.Set(Model()->GetTournamentFinishState());
    ShowNames();
    ShowMuteState();
}

void MatchSummaryVM::ShowNames() {
    auto& summary = *Model();
    auto nameOf = [](const Ref<MatchSummaryPlayerModel>& player) {
        // An id that matches no player in the match gives an empty name.
        return player ? player->PlayerModel->DisplayName() : Text();
    };
    _winnerUserName.Set(nameOf(summary.GetPlayerModel(summary.WinnerUserId)));
    _lastTilePlayerName.Set(nameOf(summary.GetPlayerModel(summary.CollectorUserId)));
    // With exactly two players this is the second one in the model, whatever the reason for the
    // end of the game. With any other number it is empty.
    _endMatchResigningPlayerName.Set(
        nameOf(summary.PlayerModels.size() == 2 ? summary.PlayerModels[1] : nullptr));
}

void MatchSummaryVM::ShowMuteState() {
    _isChatMuted.Set(Service<IChatRoomLexaroService>()->IsSilenced(Model()->ChatRoomId));
}

// ---- The buttons ----

void MatchSummaryVM::OnBackButton() {
    // The first press leaves the statistics and a second one closes the summary.
    if (_isInGameStats) {
        OnLeaveGameStatsPressed();
    } else {
        CloseMatchSummary();
    }
}

void MatchSummaryVM::CloseMatchSummary() {
    if (_callbacks.OnCloseScreen) _callbacks.OnCloseScreen();
}

void MatchSummaryVM::ExitMatchSummary() {
    _matchSummaryAnimator->ExitMatchSummary();
}

void MatchSummaryVM::OnSkipAnimation() {
    _matchSummaryAnimator->SkipAnimationStep();
}

void MatchSummaryVM::OnRematchPressed() {
    // While the statistics are open, the buttons of the result do nothing. The chat, share and
    // board handlers keep the same rule.
    if (_isInGameStats) return;
    // The event tells a win from a loss by a bool, so other results are not tracked.
    if (_winState == MatchSummaryWinStates::WIN || _winState == MatchSummaryWinStates::LOSE) {
        MultiplayerAnalytics::TrackRematch(
            MultiplayerAnalytics::CurrentScreen(), _isSelfPlayerWinner, ScreenCategory());
    }
    Service<ILivePVPService> live;
    if (live->IsConnected()) {
        // In a live session the service gets DoRematch as a callback and decides when to run it.
        // Without a session it runs at once.
        live->TryRematch({this, &MatchSummaryVM::DoRematch});
    } else {
        DoRematch();
    }
}

void MatchSummaryVM::DoRematch() {
    // CanRematch is read here and not at the press, since a block can withdraw it in between. The
    // button then closes the summary.
    if (!Model()->CanRematch) {
        CloseMatchSummary();
    } else if (_callbacks.OnRematch) {
        _callbacks.OnRematch();
    }
}

void MatchSummaryVM::OnGameStatsPressed() {
    // Coaching statistics take precedence and open as a popup, so _isInGameStats stays false and
    // the buttons below keep working.
    if (auto coaching = Model()->EducationStatsModel) {
        return Service<IEducationService>()->OpenStatsPopup(coaching);
    }
    // ShowGameStats may refuse. The flag is set only after it agrees, or else the buttons would be
    // disabled with no statistics on the screen.
    if (_isInGameStats || !_matchSummaryAnimator->ShowGameStats()) return;
    _isInGameStats.Set(true);
    MultiplayerAnalytics::TrackSummaryTap(
        MultiplayerAnalytics::CurrentScreen(), ScreenName(), "game_stats_button", ScreenCategory());
    MultiplayerAnalytics::TrackGameStats({ScreenName(), ScreenCategory()}, ScreenCategory());
}

void MatchSummaryVM::OnLeaveGameStatsPressed() {
    _isInGameStats.Set(false);
    _matchSummaryAnimator->ReturnToWinnerIdle();
}

void MatchSummaryVM::OnEducationPressed() {
    // The context tells the receiver whether the match was coached and how it ended.
    const char* prefix =
        GameModeExtensions::IsCoached(Model()->GameMode) ? "EducationMatchSummary" : "MatchSummary";
    if (_callbacks.OnEducationRematch) {
        _callbacks.OnEducationRematch(Concat(prefix, GetWinStateCreateContextValue(_winState), '_'));
    }
}

void MatchSummaryVM::OnChatPressed() {
    if (!_isInGameStats && _callbacks.OnChat) _callbacks.OnChat();
}

void MatchSummaryVM::OnSharePressed() {
    if (_isInGameStats || !_callbacks.OnShare) return;
    MultiplayerAnalytics::TrackSummaryTap(
        MultiplayerAnalytics::CurrentScreen(), ScreenName(), "share_button", ScreenCategory());
    MultiplayerAnalytics::TrackSharePopup({ScreenName(), ScreenCategory()}, ScreenCategory());
    _callbacks.OnShare();
}

void MatchSummaryVM::OnToggleViewBoardState() {
    if (_isInGameStats) return;
    // Looking at the board ends the celebration for good: going back doesn't restart it, because
    // only RevealWinner sets this to true.
    _isCelebrating.Set(false);
    _viewBoardActive.Set(
        _viewBoardActive == ViewBoardStatus::ENABLED ? ViewBoardStatus::DISABLED : ViewBoardStatus::ENABLED);
    // The callback comes after the change and gets the new status.
    if (_callbacks.OnViewBoardStateChanged) _callbacks.OnViewBoardStateChanged(_viewBoardActive);
}

// ---- Analytics ----

Text MatchSummaryVM::ScreenName() const {
    // Every result but a win counts as lost here, a draw or a cancelled match without a win
    // included.
    return _isSelfPlayerWinner ? "match_summary_won" : "match_summary_lost";
}

Text MatchSummaryVM::ScreenCategory() const {
    return Model()->IsMultiplayer() ? "multiplayer" : "game";
}

}
