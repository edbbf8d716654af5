/*
 * Registers the records of dynamic content, turns its events into analytics data, and counts
 * events in a player's feature statistics. An event goes two ways: its numbered record fields are
 * what the game server can get, while ToEventSpec builds a separate map for analytics that also
 * holds values left out of the record. Both the map and the counting ask the event for its type
 * through a virtual method, so a subclass decides how it is reported and where it is counted.
 */
#include "metagame/api/records/dynamic_content.h"

#include "metagame/api/enums/dynamic_content.h"
#include "metagame/api/records/dynamic_actions.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/sign_in.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

RECORD(ClearUserFeatureStatsCacheEvent, FeatureID = 1, Impressions = 2, Conversions = 3, Actions = 4, Closes = 5);
RECORD(ServerDynamicComponentDTO, Type = 1, ComponentName = 2, Data = 3, ComponentId = 4);
// Number 2 isn't used; the other numbers belong to their fields and shouldn't be shifted to close
// the gap.
RECORD(LocalTriggerDTO, FeatureId = 1, StartDate = 3, EndDate = 4, MaxImpressions = 5, MaxActions = 6,
    MaxImpressionsPerSession = 7, StoreFrontContext = 8, SessionMinutes = 9, Priority = 10, ContentType = 11, AssetBundle = 12,
    AssetName = 13, ServerComponents = 14, TemplateId = 15, GameTriggers = 16, EligibilityRules = 17, ActionResults = 18,
    HasAction = 19, MaxConversions = 20);
RECORD(PushDynamicContentDomainEvent, DynamicDTO = 1);

// Maps a number to each direct subclass; 56 has no entry. DynamicConversionMetadataEvent is
// missing because it derives from DynamicConversionEvent, which lists it in a table of its own.
// Subclass fields start at 301, above the 201 to 203 used here.
const RecordType DynamicContentEvent::record = RecordType::Of<DynamicContentEvent>("DynamicContentEvent", {
    RECORD_FIELDS(DynamicContentEvent, FeatureId = 201, ComponentId = 202, Amount = 203)
}, {
    {50, &DynamicActionEvent::record},
    {51, &DynamicClickEvent::record},
    {52, &DynamicCloseEvent::record},
    {53, &DynamicErrorEvent::record},
    {54, &DynamicImpressionEvent::record},
    {55, &DynamicLinkEvent::record},
    {57, &DynamicPurchaseEvent::record},
    {58, &DynamicConversionEvent::record},
});

// Its list holds references to the abstract event base, so the table above is what links the
// entries to their real types.
RECORD(SaveEventsRequest, Events = 1);
RECORD(TriggerRequest, FeatureIds = 1, LastUpdated = 2, DefaultFeatureOverrides = 3, DeepLinkId = 4, LastEventDataOccurrence = 5);
RECORD(UserFeatureStatsDto, UserId = 1, FeatureId = 2, Impressions = 3, Conversions = 4, Closes = 5, LastImpressionTimestamp = 6,
    LastConversionTimestamp = 7, LastCloseTimestamp = 8, ActionCount = 9, ActionLastTimestamp = 10);
RECORD(TriggerResponse, Triggers = 1, ExpiredTriggers = 2, LastUpdated = 3, UserFeatureStats = 4, EventOccurrences = 5,
    EventSummaries = 6, UserSegments = 7);
RECORD(DynamicActionEvent);
RECORD(DynamicClickEvent);
RECORD(DynamicCloseEvent);

const RecordType DynamicConversionEvent::record = RecordType::Of<DynamicConversionEvent>("DynamicConversionEvent", {}, {
    {100, &DynamicConversionMetadataEvent::record},
});

