// Waits for several tasks that run at the same time, and answers once when all of them have finished.
//
//   ParallelActionTask all;
//   _bots->Initialize(all.Add());
//   _triggers->Initialize(all.Add());
//   all.Then(std::move(done));
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ParallelActionTask {
public:
    Answer<> Add() {
        ++_state->ConcurrentTasks;
        return [state = _state] { state->FinishTask(); };
    }
    // Call this after the last Add. If all tasks have already finished, `complete` is called at once.
    void Then(Answer<> complete) {
        _state->Complete = std::move(complete);
        _state->FinishTask();
    }

private:
    struct State {
        int ConcurrentTasks = 1;  // unfinished tasks, plus one until Then is called
        Answer<> Complete;
        void FinishTask() {
            --ConcurrentTasks;
            if (ConcurrentTasks == 0) Complete();
        }
    };
    std::shared_ptr<State> _state = std::make_shared<State>();
};

}
