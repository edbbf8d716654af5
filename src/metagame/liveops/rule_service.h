// "Live ops" and "dynamic content" are what the server's rules show to a player: popups, offers, events.
// Gets the player's rules from the server, which sends only what has changed, and keeps them on this device.
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/liveops/instrumentation.h"
#include "metagame/liveops/rule_store.h"
#include "platform/services/disk_cache_proxy.h"

namespace Lexaro {

struct RulesOfPlayer {
    Ref<DiskCacheProxy<TriggerResponse>> _cache;  // the signed-in player's; its answers end with it
    Text _deepLinkId;                             // for the next request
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
    void Load(const TriggerResponse& answer);
    void Keep(const TriggerResponse& answer);
    void ExpireFeature(const std::vector<int>& featureIds) override;
    void OnPushed(const Ref<LocalTriggerDTO>& record);
    void Reload(bool flush);
    Ref<TriggerResponse> Kept() const { return _cache ? _cache->Get().As<TriggerResponse>() : nullptr; }
};

}
