// Counts the player's analytics events by the hour, so that the server's rules can ask how often something
// has happened. An event counts under every prefix of its indices: game_start, game_start.lexaro and
// game_start.lexaro.classic.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

struct AnalyticsEvent;
struct EventOccurrenceDto;
struct EventSummaryDto;

class IEventDataService : public virtual IBaseService {
public:
    static Text GetEventName(const std::vector<Text>& indices);

    // Events that are published through IDataEventService are logged without this call.
    virtual void LogEvent(const AnalyticsEvent& event) = 0;
    // Counts the occurrences in all hours that begin between `start` and `end`, both included.
    virtual int GetEventOccurences(const Text& name, DateTime start, DateTime end) = 0;
    // Returns null if the event has never happened.
    virtual Ref<EventSummaryDto> GetEventSummary(const Text& name) = 0;

    // ---- The server's copy, for the player's other devices ----
    // Adds data that the server has sent.
    virtual void UpsertEventData(
        const std::vector<Ref<EventOccurrenceDto>>&, const std::vector<Ref<EventSummaryDto>>&) = 0;
    virtual void ServerPush(Answer<bool> callback = nullptr) = 0;  // false if there is nothing new, too
    virtual void ServerPull(Answer<bool> callback = nullptr) = 0;
    virtual DateTime GetLastOccurrenceDateFromServer() = 0;
};

}
