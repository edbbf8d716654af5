#include "sdk/analytics/event_batch.h"

#include "base/message_pack.h"

namespace Corvane {

Bytes EventBatch::Serialize() const {
    Value::List events;
    for (auto& event : Events) {
        events.push_back(Value::List{event.Time, int(event.Priority), int(event.EventType), event.Name,
            event.DupeIndex, event.Parameters});
    }
    return ToMessagePack(Value::List{nullptr, Session, Sequence, BuildType, events, "client",
        Value::Map{{"tenant", Tenant}, {"install", Install}}});
}

// The token is the first element of the list. While it is missing, this element is null, which
// is the single byte 0xc0.
Bytes EventBatch::WithToken(ByteView serialized, const Text& deviceToken) {
    if (serialized.size() < 2 || serialized[1] != 0xc0) return {};
    Bytes bytes{serialized[0]};
    Bytes token = ToMessagePack(deviceToken);
    bytes.insert(bytes.end(), token.begin(), token.end());
    bytes.insert(bytes.end(), serialized.begin() + 2, serialized.end());
    return bytes;
}

void EventBatch::ReduceParamsOnDuplicateEvents() {
    // The index of the first event that has this name and these parameter names, in the same order.
    std::map<std::pair<Text, std::vector<Text>>, int> firstIndices;
    for (int i = 0; i < int(Events.size()); ++i) {
        auto& event = Events[size_t(i)];
        auto [found, isNew] = firstIndices.try_emplace({event.Name, event.Parameters.Keys()}, i);
        if (isNew) continue;
        Value::Map changedParameters;
        for (auto& [name, value] : event.Parameters) {
            if (value != *Events[size_t(found->second)].Parameters.Find(name)) {
                changedParameters.Add(name, value);
            }
        }
        event.Name = nullptr;
        event.DupeIndex = found->second;
        event.Parameters = std::move(changedParameters);
    }
}

}
