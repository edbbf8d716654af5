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

static constexpr int HighestLevel = 20, EnoughTurns = 15, EnoughAdverts = 3;
static constexpr float EnoughMinutes = 60;

// The keys of preferences.
static constexpr const char* MinutesPlayed = "TotalMinutesPlayed";
static constexpr const char* HasPlayedAnHour = "FirebaseEventPlay60MinD0Sent";
static constexpr const char* AdvertsSeen = "TotalRVViewed";
static constexpr const char* HasSeenAdverts = "FirebaseEvent3RVViewedD0Sent";

static const Ref<LexaroProfileModel>& Self() {
    return Service<ILexaroProfileService>()->Self();
}
static bool IsFirstDay() {
    return Self()->IsTheSameDayAsAccountCreation(*Clock::Instance());
}

static int StatOf(const char* name) {
    return Self()->Stats->UserStats.Get(name);
}

static void Tell(const Text& milestone) {
    Service<IAnalyticsEventApi>()->TrackCustomEvent(
        milestone, {{"environment", EnumName(EnvironmentConfig::Current)}});
}

void FirstSteps::Init() {
    for (auto* each : {&_levels, &_firstGame, &_turns, &_adverts, &_pauses, &_quit}) *each = {};
    if (Self()->Level < HighestLevel) {
        _levels = DomainEvents::RegisterDomainEventHandler<LevelUpEvent>([this](auto& e) {
            constexpr int told[] = {2, 5, 7, 10, 15, HighestLevel};
            if (std::ranges::count(told, e.CurrentLevel)) {
                Tell(Concat("event_reachedlevel", e.CurrentLevel < 10 ? "0" : "", e.CurrentLevel));
            }
            if (e.CurrentLevel == HighestLevel) _levels.End();
        });
    }
    if (StatOf("GamesPlayed") < 1) {
        _firstGame = DomainEvents::RegisterDomainEventHandler<GameCompletedDomainEvent>([this](auto&) {
            Tell("event_completedfirstlexarogame");
            _firstGame.End();
        });
    }
    if (!IsFirstDay()) return;
    if (StatOf("TurnBased.TurnsTaken") < EnoughTurns) {
        _turns = Service<IDataEventService>()->Subscribe<GameTurnTakenEvent>([this](auto&) {
            const bool isInTime = IsFirstDay();
            if (isInTime && StatOf("TurnBased.TurnsTaken") < EnoughTurns) return;
            if (isInTime) Tell("new_real_time_d015moves");
            _turns.End();
        });
    }
    if (!PlayerPrefsProxy::HasKey(HasSeenAdverts)) {
        _adverts = DomainEvents::RegisterDomainEventHandler<AdShownEvent>([this](auto&) { CountAdverts(); });
    }
    if (!PlayerPrefsProxy::HasKey(HasPlayedAnHour)) {
        _cameBack = Clock::Instance()->DeviceTime();
        _pauses = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
            _isAway = e.IsPaused;
            if (e.IsPaused) return CountMinutes();
            _cameBack = Clock::Instance()->DeviceTime();
            if (!IsFirstDay()) {
                _pauses.End();
                _quit.End();
            }
        });
        _quit = DomainEvents::RegisterDomainEventHandler<ApplicationQuitEvent>([this](auto&) {
            if (!_isAway) CountMinutes();
        });
    }
}

void FirstSteps::CountAdverts() {
    if (!IsFirstDay()) return _adverts.End();
    const int seen = PlayerPrefsProxy::GetInt(AdvertsSeen) + 1;
    if (seen < EnoughAdverts) return PlayerPrefsProxy::PutInt(AdvertsSeen, seen);
    Tell("event_d03RV");
    PlayerPrefsProxy::DeleteKey(AdvertsSeen);
    PlayerPrefsProxy::PutBool(HasSeenAdverts, true);
    _adverts.End();
}

void FirstSteps::CountMinutes() {
    const float played = PlayerPrefsProxy::GetFloat(MinutesPlayed) +
        float((Clock::Instance()->DeviceTime() - _cameBack).TotalMinutes());
    if (played < EnoughMinutes) return PlayerPrefsProxy::PutFloat(MinutesPlayed, played);
    Tell("event_playtimed0_60min");
    PlayerPrefsProxy::DeleteKey(MinutesPlayed);
    PlayerPrefsProxy::PutBool(HasPlayedAnHour, true);
    _pauses.End();
    _quit.End();
}

}
