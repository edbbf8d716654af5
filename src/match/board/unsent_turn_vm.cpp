/*
 * Counts the seconds in which the opponent is on turn while an action is pending; a single tick
 * without that resets the count.
 */
#include "match/board/unsent_turn_vm.h"

#include "match/core/board_model.h"

namespace Lexaro {

void UnsentTurnVM::OnTick() {
    constexpr float noticeDelay = 4;  // seconds
    auto* board = Service<ILexaroGameService>()->BoardModel();
    bool isWaiting =
        board && !board->IsMyTurn() && Service<IGameDataService>()->HasPendingAction(board->GameId());
    _waitSeconds = isWaiting ? _waitSeconds + Frame::Delta() : 0;
    _isUnsent.Set(_waitSeconds > noticeDelay);
}

}
