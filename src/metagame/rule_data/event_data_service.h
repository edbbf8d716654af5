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
        std::vector<Answer<bool>> pulling;
        TickerTimeout push;  // sends the counts some time after the first new event
        Connections connections;
    };

    Ref<Session> _session;
};

class EventDataService final : public BaseService, OfPlayer<CountsOfPlayer>, public IEventDataService {
public:
    EventDataService();

    void LogEvent(const AnalyticsEvent& event) override;
    int GetEventOccurences(const Text& name, DateTime start, DateTime end) override {
        return Tables().Count(name, start, end);
    }
    Ref<EventSummaryDto> GetEventSummary(const Text& name) override { return Tables().Summary(name); }

    void UpsertEventData(
        const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) override;
    void ServerPush(Answer<bool> callback = nullptr) override;
    void ServerPull(Answer<bool> callback = nullptr) override;
    DateTime GetLastOccurrenceDateFromServer() override { return OnServer().lastHour; }

private:
    static constexpr float SECONDS_TO_WAIT_FOR_SERVER_PUSH = 30;

    struct Happening {
        std::vector<Text> indices;
        Text value;
        bool addUp;  // adds the value to the last one instead of replacing it
    };
    // The dates of the newest data that the server has.
    struct Dates {
        DateTime lastHour, lastSummary;
    };
    void Init() override;
    void AddConsoleCommands();
    void Write(const Happening& happening);
    EventTables Tables() { return EventTables(_database->Connection()); }
    Dates OnServer();
    // Remembers that the server has this data.
    void NoteOnServer(const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries);

    std::vector<Happening> _pending;  // events that happened while no player was signed in
    Service<UserLocalDatabase> _database;
    Connections _connections;
};

}
