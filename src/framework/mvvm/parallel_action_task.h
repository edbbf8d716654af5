// Several things under way at once, and one answer when all of them have answered.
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
        return [state = _state] { state->OneDone(); };
    }
    void Then(Answer<> complete) {  // after the last Add; at once when nothing is missing
        _state->Complete = std::move(complete);
        _state->OneDone();
    }

private:
    struct State {
        int ConcurrentTasks = 1;  // that have not answered, and Then
        Answer<> Complete;
        void OneDone() {
            if (--ConcurrentTasks == 0) Complete();
        }
    };
    std::shared_ptr<State> _state = std::make_shared<State>();
};

}
