/*
 * Takes a committed word from its animation to the end of the turn as a chain of board states. The
 * steps don't call each other: each does its part and then names the next state through
 * ChangeState(), either directly or in a callback made by ContinueWith(). They share the manager's
 * CommittedTurn, which the animation, the celebration, the refill and EndTurn() read. Adverts,
 * quests and triggers can be skipped, but the chain still moves on to END_TURN.
 */
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/celebration_vm.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/board/manager/board_manager.h"
#include "match/board/manager/timing.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/records/settings.h"
#include "match/core/open_match.h"
#include "match/core/turn_data.h"
#include "metagame/api/quest_service.h"
#include "modes/api/streamline_service.h"
#include "sdk/ads/api/board_ads.h"

namespace Lexaro {

using enum BoardManagerStates;
using namespace BoardTiming;

Action<> EndOfTurn::ContinueWith(BoardManagerStates next) {
    // State and turn are captured when the callback is made, not when it runs. A callback made in
    // TILES_CELEBRATION therefore does nothing once the board is in TILES_COMPLETE. The turn is
    // compared as well, because a later turn passes through the same states.
    return _manager.Guard([this, next, from = _manager.State(), turn = _manager.Turn.CommittedTurn] {
        if (_manager.IsIn(from) && _manager.Turn.CommittedTurn == turn) _manager.ChangeState(next);
    });
}

// ---- Animating the played word ----

Routine EndOfTurn::AnimateWord() {
    auto& tiles = _manager.Board.Tiles;
    auto& header = *_manager.Views.Header;
    auto turn = _manager.Turn.CommittedTurn;
    bool isDanceOver = false;
    // Connected before StartDance(), so that no score is missed. The handler refers to locals of
    // this routine and must not outlive it. Each call overwrites the flag: with `last` false,
    // false, true, the wait below ends at the third.
    auto scoreConnection = tiles.OnRackUpFinished.Connect([&](int score, bool first, bool last) {
        header.LocalRackUp(score, first, last);
        isDanceOver = last;
    });
    _manager.SetBoardDarken(true);
    _manager.OnSquish(true);
    tiles.UpdateTileVisualHighlightState(
        turn->CalculateTileIndicies(WordRequestType::ALL), TileLayer::BOARD, true);
    header.TriggerRackUp();
    // If no tile dances, no last score would come, so the wait is skipped. DanceLimit ends it if
    // the last score stays out.
    if (tiles.StartDance(*turn, header.SelfPipFlyUp(), float(ApplyPace(DanceInterval))) > 0) {
        co_await Until([&] { return isDanceOver; }, DanceLimit);
    }
    _manager.ChangeState(TILES_CELEBRATION);
}

Routine EndOfTurn::CelebrateWord() {
    if (!_manager.HasRules(LexaroRulesType::ONE_PLAYER_TIMED)) {
        auto turn = _manager.Turn.CommittedTurn;
        _manager.Views.Celebration->AvoidCoveringWord(
            _manager.Board.Squares.IsInUpperHalf(turn->CalculateTileIndicies(WordRequestType::ALL)));
        // Two ways lead on from here: the callback of the celebration, or the limit below if the
        // callback doesn't come.
        _manager.Views.Celebration->Hydrate(
            turn, _manager.Boosters.GetCelebrationState(*turn), ContinueWith(TILES_COMPLETE));
        co_await Seconds(CelebrationLimit);
    }
    _manager.ChangeState(TILES_COMPLETE);
}

Routine EndOfTurn::RefillRack() {
    // Held in a local because it is needed again after the delay, to remove the highlight from the
    // same tiles that AnimateWord() lit.
    auto turn = _manager.Turn.CommittedTurn;
    _manager.SetBoardDarken(false);
    _manager.OnSquish(false);
    if (turn->CelebrationState >= CELEBRATION_STATES::TIER_ONE) {
        _manager.Views.Footer->Sharing.OnCelebrationPlayed();
    }
    co_await PacedSeconds(RefillDelay);
    _manager.Board.Tiles.UpdateTileVisualHighlightState(
        turn->CalculateTileIndicies(WordRequestType::ALL), TileLayer::BOARD, false);
    int newTiles = _manager.Board.UpdateRack(turn);
    if (GameModeExtensions::TurnAdvert(_manager.Game->GameMode())) {
        // The pause before the advert depends on how many tiles were drawn. Without an advert, the
        // next state follows without it.
        _manager.ChangeState(SHOW_AD, RefillTime(newTiles));
    } else {
        _manager.ChangeState(REWARDS_LEVEL_UP);
    }
}

// ---- Adverts, quests and offers ----

void EndOfTurn::ShowAd() {
    Service<IBoardAdsController>()->ShowAd(_manager.Game->GameMode(), ContinueWith(REWARDS_LEVEL_UP));
}

// Whether a popup would interrupt the match now, because its result or the next board comes next. Whatever is
// due is then shown in the lobby.
bool EndOfTurn::WouldPopupInterrupt() const {
    auto& game = *_manager.Game;
    // The player has no turns left, though the opponents may have some.
    const bool wasLastTurn = game.HasTurnLimit && game.SelfTurn == 0;
    // The record may already have the opponent's answer, which isn't shown yet and ends the match.
    const bool endsWithAnswer = _manager.GameService->Match()->Record()->IsGameOver();
    return _manager.Board.IsGameOver() || wasLastTurn || endsWithAnswer ||
        GameModeExtensions::ChangesBoards(game.GameMode());
}

Routine EndOfTurn::RewardQuests() {
    // Made before the wait for the next frame, so it is bound to the state and turn in which the
    // quests became due.
    auto next = ContinueWith(CHECK_TRIGGER);
    // If the prizes of a match are paid at its end, quests wait for the lobby, too.
    if (WouldPopupInterrupt() || Settings::MatchPrizesAtItsEnd() || !_manager.Game->IsGameTurnBased() ||
        Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        co_return next();
    }
    co_await NextFrame();
    Service<IQuestService>()->ShowPopup(next);
}

void EndOfTurn::CheckTrigger() {
    Service<ITriggerService> triggers;
    auto next = ContinueWith(END_TURN);
    if (WouldPopupInterrupt() ||
        !LexaroRulesTypeExtensions::ShouldCheckEndTurnTrigger(_manager.Game->LexaroRulesType) ||
        triggers->FtueRunning()) {
        return next();
    }
    auto& trigger = _manager.Game->IsTournament() ? Triggers::LexaroTournamentCheckTrigger
                                                  : Triggers::LexaroPvpCheckTrigger;
    // If no trigger starts, the callback can't be relied on, so the chain is continued here. The
    // result passed to the callback makes no difference.
    if (!triggers->CheckTrigger(trigger, [next](bool) { next(); })) next();
}

void EndOfTurn::OnPopupsClosed() {
    // The branches must stay exclusive: with two separate ifs, the change to CHECK_TRIGGER could
    // satisfy the second one at once and skip the trigger. A popup that calls back late finds its
    // state gone and changes nothing.
    if (_manager.IsIn(REWARDS_QUESTS)) {
        _manager.ChangeState(CHECK_TRIGGER);
    } else if (_manager.IsIn(CHECK_TRIGGER)) {
        _manager.ChangeState(END_TURN);
    }
}

// ---- Ending the turn ----

void EndOfTurn::EndTurn() {
    auto& board = _manager.Board;
    auto turn = _manager.Turn.CommittedTurn;
    _manager.Turn.ResetSquaresAndTiles();
    _manager.Views.Header->IsLocalScoreAnimationLocked = false;
    // The turn can be null here, and the rest still has to run. This comes before the questions
    // about game over and the current player, so that they are answered with the turn ended.
    if (turn) board.EndTurn(turn);
    if (turn && turn->IsCompleteTurn()) _manager.Coaching.Coach->ShowPraiseAssessment();
    const bool hasLeft = turn &&
        (turn->TurnType == TurnType::MULTIPLAYER_LEAVE ||
            turn->TurnType == TurnType::MULTIPLAYER_LEAVE_OUT_OF_TURN);
    if (hasLeft || board.IsGameOver()) {
        _manager.StopTimer();
        // Where boards change, a bonus may be counted before this message.
        if (!GameModeExtensions::ChangesBoards(board.GameMode())) _manager.Rounds.ShowGameOverMessage();
        if (board.IsGameOver()) _manager.GameService->SendGameEndedStatusToOpponents();
        // Leaving goes to GAME_OVER after a pause and bypasses OnTurnEnded(). A match that ended
        // in another way still gets there.
        if (hasLeft) return _manager.ChangeState(GAME_OVER, PauseAfterLeaving);
    } else {
        _manager.ShowPlayerOnTurn(board.Rules().Game->CurrentPlayerId);
        _manager.SetUITurnState(board.IsMyTurn());
    }
    _manager.OnTurnEnded();
}

}
