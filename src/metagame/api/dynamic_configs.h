// Configurations of features that come from the server's rules. Each rule decides which players
// get its configuration.
//
//   static const ComponentKind<GameCardSortConfig> cardOrder{DynamicComponentType::GAMECARD_CONFIG};
//   for (auto& config : _configs->GetAll(cardOrder, /*onlyActive=*/false)) {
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

// Tells which record describes the data of a type of component. The build uses this to check the rules in
// content/server/features.
class ComponentKindBase {
public:
    const DynamicComponentType Type;
    // Throws FormatError if no part of the game reads such components, or if it can't read this data.
    static void CheckData(DynamicComponentType type, const Text& data);

    ComponentKindBase(const ComponentKindBase&) = delete;

protected:
    ComponentKindBase(DynamicComponentType type, const RecordType& record);
    ~ComponentKindBase() = default;

private:
    const RecordType& _record;
};

template <std::derived_from<Record> T>
class ComponentKind final : public ComponentKindBase {
public:
    ComponentKind(DynamicComponentType type) : ComponentKindBase(type, T::record) {}
};

class IDynamicConfigService : public virtual IBaseService {
public:
    using Type = DynamicComponentType;

    template <std::derived_from<DynamicConfigModel> T>
    std::vector<Ref<T>> GetAll(const ComponentKind<T>& kind, bool onlyActive) {
        std::vector<Ref<T>> configs;
        for (auto& config : Read(kind.Type, T::record, onlyActive)) {
            configs.push_back(config.template As<T>());
        }
        return configs;
    }
    Signal<> OnUpdate;  // the configurations may have changed

protected:
    virtual std::vector<Ref<DynamicConfigModel>> Read(Type, const RecordType&, bool onlyActive) = 0;
};

}
