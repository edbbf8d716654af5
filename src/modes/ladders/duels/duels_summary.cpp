/*
 * Works out how a duel ended, shows the result over the board and leads the player back to the
 * ladder. DuelsSummary loads the view and passes it the model; Show then fills the observables,
 * asks the server for the new ladder and plays the result step by step. Closing runs through an
 * ad, the reports, a possible level-up and its popups, and ends in LeaveBoard. Many of these steps
 * answer later, when the view may be gone, so their callbacks hold it weakly.
 */
#include "modes/ladders/duels/duels_summary.h"

#include "base/culture.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/time_format.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/player_data.h"
#include "match/summary/api/game_completed_events.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "modes/ladders/duels/duels_service.h"
#include "modes/shared/motion.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/chat_room_service.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

using enum DuelsMatchSummaryStates;
using Win = MatchSummaryWinStates;

// The order of the checks matters. For example, if user 7 is the ResigningPlayerId and the reason
// is RAN_OUT_OF_TIME, user 7 gets LOSE with RAN_OUT_OF_TIME, and the other player gets WIN with
// the same outcome. A status that isn't handled here is decided by WinningPlayerId alone.
DuelResult DuelResult::Of(const GameDetailDto& game, int userId) {
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    auto isSyncFailure = [](const Ref<ActionBase>& action) {
        return action.Is<ResignAction>() && action.As<ResignAction>()->TimedModeSyncFailed;
    };
    // This comes before the status check, because a failed sync is recorded as a resignation and
    // would otherwise count as a loss for the player who "resigned".
    if (std::ranges::any_of(actions, isSyncFailure)) return {Win::WIN, DISCONNECT};
    if (game.Status == GameStatus::Rejected || game.Status == GameStatus::Resigned) {
        const bool hasLost = game.ResigningPlayerId == userId;
        auto outcome = hasLost ? YOU_RESIGNED : OPPONENT_RESIGNED;
        if (game.GameOverReason == GameOverReason::RAN_OUT_OF_TIME) outcome = RAN_OUT_OF_TIME;
        return {hasLost ? Win::LOSE : Win::WIN, outcome};
    }
    if (game.Status == GameStatus::Tied) return {Win::DRAW, DRAW};
    return game.WinningPlayerId == userId ? DuelResult{Win::WIN, YOU_WON}
                                          : DuelResult{Win::LOSE, OPPONENT_WON};
}

namespace {

// Show has to run before anything else here, since the other methods use _model and _game without
// checking them.
class DuelsMatchSummaryVM final : public ObservableBehaviour {
public:
    void Show(DuelsMatchSummaryModel model) {
        _model = std::move(model);
        _game = Service<ILexaroTurnService>()->GameDetailDto();
        PlayerPrefsProxy::PutBool(MATCHED_WITH_USER_PREF, false);
        // The outcome must be set before ShowPlayers, ShowLadder and ShowResultSteps, which read
        // _result or _winState.
        const auto result = DuelResult::Of(*_game, _model.Self->UserId);
        _winState.Set(result.WinState);
        _result.Set(result.Outcome);
        ShowSettings();
        _victory.Set(result.IsVictory());
        ShowPlayers();
        UpdateMutedState();
        // The handler captures a plain `this`, so its connection is kept as a member and must not
        // outlive this object.
        _muteConnection =
            DomainEvents::RegisterDomainEventHandler<ChatRoomUserMuteStateChanged>([this](auto& change) {
                if (change.UserId == _model.Opponent->UserId) UpdateMutedState();
            });
        // A cached ladder would not contain this duel yet, hence the forced refresh. Until the
        // answer arrives, the settings come from the ShowSettings call above.
        TheDuels()->GetCurrentDuels(
            [self = Weak(this)](const Ref<DuelsLeaderboardModel>& ladder) {
                if (self) self->ShowLadder(ladder);
            },
            /*forceRefresh=*/true);
        Start(ShowResultSteps());
    }

