/*
 * Plays the animation between two boards of a gauntlet. While the view is enabled, each turn event
 * picks a routine: a game that goes on swaps its board behind a still picture of the old one, a
 * won game counts a bonus for the boards left over, and a game that ended otherwise gets no
 * animation. Both routines share the slide to the left, and each closes with its own finishing
 * event.
 */
#include "modes/ladders/gauntlet/gauntlet_transition.h"

#include "match/hud/api/score_events.h"
#include "match/hud/screenshot_utils.h"
#include "match/board/api/board_events.h"
#include "modes/api/gauntlet_service.h"
#include "modes/shared/motion.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

void GauntletTransitionVM::Describe(PartFields& f) {
    PART_FIELDS(f, GauntletTransitionVM, _rtBoard, _picture, _bonusBoard, _startDelay);
}

void GauntletTransitionVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _lastBoardImage, _remaininigBoardBonus);
}

void GauntletTransitionVM::OnEnabled() {
    _turnConnection =
        DomainEvents::RegisterDomainEventHandler<GauntletTurnEvent>([this](const GauntletTurnEvent& turn) {
            const bool isWon =
                turn.Game->IsGameOver() && turn.Game->GameOverReason == GameOverReason::TARGET_SCORE_REACHED;
            // Returning before the start event matters, because no routine would follow to raise a
            // finishing event.
            if (turn.Game->IsGameOver() && !isWon) return;
            GauntletTransitionStartEvent::Raise();
            StopAll();
            Start(isWon ? CountBonus(turn.Game) : ChangeBoard(turn.Game));
        });
}

// The nodes are hidden here too, since otherwise only the end of SlideAway hides them.
void GauntletTransitionVM::OnDisabled() {
    _turnConnection = {};
    _picture->SetActive(false);
    _bonusBoard->SetActive(false);
}

// `away` is 0 if the board is in its place, and 1 if it has left the screen to the left.
static void SetBoardPose(Node& board, float away) {
    // All three values grow in step: at 0.5 the board is at x -430 and y 20, turned by 4.5.
    board.Rect()->anchoredPosition = Vec2{-860 * away, 40 * away};
    board.Place().rotation = Vec3(0, 0, 9 * away);
}

Routine GauntletTransitionVM::SlideAway(Weak<Node> board) {
    co_await Animate(
        0.4f, EquationEnum::CubicEaseIn, [board](float progress) { SetBoardPose(*board, progress); });
    // The node keeps its pose from the end of the slide, so it must be put back in place before it
    // is shown again.
    board->SetActive(false);
}

Routine GauntletTransitionVM::ChangeBoard(Ref<GameDetailDto> game) {
    co_await Seconds(0.7);  // until the tiles have left the rack
    _picture->SetActive(false);
    // The picture has to be taken before the reset event below, while the board still shows the
    // last word.
    _lastBoardImage.Set(ScreenshotUtils::GetRenderTextureTextures({_rtBoard.Get()}).at(0));
    SetBoardPose(*_picture, 0);
    _picture->SetActive(true);
    LexaroBoardResetEvent::Raise(game);
    co_await Seconds(0.1);
    co_await SlideAway(_picture);
    _lastBoardImage.Set(nullptr);
    GauntletTransitionFinishedEvent::Raise();
}

Routine GauntletTransitionVM::CountBonus(Ref<GameDetailDto> game) {
    _remaininigBoardBonus.Set(GetParcelOrFail<GauntletDataParcel>(game->Data)->RemaininigBoardBonus);
    // With a limit of 5 turns and 3 played, two bonuses follow. With none left, the loop is
    // skipped and only the finishing event is raised.
    const int unplayedBoards = GetParcelOrFail<TurnLimitDataParcel>(game->Data)->TurnLimit -
        GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->TurnCount();
    co_await Seconds(_startDelay);
    for (int board = 0; board < unplayedBoards; ++board) {
        _bonusBoard->SetActive(true);
        // The bonus board comes from the left, because a wide window has other panels on the right.
        co_await Animate(0.3f, EquationEnum::CubicEaseOut,
            [this](float progress) { SetBoardPose(*_bonusBoard, 1 - progress); });
        // The score is additive, so two boards with a bonus of 50 raise it by 100.
        GameScoreUpdatedEvent::Raise(_remaininigBoardBonus.Value(), /*IsAdditive=*/true);
        ShowCelebrationEvent::Raise(
            CELEBRATION_STATES::CELEBRATION_GAUNTLET_BONUS, Action<>([] {}), _remaininigBoardBonus.Value());
        co_await Seconds(0.8);
        co_await SlideAway(_bonusBoard);
    }
    GauntletRoundOverTransitionFinishedEvent::Raise();
}

}
