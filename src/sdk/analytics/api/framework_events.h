// Events about the program, its screens and all kinds of games. They are published through IDataEventService.
#pragma once
#include "match/core/api/enums/turns.h"
#include "rules/play/api/enums/game.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Harbix {

// The base of events that answer true to TrackMarketing(). Choosing between this and
// AnalyticsEvent is how a type below decides the matter, as none of them overrides the method
// again.
struct MarketingEvent : AnalyticsEvent {
    bool TrackMarketing() const override { return true; }
};

// ---- The program ----

struct AppStartEvent : MarketingEvent {
    Text GetAnalyticsEventName() const override { return "app_start"; }
};

struct AppOpenSourceEvent : MarketingEvent {
    static constexpr const char* REF_TYPE_KEY = "app_open_type";
    static constexpr const char* REF_SUBTYPE_KEY = "app_open_subtype";
    static constexpr const char* TPS_ID_KEY = "app_open_tps_id";
    // Whoever creates the event fills this, using the keys above. ToEventSpec() hands it on
    // unchanged, so a key that is missing here is missing in the event.
    Value::Map Params;

    Text GetAnalyticsEventName() const override { return "app_open_source"; }
    Value::Map ToEventSpec() const override { return Params; }
};

struct LowMemoryEvent : AnalyticsEvent {
    Text GetAnalyticsEventName() const override { return "low_memory_warning"; }
    int GetPriority() const override { return PRIORITY_HIGH; }
};

struct PushEnabledEvent : MarketingEvent {
    Text GetAnalyticsEventName() const override { return "push_enabled"; }
};
// Has a name of its own instead of sharing one with PushEnabledEvent and adding a flag, so the two
// are counted separately.
struct PushDisabledEvent : MarketingEvent {
    Text GetAnalyticsEventName() const override { return "push_disabled"; }
};

struct ClientBrandAssignmentEvent : AnalyticsEvent {
    Text iso, country, brand;
    bool isForced = false;

    Text GetAnalyticsEventName() const override { return "client_brand_assignment"; }
    int GetPriority() const override { return PRIORITY_HIGH; }
    Value::Map ToEventSpec() const override;
};

enum class InterstitialAdEvent : int32_t { SHOWN = 1, FINISHED = 2, FAILED = 3 };
// EnumName() needs the names listed here, so a new member of the enumeration must be added to this
// line as well.
ENUM_NAMES(InterstitialAdEvent, SHOWN, FINISHED, FAILED)

struct AdsInterstitialEvent : AnalyticsEvent {
    InterstitialAdEvent Event;

    explicit AdsInterstitialEvent(InterstitialAdEvent evt) : Event(evt) {}
    Text GetAnalyticsEventName() const override { return "ads_interstitial"; }
    Value::Map ToEventSpec() const override;
    // For SHOWN the indices are "ads_interstitial" and "SHOWN". The event therefore counts once
    // under the first alone, as a total, and once under both together.
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), EnumName(Event)}; }
};

// ---- Screens ----

enum class InteractionType : int32_t { UNKNOWN = 0, IMPRESSION = 1, CLICK = 2, TRANSITION = 3 };
ENUM_NAMES(InteractionType, UNKNOWN, IMPRESSION, CLICK, TRANSITION)

struct ScreenInteractionEvent : AnalyticsEvent {
    // Inside this struct the member hides the enumeration of the same name, which has to be
    // written as Harbix::InteractionType here.
    Text InteractionType;  // the name of a member of the enumeration above
    Text InteractionCategory, InteractionTrigger;
    Text PreviousScreenName, ScreenName, ScreenContent;
    Text EntityName, EntityCategory, EntityID;
    Text ButtonCategory, ButtonName, ButtonID;
    Text FlowIdentifier;
    int FlowOrder = 0;

    Text GetAnalyticsEventName() const override { return "screen_interaction"; }
    Value::Map ToEventSpec() const override;
    std::vector<Text> GetEventIndices() const override;
};

struct GameTriggerInvokedEvent : MarketingEvent {
    Text Trigger;

    Text GetAnalyticsEventName() const override { return "game_trigger_invoked"; }
    Value::Map ToEventSpec() const override;
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), Trigger}; }
    // The trigger is also the default value, besides being the second index, so it should be set
    // before the event is published.
    Value GetDefaultValue() const override { return Trigger; }
};

// ---- Games ----

struct GameAnalyticsEvent : MarketingEvent {
    ::Lexaro::GameType GameType;
    ::Lexaro::GameMode GameMode;

    // The two fields have no defaults, so each game event has to name its type and mode when it is
    // created. Derived types inherit this constructor or call it from their own.
    GameAnalyticsEvent(::Lexaro::GameType gameType, ::Lexaro::GameMode mode)
        : GameType(gameType), GameMode(mode) {}
};

enum class RoundExtensionEventName : int32_t { UNDEFINED = 0, IMPRESSION = 1, PURCHASED = 2 };
ENUM_NAMES(RoundExtensionEventName, UNDEFINED, IMPRESSION, PURCHASED)

struct RoundExtensionEvent : GameAnalyticsEvent {
    // The empty braces give 0, which is UNDEFINED. The inherited constructor sets only the type
    // and mode of the game, so this and the fields below have to be filled in afterwards.
    RoundExtensionEventName EventName{};
    int TierId = 0;
    Text RoomId, StorefrontListingId, BoostType;

    using GameAnalyticsEvent::GameAnalyticsEvent;
    Text GetAnalyticsEventName() const override;
    Value::Map ToEventSpec() const override;
    Value GetDefaultValue() const override { return GameType; }
};

struct TurnScoreEvent : GameAnalyticsEvent {
    Text State;  // the celebrated score: "twenty"

    // Takes the celebration as an enumeration, while State keeps it as a text. That is why this
    // type declares a constructor instead of inheriting the one of GameAnalyticsEvent.
    TurnScoreEvent(::Lexaro::GameType gameType, ::Lexaro::GameMode mode, Lexaro::CELEBRATION_STATES state);
    Text GetAnalyticsEventName() const override;
    Value::Map ToEventSpec() const override;
};

// Has no ToEventSpec() of its own, so of the methods overridden here only GetEventIndices() can
// pass the two IDs on.
struct DuelsTrackCompletedEvent : MarketingEvent {
    Text StyleID, TreeId;  // those of the ladder; TreeId may be absent

    Text GetAnalyticsEventName() const override { return "duels_track_completed"; }
    std::vector<Text> GetEventIndices() const override;
};

struct ConnectivityIssueEvent : AnalyticsEvent {
    int TournamentId = 0, Round = 0;
    Text DisconnectionType, TimeStamp;

    Text GetAnalyticsEventName() const override { return "connectivity_issue"; }
    int GetPriority() const override { return PRIORITY_HIGH; }
    Value::Map ToEventSpec() const override;
    // The kind of disconnection splits the count, but the tournament and the round don't: two
    // issues of one kind in rounds 1 and 2 count as 2 under the same name.
    std::vector<Text> GetEventIndices() const override {
        return {GetAnalyticsEventName(), DisconnectionType};
    }
};

}
