/*
 * Connects the game's events with analytics. The constructor subscribes to both the data events
 * and the domain events; some domain events are republished as data events, so that they take the
 * same way as the others. Game actions are searched for bingos and used boosts, which are
 * published as events of their own. ReportEvent then hands the analytics events to the tracking
 * service.
 */
#include "app/startup/instrumentation.h"

#include "base/unicode.h"
#include "match/board/api/game_hint_event.h"
#include "match/core/api/boost_used_event.h"
#include "match/summary/api/game_completed_events.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "match/core/game_action_event.h"
#include "rules/board/api/records/board_layout.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

namespace {

struct LexaroBingoEvent : AnalyticsEvent {
    GameMode Mode;

    explicit LexaroBingoEvent(GameMode mode) : Mode(mode) {}
    Text GetAnalyticsEventName() const override { return "lexaro_bingo"; }
    Value::Map ToEventSpec() const override { return {{"game_mode", Mode}}; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), EnumName(Mode)}; }
    Value GetDefaultValue() const override { return Mode; }
};

void PublishData(const Object& event) {
    Service<IDataEventService>()->Publish(event);
}

// Exceptions are only logged, so that they don't reach the code that has published the event.
void ReportEvent(const Text& name, const AnalyticsEvent& event) try {
    Value::Map knownValues;
    for (auto& [key, value] : event.ToEventSpec()) {
        // Facts without a value are left out of the report.
        if (!value.None()) knownValues.Add(key, value);
    }
    Service<IAnalyticsEventApi>()->TrackCustomEvent(name, knownValues);
} catch (const std::exception& failure) {
    Log::Error(failure, {{"event", name}});
}

void PublishDerivedEvents(const GameActionDataEvent& action) {
    auto self = Service<ILexaroProfileService>()->Self();
    // Actions of other players arrive here, too. Without this check, an opponent's bingo would be
    // counted for this player.
    if (!self || action.Values.Get("player_id") != Value(self->UserId)) return;
    auto type = ParseEnum<GameType>(action.Values.Get("game_type").ToText());
    auto mode = ParseEnum<GameMode>(action.Values.Get("game_mode").ToText());
    // An action whose type or mode can't be parsed is dropped, as the derived events need both.
    if (!type || !mode) return;
    // A bingo uses at least a full rack of tiles in one action, and counts only for
    // GameType::LEXARO.
    const bool isBingo =
        *type == GameType::LEXARO && action.Values.Get("tiles_used").To<int>() >= BoardLayout::RACK_TILE_MAX;
    // The new event returns through the AnalyticsEvent subscription and is reported there as
    // "lexaro_bingo". One action can give both this event and a boost event.
    if (isBingo) PublishData(LexaroBingoEvent(*mode));
    if (Text boost = action.Values.Get("boost_type_used").ToText(); !boost.Empty()) {
        PublishData(BoostUsedEvent(*type, *mode, boost));
    }
}

}

Instrumentation::Instrumentation() {
    Service<IDataEventService> events;
    _connections += events->Subscribe<AnalyticsEvent>(
        [](auto& event) { ReportEvent(event.GetAnalyticsEventName(), event); });
    _connections += events->Subscribe<GameActionDataEvent>(&PublishDerivedEvents);
    // The name is made of the event's name, the game type and the mode, with dots between them and
    // in lower case. A game of type LEXARO thus has ".lexaro." in the middle.
    _connections += events->Subscribe<GameCompletedEvent>([](auto& event) {
        ReportEvent(ToLower(Concat(event.GetAnalyticsEventName(), '.', EnumName(event.Result.GameType), '.',
                        EnumName(event.Result.GameMode))),
            event);
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<GameHintDataEvent>([](auto& event) { PublishData(event); });
    _connections += DomainEvents::RegisterDomainEventHandler<GameTriggerInvokedEvent>(
        [](auto& event) { PublishData(event); });
    // The app start is reported when the profile is initialized, not when the program begins.
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(
        [](auto&) { PublishData(AppStartEvent()); });
    // Goes straight to the tracking service, with the level as text: level 7 is sent as "7".
    _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>(
        [](auto& event) { Service<IAnalyticsEventApi>()->TrackLevelUp(Concat(event.Level)); });
}

}
