#include "platform/foundation/api/parallel_service.h"

#include "base/routine.h"

namespace Kindrel {

// The task returns to the main thread even if it has failed, because it must be destroyed there.
void ParallelService::QueueWork(Ref<IParallelTask> task) {
    RunOnPool([task = std::move(task)]() mutable {
        bool isDone = false;
        try {
            task->Work();
            isDone = true;
        } catch (...) {
            MainThread::Report("Parallel task");
        }
        MainThread::Post([task = std::move(task), isDone] {
            if (isDone) task->Complete();
        });
    });
}

}
