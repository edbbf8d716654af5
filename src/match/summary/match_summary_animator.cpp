/*
 * Runs the end-of-match sequence in step with an Animator graph. SetMatchSummaryModel resets the
 * state and starts the graph, and has to come first, because the other steps read _model. The
 * graph reports the states it enters to UpdateAnimationState, which starts or ends the tile
 * routines, and the triggers set here move the graph on. AdjustTiles and EndTileAdjustment share
 * _countedTiles, so a count that was cut short can still be brought to its end.
 */
#include "match/summary/match_summary_animator.h"

#include "engine/animator.h"

namespace Lexaro {

using enum MatchSummaryAnimationStates;

static constexpr double FlightSeconds = 0.35;  // a tile counts once it has arrived

void MatchSummaryAnimator::Describe(PartFields& f) {
    using Self = MatchSummaryAnimator;
    PART_FIELDS(f, Self, _animatorController, _delayBetweenPlayers, _delayBeforeTilesAppear,
        _delayBetweenTiles, _delayBeforeTilesDissapear, _delayAfterTilesDissapear, _delayBetweenBestWords);
    f.Method("OnGameOverAppear", &Self::OnGameOverAppear);
    f.Method("OnWinnerIdleComplete", &Self::OnWinnerIdleComplete);
    f.Method("ShowBestWord", &Self::ShowBestWord);
    f.Method("ShowLongestWord", &Self::ShowLongestWord);
}

void MatchSummaryAnimator::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _currentMatchSummaryAnimationState, _gameOverStarted, _changePlayerParents,
        _enableSkipAnimation, _triggerPlayerWinnerAnimation);
}

void MatchSummaryAnimator::SetMatchSummaryModel(Ref<MatchSummaryModel> model) {
    StopAll();
    _model = std::move(model);
    _countedTiles = 0;
    // NONE differs from GAME_OVER, so UpdateAnimationState doesn't drop the first state of a
    // second summary as a repeat. At 100 it also lies above WINNER_PLAYERS_IDLE, so
    // SkipAnimationStep does nothing until the graph has reported a state.
    _currentMatchSummaryAnimationState.Set(NONE);
    for (auto* flag : {&_gameOverStarted, &_changePlayerParents, &_enableSkipAnimation}) {
        flag->Set(false, /*forceSet=*/true);
    }
    // A graph state whose name isn't in the enum is taken as NONE, which starts nothing.
    _stateConnection = _animatorController->stateEntered.Connect(
        [this](const Text& name, int) { UpdateAnimationState(ParseEnum<States>(name).value_or(NONE)); });
    for (auto* trigger :
        {"SkipStep", "TileAdjustmentsDone", "ShowGameStats", "ReturnToWinnerIdle", "ExitScreen"}) {
        _animatorController->ResetTrigger(trigger);
    }
    _animatorController->SetBool(
        "HasTileAdjustment", _model->ScoreAdjustmentMode != MatchSummaryScoreAdjustmentMode::NONE);
    _animatorController->Play(EnumName(GAME_OVER));
}

void MatchSummaryAnimator::SkipAnimationStep() {
    const bool isAnimating = State() < WINNER_PLAYERS_IDLE;  // the states follow one another in this order
    if (isAnimating) _animatorController->SetTrigger("SkipStep");
}

bool MatchSummaryAnimator::ShowGameStats() {
    if (State() != WINNER_PLAYERS_IDLE) return false;
    _animatorController->SetTrigger("ShowGameStats");
    return true;
}

void MatchSummaryAnimator::ReturnToWinnerIdle() {
    // Withdraws a request that the graph hasn't acted on yet, or the stats could open after the
    // player has gone back.
    _animatorController->ResetTrigger("ShowGameStats");
    if (State() == GAME_STATS_INTRO) _animatorController->SetTrigger("ReturnToWinnerIdle");
}

void MatchSummaryAnimator::ExitMatchSummary() {
    _animatorController->SetTrigger("ExitScreen");
}

void MatchSummaryAnimator::UpdateAnimationState(States entering) {
    // AdjustTiles reports TILE_ADJUSTMENT_INTRO by itself, so the graph may name the same state
    // again. A repeat must not start a step twice.
    if (entering == State()) return;
    _currentMatchSummaryAnimationState.Set(entering);
    switch (entering) {
        case GAME_OVER: _enableSkipAnimation.Set(true, /*forceSet=*/true); break;
        case TILE_ADJUSTMENT_PLAYERS_INTRO: Start(AdjustTiles()); break;
        case WINNER_PLAYERS_INTRO:
            EndTileAdjustment();
            _changePlayerParents.Set(true, /*forceSet=*/true);
            break;
        case WINNER_PLAYERS_REVEAL:
            _triggerPlayerWinnerAnimation.Raise();
            OnWinnerRevealed.Raise();
            break;
        case GAME_STATS_OUTRO: HideStatsTiles(); break;
        default: break;
    }
}

