// One feature of live operations (a popup, a hint, a configuration): what the server says of it, and how often this
// player has met it. Whoever would show or apply it asks IsActive first.
#pragma once
#include "metagame/api/records/dynamic_content.h"

namespace Harbix {

enum class DynamicContentRuleState : int32_t {
    PENDING = 0,
    ACTIVE = 1,
    EXPIRED = 2,  // for good
    COMPLETE = 3,  // it rests after an impression
    INVALID = 4,  // not for this player, now
};
ENUM_NAMES(DynamicContentRuleState, PENDING, ACTIVE, EXPIRED, COMPLETE, INVALID)

class DynamicContentRule {
public:
    explicit DynamicContentRule(Ref<LocalTriggerDTO> dto) : Dto(std::move(dto)) {}

    const Ref<const LocalTriggerDTO> Dto;
    Ref<UserFeatureStatsDto> Stats = Make<UserFeatureStatsDto>();

    int Id() const { return Dto->FeatureId; }
    int Priority() const { return Dto->Priority; }  // the higher, the sooner
    bool AppliesAt(const Text& trigger) const { return std::ranges::count(Dto->GameTriggers, trigger) > 0; }
    int TotalActions() const;

    bool IsActive() { return UpdateRules() == DynamicContentRuleState::ACTIVE; }
    DynamicContentRuleState UpdateRules();  // from its dates, its caps and its eligibility
    void ForceExpire() { _isExpired = true; }

    void Count(const DynamicContentEvent& event);  // as of now
    void MergeStats(const UserFeatureStatsDto& server);  // counts only ever rise

private:
    bool IsEligible() const;
    bool _isExpired = false;
};

}
