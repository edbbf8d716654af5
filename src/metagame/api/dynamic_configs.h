// What the server's rules tell a feature to be like, for the players whom they aim at.
//
//   for (auto& config : _configs->GetAll<GameCardSortConfig>(DynamicComponentType::GAMECARD_CONFIG, false)) …
#pragma once
#include "base/record.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/dynamic_content_rule.h"

namespace Harbix {

// Its own members come from the rule that brought it.
struct DynamicConfigModel : Record {
    int FeatureId = 0;
    std::vector<Text> GameTrigger;
    Ref<DynamicContentRule> Rule;  // null: built in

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
    Signal<> OnUpdate;  // there may be others now

protected:
    virtual std::vector<Ref<DynamicConfigModel>> Read(Type, const RecordType&, bool onlyActive) = 0;
};

}
