// Connects the board with the coach and the tutorials.
#include "education/api/ftue_service.h"
#include "education/api/ftue_step.h"
#include "education/api/onboarding_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/board/manager/board_manager.h"
#include "match/board/view/board_vm.h"
#include "match/core/api/game_modes.h"
#include "match/core/game_boosts.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

using Flags = BoardGameplayAttemptFlags;

// ---- The coach ----

Coaching::Coaching(BoardManager& manager)
    : BoardFlow(manager),
      Coach(GameModeExtensions::IsCoached(manager.Game->GameMode())
              ? CommonServiceFactory::GetService<IBoardMoveAssessmentController>()
              : Make<IBoardMoveAssessmentController>()) {}

// A move is put to the coach when its flags are exactly AssessMove; with any other value the
// method returns false and the caller goes on. The coach also gets the action that makes the move
// after all. That action repeats the attempt with Flags::None, which fails this comparison, so a
// move the player insists on isn't objected to a second time.
bool Coaching::ShowObjection(AssessMoveKind kind, Flags flags) {
    return flags == Flags::AssessMove && Coach->ShowObjection(kind, SubmitAnywayAction(kind));
}

// The kind is captured by value because the coach keeps the action until the player decides, long
// after ShowObjection has returned.
Action<> Coaching::SubmitAnywayAction(AssessMoveKind kind) {
    return _manager.Guard([this, kind] {
        switch (kind) {
            case AssessMoveKind::Play: return _manager.Turn.GamePlayAttempt(Flags::None);
            case AssessMoveKind::Pass: return _manager.Turn.PassTurnAttempt(Flags::None);
            case AssessMoveKind::Swap: return _manager.Exchange.DoSwapTiles(Flags::None);
        }
    });
}

void Coaching::ShowObjectionAgain() {
    auto& board = _manager.Board;
    auto objection = board.CurrentObjection();
    // An objection can be taken up again only while it is the player's turn and the board is
    // ready, since the move it concerns has to be restored first.
    if (!objection || !_manager.IsIn(BoardManagerStates::READY_SELF_PLAYER)) return;
    auto showObjection = [this, kind = objection->MoveKind] {
        return Coach->ShowLastAssessment(kind, SubmitAnywayAction(kind));
    };
    // The exchange gets the tiles and the callback together, so the coach isn't called from here
    // for a swap.
    if (objection->MoveKind == AssessMoveKind::Swap) {
        return _manager.Exchange.ReopenForCoach(objection->Tiles, showObjection);
    }
    // The coach talks about a word on the board, so the word is laid again and the turn attempt
    // updated before the objection appears. A pass has nothing to restore and goes straight to the
    // coach.
    if (objection->MoveKind == AssessMoveKind::Play) {
        board.Boosts.LayWord(ToTiles(objection->Tiles, *board.Rules().Dictionary));
        _manager.Turn.UpdateTurnAttempt();
    }
    showObjection();
}

// Covers both kinds of pending move without asking which it was: an exchange is cancelled and laid
// tiles are recalled. The empty arguments clear the coach's marks from the squares.
void Coaching::UndoMove() {
    Coach->OnUndoPressed();
    _manager.Board.Squares.ShowEducationFeedback({}, {});
    _manager.Exchange.Cancel();
    _manager.Turn.RecallPress();
}

// ---- Tutorials ----

void BoardTutorial::OnStep(const FtueStepEvent& event) {
    // An event without a step empties _step, and CompleteStep then matches nothing.
    _step = event.FtueStep ? std::optional(event.FtueStep->StepType) : std::nullopt;
    if (!event.FtueStep) return;
    // The tile that this step waits for may have been laid before the program was last closed.
    if (_step == FtueStepType::BLOCKING_TILE_MOVE && _manager.Board.Tiles.DirtyTiles) return OnTileLaid();
    auto& step = *event.FtueStep;
    // Set anew by each step that gets this far, and used up in OnOpponentsTurn.
    _awaitsOwnWord =
        step.GameStepType == FtueGameStepType::PLAY && step.GameStepPlayer == CurrentPlayer::SELF;
    const bool isCharacter = step.StepType == FtueStepType::CHARACTER;
    // Other steps leave the flag as it is, so the explanation lasts from the first character step
    // of EOTT until its OUTRO, even with different steps in between.
    if (isCharacter && event.SequenceType == FtueSequences::EOTT) {
        _isExplaining = step.AnimationType != FtueAnimType::OUTRO;
    }
    // The notes above are kept for every tutorial, but the board itself is changed only for one
    // that runs in a game.
    if (!Service<ITriggerService>()->FtueGameRunning()) return;
    if (step.StepType == FtueStepType::LEXARO_DISABLE) DisableControls(step);
    if (!isCharacter) return;
    _manager.Views.Board->ZoomOut();
    FreezeRack();
}

