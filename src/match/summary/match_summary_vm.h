// The screen at the end of a match. The board creates it, registers callbacks for its buttons and binds
// a MatchSummaryModel.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/view_model.h"
#include "match/summary/match_summary_model.h"

namespace Lexaro {

// Declarations are enough here, because the class holds these types only through Weak handles. The
// source file includes their definitions.
class MatchSummaryAnimator;
class MatchSummaryGameStatsVM;
class MatchSummaryPlayerVM;

// Most handlers read Model(), so the buttons need a bound model. Event handlers connected in
// OnModelBind are dropped in OnModelUnBind.
class MatchSummaryVM final : public ViewModel<MatchSummaryModel> {
public:
    static AssetConfig Asset() { return {"MatchSummaryVM", "gamemodes/lexaro/prefabs.ab"}; }
    static void Describe(PartFields& f);

    // Each of these may be empty.
    struct Callbacks {
        // Leaving may be refused, so the summary stays until ExitMatchSummary is called.
        Function<void()> OnCloseScreen;
        // Called only while the model's CanRematch is true. If it is false, the rematch button
        // calls OnCloseScreen instead.
        Function<void()> OnRematch;
        Function<void(const Text& context)> OnEducationRematch;
        // If OnChat or OnShare is empty at the time of binding, _hasChat or _canShare is false for
        // that whole binding.
        Function<void()> OnChat;
        Function<void()> OnShare;
        Function<void(ViewBoardStatus)> OnViewBoardStateChanged;
    };
    // Replaces the whole set, so a callback left out of the new set is empty afterwards. Call this
    // before binding a model.
    void RegisterCallbacks(Callbacks callbacks) { _callbacks = std::move(callbacks); }

    void OnToggleViewBoardState();
    void ExitMatchSummary();

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnModelUpdate() override;

    void BindRows();
    void RevealWinner();
    void ShowNames();
    void ShowMuteState();

    void OnBackButton();
    void CloseMatchSummary();
    void OnRematchPressed();
    void DoRematch();
    void OnGameStatsPressed();
    void OnLeaveGameStatsPressed();
    void OnEducationPressed();
    void OnChatPressed();
    void OnSharePressed();
    void OnSkipAnimation();
    Text ScreenName() const;
    Text ScreenCategory() const;

    // Shares _outcome with the values of MatchSummaryWinStates, so it must differ from all of
    // them.
    static constexpr int CANCELLED = 4;
    Observable<MatchSummaryWinStates> _winState;
    Observable<int> _outcome;  // _winState, or CANCELLED
    Observable<MatchSummaryGameOverReason> _gameOverReason;
    Observable<GameMode> _gameMode;
    Observable<int> _playersCount;
    // Each is empty if the model names no such player. ShowNames fills them again whenever a
    // player in a row changes.
    Observable<Text> _winnerUserName, _lastTilePlayerName, _endMatchResigningPlayerName;
    // _canRematch mirrors the model's CanRematch, and both have to change together.
    Observable<bool> _isSelfPlayerWinner, _canRematch, _opponentHasAlreadyRematched, _canShare;
    Observable<bool> _isTournament;
    Observable<TournamentMatchSummaryResults> _tournamentMatchResult, _tournamentMatchResultFinishState;
    Observable<Text> _chatRoomId;
    Observable<bool> _hasChat, _isChatMuted, _isPlayingLivePVP, _educationEnabled;
    Observable<bool> _hasGameStats, _isInGameStats;
    Observable<bool> _isCelebrating;  // the player has just been told of a win
    Observable<ViewBoardStatus> _viewBoardActive;
    Observable<Action<>> _onToggleViewBoard, _onClosePressed, _onRematchPressed, _onChatPressed,
        _onSharePressed, _onGameStatsPressed, _onLeaveGameStatsPressed, _onEducationPressed, _skipAnimation;

    // Used from the front. Rows beyond the number of players are inactive and have a null model.
    std::vector<Weak<MatchSummaryPlayerVM>> _matchSummaryPlayerVMs;
    Weak<MatchSummaryGameStatsVM> _matchSummaryGameStatsSummary;
    Weak<MatchSummaryAnimator> _matchSummaryAnimator;

    Callbacks _callbacks;
    // Subscriptions of the current binding only.
    Connections _connections;
};

}