RECORD(DynamicConversionMetadataEvent);
// Sibling events reuse 301 and up. That causes no clash, because one object is never two of these
// siblings at once.
RECORD(DynamicErrorEvent, Code = 301, Message = 302, Context = 303, Metadata = 304);
RECORD(DynamicImpressionEvent);
RECORD(DynamicLinkEvent, Path = 301, DeeplinkParams = 302);
RECORD(DynamicPurchaseEvent, ClientTransactionId = 301);

// GetEventType and GetMetadata are virtual, so this one map serves most event kinds with their own
// values. Amount is a record field but isn't put in the map.
Value::Map DynamicContentEvent::ToEventSpec() const {
    return {{"feature_id", FeatureId}, {"component_id", ComponentId}, {"component_name", ComponentName},
        {"template_id", TemplateId}, {"event_type", EnumName(GetEventType())}, {"metadata", GetMetadata()},
        {"game_trigger", GameTrigger}, {"content_type", int(ContentType)}};
}

// Builds its map from scratch instead of extending the base's. "metadata" comes from the Metadata
// field, as this class doesn't override GetMetadata, and content_type is left out. A key added to
// the base map must be added here too if errors should carry it.
Value::Map DynamicErrorEvent::ToEventSpec() const {
    return {{"feature_id", FeatureId}, {"component_id", ComponentId}, {"component_name", ComponentName},
        {"template_id", TemplateId}, {"event_type", EnumName(GetEventType())}, {"code", Code},
        {"message", Message}, {"context", Context}, {"metadata", Metadata}, {"game_trigger", GameTrigger}};
}

Value::Map DynamicLinkEvent::ToEventSpec() const {
    // Starts from the base map and adds to it. The path ends up there twice, as "metadata" through
    // GetMetadata and under its own key.
    auto spec = DynamicContentEvent::ToEventSpec();
    spec.Add("path", Path);
    spec.Add("deeplink_params", DeeplinkParams);
    return spec;
}

Value::Map DynamicPurchaseEvent::ToEventSpec() const {
    auto spec = DynamicContentEvent::ToEventSpec();
    spec.Add("client_transaction_id", ClientTransactionId);
    return spec;
}

std::vector<Text> DynamicContentEvent::GetEventIndices() const {
    // These three are always there, in this order. A feature 12 impression with no component or
    // trigger gives just the event name, the type's name and "12".
    std::vector<Text> indices{GetAnalyticsEventName(), EnumName(GetEventType()), Concat(FeatureId)};
    // Component 0 counts as none. Since this entry can be missing, the fourth one may be a
    // component or a game trigger, and readers can't go by position after the third.
    if (ComponentId != 0) indices.push_back(Concat(ComponentId));
    if (!GameTrigger.Empty()) indices.push_back(GameTrigger);
    return indices;
}

void UserFeatureStatsDto::Add(const DynamicContentEvent& event, int count, DateTime time) {
    using enum DynamicContentEventType;
    // Takes references, so one helper updates whichever total and time the switch picks. The time
    // is overwritten without a comparison, so adding an older event last would move it back.
    auto add = [&](int& total, auto& lastTime) {
        total += count;
        lastTime = time;
    };
    switch (event.GetEventType()) {
    case IMPRESSION: add(Impressions, LastImpressionTimestamp); break;
    case CONVERSION: add(Conversions, LastConversionTimestamp); break;
    case CLOSE: add(Closes, LastCloseTimestamp); break;
    // Clicks and actions share one counter per component: for component 7, an action with count 1
    // and a click with count 2 raise ActionCount[7] by 3. Events without a component are counted
    // together under 0.
    case CLICK:
    case ACTION: add(ActionCount[event.ComponentId], ActionLastTimestamp[event.ComponentId]); break;
    // Purchases, links and errors leave the statistics as they are.
    default: break;
    }
}

}

namespace Lexaro {

RECORD(MultiAlertSpotConfig, WaitingTimeSeconds = 1, Features = 2);
RECORD(UserNukeDomainEvent);
RECORD(UserSwitchDomainEvent, UserLoginResponse = 1);

}