// The header and footer setters receive the step's own values, so a later step can enable again
// what an earlier one disabled. The rack and the boosts are only ever switched off here.
void BoardTutorial::DisableControls(const FtueStep& step) {
    if (step.DisableTiles) FreezeRack();
    _manager.GameService->Boosts().SetEnabled(false);
    if (_manager.IsNavigationLocked()) return;
    auto& header = *_manager.Views.Header;
    auto& footer = *_manager.Views.Footer;
    header.SetChatDisabled(step.DisableChat);
    header.SetBackButtonDisabled(step.DisableBackButton);
    header.SetProfileButtonDisabled(step.DisableProfiles);
    footer.SetEOTTDisabled(step.DisableEOTT);
    footer.SetHamburgerDisabled(step.DisableHamburger);
    footer.SetGameLedgerDisabled(step.DisableGameLedger);
    footer.SetShuffleRecallDisabled(step.DisableShuffleRecall);
    footer.SetShareDisabled(step.DisableShuffleRecall);
    footer.SetSubmitDisabled(step.DisableSubmit);
}

// Holds the tiles that are in the rack at this moment; tiles that arrive later aren't affected by
// this call.
void BoardTutorial::FreezeRack() {
    _manager.Views.Board->SetLocked(true);
    for (auto& tile : _manager.Board.Tiles.GetRackTiles()) tile->SetEnabledMovement(false);
}

bool BoardTutorial::IsExplaining() const {
    // A tutorial that stops before its OUTRO leaves _isExplaining set. Without the second
    // condition the opponent's turn would then stay hidden.
    return _isExplaining && Service<ITriggerService>()->FtueRunning();
}

// Continues a tutorial whose present step waits for what the player has just done.
void BoardTutorial::CompleteStep(FtueStepType awaitedStep) {
    if (_step == awaitedStep) Service<ITriggerService>()->FtueNextStep();
}

void BoardTutorial::OnTileLaid() {
    CompleteStep(FtueStepType::BLOCKING_TILE_MOVE);
}

// GAME_SECOND explains what boosters cost. It starts in the first turn in which they are unlocked, before the
// player has to pay for one. If the player ends this turn or leaves the match first, it starts again in a
// later turn.
static void StopBoosterLesson() {
    // Does nothing during any other sequence, so callers needn't check which tutorial is running.
    if (Service<IFtueService> tutorials; tutorials->CurrentSequence() == FtueSequences::GAME_SECOND) {
        tutorials->StopCurrentSequence();
    }
}

void BoardTutorial::OnTurnPlayed() {
    CompleteStep(FtueStepType::LEXARO_MOVE);
    StopBoosterLesson();
}
void BoardTutorial::OnLeavingMatch() {
    StopBoosterLesson();
}
void BoardTutorial::OnOwnTurn() {
    if (!LexaroRulesTypeExtensions::ShouldCheckRegularFtue(_manager.Game->LexaroRulesType)) return;
    const bool areBoostersUnlocked = !Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
    const bool isTutorialDue =
        areBoostersUnlocked && Service<IFtueService>()->IsSequenceAvailable(FtueSequences::GAME_SECOND);
    if (isTutorialDue) Service<ITriggerService>()->CheckTrigger(FtueSequences::GAME_SECOND);
}

void BoardTutorial::OnOpponentsTurn() {
    Service<ITriggerService> triggers;
    // The flag is cleared before FtueNextStep, so one word advances the tutorial once at most, and
    // a value that OnStep sets for the next step isn't overwritten.
    const bool wasAwaited = std::exchange(_awaitsOwnWord, false);
    if (wasAwaited && triggers->FtueGameRunning()) triggers->FtueNextStep();
}

}
