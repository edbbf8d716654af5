/*
 * Lets registered conditions veto leaving a board, and moves each helper from board to board as
 * state events arrive. A module holds plain pointers, so a helper must remove itself before it
 * dies. The helper holds its module weakly, so either may go first.
 */
#include "match/board/api/board_leave.h"

#include "match/board/api/board_events.h"
#include "match/board/api/board_manager.h"

namespace Lexaro {

void BoardLeaveModule::AddBoardLeaveCondition(IBoardLeaveCondition& condition) {
    _boardLeaveConditions.push_back(&condition);
    // HIGH is 0 and so comes first. Conditions of equal priority keep the order in which they were
    // added.
    std::ranges::stable_sort(_boardLeaveConditions, {}, &IBoardLeaveCondition::LeaveBoardPriority);
}

bool BoardLeaveModule::CanLeaveBoard(const Action<>& retryLeaveBoard) const {
    // No iterators here: a condition may remove itself while it is asked.
    for (size_t i = 0; i < _boardLeaveConditions.size(); ++i) {
        if (!_boardLeaveConditions[i]->CanLeaveBoard(retryLeaveBoard)) return false;
    }
    return true;
}

BoardLeaveHelper::BoardLeaveHelper(Function<bool()> canLeave, ELeaveBoardPriority priority)
    : _canLeave(std::move(canLeave)), _priority(priority) {
    _boardStates = DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& event) {
        if (!event.BoardManager) return;
        auto& module = event.BoardManager->BoardLeaveModule();
        if (event.IsLoadingFinished()) {
            // Leaves the former board first, so the helper is in one list at most.
            UnregisterFromBoard();
            _module = &module;
            module.AddBoardLeaveCondition(*this);
        } else if (event.IsUnloading() && _module.Get() == &module) {
            UnregisterFromBoard();
        }
    });
}

bool BoardLeaveHelper::CanLeaveBoard(Action<> retryLeaveBoard) {
    // Stored before the question is put, so it is there for LaunchRetryLeaveBoard after a refusal.
    _retryLeaveBoard = std::move(retryLeaveBoard);
    return _canLeave && _canLeave();
}

void BoardLeaveHelper::LaunchRetryLeaveBoard() const {
    if (_retryLeaveBoard) _retryLeaveBoard();
}

void BoardLeaveHelper::UnregisterFromBoard() {
    if (auto module = std::exchange(_module, nullptr)) module->RemoveBoardCondition(*this);
}

}
