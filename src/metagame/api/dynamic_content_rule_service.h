// The features of live operations that the server has for this player. This service also counts how often the
// player sees and uses them. To have something counted, raise a DynamicImpressionEvent, DynamicClickEvent and
// so on with the feature's id on DomainEvents.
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
    virtual void Init(Answer<bool> loaded) = 0;  // a saved copy is enough for the answer; then updates it
    virtual void Update(const Text& deepLinkId = nullptr, Answer<bool> callback = nullptr) = 0;
    virtual void GetByDeepLinkId(const Text& deepLinkId, Answer<Ref<LocalTriggerDTO>>) = 0;
    // The server runs the feature's actions and answers with their results.
    virtual void GetActionResultsById(int featureId, Answer<Ref<LocalTriggerDTO>>) = 0;

    // ---- Finding rules ----
    virtual Ref<DynamicContentRule> GetById(int featureId) const = 0;
    // In the order in which the rules have arrived.
    virtual Rules GetAllByType(DynamicContainerType, bool includeInactive) const = 0;
    // Only active rules, with the highest priority first.
    virtual Rules GetAllByTrigger(const Text& trigger, DynamicContainerType) const = 0;
    // The first one of these, or null if its priority is below 0.
    virtual Ref<DynamicContentRule> GetByTrigger(const Text& trigger, DynamicContainerType) const = 0;
    bool CheckRuleActive(int featureId) const;

    // ---- Popups that a rule can open by name. Names ignore case. ----
    template <class Config>
    void RegisterGamePopup(const Text& id, const Ref<Config>& config) {  // the first one of a name is kept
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
    // Returns null if the player doesn't get the popup.
    using GamePopupMaker = Function<Ref<DynamicGamePopupConfig>()>;
    virtual void KeepGamePopup(const Text& id, GamePopupMaker) = 0;
    // Replaces an earlier popup of that name.
    virtual void RegisterNativePopup(const Text& id, Ref<NativePopupContent>) = 0;
    // Returns a copy, to be used for a single opening.
    virtual Ref<DynamicGamePopupConfig> GetRegisteredPopup(const Text& id) const = 0;
    virtual Ref<NativePopupContent> GetRegisteredNativePopup(const Text& id) const = 0;
};

}
