// The analytics events about metagame objects, such as locks, tiles and boards.
#pragma once
#include "base/unicode.h"
#include "metagame/api/records/metagame_objects.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// The key "Lock.Duels" is reported as "metagame_status.unlocked", "lock", "duels".
struct StateChangedEvent : AnalyticsEvent {
    // Both keep the spelling they were given. Only the event name and the indices are in lower
    // case, while ToEventSpec reports the originals.
    Text Key, Status;

    StateChangedEvent(Text key, Text status) : Key(std::move(key)), Status(std::move(status)) {}
    explicit StateChangedEvent(const UserMetagameObjectDto& user)
        : StateChangedEvent(user.Key, EnumName(user.Status)) {}
    Text GetAnalyticsEventName() const override {
        // Joins only the first two indices, so "Lock.Duels" with the status "UNLOCKED" gives
        // "metagame_status.unlocked.lock".
        auto indices = GetEventIndices();
        return Concat(indices[0], ".", indices[1]);
    }
    std::vector<Text> GetEventIndices() const override {
        const std::string key = ToLower(Key.View());
        const size_t dot = key.find('.');
        // Splits at the first dot only: "Fox.Red.Shard" gives "fox" and "red.shard". A key without
        // a dot fills both places, so "Fox" gives "fox" twice and there are still three indices
        // for GetAnalyticsEventName to read.
        return {"metagame_status." + ToLower(Status.View()), key.substr(0, dot),
            dot == key.npos ? key : key.substr(dot + 1)};
    }
    Value::Map ToEventSpec() const override { return {{"key", Key}, {"status", Status}}; }
    bool TrackMarketing() const override { return true; }
    Value GetDefaultValue() const override { return Status; }
};

struct StateChangedToPurchasableEvent : AnalyticsEvent {
    Text Key, ParentKey, Type, Status;

    Text GetAnalyticsEventName() const override { return Concat("metagame_unlocked.", Type); }
    // Unlike StateChangedEvent, this has a single index, the whole event name, and Type goes into
    // it without a change of case.
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName()}; }
    Value::Map ToEventSpec() const override {
        return {{"key", Key}, {"parent_key", ParentKey}, {"type", Type}, {"status", Status}};
    }
    bool TrackMarketing() const override { return true; }
    Value GetDefaultValue() const override { return Status; }
};

}
