// Work beside the main thread, answered on it.
#pragma once
#include "base/object.h"

namespace Kindrel {
using namespace Base;

class IParallelTask : public Object {
public:
    virtual void Work() = 0;      // on a thread of the pool: touches only what the task owns or locks
    virtual void Complete() = 0;  // afterwards, on the main thread; not when Work failed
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