// ---- The racks ----

Routine MatchSummaryAnimator::AdjustTiles() {
    // With the default delays and a largest rack of 3 tiles, the count takes 1 + 2 + 1.5 + 3 + 1.5
    // + 2 = 11 seconds, unless EndTileAdjustment stops it.
    co_await Seconds(_delayBetweenPlayers);
    UpdateAnimationState(TILE_ADJUSTMENT_INTRO);
    co_await Seconds(_delayBeforeTilesAppear);
    for (int i = 0; i < _model->LargestRackSize(); ++i) {
        AnimateRacks(i, TileAnimationType::INTRO_SHOW);
        co_await Seconds(_delayBetweenTiles);
    }
    co_await Seconds(_delayBeforeTilesDissapear);
    const bool areCollected =
        _model->ScoreAdjustmentMode == MatchSummaryScoreAdjustmentMode::WINNER_GET_ALL_RACKS;
    while (_countedTiles < _model->LargestRackSize()) {
        AnimateRacks(
            _countedTiles, areCollected ? TileAnimationType::MATCH_SUMMARY_MOVE : TileAnimationType::FALL);
        // The callback gets its own copy of the index, because _countedTiles has moved on by the
        // time the tile lands.
        const int index = _countedTiles++;
        After(FlightSeconds, [this, index] { OnTileCounted.Raise(index); });
        co_await Seconds(_delayBetweenTiles);
    }
    co_await Seconds(_delayAfterTilesDissapear);
    _animatorController->SetTrigger("TileAdjustmentsDone");
}

void MatchSummaryAnimator::AnimateRacks(int index, TileAnimationType anim) {
    for (auto& player : _model->PlayerModels) {
        // A shorter rack sits out the later steps: with racks of 3 and 1 tiles, index 1 animates a
        // tile of the first rack alone.
        if (index < std::ssize(player->RackTilesRemaining)) {
            player->RackTilesRemaining[size_t(index)]->SetAnimationState(anim, true);
        }
    }
}

// The player may have skipped the counting at any point. This shows the final scores, and the tiles
// that have been counted.
void MatchSummaryAnimator::EndTileAdjustment() {
    StopAll();
    const bool areCounted = _model->ScoreAdjustmentMode != MatchSummaryScoreAdjustmentMode::NONE;
    const auto finalAnimation = areCounted ? TileAnimationType::INTRO_SHOW : TileAnimationType::INTRO_HIDE;
    for (_countedTiles = 0; _countedTiles < _model->LargestRackSize(); ++_countedTiles) {
        AnimateRacks(_countedTiles, finalAnimation);
    }
    // The last index brings the scores to their final value. With empty racks this raises -1,
    // which GetPlayerScoreAtTileIndex takes as no tiles counted, and that is the final score too.
    OnTileCounted.Raise(_countedTiles - 1);
}

// ---- The best words ----

void MatchSummaryAnimator::ShowBestWord() {
    for (int i = 0; auto& word : _model->GameStatsModel->BestWords) {
        Start(ShowWord(word, _delayBetweenBestWords * float(i)));
        ++i;
    }
}

void MatchSummaryAnimator::ShowLongestWord() {
    if (auto& word = _model->GameStatsModel->LongestWord) Start(ShowWord(*word, 0));
}

// Takes the word by value, because a reference could dangle while the routine is suspended.
Routine MatchSummaryAnimator::ShowWord(MatchSummaryWord word, float delaySeconds) {
    if (delaySeconds > 0) co_await Seconds(delaySeconds);
    for (auto& tile : word.Tiles) {
        tile->SetAnimationState(TileAnimationType::INTRO_SHOW, true);
        co_await Seconds(_delayBetweenTiles);
    }
}

void MatchSummaryAnimator::HideStatsTiles() {
    // Ends any ShowWord still running, which would otherwise show tiles again after their
    // fade-out.
    StopAll();
    // A copy, so that adding the longest word leaves the model's list alone.
    auto words = _model->GameStatsModel->BestWords;
    if (_model->GameStatsModel->LongestWord) words.push_back(*_model->GameStatsModel->LongestWord);
    for (auto& word : words) {
        for (auto& tile : word.Tiles) tile->SetAnimationState(TileAnimationType::INTRO_FADEOUT, true);
    }
}

}
