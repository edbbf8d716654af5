#include "platform/foundation/api/parallel_service.h"

#include "base/routine.h"

namespace Kindrel {

// The task returns to the main thread even if it has failed, because it must be destroyed there.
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
