/*
 * Holds the player's charms as models and gives each a controller that fits its effect.
 * CharmsFactory picks the controller by the group of the charm's buff. The controller owns the
 * behaviour, such as resetting a cooldown on activation or leading to a lobby, while the model
 * holds what the views show. New data from the server goes through OwnedCharmModel::Update, which
 * replaces the timer and then tells the listeners.
 */
#include "metagame/cosmetics/charms/charm_controllers.h"

#include "framework/assets/time_format.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/charms.h"
#include "modes/api/duels_service.h"
#include "modes/api/gauntlet_service.h"
#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

// ---- The models ----

CharmVariantModel::CharmVariantModel(Ref<::Lexaro::CharmVariantDto> variant, Ref<HarbixCommodityModel> kind)
    : CharmVariantDto(variant),
      CommonCharmCommodity(std::move(kind)),
      VariantId(variant->Id),
      Group(variant->Buff->Group),
      EffectTime(variant->Buff->Duration),
      Multiplier(variant->Metadata ? variant->Metadata->Multiplier : 0) {}

Text CharmVariantModel::Name() const {
    return LocalizableString{"COMMODITY_NAME:" + CharmVariantDto->Buff->Type, CharmVariantDto->Buff->Name}
        .Localize();
}
// A variant without a duration gives an empty text.
Text CharmVariantModel::EffectTimeStr() const {
    return EffectTime ? FormatTime(*EffectTime, TimeRangeDisplay::SHORT_WITHOUT_ZEROES) : "";
}

OwnedCharmModel::OwnedCharmModel(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind)
    : CharmVariantModel(dto.CharmVariant, std::move(kind)), ActivationId(dto.InboxRewardId) {
    // There is no timer yet at this point, so the first update sets no stacked duration.
    Update(dto);
}

void OwnedCharmModel::Update(const UserCharmDto& dto) {
    // This must come before the timer is replaced, because it needs the old expiry time. If the
    // charm ran until 12:00 and now runs until 14:00, the text stands for two hours. When either
    // time is missing, the earlier text stays.
    if (TimerModel && TimerModel->ExpireTime() && dto.Expiration) {
        StackedDurationStr =
            FormatTime(*dto.Expiration - *TimerModel->ExpireTime(), TimeRangeDisplay::SHORT_WITHOUT_ZEROES);
    }
    TimerModel = dto.Expiration ? Make<::Harbix::TimerModel>(dto.Expiration) : nullptr;
    IsActive = dto.IsActive;
    // Comes last, so that listeners find the timer and the active flag already updated.
    RaiseChange();
}

// ---- The controllers ----

void CharmController::TryActivate() {
    Service<ICharmsService>()->TryActivateCharm(ToPair()->Controller);
}
bool CharmController::IsExpired() const {
    // Compares with the server's time rather than the device's clock. A charm without a timer
    // never expires.
    return Model->TimerModel && Model->TimerModel->HasExpired(Clock::Instance()->ServerTime());
}

namespace {

class NoAdsCharmController final : public CharmController {
public:
    NoAdsCharmController(const UserCharmDto& dto, Ref<HarbixCommodityModel> kind)
        : CharmController(dto, std::move(kind)) {
        Model->ActiveDescription = "CHARM_NOADS_ACTIVEDESCRIPTION"_text;
    }
    void Activated() override {
        CharmController::Activated();
        SetNoAdsPeriod();
    }
    // An update can move the expiry time, for example when charms are stacked, so the period
    // without ads is set again here and not only on activation. The base class goes first, and the
    // period is then read from the model.
    void Update(const UserCharmDto& dto, bool justStacked) override {
        CharmController::Update(dto, justStacked);
        SetNoAdsPeriod();
    }

private:
    void SetNoAdsPeriod() {
        // Without an expiry time the profile keeps the period it has; it isn't cleared.
        if (Model->TimerModel && Model->TimerModel->ExpireTime()) {
            Service<ILexaroProfileService>()->SetNoAdsPeriod(*Model->TimerModel->ExpireTime());
        }
    }
};

// A charm for a game mode. Its button leads to the lobby of that mode.
template <NavigationViews View>
class LadderCharmController : public CharmController {
public:
    using CharmController::CharmController;
    void CallToAction() override {
        // Checked again at the click, because the feature or event may have changed since the
        // button was shown.
        if (!HasCta()) return;
        // The popups are destroyed before navigating, so that a lobby which itself opens as a
        // popup isn't destroyed along with them.
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(View);
    }
};

class UnlimitedDuelsCharmController final
    : public LadderCharmController<NavigationViews::POPUP_DUELS_MATCH_START> {
public:
    using LadderCharmController::LadderCharmController;
    void Activated() override {
        CharmController::Activated();
        // Happens only on activation. A later update of the charm doesn't reset the cooldown
        // again.
        Service<IDuelsLeaderboardService>()->ResetNextEntryCooldown();
    }
    bool HasCta() const override {
        return !Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::DUELS);
    }
};

class UnlimitedGauntletCharmController final
    : public LadderCharmController<NavigationViews::POPUP_LOBBY_GAUNTLET> {
public:
    using LadderCharmController::LadderCharmController;
    void Activated() override {
        CharmController::Activated();
        Service<IGauntletService>()->ResetNextEntryCooldown();
    }
    // The button depends on a running event, not on the player's level as for duels and
    // adventures.
    bool HasCta() const override { return Service<IGauntletService>()->HasActiveEvent(); }
};

class UnlimitedHeartsAdventuresController final
    : public LadderCharmController<NavigationViews::POPUP_ADVENTURES_LOBBY> {
public:
    using LadderCharmController::LadderCharmController;
    bool HasCta() const override {
        return !Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::ADVENTURES);
    }
};

}

// The buff's type selects the commodity, and its group selects the class. Both the variant and its
// buff must be present, since they are read without a check.
Ref<CharmController> CharmsFactory::GetCharmController(const UserCharmDto& dto) {
    const BuffDto& buff = *dto.CharmVariant->Buff;
    auto kind = Service<IHarbixCommodityService>()->GetCommodity(buff.Type);
    if (!kind) {
        Log::Error("Couldn't find commodity to create Charm",
            {{"charm_inbox_reward_id", dto.InboxRewardId}, {"charm_variant_id", dto.CharmVariant->Id},
                {"commodity", buff.Type}});
        // The caller gets null for a charm whose commodity isn't known and has to handle that.
        return nullptr;
    }
    if (buff.Group == CharmGroups::NoAds) return Make<NoAdsCharmController>(dto, kind);
    if (buff.Group == CharmGroups::UnlimitedDuels) return Make<UnlimitedDuelsCharmController>(dto, kind);
    if (buff.Group == CharmGroups::UnlimitedGauntlet) {
        return Make<UnlimitedGauntletCharmController>(dto, kind);
    }
    if (buff.Group == CharmGroups::UnlimitedAdventureHearts) {
        return Make<UnlimitedHeartsAdventuresController>(dto, kind);
    }
    // Groups without special behaviour get the plain controller, so a new group needs a case above
    // only if it has to do something of its own.
    return Make<CharmController>(dto, kind);
}

}
