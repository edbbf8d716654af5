// Counts analytics events in the player's database on this device, and exchanges the counts with the server.
#pragma once
#include "framework/mvvm/of_player.h"
#include "framework/shell/user_local_database.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/event_tables.h"
#include "sdk/analytics/api/event_data_service.h"

namespace Lexaro {

struct CountsOfPlayer {
    // Lives from the player's sign-in until the client restarts. Later answers belong to no session and are
    // ignored.
    struct Session {
        bool isPushing = false;
        std::vector<Answer<bool>> pullCallbacks;
        TickerTimeout pushTimeout;  // sends the counts some time after the first new event
        Connections connections;
    };

    Ref<Session> _session;
};

class EventDataService final : public BaseService, OfPlayer<CountsOfPlayer>, public IEventDataService {
public:
    EventDataService();

    void LogEvent(const AnalyticsEvent& event) override;
    int GetEventOccurences(const Text& name, DateTime start, DateTime end) override {
        return Tables().CountOccurrences(name, start, end);
    }
    Ref<EventSummaryDto> GetEventSummary(const Text& name) override { return Tables().FindSummary(name); }

    void UpsertEventData(
        const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) override;
    void ServerPush(Answer<bool> callback = nullptr) override;
    void ServerPull(Answer<bool> callback = nullptr) override;
    DateTime GetLastOccurrenceDateFromServer() override { return LoadServerDates().lastHour; }

private:
    static constexpr float SECONDS_TO_WAIT_FOR_SERVER_PUSH = 30;

    struct LoggedEvent {
        std::vector<Text> indices;
        Text value;
        bool addUp;  // adds the value to the last one instead of replacing it
    };
    // The dates of the newest data that the server has.
    struct ServerDates {
        DateTime lastHour, lastSummary;
    };
    void Init() override;
    void AddConsoleCommands();
    void SaveEvent(const LoggedEvent& happening);
    EventTables Tables() { return EventTables(_database->Connection()); }
    ServerDates LoadServerDates();
    // Remembers that the server has this data.
    void SaveServerDates(
        const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries);

    std::vector<LoggedEvent> _pendingEvents;  // events that happened while no player was signed in
    Service<UserLocalDatabase> _database;
    Connections _lasting;
};

}
