// Holds the rules, finds them, and counts what becomes of their content. DynamicContentRuleService fills it.
#pragma once
#include "base/signal.h"
#include "metagame/api/dynamic_content_rule.h"
#include "metagame/api/dynamic_content_rule_service.h"

namespace Lexaro {

class DynamicContentRuleBaseService : public IDynamicContentRuleService {
public:
    DynamicContentRuleBaseService();

    Ref<DynamicContentRule> GetById(int featureId) const override { return _rules.Get(featureId); }
    Rules GetAllByType(DynamicContainerType type, bool includeInactive) const override;
    Rules GetAllByTrigger(const Text& trigger, DynamicContainerType type) const override;
    Ref<DynamicContentRule> GetByTrigger(const Text& trigger, DynamicContainerType type) const override;

    void RegisterNativePopup(const Text& id, Ref<NativePopupContent> popup) override;
    Ref<DynamicGamePopupConfig> GetRegisteredPopup(const Text& id) const override;
    Ref<NativePopupContent> GetRegisteredNativePopup(const Text& id) const override;

    void KeepGamePopup(const Text& id, GamePopupMaker make) override;
    bool IsPopup(const Text& id) const;  // one that rules can open

protected:
    std::vector<int> CachedIds() const { return _rules.Keys(); }
    // One that is there already is replaced, and keeps its place. The server's counts may be of any rule.
    void AddToData(const std::vector<Ref<LocalTriggerDTO>>& records,
        const std::vector<Ref<UserFeatureStatsDto>>& counts = {});
    void Clear();
    // the player's doing has ended it, for now at least
    virtual void ExpireFeature(const std::vector<int>& /*featureIds*/) {}

    Connections _connections;

private:
    template <class... Events>
    void CountAll();
    void Count(const DynamicContentEvent& event);
    void AddConsoleCommands();

    OrderedMap<int, Ref<DynamicContentRule>> _rules;
    std::map<Text, GamePopupMaker> _gamePopups;  // names in lower case
    OrderedMap<Text, Ref<NativePopupContent>> _nativePopups;
};

}
