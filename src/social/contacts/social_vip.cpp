/*
 * Runs the two popups that lead a player to connect an account and to enable push notifications.
 * Their shared base reads both states from the services, derives the steps left and passes
 * everything to the screen through observable fields. The upsell popup repeats this whenever a
 * related event arrives, reports when the feature gets unlocked, and opens the second popup if
 * notifications are enabled while the account is still missing. The second popup reuses the same
 * steps and closes itself with each click it handles.
 */
#include "social/contacts/social_vip.h"

#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/triggers.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/triggers.h"
#include "social/contacts/contacts_popups.h"

namespace Lexaro {

namespace {

// Names what is still to do, not what is done: with notifications enabled and no account
// connected, the value is SOCIAL_ACCOUNT (2).
enum class SocialVipStepsLeft : int32_t { BOTH = 0, PUSHES = 1, SOCIAL_ACCOUNT = 2, NONE = 3 };
ENUM_NAMES(SocialVipStepsLeft, BOTH, PUSHES, SOCIAL_ACCOUNT, NONE)

class SocialVipPopup : public DynamicGamePopupContent {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _pushNotificationsEnabled, _socialAccountConnected, _stepsLeft,
            _clickOnPushNotification, _clickOnSocialAccount);
        DynamicGamePopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        UpdateContent();
    }
    // Sets both states first, since the steps left are derived from the values just stored.
    // ProcessConfig calls this virtually, so a subclass must have its own fields ready before it
    // calls the base ProcessConfig.
    virtual void UpdateContent() {
        using enum SocialVipStepsLeft;
        _pushNotificationsEnabled.Set(_push->IsPushEnabled());
        _socialAccountConnected.Set(_contacts->IsConnected());
        if (_pushNotificationsEnabled) {
            _stepsLeft.Set(_socialAccountConnected ? NONE : SOCIAL_ACCOUNT);
        } else {
            _stepsLeft.Set(_socialAccountConnected ? PUSHES : BOTH);
        }
    }
    virtual void ClickOnSocialAccount() {
        _contacts->StartAddressBookUIFlow(AddressBookIntegrationPoint::SOCIAL_VIP_SCREEN);
    }
    virtual void ClickOnPushNotification() { _push->PromptForPushOrOptions(); }

    Service<IAddressBookService> _contacts;
    Service<IPushNotificationService> _push;
    Observable<bool> _pushNotificationsEnabled, _socialAccountConnected;
    Observable<SocialVipStepsLeft> _stepsLeft;
    // The lambdas call virtual methods at the time of the click, so overrides in subclasses take
    // effect without a new binding.
    Observable<Action<>> _clickOnPushNotification{[this] { ClickOnPushNotification(); }},
        _clickOnSocialAccount{[this] { ClickOnSocialAccount(); }};
};

class SocialButterflyUpsellPopupContent final : public SocialVipPopup {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _tile, _hasTile, _clickOnEquipVIP);
        SocialVipPopup::Fields(binder);
    }
    void ProcessConfig() override {
        // Has to come before the base ProcessConfig, which calls UpdateContent. With the default
        // value true, a player who unlocked the feature earlier would be reported as a new
        // conversion.
        _isLocked = IsFeatureLocked();
        auto& tiles = Service<IVanityService>()->GetAllTileModels();
        const auto tile = std::ranges::find(
            tiles, MetagameLockReason::SOCIAL, [](auto& model) { return model->LockReason; });
        // Without a tile locked for SOCIAL, _tile isn't set here, and _hasTile tells the screen
        // so.
        if (tile != tiles.end()) _tile.Set(Make<HarbixRewardModel>((*tile)->CommodityKey, 1));
        _hasTile.Set(tile != tiles.end());
        SocialVipPopup::ProcessConfig();

        _connections += DomainEvents::RegisterDomainEventHandler<AddressBookConnectedStatusChangedEvent>(
            [this](auto&) { UpdateContent(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>([this](auto&) { UpdateContent(); });
        _connections += DomainEvents::RegisterDomainEventHandler<PushEnabledEvent>([this](auto&) {
            // Comes first because it refreshes _socialAccountConnected, which the condition below
            // reads.
            UpdateContent();
            if (!_socialAccountConnected) {
                Service<IPopupsService>()->OpenPopup(Make<SocialVipProgressConfig>());
            }
        });
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
            if (!event.IsReachable()) Cancel();
        });
        DomainEvents::Raise(ConfigAs<DynamicGamePopupConfig>().GetDynamicEvent<DynamicImpressionEvent>());
        Service<ITriggerService>()->CheckTrigger(
            Triggers::EnterSocialButterflyUpsellPopup, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
    void UpdateContent() override {
        SocialVipPopup::UpdateContent();
        // Compares the lock state remembered from the opening with the present one. Clearing
        // _isLocked makes sure that later events don't raise the conversion a second time.
        if (_isLocked && !IsFeatureLocked()) {
            _isLocked = false;
            DomainEvents::Raise(ConfigAs<DynamicGamePopupConfig>().GetDynamicEvent<DynamicConversionEvent>());
        }
    }
    static bool IsFeatureLocked() {
        return Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::SOCIAL_SUBSCRIPTION);
    }

    void ClickOnEquipVIP() {
        // While META is locked, the player isn't sent to the tile inventory. The trigger for the
        // locked area is checked instead, and the popup is accepted.
        if (Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::META)) {
            Service<ITriggerService>()->CheckTrigger(
                Triggers::ClickLockedMeta, /*callback=*/nullptr, /*allowDynamic=*/false);
            return Accept();
        }
        Service<IPopupsService>()->DestroyAllPopups();
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_VANITY_TILES_INVENTORY);
    }

    bool _isLocked = true;
    Observable<Ref<HarbixRewardModel>> _tile;
    Observable<bool> _hasTile;
    Observable<Action<>> _clickOnEquipVIP{{this, &SocialButterflyUpsellPopupContent::ClickOnEquipVIP}};
    Connections _connections;
};

class SocialButterflyCongratulationsPopupContent final : public SocialVipPopup {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _clickOnAddressBookContacts);
        SocialVipPopup::Fields(binder);
    }
    void ClickOnSocialAccount() override {
        Accept();
        SocialVipPopup::ClickOnSocialAccount();
    }
    // Here the prompt comes before Accept, the reverse of the order in ClickOnSocialAccount.
    void ClickOnPushNotification() override {
        SocialVipPopup::ClickOnPushNotification();
        Accept();
    }
    void ClickOnAddressBookContacts() {
        Accept();
        Service<IPopupsService>()->OpenPopup(
            Make<ContactListConfig>(AddressBookIntegrationPoint::SOCIAL_VIP_SCREEN));
    }
    Observable<Action<>> _clickOnAddressBookContacts{
        {this, &SocialButterflyCongratulationsPopupContent::ClickOnAddressBookContacts}};
};

}

void RegisterSocialVip() {
    // The configs refer to these classes by name as text, so renaming a class here means changing
    // its config, too.
    REGISTER_PARTS(SocialButterflyUpsellPopupContent, SocialButterflyCongratulationsPopupContent);
}

}
