/*
 * Works out whether a feature of live operations may be shown now, and keeps the counts on which
 * that depends. Count and MergeStats change Stats, and UpdateRules weighs those counts against the
 * dates and caps in Dto. Eligibility is evaluated last, after every cheaper check has passed.
 * Expiry is remembered in the object, while each other state is worked out anew on every call.
 */
#include "metagame/api/dynamic_content_rule.h"

#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/triggers/api/records/rules.h"
#include "rules/triggers/api/rule_engine_service.h"

namespace Harbix {

int DynamicContentRule::TotalActions() const {
    int total = 0;
    for (auto& [component, count] : Stats->ActionCount) total += count;
    return total;
}

DynamicContentRuleState DynamicContentRule::UpdateRules() {
    using enum DynamicContentRuleState;
    if (_isExpired) return EXPIRED;
    const DateTime now = Clock::Instance()->ServerTime();
    const auto lastShown = Stats->LastImpressionTimestamp;
    const bool isPausing = lastShown && Dto->MaxImpressionsPerSession > 0 &&
        (now - *lastShown).Duration() < TimeSpan::FromMinutes(Dto->SessionMinutes);
    // The pause is tested before the caps, so a feature whose last allowed impression has just
    // happened is COMPLETE first and EXPIRED only after SessionMinutes.
    if (isPausing) return COMPLETE;
    if (Dto->StartDate && *Dto->StartDate > now) return PENDING;

    // A cap of 0 means no limit. With a cap of 3, the third count already reaches it.
    auto isCapReached = [](int count, int cap) { return cap != 0 && count >= cap; };
    _isExpired = (Dto->EndDate && *Dto->EndDate < now) ||
        isCapReached(Stats->Impressions, Dto->MaxImpressions) ||
        isCapReached(TotalActions(), Dto->MaxActions) ||
        isCapReached(Stats->Conversions, Dto->MaxConversions);
    if (_isExpired) return EXPIRED;
    return IsEligible() ? ACTIVE : INVALID;
}

// If this client can't evaluate the rules of a feature, only that feature is hidden from the player.
bool DynamicContentRule::IsEligible() const try {
    auto& rules = Dto->EligibilityRules;
    // No rules, or a first rule with the key UNDEFINED, makes everyone eligible without asking the
    // rule engine.
    return rules.empty() || rules.front()->Key == RuleKeys::UNDEFINED ||
        Service<IRuleEngineService>()->Eval(rules);
} catch (const std::exception& failure) {
    Log::Error(failure, {{"feature_id", Id()}});
    return false;
}

void DynamicContentRule::Count(const DynamicContentEvent& event) {
    Stats->Add(event, 1, Clock::Instance()->ServerTime());
}

void DynamicContentRule::MergeStats(const UserFeatureStatsDto& server) {
    const DateTime now = Clock::Instance()->ServerTime();
    auto adoptHigherCount = [&](int& count, std::optional<DateTime>& last, int serverCount,
                                std::optional<DateTime> serverLast) {
        if (serverCount <= count) return;
        count = serverCount;
        // An empty time compares as earlier than any other, so the later known time wins. The
        // current time is used only if neither side has one.
        last = std::max(last, serverLast).value_or(now);
    };
    adoptHigherCount(Stats->Impressions, Stats->LastImpressionTimestamp, server.Impressions,
        server.LastImpressionTimestamp);
    adoptHigherCount(Stats->Conversions, Stats->LastConversionTimestamp, server.Conversions,
        server.LastConversionTimestamp);
    adoptHigherCount(Stats->Closes, Stats->LastCloseTimestamp, server.Closes, server.LastCloseTimestamp);
    for (auto& [component, count] : server.ActionCount) {
        if (count <= Stats->ActionCount.Get(component)) continue;
        Stats->ActionCount.Set(component, count);
        // Unlike above, the current time doesn't stand in for a missing one.
        Stats->ActionLastTimestamp.Set(component,
            std::max(Stats->ActionLastTimestamp.Get(component), server.ActionLastTimestamp.Get(component)));
    }
}

}
