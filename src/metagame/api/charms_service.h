// Charms are perks that last for a limited time. A charm waits in the inbox until the player activates it. If
// a charm of the same group and level is active already, the new one prolongs it.
//
//   if (auto charm = _charms->FindActiveCharm(CharmGroups::UnlimitedDuels)) Show(charm->Model->TimerModel);
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_controller_pair.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/timer_model.h"

namespace Lexaro {

enum class LobbyEventId : int32_t;
struct CharmVariantDto;
struct HarbixCommodityModel;
struct UserCharmDto;

namespace CharmGroups {
inline constexpr const char *NoAds = "NoAds", *UnlimitedDuels = "UnlimitedDuels",
                            *UnlimitedGauntlet = "UnlimitedGauntlet",
                            *UnlimitedAdventureHearts = "UnlimitedAdventureHearts",
                            *TrophiesMultiplier = "TrophiesMultiplier";
}

struct CharmsUpdatedEvent : SingletonEvent<CharmsUpdatedEvent> {
    bool CharmActivated = false;
};

// A charm that exists in the game: an effect of one kind, for a certain time.
struct CharmVariantModel : ModelBase {
    CharmVariantModel(Ref<::Lexaro::CharmVariantDto> variant, Ref<HarbixCommodityModel> kind);

    const Ref<::Lexaro::CharmVariantDto> CharmVariantDto;
    const Ref<HarbixCommodityModel> CommonCharmCommodity;  // has the charm's picture
    const Text VariantId, Group;
    const std::optional<TimeSpan> EffectTime;
    const float Multiplier;

    Text Name() const;  // in the player's language
    Text EffectTimeStr() const;  // "1h 30m"; empty if the effect doesn't end
};

// A charm that the player owns.
struct OwnedCharmModel final : CharmVariantModel {
    OwnedCharmModel(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind);

    const Text ActivationId;
    bool IsActive = false;
    // Runs until the effect ends or, before the charm is activated, until it disappears from the inbox. Null
    // if the charm has no end.
    Ref<::Harbix::TimerModel> TimerModel;
    bool Loading = false;  // the server is activating it
    Text StackedDurationStr;  // the time that another charm of this kind has added last
    LocalizableString ActiveDescription;

    void Update(const UserCharmDto& dto);
    void SetLoading(bool loading) {
        Loading = loading;
        RaiseChange();
    }
};

// What can be done with a charm that the player owns. Charms with special effects have derived classes.
class CharmController : public IController {
public:
    CharmController(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind)
        : Model(Make<OwnedCharmModel>(dto, std::move(kind))) {}

    const Ref<OwnedCharmModel> Model;
    bool JustActivated = false, JustStacked = false;  // true until a view has shown it

    virtual void Activated() { JustActivated = true; }
    virtual void Update(const UserCharmDto& dto, bool justStacked) {
        JustStacked = justStacked;
        Model->Update(dto);
    }
    virtual bool HasCta() const { return false; }  // whether CallToAction leads anywhere
    virtual void CallToAction() {}  // opens the place where the player benefits from the charm

    void TryActivate();
    void AcknowledgeState() { JustActivated = JustStacked = false; }
    bool IsExpired() const;
    Ref<ModelControllerPair<OwnedCharmModel, CharmController>> ToPair() { return PairOf(Model, this); }
};

// Follows the active charm of one group. CharmModel is null while there is none.
// ActiveCharmUpdaterVM shows it.
struct ActiveCharmUpdaterModel final : ModelBase {
    Ref<OwnedCharmModel> CharmModel;

    bool HasCharm() const { return CharmModel != nullptr; }
    Ref<::Harbix::TimerModel> TimerModel() const { return CharmModel ? CharmModel->TimerModel : nullptr; }
    Text VariantId() const { return CharmModel ? CharmModel->VariantId : ""; }
};

// The button that lets the player enter an event without waiting while a charm is active.
// CharmEntryBypassVM shows it.
class CharmEntryBypassController final : public IController {
public:
    CharmEntryBypassController(Ref<ActiveCharmUpdaterModel> model, Action<> onPressed)
        : Model(std::move(model)), OnPressed(std::move(onPressed)) {}

    const Ref<ActiveCharmUpdaterModel> Model;
    const Action<> OnPressed;

    Ref<ModelControllerPair<ActiveCharmUpdaterModel, CharmEntryBypassController>> ToPair() {
        return PairOf(Model, this);
    }
};

// While the feature is off, all lists are empty and all returned pointers are null.
class ICharmsService : public virtual IBaseService {
public:
    using Charms = std::vector<Ref<CharmController>>;

    virtual bool IsReadyAndEnabled() const = 0;
    virtual const std::vector<Ref<CharmVariantModel>>& CharmVariants() const = 0;
    // The charm that a reward stands for.
    virtual Ref<CharmVariantModel> GetCharmVariant(const HarbixCommodityModel& token) const = 0;

    virtual Charms GetActiveCharms() const = 0;
    virtual Charms GetInactiveCharms() const = 0;
    virtual Ref<CharmController> FindActiveCharm(const Text& group) const = 0;
    bool IsCharmGroupActive(const Text& group) const { return FindActiveCharm(group) != nullptr; }

    virtual Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(const Text& group) = 0;
    // For a card in the events lobby. Null if no charm belongs to that card.
    virtual Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(LobbyEventId card) = 0;
    virtual bool HasActiveEventsLobbyCharm() const = 0;

    virtual void TryActivateCharm(const Ref<CharmController>& charm) = 0;  // asks the player first
    virtual void Update(const std::vector<Ref<UserCharmDto>>& granted, bool justActivated) = 0;
    virtual void RemoveActive(const Text& variantId) = 0;
};

}
