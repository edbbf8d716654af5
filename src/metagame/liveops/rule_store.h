// Holds the content rules in memory, finds them by id, type or trigger, and counts how often the player has
// seen and used what they show. DynamicContentRuleService fills the store.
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
    bool IsPopup(const Text& id) const;  // whether rules can open a popup of this name

protected:
    std::vector<int> CachedIds() const { return _rules.Keys(); }
    // Adds rules. A rule whose id is known already replaces the old one and keeps its place in the order.
    // `counts` may also belong to rules that aren't among `records`.
    void AddToData(const std::vector<Ref<LocalTriggerDTO>>& records,
        const std::vector<Ref<UserFeatureStatsDto>>& counts = {});
    void Clear();
    // Called when something that the player did has made rules inactive, perhaps only for a while.
    virtual void ExpireFeature(const std::vector<int>& /*featureIds*/) {}

    Connections _lasting;

private:
    template <class... Events>
    void CountEvents();
    void CountEvent(const DynamicContentEvent& event);
    void AddConsoleCommands();

    OrderedMap<int, Ref<DynamicContentRule>> _rules;
    // Popups that rules can open, by name in lower case.
    std::map<Text, GamePopupMaker> _gamePopups;
    OrderedMap<Text, Ref<NativePopupContent>> _nativePopups;
};

}
