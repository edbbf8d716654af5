#include "metagame/rule_data/event_data_service.h"

#include "base/json.h"
#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/analytics/api/records/client_events.h"

Base::Text Harbix::IEventDataService::GetEventName(const std::vector<Text>& indices) {
    Text name = "";
    for (auto& index : indices) name = name.Empty() ? index : name + "." + index;
    return ToLower(name);
}

namespace Lexaro {

EventDataService::EventDataService() {
    _connections +=
        Service<IDataEventService>()->Subscribe<AnalyticsEvent>([this](auto& event) { LogEvent(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (event.IsPaused && _session) _session->push.Dispose();
    });
}

void EventDataService::Init() {
    _session = nullptr;  // removes the old console commands before they are added again
    _session = Make<Session>();
    AddConsoleCommands();
    OnInitCallback();
}

// ---- Counting ----

void EventDataService::LogEvent(const AnalyticsEvent& event) {
    _pending.push_back({event.GetEventIndices(), event.GetDefaultValue().ToText(), event.IncrementValue});
    if (!_session) return;
    if (!_session->push) {
        _session->push = TickerTimeout(SECONDS_TO_WAIT_FOR_SERVER_PUSH, [this] { ServerPush(); });
    }
    for (auto& happening : std::exchange(_pending, {})) Write(happening);
}

void EventDataService::Write(const Happening& happening) try {
    SqliteFile::Change change(_database->Connection());
    const DateTime now = Clock::Instance()->ServerTime();
    std::vector<Text> prefix;
    for (auto& index : happening.indices) {
        prefix.push_back(index);
        Tables().Add(GetEventName(prefix), now, happening.value, happening.addUp);
    }
    change.Keep();
} catch (const std::exception& failure) {
    Log().WithDimension("event", GetEventName(happening.indices)).Error(failure);
}

// ---- The server's copy of the counts ----

// Returns the date, or the earliest possible one if the date lies in the future. Such dates were saved while
// the clock was wrong. If they counted, new events would seem old for a long time.
static DateTime Believed(DateTime date) {
    return date <= Clock::Instance()->ServerTime().AddMinutes(1) ? date : DateTime::Min();
}

EventDataService::Dates EventDataService::OnServer() {
    auto rows = _database->Connection().Run(
        "SELECT LastOccurrenceDate, LastSummaryDate FROM EventServerDates WHERE Id = 1");
    if (rows.empty()) return {};
    return {Believed(DateTime(rows[0][0].To<int64_t>(), DateTimeKind::Utc)),
        Believed(DateTime(rows[0][1].To<int64_t>(), DateTimeKind::Utc))};
}

void EventDataService::NoteOnServer(
    const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) {
    Dates dates = OnServer();
    for (auto& hour : occurrences) dates.lastHour = std::max(dates.lastHour, Believed(hour->DateHour));
    for (auto& summary : summaries) {
        dates.lastSummary = std::max(dates.lastSummary, Believed(summary->LastOccurrence));
    }
    _database->Connection().Run("REPLACE INTO EventServerDates VALUES (1, ?, ?)",
        {dates.lastHour.Ticks(), dates.lastSummary.Ticks()});
}

void EventDataService::UpsertEventData(
    const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) {
    if (!_session || (occurrences.empty() && summaries.empty())) return;
    const bool hasNews = !Tables().SummariesAfter(OnServer().lastSummary).empty();
    Tables().Merge(occurrences, summaries);
    // If this device has events that the server doesn't know yet, the dates must stay as they are. Otherwise
    // those events would never be sent.
    if (!hasNews) NoteOnServer(occurrences, summaries);
}

void EventDataService::ServerPush(Answer<bool> callback) {
    if (!_session || _session->isPushing) return callback(false);
    auto news = Make<EventDataPushRequest>();
    const Dates known = OnServer();
    news->EventOccurrences = Tables().OccurrencesFrom(known.lastHour);
    news->EventSummaries = Tables().SummariesAfter(known.lastSummary);
    if (news->EventOccurrences.empty() && news->EventSummaries.empty()) return callback(false);

    _session->isPushing = true;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SaveEventData(news),
        [this, session = Weak<Session>(_session), news, callback = std::move(callback)](
            const Ref<Response>& answer) {
            if (!session) return;
            session->isPushing = false;
            if (answer->IsSuccess) NoteOnServer(news->EventOccurrences, news->EventSummaries);
            callback(answer->IsSuccess);
        });
}

void EventDataService::ServerPull(Answer<bool> callback) {
    if (!_session) return callback(false);
    _session->pulling.push_back(std::move(callback));
    if (_session->pulling.size() > 1) return;
    auto request =
        Api::ListEventData().With("lastOccurenceDate", OnServer().lastHour.Format("MM/dd/yyyy HH:mm:ss"));
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [this, session = Weak<Session>(_session)](const auto& answer) {
            if (!session) return;
            auto waiting = std::exchange(session->pulling, {});
            if (answer->IsSuccess && answer->Data) {
                UpsertEventData(answer->Data->EventOccurrences, answer->Data->EventSummaries);
            }
            for (auto& callback : waiting) callback(answer->IsSuccess);
        });
}

// ---- Console commands ----

void EventDataService::AddConsoleCommands() {
    auto& commands = _session->connections;
    commands += GameConsole::AddCallback(
        "events-push", [this] { ServerPush(); }, "Manually triggers event data push to server");
    commands += GameConsole::AddCallback(
        "events-all",
        [this] {
            for (auto& summary : Tables().SummariesAfter(DateTime::Min())) Log().Info(ToJson(*summary));
        },
        "list all events");
    commands += GameConsole::AddCallback(
        "events-by-days",
        [this](Text name, int days) {
            const DateTime now = Clock::Instance()->ServerTime();
            Log::Info("Count of event occurrences in the last days",
                {{"event_name", name}, {"days", days},
                    {"count", GetEventOccurences(name, now.AddDays(-double(days)), now)}});
        },
        "events-by-days [eventName] [# of days] gets all events by the number of days");
    commands += GameConsole::AddCallback(
        "events-all-name",
        [this](Text name) {
            auto hours = Tables().OccurrencesFrom(DateTime::Min());
            std::erase_if(hours, [&](auto& hour) { return hour->EventName != name; });
            for (auto& hour : hours) {
                Log::Info("ConsoleGetAllEventsByName",
                    {{"date_hour", hour->DateHour}, {"occurrences", hour->Occurrences}});
            }
            Log::Info("Occurrences of event", {{"event_name", name}, {"occurrences", hours.size()}});
        },
        "events-all-name [event name] gets all by specified event name");
}

}
