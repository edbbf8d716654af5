// Lets an object keep the player from leaving the board. Such an object has a BoardLeaveHelper:
//
//   BoardLeaveHelper _leave{[this] { return !_countingRoutine; }, ELeaveBoardPriority::MEDIUM};
//
// The helper registers itself with each board that finishes loading from then on.
// Its function is called when the player wants to leave. If it has returned
// false, the object can later call LaunchRetryLeaveBoard, to leave after all.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/action.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class ELeaveBoardPriority : int32_t { HIGH = 0, MEDIUM = 1, LOW = 2 };

class IBoardLeaveCondition {
public:
    virtual ~IBoardLeaveCondition() = default;
    virtual ELeaveBoardPriority LeaveBoardPriority() const = 0;
    // Called when the player wants to leave. An object that returns false can call `retryLeaveBoard` later.
    virtual bool CanLeaveBoard(Action<> retryLeaveBoard) = 0;
};

class BoardLeaveModule : public Tracked {
public:
    void AddBoardLeaveCondition(IBoardLeaveCondition& condition);
    void RemoveBoardCondition(IBoardLeaveCondition& condition) {
        std::erase(_boardLeaveConditions, &condition);
    }
    bool CanLeaveBoard(const Action<>& retryLeaveBoard) const;  // asks by priority, until one refuses

private:
    std::vector<IBoardLeaveCondition*> _boardLeaveConditions;
};

class BoardLeaveHelper : public IBoardLeaveCondition {
public:
    BoardLeaveHelper(Function<bool()> canLeave, ELeaveBoardPriority priority);
    ~BoardLeaveHelper() override { UnregisterFromBoard(); }

    ELeaveBoardPriority LeaveBoardPriority() const override { return _priority; }
    bool CanLeaveBoard(Action<> retryLeaveBoard) override;
    void LaunchRetryLeaveBoard() const;

private:
    void UnregisterFromBoard();

    Function<bool()> _canLeave;
    ELeaveBoardPriority _priority;
    Action<> _retryLeaveBoard;
    Weak<BoardLeaveModule> _module;
    Connection _boardStates;
};

}