    void ToggleViewBoardStatus() {
        _viewBoardStatus.Set(_viewBoardStatus == ViewBoardStatus::ENABLED ? ViewBoardStatus::DISABLED
                                                                          : ViewBoardStatus::ENABLED);
        if (_model.OnViewBoardStateChanged) _model.OnViewBoardStateChanged(_viewBoardStatus);
    }

    void OnCloseButton() {
        // Further taps are ignored while the ad, the popups or the navigation are running.
        // LeaveBoard clears the flag if the navigation fails.
        if (_isClosing) return;
        _isClosing = true;
        Service<IAdsService>()->ShowInterstitial(
            AdsPlacement::DUELS_END_INTERSTITIAL, [self = Weak(this)](bool wasShown) {
                // The impression is reported even if the view has disappeared during the ad, which
                // is why ReportAd is static and needs no view.
                if (wasShown) ReportAd();
                if (self) self->Leave();
            });
    }

private:
    static void ReportAd() {
        ScreenInteractionEvent impression;
        impression.InteractionType = EnumName(InteractionType::IMPRESSION);
        impression.InteractionCategory = "interstitial";
        impression.ScreenName = "duels";
        impression.EntityName = "duel_match_summary";
        AnalyticsModule().Publish(impression);
    }

    void Leave() {
        ReportCompletedGame();
        DuelsUpdatedEvent::Raise();
        // Without a connection the level-up is skipped, and the player goes straight back to the
        // ladder.
        if (!NetworkHealthHelper::IsInternetReachable()) {
            Start(LeaveBoard(/*opensLadder=*/true));
            return;
        }
        Service<ILevelUpService>()->ShowLevelup([self = Weak(this)](LevelUpResult result) {
            // After SUCCESS_NAVIGATE nothing more is started here, so that a second navigation
            // doesn't compete with the first.
            if (self && result != LevelUpResult::SUCCESS_NAVIGATE) self->Start(self->LeaveAfterPopups());
        });
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _state, _result, _winState, _victory, _self, _opponent, _selfScore,
            _opponentScore, _opponentName, _ranOutOfTimeName, _winStreak, _winStreakLevel,
            _opponentWinStreakLevel, _eventActive, _eventExpireTime, _settings, _viewBoardStatus, _canChat,
            _isChatMute, _canShare, _closeButton, _chatButton, _shareButton, _viewBoardButton,
            _onTimerExpired);
    }

    void ShowPlayers() {
        auto& self = *_model.Self;
        auto& opponent = *_model.Opponent;
        _self.Set(self.LexaroPlayerModel);
        _opponent.Set(opponent.LexaroPlayerModel);
        _selfScore.Set(Format("{0:N0}", self.Score));
        _opponentScore.Set(Format("{0:N0}", opponent.Score));
        _opponentName.Set(opponent.LexaroPlayerModel->DisplayName());
        // A failed sync counts as a WIN for the player, so _winState can't tell whose connection
        // broke. The player is named if the resignation carries their id or if the device is
        // offline now; otherwise the opponent is named.
        const bool hasLostConnection = _result == DISCONNECT &&
            (_game->ResigningPlayerId == self.UserId || !NetworkHealthHelper::IsInternetReachable());
        const bool isOwnFault = _winState == Win::LOSE || hasLostConnection;
        // This reads _opponentName, which therefore has to be set first.
        _ranOutOfTimeName.Set(
            isOwnFault ? self.LexaroPlayerModel->DisplayNameOrYou() : _opponentName.Value());
        _canChat.Set(bool(_model.OnChat));
        _chatButton.Set(_model.OnChat);
        // Sharing needs a handler and points on both sides; a duel that ended 120 to 0 can't be
        // shared.
        _canShare.Set(_model.OnShare && self.Score > 0 && opponent.Score > 0);
        _shareButton.Set(_model.OnShare);
        Service<ILexaroProfileService>()->GetProfile(opponent.UserId, [vm = Weak(this)](const auto& answer) {
            if (!vm || !answer.IsSuccess() || !answer.Data || !answer.Data->HeadToHeadStats) return;
            // The player's losing streak against this opponent is the opponent's winning streak.
            const int lostNow = vm->_winState == Win::LOSE ? 1 : 0;
            // The sum assumes that the profile doesn't include this duel yet: a losing streak of 2
            // plus the present loss makes 3. A win ends the opponent's streak, so the level is
            // then taken from 0, while a draw leaves the streak as it was.
            const int streak = answer.Data->HeadToHeadStats->CurrentLosingStreak + lostNow;
            vm->_opponentWinStreakLevel.Set(GetDuelsWinstreakLevel(vm->_winState == Win::WIN ? 0 : streak));
        });
    }

