// Configurations of features that come from the server's rules. Each rule decides which players
// get its configuration.
//
//   for (auto& config : _configs->GetAll<GameCardSortConfig>(DynamicComponentType::GAMECARD_CONFIG, false)) {
//       …
//   }
#pragma once
#include "base/record.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/dynamic_content_rule.h"

namespace Harbix {

// The base class of these configurations. Its own members are taken from the rule that
// contains the configuration.
struct DynamicConfigModel : Record {
    int FeatureId = 0;
    std::vector<Text> GameTrigger;
    Ref<DynamicContentRule> Rule;  // null if the configuration doesn't come from a rule

    bool IsActive() const { return !Rule || Rule->IsActive(); }
    DateTime GetDateTime(const Text& unixSeconds, DateTime otherwise) const;
};

class IDynamicConfigService : public virtual IBaseService {
public:
    using Type = DynamicComponentType;

    template <std::derived_from<DynamicConfigModel> T>
    std::vector<Ref<T>> GetAll(Type type, bool onlyActive) {
        std::vector<Ref<T>> configs;
        for (auto& config : Read(type, T::record, onlyActive)) configs.push_back(config.template As<T>());
        return configs;
    }
    Signal<> OnUpdate;  // the configurations may have changed

protected:
    virtual std::vector<Ref<DynamicConfigModel>> Read(Type, const RecordType&, bool onlyActive) = 0;
};

}
