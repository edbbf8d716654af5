// Plays the match summary step by step: it announces the end, counts the tiles left on the racks and shows
// the winner. Its Animator has a graph with states of the same names as MatchSummaryAnimationStates. The
// Animator moves the panels, and this class moves the tiles.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "match/summary/match_summary_model.h"

namespace Engine {
class Animator;
}

namespace Lexaro {

enum class MatchSummaryAnimationStates : int32_t {
    GAME_OVER = 0,
    TILE_ADJUSTMENT_PLAYERS_INTRO = 1,
    TILE_ADJUSTMENT_INTRO = 2,
    TILE_ADJUSTMENT_OUTRO = 3,
    TILE_ADJUSTMENT_PLAYERS_OUTRO = 4,
    WINNER_PLAYERS_INTRO = 5,
    WINNER_PLAYERS_REVEAL = 6,
    WINNER_PLAYERS_IDLE = 7,  // lasts until the player presses a button
    WINNER_PLAYERS_OUTRO = 8,
    GAME_STATS_INTRO = 9,
    GAME_STATS_OUTRO = 10,
    NONE = 100,
};
ENUM_NAMES(MatchSummaryAnimationStates, GAME_OVER, TILE_ADJUSTMENT_PLAYERS_INTRO, TILE_ADJUSTMENT_INTRO,
    TILE_ADJUSTMENT_OUTRO, TILE_ADJUSTMENT_PLAYERS_OUTRO, WINNER_PLAYERS_INTRO, WINNER_PLAYERS_REVEAL,
    WINNER_PLAYERS_IDLE, WINNER_PLAYERS_OUTRO, GAME_STATS_INTRO, GAME_STATS_OUTRO, NONE)

class MatchSummaryAnimator final : public ObservableBehaviour {
public:
    using States = MatchSummaryAnimationStates;
    static void Describe(PartFields& f);

    void SetMatchSummaryModel(Ref<MatchSummaryModel> model);  // starts the summary from the beginning
    Signal<int> OnTileCounted;  // the tiles of all racks up to this index have been counted
    Signal<> OnWinnerRevealed;

    States State() const { return _currentMatchSummaryAnimationState; }
    void SkipAnimationStep();
    bool ShowGameStats();  // false if the summary isn't in WINNER_PLAYERS_IDLE
    void ReturnToWinnerIdle();
    void ExitMatchSummary();

private:
    void Fields(ObservableBinder& binder) override;
    void UpdateAnimationState(States entering);

    // Called by the animation clips.
    void OnGameOverAppear() { _gameOverStarted.Set(true, /*forceSet=*/true); }
    // Called a moment after the buttons have appeared. Until then, clicks only skip the animation, so a
    // player who clicks repeatedly doesn't press a button by accident.
    void OnWinnerIdleComplete() { _enableSkipAnimation.Set(false, /*forceSet=*/true); }
    void ShowBestWord();
    void ShowLongestWord();

    Routine AdjustTiles();
    void AnimateRacks(int index, TileAnimationType anim);
    void EndTileAdjustment();
    Routine ShowWord(MatchSummaryWord word, float delaySeconds);
    void HideStatsTiles();

    Weak<Animator> _animatorController;
    // All delays are in seconds.
    float _delayBetweenPlayers = 1, _delayBeforeTilesAppear = 2, _delayBetweenTiles = 0.5f;
    float _delayBeforeTilesDissapear = 3, _delayAfterTilesDissapear = 2, _delayBetweenBestWords = 0.25f;

    Observable<States> _currentMatchSummaryAnimationState{States::NONE};
    Observable<bool> _gameOverStarted, _changePlayerParents, _enableSkipAnimation;
    ObservableEvent _triggerPlayerWinnerAnimation;

    Ref<MatchSummaryModel> _model;
    int _countedTiles = 0;  // how many tiles of each rack have been counted
    Connection _stateConnection;
};

}