    void ShowLadder(const Ref<DuelsLeaderboardModel>& ladder) {
        // The refresh can fail while there is no old ladder to fall back on. The streak and the
        // event fields then keep their values.
        if (!ladder) return Log::Error("DuelsLeaderboardModel model is null");
        if (_winState == Win::LOSE) {
            // A loss ends the streak, even if the refresh failed and this is still the ladder from
            // before the duel. Both positions are passed back unchanged.
            ladder->Hydrate(ladder->Position, /*winStreak=*/0, ladder->PreviousPosition);
        }
        _winStreak.Set(ladder->WinStreak);
        _winStreakLevel.Set(GetDuelsWinstreakLevel(ladder->WinStreak));
        _eventActive.Set(ladder->Active());
        _eventExpireTime.Set(ladder->TimerModel->ExpireTime());
        ShowSettings();  // the ladder can override them
    }

    void ShowSettings() {
        auto config = TheDuels()->Config();
        // TurnCount covers both players, so 10 turns are shown as 5 for each. TurnDuration is in
        // milliseconds: 45000 stands for 45 seconds.
        _settings.Set({Concat(config->TurnCount / 2),
            FormatTime(TimeSpan::FromMilliseconds(config->TurnDuration), TimeRangeDisplay::SECONDS,
                /*lexicalDisplay=*/true)});
    }

    // Shows the players and then the result. A duel that was decided by points ends in a celebration.
    Routine ShowResultSteps() {
        // The last state is the outcome itself, since outcomes and steps share one enum. INTRO
        // lasts 0.15 seconds and the other two 0.4 each, so a celebration starts after about 0.95
        // seconds.
        for (auto state : {INTRO, PROFILE_PICTURES_SLIDE, _result.Value()}) {
            _state.Set(state);
            if (state == _result) PlayNamedSound(_victory ? "match_won" : "match_over");
            co_await Seconds(state == INTRO ? 0.15 : 0.4);
        }
        // _state still holds the outcome here. After a resignation, a timeout or a lost connection
        // it stays there, without a celebration.
        const bool isDecidedByPoints = _state == YOU_WON || _state == OPPONENT_WON || _state == DRAW;
        if (isDecidedByPoints) _state.Set(CELEBRATION);
    }

    // Leave calls this before any navigation, while the model and the game are still at hand. Both
    // analytics events carry the same result.
    void ReportCompletedGame() {
        const int opponentId = _model.Opponent->UserId;
        const GameResult result{_game->GameType, _game->GameMode, _winState, opponentId,
            Service<IBotService>()->IsPracticeBot(opponentId)};
        Service<IDataEventService> analytics;
        analytics->Publish(GameCompletedEvent(result));
        analytics->Publish(GameCompletedEventOld(result));
        GameCompletedDomainEvent::Raise(_model.Self->UserId, opponentId);
    }

    void UpdateMutedState() {
        _isChatMute.Set(Service<IChatRoomLexaroService>()->IsSilenced(_game->ChatRoomId()));
    }

    // After a new level, more popups may open, for instance with exercises. This waits until the player has
    // closed them, and then no longer opens the ladder.
    Routine LeaveAfterPopups() {
        auto isBusy = [popups = Service<IPopupsService>()] {
            return popups->IsPopupOpen() || popups->IsLoadingAnyPopup();
        };
        // The pause gives popups time to open or at least to start loading.
        co_await Seconds(0.25);
        // This must be read before the wait below, because afterwards isBusy is false in every
        // case. If a popup was seen, LeaveBoard gets false and the ladder stays closed.
        const bool hasOpenedPopups = isBusy();
        co_await Until([=] { return !isBusy(); });
        Start(LeaveBoard(!hasOpenedPopups));
    }

