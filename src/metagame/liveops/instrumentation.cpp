#include "metagame/liveops/instrumentation.h"

#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

static CacheKey Key() {
    return {"DynamicContentInstrumentation.SaveEventsRequest", 1};
}

DynamicContentInstrumentation::DynamicContentInstrumentation()
    : _listening(Service<IDataEventService>()->Subscribe<DynamicContentEvent>(
          [this](auto& event) { LogEvent(event); })) {
    if (auto left = Service<DiskBasedCache>()->Get<Ref<SaveEventsRequest>>(Key())) _queue = left->Events;
    FlushQueue();
}

void DynamicContentInstrumentation::LogEvent(const DynamicContentEvent& event) {
    auto known = std::ranges::find_if(_queue, [&](auto& other) {
        return other->FeatureId == event.FeatureId && other->ComponentId == event.ComponentId &&
            other->GetEventType() == event.GetEventType();
    });
    if (known != _queue.end()) {
        (*known)->Amount = std::max((*known)->Amount, 1) + 1;
    } else {
        known = _queue.insert(known, DeepCopy(event).As<DynamicContentEvent>());
    }
    (*known)->Timestamp = Clock::Instance()->ServerTime();
    Keep();
    const int threshold = Settings::DynamicContentQueueThreshold();
    if (std::ssize(_queue) > threshold) FlushQueue();
}

void DynamicContentInstrumentation::FlushQueue() {
    if (!_sending.empty() || _queue.empty()) return;
    auto request = Make<SaveEventsRequest>();
    _sending = std::exchange(_queue, {});
    request->Events = _sending;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::LogTriggerEvents(request).At(NetworkRequestPriority::Low),
        [self = Weak(this)](const Ref<Response>& answer) {
            if (!self) return;
            auto sent = std::exchange(self->_sending, {});
            if (!answer->IsSuccess) {
                Log::Info("FlushQueue failed",
                    {{"error_message", answer->Error ? answer->Error->Message : Text()}});
                self->_queue.insert(self->_queue.begin(), sent.begin(), sent.end());
            }
            self->Keep();
        });
}

void DynamicContentInstrumentation::Keep() {
    auto unsent = Make<SaveEventsRequest>();
    unsent->Events = _sending;
    unsent->Events.insert(unsent->Events.end(), _queue.begin(), _queue.end());
    Service<DiskBasedCache>()->Set(Key(), unsent->Events.empty() ? nullptr : unsent);
}

}
