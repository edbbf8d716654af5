/*
 * Reports a new player's milestones to analytics: levels, the first game, and goals for turns,
 * adverts and minutes on the day the account was created. Init subscribes to events just for the
 * goals that are still open, and a handler ends its own subscription once its goal is reached or
 * the day is over. Progress in adverts and minutes is kept in preferences, so it survives a
 * restart, while levels, games and turns are read from the profile.
 */
#include "app/startup/first_steps.h"

#include "app/startup/environment_config.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "rules/play/stats_events.h"
#include "sdk/ads/api/ad_shown_event.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/records/profile.h"

namespace Lexaro {

static constexpr int LastReportedLevel = 20, TurnGoal = 15, AdvertGoal = 3;
static constexpr float MinuteGoal = 60;

// The keys of preferences.
static constexpr const char* MinutesPlayedKey = "TotalMinutesPlayed";
static constexpr const char* HourReportedKey = "FirebaseEventPlay60MinD0Sent";
static constexpr const char* AdvertsSeenKey = "TotalRVViewed";
static constexpr const char* AdvertsReportedKey = "FirebaseEvent3RVViewedD0Sent";

static const Ref<LexaroProfileModel>& Self() {
    return Service<ILexaroProfileService>()->Self();
}
// Asked again inside the handlers, because the day can end while the client is running.
static bool IsFirstDay() {
    return Self()->IsTheSameDayAsAccountCreation(*Clock::Instance());
}

static int OwnStatistic(const char* name) {
    return Self()->Stats->UserStats.Get(name);
}

static void ReportMilestone(const Text& milestone) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent(
        milestone, {{"environment", EnumName(EnvironmentConfig::Current)}});
}

void FirstSteps::Init() {
    // Init may run again, for example for another profile. The old subscriptions are dropped
    // first, or events would be counted twice.
    for (auto* each : {&_levels, &_firstGame, &_turns, &_adverts, &_pauses, &_quit}) *each = {};
    if (Self()->Level < LastReportedLevel) {
        _levels = DomainEvents::RegisterDomainEventHandler<LevelUpEvent>([this](auto& e) {
            constexpr int reportedLevels[] = {2, 5, 7, 10, 15, LastReportedLevel};
            if (std::ranges::count(reportedLevels, e.CurrentLevel)) {
                // One digit gets a leading zero: level 5 reports "event_reachedlevel05", level 10
                // "event_reachedlevel10".
                ReportMilestone(Concat("event_reachedlevel", e.CurrentLevel < 10 ? "0" : "", e.CurrentLevel));
            }
            if (e.CurrentLevel == LastReportedLevel) _levels.End();
        });
    }
    if (OwnStatistic("GamesPlayed") < 1) {
        _firstGame = DomainEvents::RegisterDomainEventHandler<GameCompletedDomainEvent>([this](auto&) {
            ReportMilestone("event_completedfirstlexarogame");
            _firstGame.End();
        });
    }
    // Everything below counts on the first day only; levels and the first game have no such limit.
    if (!IsFirstDay()) return;
    if (OwnStatistic("TurnBased.TurnsTaken") < TurnGoal) {
        _turns = Service<IDataEventService>()->Subscribe<GameTurnTakenEvent>([this](auto&) {
            const bool isInTime = IsFirstDay();
            // With 14 turns on the first day it goes on waiting. With 15 it reports and ends, and
            // after that day it ends without a report.
            if (isInTime && OwnStatistic("TurnBased.TurnsTaken") < TurnGoal) return;
            if (isInTime) ReportMilestone("new_real_time_d015moves");
            _turns.End();
        });
    }
    if (!PlayerPrefsProxy::HasKey(AdvertsReportedKey)) {
        _adverts = DomainEvents::RegisterDomainEventHandler<AdShownEvent>([this](auto&) { CountAdverts(); });
    }
    if (!PlayerPrefsProxy::HasKey(HourReportedKey)) {
        // The client is in use now, so the first stretch of playing time starts here.
        _returnedAt = Clock::Instance()->DeviceTime();
        _pauses = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
            _isAway = e.IsPaused;
            // A stretch ends with the pause and is added to the total; the next one starts with
            // the return.
            if (e.IsPaused) return CountMinutes();
            _returnedAt = Clock::Instance()->DeviceTime();
            if (!IsFirstDay()) {
                _pauses.End();
                _quit.End();
            }
        });
        _quit = DomainEvents::RegisterDomainEventHandler<ApplicationQuitEvent>([this](auto&) {
            // If the client quits while paused, the pause has already counted these minutes.
            // Counting again would add the time away.
            if (!_isAway) CountMinutes();
        });
    }
}

void FirstSteps::CountAdverts() {
    if (!IsFirstDay()) return _adverts.End();
    // Includes the advert just shown. The first two save 1 and 2, and the third reaches the goal
    // of 3.
    const int seen = PlayerPrefsProxy::GetInt(AdvertsSeenKey) + 1;
    if (seen < AdvertGoal) return PlayerPrefsProxy::PutInt(AdvertsSeenKey, seen);
    ReportMilestone("event_d03RV");
    PlayerPrefsProxy::DeleteKey(AdvertsSeenKey);
    // This key stops Init from subscribing again at the next start, now that the counter is
    // deleted.
    PlayerPrefsProxy::PutBool(AdvertsReportedKey, true);
    _adverts.End();
}

void FirstSteps::CountMinutes() {
    // With 45 minutes saved, a stretch of 10 saves 55. Another of 6 makes 61, which reaches the
    // goal of 60 and is reported.
    const float played = PlayerPrefsProxy::GetFloat(MinutesPlayedKey) +
        float((Clock::Instance()->DeviceTime() - _returnedAt).TotalMinutes());
    if (played < MinuteGoal) return PlayerPrefsProxy::PutFloat(MinutesPlayedKey, played);
    ReportMilestone("event_playtimed0_60min");
    PlayerPrefsProxy::DeleteKey(MinutesPlayedKey);
    PlayerPrefsProxy::PutBool(HourReportedKey, true);
    // Both subscriptions end together, so that quitting after the report doesn't begin a new
    // total.
    _pauses.End();
    _quit.End();
}

}
