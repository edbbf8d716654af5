// Records analytics events from any thread, and groups them into batches. The batches are encoded and
// stored on a background thread.
#pragma once
#include "sdk/analytics/batch_store.h"
#include "sdk/analytics/event_batch.h"
#include "sdk/core/background_work.h"

namespace Corvane {

// When Windows file times begin, as the ticks of a DateTime.
inline constexpr int64_t FileTimeEpochTicks = 504'911'232'000'000'000;

class EventRecorder {
public:
    // `onBatch` is called on the main thread when a full batch has been stored, but not after Flush().
    EventRecorder(Ref<BatchStore> store, Ref<BackgroundWork> worker, Text install, int buildType,
        Function<void()> onBatch);

    // Any thread may call this. Parameter names are converted to lower case, dates to milliseconds
    // since 1970, and enumeration members to their names. The parameter "time_override" replaces the
    // time of the event. It is a Windows file time: 100 ns units since 1601. Throws InvalidArgument if
    // a parameter has a type that can't be sent.
    void AddEvent(EventType type, const Text& name, EventPriority priority, Value::Map parameters);

    // Stores the pending events. Then `onStored` is called on the main thread, even if no event was pending.
    void Flush(Function<void()> onStored = nullptr);
    // Sets the player to whom events belong. Pending events of another player are stored first.
    void SetTenant(const Text& userId);

    struct State {
        Text Session;
        int FlushCount = 0, PendingEventCount = 0;
    };
    State GetState();
    // Calls `onStuck` on the main thread if storing has taken too long.
    void SetStuckHandler(Function<void()> onStuck);

private:
    struct Writer;
    void StoreEvents(std::vector<Event> events, Function<void()> onStored);

    Ref<BackgroundWork> _worker;
    std::shared_ptr<Writer> _writer;
    std::mutex _lock;
    std::vector<Event> _pending;
    Text _tenant;
};

}
