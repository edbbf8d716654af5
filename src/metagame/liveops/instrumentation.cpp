/*
 * Collects dynamic content events, merges those with the same feature, component and type, and
 * sends them to the server in batches. An event waits in _queuedEvents, moves to _sentEvents while
 * a request is under way, and goes back if the request fails. Both lists are saved to the disk
 * cache, so the constructor can pick up events that an earlier run didn't get confirmed.
 */
#include "metagame/liveops/instrumentation.h"

#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

static CacheKey UnsentEventsKey() {
    return {"DynamicContentInstrumentation.SaveEventsRequest", 1};
}

DynamicContentInstrumentation::DynamicContentInstrumentation()
    : _eventConnection(Service<IDataEventService>()->Subscribe<DynamicContentEvent>(
          [this](auto& event) { LogEvent(event); })) {
    if (auto unsent = Service<DiskBasedCache>()->Get<Ref<SaveEventsRequest>>(UnsentEventsKey())) {
        _queuedEvents = unsent->Events;
    }
    FlushQueue();
}

void DynamicContentInstrumentation::LogEvent(const DynamicContentEvent& event) {
    auto queued = std::ranges::find_if(_queuedEvents, [&](auto& other) {
        return other->FeatureId == event.FeatureId && other->ComponentId == event.ComponentId &&
            other->GetEventType() == event.GetEventType();
    });
    // An Amount below 1 counts as one event, so the second equal event turns 0 into 2 and the
    // third makes it 3.
    if (queued != _queuedEvents.end()) {
        (*queued)->Amount = std::max((*queued)->Amount, 1) + 1;
    } else {
        // Copied, because the queue changes Amount and Timestamp later.
        queued = _queuedEvents.insert(queued, DeepCopy(event).As<DynamicContentEvent>());
    }
    (*queued)->Timestamp = Clock::Instance()->ServerTime();
    SaveEvents();
    const int threshold = Settings::DynamicContentQueueThreshold();
    // With a threshold of 5, the sixth different event asks for a flush.
    if (std::ssize(_queuedEvents) > threshold) FlushQueue();
}

void DynamicContentInstrumentation::FlushQueue() {
    // There is one request at a time; events that come meanwhile wait for a later flush.
    if (!_sentEvents.empty() || _queuedEvents.empty()) return;
    auto request = Make<SaveEventsRequest>();
    _sentEvents = std::exchange(_queuedEvents, {});
    request->Events = _sentEvents;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::LogTriggerEvents(request).At(NetworkRequestPriority::Low),
        [self = Weak(this)](const Ref<Response>& answer) {
            if (!self) return;
            auto sent = std::exchange(self->_sentEvents, {});
            if (!answer->IsSuccess) {
                Log::Info("FlushQueue failed",
                    {{"error_message", answer->Error ? answer->Error->Message : Text()}});
                // Failed events return to the front, ahead of those that came later.
                self->_queuedEvents.insert(self->_queuedEvents.begin(), sent.begin(), sent.end());
            }
            self->SaveEvents();
        });
}

void DynamicContentInstrumentation::SaveEvents() {
    auto unsent = Make<SaveEventsRequest>();
    // Events under way are saved as well until the answer arrives, so ending the game in between
    // doesn't lose them.
    unsent->Events = _sentEvents;
    unsent->Events.insert(unsent->Events.end(), _queuedEvents.begin(), _queuedEvents.end());
    Service<DiskBasedCache>()->Set(UnsentEventsKey(), unsent->Events.empty() ? nullptr : unsent);
}

}
