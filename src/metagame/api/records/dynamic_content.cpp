#include "metagame/api/records/dynamic_content.h"

#include "metagame/api/enums/dynamic_content.h"
#include "metagame/api/records/dynamic_actions.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/sign_in.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

const RecordType ClearUserFeatureStatsCacheEvent::record = RecordType::Of<ClearUserFeatureStatsCacheEvent>("ClearUserFeatureStatsCacheEvent", nullptr, {
    {1, "FeatureID", &ClearUserFeatureStatsCacheEvent::FeatureID},
    {2, "Impressions", &ClearUserFeatureStatsCacheEvent::Impressions},
    {3, "Conversions", &ClearUserFeatureStatsCacheEvent::Conversions},
    {4, "Actions", &ClearUserFeatureStatsCacheEvent::Actions},
    {5, "Closes", &ClearUserFeatureStatsCacheEvent::Closes},
});

const RecordType ServerDynamicComponentDTO::record = RecordType::Of<ServerDynamicComponentDTO>("ServerDynamicComponentDTO", nullptr, {
    {1, "Type", &ServerDynamicComponentDTO::Type},
    {2, "ComponentName", &ServerDynamicComponentDTO::ComponentName},
    {3, "Data", &ServerDynamicComponentDTO::Data},
    {4, "ComponentId", &ServerDynamicComponentDTO::ComponentId},
});

const RecordType LocalTriggerDTO::record = RecordType::Of<LocalTriggerDTO>("LocalTriggerDTO", nullptr, {
    {1, "FeatureId", &LocalTriggerDTO::FeatureId},
    {3, "StartDate", &LocalTriggerDTO::StartDate},
    {4, "EndDate", &LocalTriggerDTO::EndDate},
    {5, "MaxImpressions", &LocalTriggerDTO::MaxImpressions},
    {6, "MaxActions", &LocalTriggerDTO::MaxActions},
    {7, "MaxImpressionsPerSession", &LocalTriggerDTO::MaxImpressionsPerSession},
    {8, "StoreFrontContext", &LocalTriggerDTO::StoreFrontContext},
    {9, "SessionMinutes", &LocalTriggerDTO::SessionMinutes},
    {10, "Priority", &LocalTriggerDTO::Priority},
    {11, "ContentType", &LocalTriggerDTO::ContentType},
    {12, "AssetBundle", &LocalTriggerDTO::AssetBundle},
    {13, "AssetName", &LocalTriggerDTO::AssetName},
    {14, "ServerComponents", &LocalTriggerDTO::ServerComponents},
    {15, "TemplateId", &LocalTriggerDTO::TemplateId},
    {16, "GameTriggers", &LocalTriggerDTO::GameTriggers},
    {17, "EligibilityRules", &LocalTriggerDTO::EligibilityRules},
    {18, "ActionResults", &LocalTriggerDTO::ActionResults},
    {19, "HasAction", &LocalTriggerDTO::HasAction},
    {20, "MaxConversions", &LocalTriggerDTO::MaxConversions},
});

const RecordType PushDynamicContentDomainEvent::record = RecordType::Of<PushDynamicContentDomainEvent>("PushDynamicContentDomainEvent", nullptr, {
    {1, "DynamicDTO", &PushDynamicContentDomainEvent::DynamicDTO},
});

