// The player's own history of analytics events, counted by the hour, for the server's rules to ask about. An event counts
// under every prefix of its indices: game_start, game_start.lexaro, game_start.lexaro.classic.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

struct AnalyticsEvent;
struct EventOccurrenceDto;
struct EventSummaryDto;

class IEventDataService : public virtual IBaseService {
public:
    static Text GetEventName(const std::vector<Text>& indices);

    virtual void LogEvent(const AnalyticsEvent& event) = 0;  // those on the data event bus need not be told
    // in the hours that begin then, both included
    virtual int GetEventOccurences(const Text& name, DateTime start, DateTime end) = 0;
    // null: it never happened
    virtual Ref<EventSummaryDto> GetEventSummary(const Text& name) = 0;

    // ---- The server keeps a copy, for the player's other devices ----
    virtual void UpsertEventData(
        const std::vector<Ref<EventOccurrenceDto>>&, const std::vector<Ref<EventSummaryDto>>&) = 0;
    virtual void ServerPush(Answer<bool> callback = nullptr) = 0;  // false also when there is nothing new
    virtual void ServerPull(Answer<bool> callback = nullptr) = 0;
    virtual DateTime GetLastOccurrenceDateFromServer() = 0;
};

}
