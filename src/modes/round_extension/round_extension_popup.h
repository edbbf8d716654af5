// The popup that offers more time or turns when a round has ended. The player pays with gems or watches a
// video. Each mode derives a popup of its own.
#pragma once
#include "framework/assets/time_format.h"
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/commodities.h"
#include "rules/play/api/enums/boosts.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

class TimerVM;
struct EndGamePurchaseConfig;
struct GameDetailDto;

// The listings that a popup offers. Both give the same, and either can be null.
struct RoundExtensionOffers {
    Ref<PurchaseItemModel> Gems, Video;

    // If there are listings with one of the wanted boosts, one of those is drawn.
    static RoundExtensionOffers Choose(
        const ILexaroPurchaseService::Products& listings, const std::vector<Text>& wantedBoostKeys);
};

// The screen file popups/gamemodes/ArenaRoundExtensionPopupContent is an example with all buttons and the
// countdown.
class RoundExtensionPopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        int StaleTime = 0;  // milliseconds until the offer ends; 0 for no limit
        bool InternetAvailable = false;
        // One of these two is called, even if the popup is removed.
        Action<> RejectCallback;
        Action<Ref<RoundExtension>, Ref<PurchaseItemModel>> ExtendCallback;
        Ref<::Lexaro::GameDetailDto> GameDetailDto;
        Text StoreFrontContext;
        ::Lexaro::GameType GameType{};

        Config(Text asset, Text bundle) : PopupConfig(std::move(asset), std::move(bundle)) {}
        virtual void SetStoreFront(::Lexaro::GameType gameType, Ref<::Lexaro::GameDetailDto> dto) {
            GameType = gameType;
            GameDetailDto = dto;
        }
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void OnIntroComplete() override;
    void Cancel() override;
    void Settle() override;

protected:
    using Products = ILexaroPurchaseService::Products;

    virtual Text ScreenName() const = 0;
    virtual Text GetAdsPlacement() const = 0;
    virtual OrderedMap<Text, Text> VideoDetails() const { return {}; }  // reported with the video
    virtual bool IsEventRunning() const = 0;  // whether the event to which the game belongs is still running
    virtual void SetInstrumentationData(TransactionInstrumentationData& data) const = 0;
    virtual void PublishOfferEvent(RoundExtensionEventName what, const PurchaseItemModel& listing) = 0;

    virtual void OnProductsReceived(const Products& listings);  // never called with an empty list
    virtual void OnExtendPlaySuccess(const Ref<PurchaseItemModel>& listing);

    void Fields(ObservableBinder& binder) override;
    void OnTick() override { UpdateOffers(); }
    void OnDisabled() override;
    void OnDestroyed() override;
    Text BoostName() const;  // "" if the offer has no boost

    Observable<Ref<PurchaseItemModel>> _purchaseItem;
    Observable<Text> _purchaseTrigger{"OUT_OF_COINS_TOURNAMENT_OVERTIME"};

private:
    void SubscribeToEvents();
    void GetProducts();
    void SetGemsItem(const Ref<PurchaseItemModel>& item);
    void SetAdItem(const Ref<PurchaseItemModel>& item);
    void ShowContents(const Ref<PurchaseItemModel>& listing);
    void UpdateExtensionsDescription(const RoundExtension& metadata, int quantity);
    void UpdatePurchaseAllowed();
    void UpdateOffers();
    Ref<PurchaseItemModel> FindOwnedItem() const;

    void OnPurchasing();
    void OnUseOwned();
    void OnWatchAd();
    void HandlePurchase(Ref<PurchaseTransaction> transaction) {
        OnItemPurchased(*transaction, _purchaseItem);
    }
    void OnAdPurchased(Ref<PurchaseTransaction> transaction);
    void OnItemPurchased(const PurchaseTransaction& transaction, const Ref<PurchaseItemModel>& listing);
    void StaleTimerExpired();
    void PublishInteraction(InteractionType type, const Text& button = nullptr);

    TimeRangeDisplay _rangeDisplay = TimeRangeDisplay::SECONDS;
    Weak<TimerVM> _timer;  // null without a countdown
    Products _listings;  // everything in the storefront, including what isn't offered
    Ref<PurchaseItemModel> _rewardedVideoItem, _boughtListing, _shownListing;
    bool _isInputLocked = false, _hasOfferExpired = false, _showsHeader = false;
    Connections _connections;

    Observable<int> _extensionTurns, _extensionTime;
    Observable<Text> _extensionTurnsLabel;
    Observable<BoostType> _boostType;
    Observable<bool> _loadingProducts{true}, _boostAvailable, _turnsAvailable, _timeAvailable;
    Observable<bool> _canExtendGameWithGems, _canExtendGameWithAd, _isRewardedVideoAvailable,
        _purchaseAllowed, _internetAvailable;
    // The player has paid for an extension earlier without using it. The popup then offers that one, and
    // sells nothing.
    Observable<bool> _ownsExtension;
    Observable<Action<>> _onPurchasing{{this, &RoundExtensionPopupContent::OnPurchasing}};
    Observable<Action<>> _onWatchAd{{this, &RoundExtensionPopupContent::OnWatchAd}};
    Observable<Action<>> _onUseOwned{{this, &RoundExtensionPopupContent::OnUseOwned}};
    Observable<Action<Ref<PurchaseTransaction>>> _onPurchaseFinished{
        {this, &RoundExtensionPopupContent::HandlePurchase}};
    ObservableEvent _overtimePurchaseSuccessful, _onLoaded, _noVideoYet;
};

// Sells each further extension of the same game at the next of several prices.
class IncrementalRoundExtensionPopupContent : public RoundExtensionPopupContent {
public:
    struct IncrementalRoundExtensionConfig : Config {
        int ExtensionsCount;  // bought for this game so far
        Ref<::Lexaro::EndGamePurchaseConfig> EndGamePurchaseConfig;

        IncrementalRoundExtensionConfig(
            Text asset, Text bundle, int extensionsCount, Ref<::Lexaro::EndGamePurchaseConfig> prices)
            : Config(std::move(asset), std::move(bundle)),
              ExtensionsCount(extensionsCount),
              EndGamePurchaseConfig(std::move(prices)) {}
    };

protected:
    void Fields(ObservableBinder& binder) override;
    void OnProductsReceived(const Products& listings) override;

    ObservableList<Ref<HarbixRewardModel>> _rewards;
};

}
