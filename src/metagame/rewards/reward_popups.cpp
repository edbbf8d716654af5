/*
 * Shows three popups: a refund, a reward to claim and an offer of a product. Callers get a
 * PopupConfig from the RewardPopups functions and never see the classes, which are local to this
 * file. ProcessConfig reads that config back and fills the observables that Fields has named for
 * the screen. The refund only informs, while the other two may delay their closing: the claim
 * until its reward has landed, the offer until its intro is over and nothing covers it.
 */
#include "match/core/api/game_modes.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/reward_popups.h"

#include "base/culture.h"
#include "engine/parts.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/inventory.h"

namespace Lexaro {

namespace {

// Tells the player that an entry fee has been refunded. The server has already added it to the inventory.
class RefundPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<RefundDTO> RefundDto;
        explicit Config(Ref<RefundDTO> refund)
            : PopupConfig("RefundPopupContent", "popups/refund.ab"), RefundDto(std::move(refund)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& refund = *ConfigAs<Config>().RefundDto;
        auto& items = refund.RefundedItems;
        // Items with a quantity of 0 count as no cost, so such an arena gets the message for a
        // free one.
        const auto cost = items && items->Quantity != 0
            ? Make<HarbixRewardModel>(items->CommodityKey, items->Quantity)
            : nullptr;
        const bool isDuel = GameModeExtensions::IsDuel(refund.Mode);
        const bool isFreeArena = !isDuel && !cost;
        const char* key = "REFUND_ARENA_MESSAGE";
        // A duel keeps its own message even if it was free, because isFreeArena excludes duels.
        if (isDuel) key = "REFUND_DUELS_MESSAGE";
        if (isFreeArena) key = "REFUND_ARENA_FREE_MESSAGE";
        _message.Set(Format(LocalizableString{key, key}.Localize(),
            LocalizableString{refund.RoomName, refund.RoomName}.Localize()));
        _refundedCost.Set(cost);
        _hasCost.Set(cost != nullptr);
        // Only a free arena with a style shows a logo. A StyleId of "spring" would load it from
        // dlc/events/spring/logo.ab.
        if (isFreeArena && !refund.StyleId.Empty()) {
            _assetStaticLogo.Set(
                Make<AssetConfig>("Logo_Static", Concat("dlc/events/", refund.StyleId, "/logo.ab")));
        }
        _hasLogo.Set(_assetStaticLogo.Value() != nullptr);
        // Nothing is added to the counters here; the new amounts come with the fetched inventory.
        Service<ILexaroProfileService>()->RefreshInventory();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _message, _refundedCost, _hasCost, _assetStaticLogo, _hasLogo);
        PopupContent::Fields(binder);
    }

    Observable<Text> _message;
    Observable<Ref<Object>> _refundedCost;
    Observable<Ref<AssetConfig>> _assetStaticLogo;
    Observable<bool> _hasCost, _hasLogo;
};

// Both buttons send the reward to its counter. The popup closes when the reward has arrived.
class RewardClaimConfirmation final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<HarbixRewardModel> Reward;
        Action<> Callback;
        Config(Ref<HarbixRewardModel> reward, Action<> onClosed)
            : PopupConfig("RewardClaimConfirmation", "popups.ab"),
              Reward(std::move(reward)),
              Callback(std::move(onClosed)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& reward = ConfigAs<Config>().Reward;
        _reward.Set(reward);
        _rewardText.Set(CommodityAmount(reward->CommodityKey, reward->Quantity));
    }
    void Accept() override {
        // Cancel leads here, too. Taps during the flight are ignored, so the reward can't be
        // launched twice.
        if (!_flyUpRoutine.IsRunning()) _flyUpRoutine = Start(FlyUp());
    }
    void Cancel() override { Accept(); }
    void OnClose() override {
        PopupContent::OnClose();
        // The callback may be empty, for callers who don't need to know.
        if (auto& onClosed = ConfigAs<Config>().Callback) onClosed();
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _reward, _rewardText);
        PopupContent::Fields(binder);
    }
    Routine FlyUp() {
        const bool isFirst = !std::exchange(_hasFlown, true);
        if (isFirst) {
            // The flag is shared with the callback, which may come after the 3 seconds are over or
            // the popup has gone.
            const auto hasArrived = Make<bool>(false);
            ConfigAs<Config>().Reward->FlyUp([hasArrived] { *hasArrived = true; });
            // A fly-up that is cancelled doesn't call back, so this waits for 3 seconds at most.
            co_await Until([hasArrived] { return *hasArrived; }, 3);
        }
        // This has to name the base class: Accept of this class would find the routine still
        // running and do nothing, and the popup would stay open.
        PopupContent::Accept();
    }

    Observable<Ref<Object>> _reward;
    Observable<Text> _rewardText;
    RoutineHandle _flyUpRoutine;
    bool _hasFlown = false;  // if another popup has stopped the flight, the next tap only closes this one
};

