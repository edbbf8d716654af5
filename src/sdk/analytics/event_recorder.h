// Takes events from everywhere, cuts them into batches and has these encoded and stored beside the main thread.
#pragma once
#include "sdk/analytics/batch_store.h"
#include "sdk/analytics/event_batch.h"
#include "sdk/core/background_work.h"

namespace Corvane {

class EventRecorder {
public:
    // `onBatch` hears on the main thread of every batch that came together by itself.
    EventRecorder(Ref<BatchStore> store, Ref<BackgroundWork> worker, Text install, int buildType,
        Function<void()> onBatch);

    // Any thread. Names of parameters become lower case, dates milliseconds since 1970, enumerations names. The parameter
    // "time_override", a Windows file time, says when it happened. Throws InvalidArgument for a value that cannot travel.
    void AddEvent(EventType type, const Text& name, EventPriority priority, Value::Map parameters);

    // what waits is stored; afterwards on the main thread, also when nothing waited
    void Flush(Function<void()> stored = nullptr);
    void SetTenant(const Text& userId);  // what was recorded for another player stays his

    struct State {
        Text Session;
        int Flushes = 0, PendingEvents = 0;
    };
    State Progress();
    void WhenStuck(Function<void()> tell);  // a flush has taken too long; on the main thread

private:
    struct Writer;
    void Store(std::vector<Event> events, Function<void()> stored);

    Ref<BackgroundWork> _worker;
    std::shared_ptr<Writer> _writer;
    std::mutex _lock;
    std::vector<Event> _pending;
    Text _tenant;
};

}