    Routine LeaveBoard(bool opensLadder) {
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        // The navigation can be refused while another one is in progress, so this waits for the
        // other one to end.
        co_await NavigationIdle();
        Service<INavigationService>()->BackNavigate("", [self = Weak(this), opensLadder](bool hasLeft) {
            if (!hasLeft && self) self->_isClosing = false;  // the player can try again
            // The ladder opens only once the board has been left. This doesn't depend on `self`,
            // because the view may be gone by then.
            if (hasLeft && opensLadder) {
                Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
            }
        });
    }

    DuelsMatchSummaryModel _model;
    Ref<GameDetailDto> _game;
    bool _isClosing = false;
    Connection _muteConnection;

    // _state is the step on the screen, and _result is the outcome that the steps lead up to.
    Observable<DuelsMatchSummaryStates> _state, _result;
    Observable<Win> _winState;
    Observable<Ref<LexaroPlayerModel>> _self, _opponent;
    Observable<Text> _selfScore, _opponentScore, _opponentName, _ranOutOfTimeName;
    // The number of turns of each player, and the time for one turn.
    Observable<std::vector<Text>> _settings;
    Observable<int> _winStreak;
    Observable<DuelsWinStreakLevel> _winStreakLevel, _opponentWinStreakLevel;
    Observable<bool> _victory, _eventActive, _canChat, _isChatMute, _canShare;
    Observable<std::optional<DateTime>> _eventExpireTime;
    Observable<ViewBoardStatus> _viewBoardStatus;
    // The actions for chat and sharing come from the model in ShowPlayers; the other buttons are
    // handled by this class.
    Observable<Action<>> _closeButton{{this, &DuelsMatchSummaryVM::OnCloseButton}}, _chatButton, _shareButton;
    Observable<Action<>> _viewBoardButton{{this, &DuelsMatchSummaryVM::ToggleViewBoardStatus}},
        _onTimerExpired{[this] { _eventActive.Set(false); }};
};

// Loads the summary, and removes it when the board is unloaded.
class DuelsSummary final : public IModeSummary {
public:
    DuelsSummary(const DuelsMatchSummaryModel& model, Node& parent) {
        _loadConnection = Service<IAssetService>()->CreateGameObjectAsync(
            {"DuelsMatchSummaryVM", "gamemodes/lexaro/prefabs.ab"},
            [this, model](Node* summary) {
                _isMissing = !summary;
                if (!summary) return Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
                _view = summary->Get<DuelsMatchSummaryVM>();
                _view->Show(model);
            },
            &parent, "DuelsMatchSummary");
    }
    ~DuelsSummary() override {
        // The view is held weakly, as it may have been destroyed together with the board already.
        if (_view) _view->node->Destroy();
    }

    void OnToggleViewBoardState() override {
        if (_view) _view->ToggleViewBoardStatus();
    }
    void CloseFromViewBoard() override {
        // While the asset is still loading, there is neither a view nor a failure, and the call
        // does nothing.
        if (_view) {
            _view->OnCloseButton();
        } else if (_isMissing) {
            // The navigation in the constructor has failed, for instance because another one was in progress.
            Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        }
    }

private:
    Weak<DuelsMatchSummaryVM> _view;
    bool _isMissing = false;
    Connection _loadConnection;
};

}

// Returns before the view has loaded. The caller has to keep the result, since its destructor
// removes the view.
Ref<IModeSummary> ShowDuelsMatchSummary(const DuelsMatchSummaryModel& model, Node& parent) {
    return Make<DuelsSummary>(model, parent);
}

// The class is in an unnamed namespace, so it can only be registered from here.
void RegisterDuelsSummary() {
    REGISTER_PARTS(DuelsMatchSummaryVM);
}

}
