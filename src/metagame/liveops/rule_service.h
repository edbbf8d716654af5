// Downloads the player's content rules, of which the server sends only what has changed, and keeps a copy on
// this device. What the rules show (popups, offers, events) is called "live ops" or "dynamic content".
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/liveops/instrumentation.h"
#include "metagame/liveops/rule_store.h"
#include "platform/services/disk_cache_proxy.h"

namespace Lexaro {

struct RulesOfPlayer {
    // The rules of the signed-in player. Answers that arrive after the cache is destroyed are ignored.
    Ref<DiskCacheProxy<TriggerResponse>> _cache;
    Text _deepLinkId;  // to be sent with the next request
    std::optional<DynamicContentInstrumentation> _instrumentation;
};

class DynamicContentRuleService final : public DynamicContentRuleBaseService, OfPlayer<RulesOfPlayer> {
public:
    DynamicContentRuleService();

    void Init(Answer<bool> loaded) override;
    void Update(const Text& deepLinkId = nullptr, Answer<bool> callback = nullptr) override;
    void GetByDeepLinkId(const Text& deepLinkId, Answer<Ref<LocalTriggerDTO>> callback) override;
    void GetActionResultsById(int featureId, Answer<Ref<LocalTriggerDTO>> callback) override;

private:
    TypedRequest<TriggerResponse> MakeRequest();
    void ApplyRules(const TriggerResponse& answer);
    void SaveRules(const TriggerResponse& answer);  // merges the rules into the copy on this device
    void ExpireFeature(const std::vector<int>& featureIds) override;
    void OnRulePushed(const Ref<LocalTriggerDTO>& record);
    void Reload(bool clearsCache);
    Ref<TriggerResponse> SavedRules() const { return _cache ? _cache->Get().As<TriggerResponse>() : nullptr; }
};

}
