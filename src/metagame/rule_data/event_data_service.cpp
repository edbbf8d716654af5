/*
 * Counts analytics events in the player's local database and keeps the counts in step with the
 * server's copy. Events reach LogEvent through a subscription, wait in a list while there is no
 * session, and are then written by SaveEvent. After a successful push the stored server dates move
 * forward, and these dates decide what the next push sends and from when a pull asks. Saving,
 * pushing and pulling all need _session, so Init must run first.
 */
#include "metagame/rule_data/event_data_service.h"

#include "base/json.h"
#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/analytics/api/records/client_events.h"

// Joins the indices with dots in lower case: {"Game", "Start"} gives "game.start". An empty list
// gives an empty name.
Base::Text Harbix::IEventDataService::GetEventName(const std::vector<Text>& indices) {
    Text name = "";
    for (auto& index : indices) name = name.Empty() ? index : name + "." + index;
    return ToLower(name);
}

namespace Lexaro {

EventDataService::EventDataService() {
    _lasting +=
        Service<IDataEventService>()->Subscribe<AnalyticsEvent>([this](auto& event) { LogEvent(event); });
    _lasting += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        if (event.IsPaused && _session) _session->pushTimeout.Dispose();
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
    // New events join the end of the list even when a session exists, so waiting events are
    // written first. The order matters where a value replaces the last one.
    _pendingEvents.push_back(
        {event.GetEventIndices(), event.GetDefaultValue().ToText(), event.IncrementValue});
    if (!_session) return;
    if (!_session->pushTimeout) {
        _session->pushTimeout = TickerTimeout(SECONDS_TO_WAIT_FOR_SERVER_PUSH, [this] { ServerPush(); });
    }
    // The list is emptied before the loop, so an event logged while saving goes into a fresh list
    // and can't disturb the iteration.
    for (auto& loggedEvent : std::exchange(_pendingEvents, {})) SaveEvent(loggedEvent);
}

// Counts the event under each prefix of its indices: {"Game", "Start", "Solo"} adds to "game",
// "game.start" and "game.start.solo". They share one time and one transaction, so they are
// committed together. If saving throws a standard exception, the event is logged as an error and
// not tried again, but later events are still saved.
void EventDataService::SaveEvent(const LoggedEvent& loggedEvent) try {
    SqliteFile::Transaction change(_database->Connection());
    const DateTime now = Clock::Instance()->ServerTime();
    std::vector<Text> prefix;
    for (auto& index : loggedEvent.indices) {
        prefix.push_back(index);
        Tables().AddOccurrence(GetEventName(prefix), now, loggedEvent.value, loggedEvent.addUp);
    }
    change.Commit();
} catch (const std::exception& failure) {
    Log().WithDimension("event", GetEventName(loggedEvent.indices)).Error(failure);
}

// ---- The server's copy of the counts ----

// Returns the date, or the earliest possible one if the date lies in the future. Such dates were saved while
// the clock was wrong. If they counted, new events would seem old for a long time.
static DateTime PlausibleDate(DateTime date) {
    // With a server time of 12:00:00, 12:00:40 is kept and 12:05:00 becomes DateTime::Min().
    return date <= Clock::Instance()->ServerTime().AddMinutes(1) ? date : DateTime::Min();
}

EventDataService::ServerDates EventDataService::LoadServerDates() {
    auto rows = _database->Connection().Run(
        "SELECT LastOccurrenceDate, LastSummaryDate FROM EventServerDates WHERE Id = 1");
    if (rows.empty()) return {};
    return {PlausibleDate(DateTime(rows[0][0].To<int64_t>(), DateTimeKind::Utc)),
        PlausibleDate(DateTime(rows[0][1].To<int64_t>(), DateTimeKind::Utc))};
}

void EventDataService::SaveServerDates(
    const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) {
    // Starting from the stored dates keeps older data from moving them back: with 14:00 stored,
    // hours 13:00 and 15:00 give 15:00.
    ServerDates dates = LoadServerDates();
    for (auto& hour : occurrences) dates.lastHour = std::max(dates.lastHour, PlausibleDate(hour->DateHour));
    for (auto& summary : summaries) {
        dates.lastSummary = std::max(dates.lastSummary, PlausibleDate(summary->LastOccurrence));
    }
    _database->Connection().Run("REPLACE INTO EventServerDates VALUES (1, ?, ?)",
        {dates.lastHour.Ticks(), dates.lastSummary.Ticks()});
}

void EventDataService::UpsertEventData(
    const EventTables::Occurrences& occurrences, const EventTables::Summaries& summaries) {
    if (!_session || (occurrences.empty() && summaries.empty())) return;
    // This must be asked before Merge. Afterwards the server's own newer summaries would look like
    // unsent events of this device.
    const bool hasUnsentEvents = !Tables().SummariesAfter(LoadServerDates().lastSummary).empty();
    Tables().Merge(occurrences, summaries);
    // If this device has events that the server doesn't know yet, the dates must stay as they are. Otherwise
    // those events would never be sent.
    if (!hasUnsentEvents) SaveServerDates(occurrences, summaries);
}

// The answer false can mean a failed request, but also no session, a push already under way or
// nothing new to send.
void EventDataService::ServerPush(Answer<bool> callback) {
    if (!_session || _session->isPushing) return callback(false);
    auto request = Make<EventDataPushRequest>();
    const ServerDates serverDates = LoadServerDates();
    request->EventOccurrences = Tables().OccurrencesFrom(serverDates.lastHour);
    request->EventSummaries = Tables().SummariesAfter(serverDates.lastSummary);
    if (request->EventOccurrences.empty() && request->EventSummaries.empty()) return callback(false);

    _session->isPushing = true;
    // The lambda keeps the request, so the new dates come from the data that was sent and not from
    // events counted meanwhile. After a failure the dates stay, and the next push covers the same
    // data again. If the session is gone, the callback isn't called.
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SaveEventData(request),
        [this, session = Weak<Session>(_session), request, callback = std::move(callback)](
            const Ref<Response>& response) {
            if (!session) return;
            session->isPushing = false;
            if (response->IsSuccess) SaveServerDates(request->EventOccurrences, request->EventSummaries);
            callback(response->IsSuccess);
        });
}

void EventDataService::ServerPull(Answer<bool> callback) {
    if (!_session) return callback(false);
    // Callers share one request: the first makes the size 1 and sends it, a second makes it 2 and
    // just waits for the same answer.
    _session->pullCallbacks.push_back(std::move(callback));
    if (_session->pullCallbacks.size() > 1) return;
    auto request = Api::ListEventData().With(
        "lastOccurenceDate", LoadServerDates().lastHour.Format("MM/dd/yyyy HH:mm:ss"));
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [this, session = Weak<Session>(_session)](const auto& response) {
            if (!session) return;
            // The list is emptied before the callbacks run, so a callback that calls ServerPull
            // again starts a new request.
            auto callbacks = std::exchange(session->pullCallbacks, {});
            if (response->IsSuccess && response->Data) {
                UpsertEventData(response->Data->EventOccurrences, response->Data->EventSummaries);
            }
            for (auto& callback : callbacks) callback(response->IsSuccess);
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
            // The period is counted back from this moment and not from midnight: 7 days means the
            // last 168 hours.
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
