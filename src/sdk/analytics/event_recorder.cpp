#include "sdk/analytics/event_recorder.h"

#include "base/guid.h"
#include "base/main_thread.h"
#include "base/unicode.h"
#include "sdk/core/logger.h"

namespace Corvane {

static constexpr size_t MaxBatchEvents = 30;      // in a batch
static constexpr size_t MaxBatchBytes = 102'400;  // in a batch with its token
static constexpr size_t ReservedTokenBytes = 64;      // reserved for the token, which is inserted later

// ---- On the background thread ----

struct EventRecorder::Writer {
    Ref<BatchStore> store;
    Text install;
    int buildType;
    Function<void()> onBatch;
    Text session = Guid::New().Digits();
    int sequence = 0;
    std::atomic<int> flushCount = 0;
    Function<void()> onStuck = nullptr;  // used on the main thread only

    void WriteBatches(std::vector<Event> events, const Text& tenant, int closingCount) {
        ++flushCount;
        std::span<Event> remaining = events;
        while (!remaining.empty()) {
            remaining = remaining.subspan(WriteBatch(remaining, tenant, closingCount));
        }
    }

private:
    // Stores as many of the first events as fit into a batch, and returns their number. An event that
    // is too large even for a batch of its own is dropped, and counts as stored.
    size_t WriteBatch(std::span<const Event> events, const Text& tenant, int closingCount) {
        EventBatch batch{session, sequence, buildType, {events.begin(), events.end()}, tenant, install};
        batch.ReduceParamsOnDuplicateEvents();
        Bytes bytes = batch.Serialize();
        if (bytes.size() + ReservedTokenBytes <= MaxBatchBytes) {
            store->Persist(bytes, closingCount);
            ++sequence;
        } else if (events.size() > 1) {
            return WriteBatch(events.first(events.size() / 2), tenant, closingCount);
        } else {
            QDLogger::LogError(Concat("Event ", events[0].Name,
                                   " removed since it is producing a batch bigger than allowed!"),
                "ZINTERA-ANALYTICS");
        }
        return events.size();
    }
};

// ---- On any thread ----

static int64_t UnixMilliseconds(DateTime time) {
    return (time.ToUniversalTime().Ticks() - DateTime::UnixEpochTicks) / TimeSpan::PerMillisecond;
}

// Converts a parameter's value to a type that can be sent.
static Value SendableValue(const Text& key, const Value& value) {
    if (value.Is<DateTime>()) return UnixMilliseconds(value.As<DateTime>());
    if (std::holds_alternative<Value::Enum>(value.AsVariant())) return value.ToText();
    return std::visit(
        [&]<class T>(const T&) -> Value {
            if constexpr (std::is_arithmetic_v<T> || std::same_as<T, std::monostate> ||
                std::same_as<T, Text> || std::same_as<T, Bytes>) {
                return value;
            } else {
                throw InvalidArgument(
                    Concat("Parameter type not supported ", value.TypeName(), " in key ", key));
            }
        },
        value.AsVariant());
}

EventRecorder::EventRecorder(
    Ref<BatchStore> store, Ref<BackgroundWork> worker, Text install, int buildType, Function<void()> onBatch)
    : _worker(std::move(worker)),
      _writer(new Writer{std::move(store), std::move(install), buildType, std::move(onBatch)}) {}

void EventRecorder::AddEvent(
    EventType type, const Text& name, EventPriority priority, Value::Map parameters) {
    if (!_writer->store->IsOpen()) return;
    Event event{.Time = UnixMilliseconds(DateTime::UtcNow()),
        .Priority = priority,
        .EventType = type,
        .Name = name,
        .Parameters = {}};
    for (auto& [key, value] : parameters) {
        Text lowerKey = ToLower(key);
        if (key == "time_override" && !value.None()) {
            event.Time =
                UnixMilliseconds(DateTime(value.To<int64_t>() + FileTimeEpochTicks, DateTimeKind::Utc));
        } else if (lowerKey != key) {
            // If the names of two parameters differ only in case, this one replaces the lower-case one.
            event.Parameters.Set(lowerKey, SendableValue(key, value));
        } else {
            event.Parameters.TryAdd(key, SendableValue(key, value));
        }
    }
    std::vector<Event> fullBatch;
    {
        std::lock_guard hold(_lock);
        _pending.push_back(std::move(event));
        if (_pending.size() >= MaxBatchEvents) fullBatch.swap(_pending);
    }
    if (!fullBatch.empty()) StoreEvents(std::move(fullBatch), [writer = _writer] { writer->onBatch(); });
}

void EventRecorder::StoreEvents(std::vector<Event> events, Function<void()> onStored) {
    Text tenant;
    {
        std::lock_guard hold(_lock);
        tenant = _tenant;
    }
    auto reportStuck = [writer = _writer] {
        MainThread::Post([writer] {
            if (writer->onStuck) writer->onStuck();
        });
    };
    _worker->ScheduleBackgroundWork({
        .Work = [writer = _writer, events = std::move(events), tenant,
                    closingCount = _writer->store->ClosingCount()](
                    std::stop_token) { writer->WriteBatches(events, tenant, closingCount); },
        .Completion = std::move(onStored),
        .Identifier = "Flush",
        .OnTimeExceeded = std::move(reportStuck),
        .MaxTimeMilliseconds = 5000,
    });
}

EventRecorder::State EventRecorder::GetState() {
    std::lock_guard hold(_lock);
    return {_writer->session, _writer->flushCount, int(_pending.size())};
}

void EventRecorder::SetStuckHandler(Function<void()> onStuck) {
    _writer->onStuck = std::move(onStuck);
}

void EventRecorder::Flush(Function<void()> onStored) {
    std::vector<Event> pendingEvents;
    {
        std::lock_guard hold(_lock);
        pendingEvents.swap(_pending);
    }
    // Even without events, the caller has to wait for a full batch that is still being stored.
    if (!pendingEvents.empty() || onStored) StoreEvents(std::move(pendingEvents), std::move(onStored));
}

void EventRecorder::SetTenant(const Text& userId) {
    bool isOtherPlayer;
    {
        std::lock_guard hold(_lock);
        isOtherPlayer = !_tenant.Empty() && _tenant != userId;
    }
    if (isOtherPlayer) Flush();
    std::lock_guard hold(_lock);
    _tenant = userId;
}

}
