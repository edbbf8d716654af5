// One feature of live operations, such as a popup, a hint or a configuration: what the server says about it,
// and how often this player has seen it. Call IsActive before you show or apply a feature.
#pragma once
#include "metagame/api/records/dynamic_content.h"

namespace Harbix {

enum class DynamicContentRuleState : int32_t {
    PENDING = 0,
    ACTIVE = 1,
    EXPIRED = 2,  // for good
    COMPLETE = 3,  // pauses after an impression
    INVALID = 4,  // the player isn't eligible at the moment
};
ENUM_NAMES(DynamicContentRuleState, PENDING, ACTIVE, EXPIRED, COMPLETE, INVALID)

class DynamicContentRule {
public:
    explicit DynamicContentRule(Ref<LocalTriggerDTO> dto) : Dto(std::move(dto)) {}

    const Ref<const LocalTriggerDTO> Dto;
    Ref<UserFeatureStatsDto> Stats = Make<UserFeatureStatsDto>();

    int Id() const { return Dto->FeatureId; }
    int Priority() const { return Dto->Priority; }  // the highest priority comes first
    bool AppliesAt(const Text& trigger) const { return std::ranges::count(Dto->GameTriggers, trigger) > 0; }
    int TotalActions() const;

    bool IsActive() { return UpdateRules() == DynamicContentRuleState::ACTIVE; }
    // The state depends on the dates, the caps and the player. A feature that has expired once stays expired.
    DynamicContentRuleState UpdateRules();
    void ForceExpire() { _isExpired = true; }

    void Count(const DynamicContentEvent& event);  // with the current time
    void MergeStats(const UserFeatureStatsDto& server);  // only raises counts, never lowers them

private:
    bool IsEligible() const;
    bool _isExpired = false;
};

}
