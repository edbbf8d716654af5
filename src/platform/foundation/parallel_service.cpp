#include "platform/foundation/api/parallel_service.h"

#include "base/routine.h"

namespace Kindrel {

// The task travels back in any case, so that it goes on the main thread.
void ParallelService::QueueWork(Ref<IParallelTask> task) {
    RunOnPool([task = std::move(task)]() mutable {
        bool done = false;
        try {
            task->Work();
            done = true;
        } catch (...) {
            MainThread::Report("Parallel task");
        }
        MainThread::Post([task = std::move(task), done] {
            if (done) task->Complete();
        });
    });
}

}
