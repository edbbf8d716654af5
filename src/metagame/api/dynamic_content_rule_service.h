// The features of live operations that the server has for this player. Content tells what became of one by raising a
// DynamicImpressionEvent, DynamicClickEvent, … with its id on DomainEvents: that is counted here.
#pragma once
#include "base/exception.h"
#include "base/function.h"
#include "base/strings.h"
#include "framework/mvvm/base_service.h"
#include "metagame/api/enums/dynamic_content.h"

namespace Harbix {

class DynamicContentRule;
class DynamicGamePopupConfig;
class NativePopupContent;
struct LocalTriggerDTO;

struct DynamicRuleUpdateEvent {
    std::vector<DynamicContainerType> UpdatedTypes{};
    std::vector<int> UpdateIds{}, RemovedIds{};

    bool Touches(DynamicContainerType type) const {
        return !RemovedIds.empty() || std::ranges::count(UpdatedTypes, type) > 0;
    }
};

class IDynamicContentRuleService {
public:
    using Rules = std::vector<Ref<DynamicContentRule>>;
    virtual ~IDynamicContentRuleService() = default;

    // ---- From the server ----
    virtual void Init(Answer<bool> loaded) = 0;  // what this device has kept will do; news follow
    virtual void Update(const Text& deepLinkId = nullptr, Answer<bool> callback = nullptr) = 0;
    virtual void GetByDeepLinkId(const Text& deepLinkId, Answer<Ref<LocalTriggerDTO>>) = 0;
    // the server runs the actions
    virtual void GetActionResultsById(int featureId, Answer<Ref<LocalTriggerDTO>>) = 0;

    // ---- Finding them ----
    virtual Ref<DynamicContentRule> GetById(int featureId) const = 0;
    // in the order in which they came
    virtual Rules GetAllByType(DynamicContainerType, bool includeInactive) const = 0;
    // active ones, by priority
    virtual Rules GetAllByTrigger(const Text& trigger, DynamicContainerType) const = 0;
    // none below 0
    virtual Ref<DynamicContentRule> GetByTrigger(const Text& trigger, DynamicContainerType) const = 0;
    bool CheckRuleActive(int featureId) const;

    // ---- What they may show, by name. Names ignore case. ----
    template <class Config>
    void RegisterGamePopup(const Text& id, const Ref<Config>& config) {  // the first for a name stays
        if (typeid(*config) != typeid(Config)) {
            throw InvalidArgument(Concat(id, ": register the popup by its own config's type"));
        }
        KeepGamePopup(id, [config]() -> Ref<DynamicGamePopupConfig> {
            if constexpr (std::copy_constructible<Config>) {
                return Make<Config>(*config);
            } else {
                return config;
            }
        });
    }
    using GamePopupMaker = Function<Ref<DynamicGamePopupConfig>()>;  // none: this player doesn't get it
    virtual void KeepGamePopup(const Text& id, GamePopupMaker) = 0;
    virtual void RegisterNativePopup(const Text& id, Ref<NativePopupContent>) = 0;  // the last one does
    // a copy, for one opening
    virtual Ref<DynamicGamePopupConfig> GetRegisteredPopup(const Text& id) const = 0;
    virtual Ref<NativePopupContent> GetRegisteredNativePopup(const Text& id) const = 0;
};

}