// Offers the first product of a storefront. The popup closes when the player has bought it, or at once if
// there is no product.
class FastPlayBoostUpsellPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Text StoreFrontContext, Trigger;
        LocalizableString Title, Description;
        Config() : PopupConfig("FastPlayUpsellPopupContent", "popups/fastplayupsell.ab") {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<Config>();
        titleString = config.Title.Localize();
        _description.Set(config.Description);
        _triggerLocation.Set(config.Trigger);
        _confirmationConnection = DomainEvents::RegisterDomainEventHandler<ConfirmationCloseEvent>(
            [this](auto&) { CloseWhenVisible(); });
        Service<ILexaroPurchaseService>()->GetProducts(
            config.StoreFrontContext, [self = Weak(this)](const auto& listings) {
                // The listings may arrive after the popup has gone.
                if (!self) return;
                if (listings.empty()) {
                    self->CloseWhenVisible();
                } else {
                    self->ShowProduct(listings.front());
                }
            });
    }
    // If the popup was told to close during its intro, CloseWhenVisible has only left a mark, and
    // the popup closes now. This happens when an empty list of products arrives early.
    void OnIntroComplete() override {
        _isIntroComplete = true;
        if (_hasToClose) Accept();
    }
    void Settle() override {
        // The connection is dropped before the event is raised, so that a confirmation closing in
        // response no longer reaches this popup.
        _confirmationConnection = {};
        DomainEvents::Raise(UpsellPopupCloseEvent{});
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _product, _hasProduct, _productName, _credit, _description, _triggerLocation);
        PopupContent::Fields(binder);
    }
    void OnEnabled() override {
        // The confirmation of the purchase had covered this popup.
        if (_hasToClose) After(0.3, [this] { Accept(); });
    }
    void ShowProduct(const Ref<PurchaseItemModel>& listing) {
        _product.Set(listing);
        _productName.Set(listing->DisplayName());
        // If the product has several credits, only the first is shown.
        _credit.Set(
            Make<HarbixRewardModel>(listing->FirstCredit().CommodityKey, listing->FirstCredit().Quantity));
        // This comes last, so that the screen shows the product with its name and credit already
        // set.
        _hasProduct.Set(true);
    }
    // Closes at once only if the intro is over and the popup is active. Otherwise the mark stays,
    // and OnIntroComplete or OnEnabled closes the popup later.
    void CloseWhenVisible() {
        _hasToClose = true;
        if (_isIntroComplete && IsActiveAndEnabled()) Accept();
    }

    Observable<Ref<PurchaseItemModel>> _product;
    Observable<Ref<Object>> _credit;
    Observable<bool> _hasProduct;
    Observable<Text> _productName, _triggerLocation;
    Observable<LocalizableString> _description;
    bool _isIntroComplete = false, _hasToClose = false;
    Connection _confirmationConnection;
};

}

Ref<PopupConfig> RewardPopups::Refund(Ref<RefundDTO> refund) {
    return Make<RefundPopupContent::Config>(std::move(refund));
}

Ref<PopupConfig> RewardPopups::ClaimConfirmation(Ref<HarbixRewardModel> reward, Action<> closed) {
    return Make<RewardClaimConfirmation::Config>(std::move(reward), std::move(closed));
}

Ref<PopupConfig> RewardPopups::FastPlayBoostUpsell(
    Text storeFrontContext, LocalizableString title, LocalizableString description, Text trigger) {
    auto config = Make<FastPlayBoostUpsellPopupContent::Config>();
    config->StoreFrontContext = std::move(storeFrontContext);
    config->Title = std::move(title);
    config->Description = std::move(description);
    config->Trigger = std::move(trigger);
    return config;
}

// The popup classes can't be named outside this file, so they have to be registered here.
void RegisterRewardPopups() {
    REGISTER_PARTS(FastPlayBoostUpsellPopupContent, RefundPopupContent, RewardClaimConfirmation);
}

}
