// Runs tasks on other threads, and completes them on the main thread.
#pragma once
#include "base/object.h"

namespace Kindrel {
using namespace Base;

class IParallelTask : public Object {
public:
    // Runs on a pool thread, and may only use what the task owns or locks.
    virtual void Work() = 0;
    // Runs on the main thread afterwards, unless Work has thrown.
    virtual void Complete() = 0;
};

class IParallelService {
public:
    virtual ~IParallelService() = default;
    virtual void QueueWork(Ref<IParallelTask> task) = 0;
};

class ParallelService : public IParallelService {
public:
    void QueueWork(Ref<IParallelTask> task) override;
};

}
