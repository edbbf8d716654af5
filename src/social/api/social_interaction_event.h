// Reports what one player does to another, such as blocking or reporting.
#pragma once
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// Collects the details of one interaction and turns them into a named map for analytics. The
// constructor takes the values that each event needs, and the optional ones stay empty unless they
// are set before ToEventSpec is called.
struct SocialInteractionEvent : AnalyticsEvent {
    Text SourceUserId, TargetUserId, InteractionType, Action, ActionId, ReferenceType, InteractionFlowId;
    Text InteractionSubtype = "", GameId = "", GameType = "", GameMode = "", LiveOpsId = "";
    Text Context = "", PlayerRelationship = "", SourceUserRole = "";

    SocialInteractionEvent(int sourceUserId, Text targetUserId, Text interactionType, Text action,
        Text actionId, Text referenceType, Text flowId)
        : SourceUserId(Concat(sourceUserId)),
          TargetUserId(std::move(targetUserId)),
          InteractionType(std::move(interactionType)),
          Action(std::move(action)),
          ActionId(std::move(actionId)),
          ReferenceType(std::move(referenceType)),
          InteractionFlowId(std::move(flowId)) {
        // UserId is inherited, so it can't be in the initializer list. It keeps the number, while
        // SourceUserId holds the same id as text.
        UserId = sourceUserId;
    }

    Text GetAnalyticsEventName() const override { return "sys.social_interactions"; }
    // Includes optional fields even while they are empty, so the set of keys is the same for each
    // event.
    Value::Map ToEventSpec() const override {
        return {{"source_user_id", SourceUserId}, {"target_user_id", TargetUserId},
            {"interaction_type", InteractionType}, {"interaction_subtype", InteractionSubtype},
            {"action", Action}, {"action_id", ActionId}, {"game_id", GameId}, {"game_type", GameType},
            {"game_mode", GameMode}, {"liveops_id", LiveOpsId}, {"player_relationship", PlayerRelationship},
            {"reference_type", ReferenceType}, {"interaction_flow_id", InteractionFlowId},
            {"source_user_role", SourceUserRole}, {"context", Context}};
    }
};

}
