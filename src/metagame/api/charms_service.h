// Charms are perks for a while. One waits in the inbox until the player activates it; a second of the same group and level
// adds its time to the first.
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

// One that there is: so much time of one kind.
struct CharmVariantModel : ModelBase {
    CharmVariantModel(Ref<::Lexaro::CharmVariantDto> variant, Ref<HarbixCommodityModel> kind);

    const Ref<::Lexaro::CharmVariantDto> CharmVariantDto;
    const Ref<HarbixCommodityModel> CommonCharmCommodity;  // its picture
    const Text VariantId, Group;
    const std::optional<TimeSpan> EffectTime;
    const float Multiplier;

    Text Name() const;  // of its kind, in the player's language
    Text EffectTimeStr() const;  // "1h 30m"; empty for one without an end
};

// One that the player has.
struct OwnedCharmModel final : CharmVariantModel {
    OwnedCharmModel(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind);

    const Text ActivationId;
    bool IsActive = false;
    // to the end of its effect, or of its stay in the inbox; null without one
    Ref<::Harbix::TimerModel> TimerModel;
    bool Loading = false;  // the server is activating it
    Text StackedDurationStr;  // what the last one has added
    LocalizableString ActiveDescription;

    void Update(const UserCharmDto& dto);
    void SetLoading(bool loading) { Loading = loading, RaiseChange(); }
};

// A charm without more to it; those of the known groups derive from it.
class CharmController : public IController {
public:
    CharmController(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind)
        : Model(Make<OwnedCharmModel>(dto, std::move(kind))) {}

    const Ref<OwnedCharmModel> Model;
    bool JustActivated = false, JustStacked = false;  // until a view has shown it

    virtual void Activated() { JustActivated = true; }
    virtual void Update(const UserCharmDto& dto, bool justStacked) {
        JustStacked = justStacked, Model->Update(dto);
    }
    virtual bool HasCta() const { return false; }  // there is a place to enjoy it,
    virtual void CallToAction() {}  // and this leads there

    void TryActivate();
    void AcknowledgeState() { JustActivated = JustStacked = false; }
    bool IsExpired() const;
    Ref<ModelControllerPair<OwnedCharmModel, CharmController>> ToPair() { return PairOf(Model, this); }
};

// Always stands for the active charm of one group, or for none. ActiveCharmUpdaterVM shows it.
struct ActiveCharmUpdaterModel final : ModelBase {
    Ref<OwnedCharmModel> CharmModel;

    bool HasCharm() const { return CharmModel != nullptr; }
    Ref<::Harbix::TimerModel> TimerModel() const { return CharmModel ? CharmModel->TimerModel : nullptr; }
    Text VariantId() const { return CharmModel ? CharmModel->VariantId : ""; }
};

// The button by which a charm lets the player in without waiting. CharmEntryBypassVM shows its pair.
class CharmEntryBypassController final : public IController {
public:
    CharmEntryBypassController(Ref<ActiveCharmUpdaterModel> model, Action<> pressed)
        : Model(std::move(model)), OnPressed(std::move(pressed)) {}

    const Ref<ActiveCharmUpdaterModel> Model;
    const Action<> OnPressed;

    Ref<ModelControllerPair<ActiveCharmUpdaterModel, CharmEntryBypassController>> ToPair() {
        return PairOf(Model, this);
    }
};

// While it is off, every list is empty and every answer null.
class ICharmsService : public virtual IBaseService {
public:
    using Charms = std::vector<Ref<CharmController>>;

    virtual bool IsReadyAndEnabled() const = 0;
    virtual const std::vector<Ref<CharmVariantModel>>& CharmVariants() const = 0;
    // that a reward stands for
    virtual Ref<CharmVariantModel> GetCharmVariant(const HarbixCommodityModel& token) const = 0;

    virtual Charms GetActiveCharms() const = 0;
    virtual Charms GetInactiveCharms() const = 0;
    virtual Ref<CharmController> FindActiveCharm(const Text& group) const = 0;
    bool IsCharmGroupActive(const Text& group) const { return FindActiveCharm(group) != nullptr; }

    virtual Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(const Text& group) = 0;
    // null for one that has no charm
    virtual Ref<ActiveCharmUpdaterModel> GetActiveCharmUpdaterModel(LobbyEventId card) = 0;
    virtual bool HasActiveEventsLobbyCharm() const = 0;

    virtual void TryActivateCharm(const Ref<CharmController>& charm) = 0;  // asks the player first
    virtual void Update(const std::vector<Ref<UserCharmDto>>& granted, bool justActivated) = 0;
    virtual void RemoveActive(const Text& variantId) = 0;
};

}