const RecordType DynamicContentEvent::record = RecordType::Of<DynamicContentEvent>("DynamicContentEvent", &AnalyticsEvent::record, {
    {201, "FeatureId", &DynamicContentEvent::FeatureId},
    {202, "ComponentId", &DynamicContentEvent::ComponentId},
    {203, "Amount", &DynamicContentEvent::Amount},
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

const RecordType SaveEventsRequest::record = RecordType::Of<SaveEventsRequest>("SaveEventsRequest", nullptr, {
    {1, "Events", &SaveEventsRequest::Events},
});

const RecordType TriggerRequest::record = RecordType::Of<TriggerRequest>("TriggerRequest", nullptr, {
    {1, "FeatureIds", &TriggerRequest::FeatureIds},
    {2, "LastUpdated", &TriggerRequest::LastUpdated},
    {3, "DefaultFeatureOverrides", &TriggerRequest::DefaultFeatureOverrides},
    {4, "DeepLinkId", &TriggerRequest::DeepLinkId},
    {5, "LastEventDataOccurrence", &TriggerRequest::LastEventDataOccurrence},
});

const RecordType UserFeatureStatsDto::record = RecordType::Of<UserFeatureStatsDto>("UserFeatureStatsDto", nullptr, {
    {1, "UserId", &UserFeatureStatsDto::UserId},
    {2, "FeatureId", &UserFeatureStatsDto::FeatureId},
    {3, "Impressions", &UserFeatureStatsDto::Impressions},
    {4, "Conversions", &UserFeatureStatsDto::Conversions},
    {5, "Closes", &UserFeatureStatsDto::Closes},
    {6, "LastImpressionTimestamp", &UserFeatureStatsDto::LastImpressionTimestamp},
    {7, "LastConversionTimestamp", &UserFeatureStatsDto::LastConversionTimestamp},
    {8, "LastCloseTimestamp", &UserFeatureStatsDto::LastCloseTimestamp},
    {9, "ActionCount", &UserFeatureStatsDto::ActionCount},
    {10, "ActionLastTimestamp", &UserFeatureStatsDto::ActionLastTimestamp},
});

const RecordType TriggerResponse::record = RecordType::Of<TriggerResponse>("TriggerResponse", nullptr, {
    {1, "Triggers", &TriggerResponse::Triggers},
    {2, "ExpiredTriggers", &TriggerResponse::ExpiredTriggers},
    {3, "LastUpdated", &TriggerResponse::LastUpdated},
    {4, "UserFeatureStats", &TriggerResponse::UserFeatureStats},
    {5, "EventOccurrences", &TriggerResponse::EventOccurrences},
    {6, "EventSummaries", &TriggerResponse::EventSummaries},
    {7, "UserSegments", &TriggerResponse::UserSegments},
});

const RecordType DynamicActionEvent::record = RecordType::Of<DynamicActionEvent>("DynamicActionEvent", &DynamicContentEvent::record, {});

const RecordType DynamicClickEvent::record = RecordType::Of<DynamicClickEvent>("DynamicClickEvent", &DynamicContentEvent::record, {});

const RecordType DynamicCloseEvent::record = RecordType::Of<DynamicCloseEvent>("DynamicCloseEvent", &DynamicContentEvent::record, {});

const RecordType DynamicConversionEvent::record = RecordType::Of<DynamicConversionEvent>("DynamicConversionEvent", &DynamicContentEvent::record, {}, {
    {100, &DynamicConversionMetadataEvent::record},
});

const RecordType DynamicConversionMetadataEvent::record = RecordType::Of<DynamicConversionMetadataEvent>("DynamicConversionMetadataEvent", &DynamicConversionEvent::record, {});

const RecordType DynamicErrorEvent::record = RecordType::Of<DynamicErrorEvent>("DynamicErrorEvent", &DynamicContentEvent::record, {
    {301, "Code", &DynamicErrorEvent::Code},
    {302, "Message", &DynamicErrorEvent::Message},
    {303, "Context", &DynamicErrorEvent::Context},
    {304, "Metadata", &DynamicErrorEvent::Metadata},
});

const RecordType DynamicImpressionEvent::record = RecordType::Of<DynamicImpressionEvent>("DynamicImpressionEvent", &DynamicContentEvent::record, {});

const RecordType DynamicLinkEvent::record = RecordType::Of<DynamicLinkEvent>("DynamicLinkEvent", &DynamicContentEvent::record, {
    {301, "Path", &DynamicLinkEvent::Path},
    {302, "DeeplinkParams", &DynamicLinkEvent::DeeplinkParams},
});

const RecordType DynamicPurchaseEvent::record = RecordType::Of<DynamicPurchaseEvent>("DynamicPurchaseEvent", &DynamicContentEvent::record, {
    {301, "ClientTransactionId", &DynamicPurchaseEvent::ClientTransactionId},
});

Value::Map DynamicContentEvent::ToEventSpec() const {
    return {{"feature_id", FeatureId}, {"component_id", ComponentId}, {"component_name", ComponentName}, {"template_id", TemplateId},
            {"event_type", EnumName(GetEventType())}, {"metadata", GetMetadata()}, {"game_trigger", GameTrigger}, {"content_type", int(ContentType)}};
}

Value::Map DynamicErrorEvent::ToEventSpec() const {
    return {{"feature_id", FeatureId}, {"component_id", ComponentId}, {"component_name", ComponentName}, {"template_id", TemplateId},
            {"event_type", EnumName(GetEventType())}, {"code", Code}, {"message", Message}, {"context", Context}, {"metadata", Metadata},
            {"game_trigger", GameTrigger}};
}

Value::Map DynamicLinkEvent::ToEventSpec() const {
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
    std::vector<Text> indices{GetAnalyticsEventName(), EnumName(GetEventType()), Concat(FeatureId)};
    if (ComponentId != 0) indices.push_back(Concat(ComponentId));
    if (!GameTrigger.Empty()) indices.push_back(GameTrigger);
    return indices;
}

void UserFeatureStatsDto::Add(const DynamicContentEvent& event, int count, DateTime time) {
    using enum DynamicContentEventType;
    switch (event.GetEventType()) {
    case IMPRESSION: Impressions += count, LastImpressionTimestamp = time; break;
    case CONVERSION: Conversions += count, LastConversionTimestamp = time; break;
    case CLOSE: Closes += count, LastCloseTimestamp = time; break;
    case CLICK: case ACTION: ActionCount[event.ComponentId] += count, ActionLastTimestamp[event.ComponentId] = time; break;
    default: break;
    }
}

}

namespace Lexaro {

const RecordType MultiAlertSpotConfig::record = RecordType::Of<MultiAlertSpotConfig>("MultiAlertSpotConfig", nullptr, {
    {1, "WaitingTimeSeconds", &MultiAlertSpotConfig::WaitingTimeSeconds},
    {2, "Features", &MultiAlertSpotConfig::Features},
});

const RecordType UserNukeDomainEvent::record = RecordType::Of<UserNukeDomainEvent>("UserNukeDomainEvent", nullptr, {});

const RecordType UserSwitchDomainEvent::record = RecordType::Of<UserSwitchDomainEvent>("UserSwitchDomainEvent", nullptr, {
    {1, "UserLoginResponse", &UserSwitchDomainEvent::UserLoginResponse},
});

}
