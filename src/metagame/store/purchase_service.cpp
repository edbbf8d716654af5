#include "metagame/store/purchase_service.h"

#include "base/awaited.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/measured_step.h"
#include "framework/shell/api/loading_screen_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/store/iap_service.h"
#include "metagame/store/purchase_messaging.h"
#include "metagame/store/store_configs.h"
#include "metagame/store/store_listing_service.h"
#include "metagame/store/transaction_service.h"
#include "metagame/store/video_placements.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/offline_responses.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

void LexaroPurchaseService::Init() {
    _listings->Initialize();
    _messaging->Initialize();
    _connections +=
        _transactions->OnRecovered.Connect([this](const auto& transaction) { OnRecovered(transaction); });
    _connections += Service<IAPService>()->OnUnclaimedPayment.Connect([this] { CheckRecovery(); });
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { ConnectToPlatform(); });
    _connections += DomainEvents::RegisterDomainEventHandler<SceneLoadedEvent>([this](auto& e) {
        if (e.State == SceneLoadedEvent::LOBBY) CheckRecovery();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        if (e.IsOnline) CheckRecovery();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>([this](auto& e) {
        if (!e.OnMaintenance) CheckRecovery();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (!e.IsPaused) ConnectToPlatform();
    });
    ConnectToPlatform();
}

void LexaroPurchaseService::ConnectToPlatform() {
    Service<IAPService>()->Connect(StoreInitialSkusConfig::Skus());
}

void LexaroPurchaseService::GetProducts(const Text& storefront, Answer<Products> callback) {
    _listings->GetProducts(storefront, std::move(callback));
}

// ---- Can the player pay? ----

std::optional<PurchaseCommodityModel> LexaroPurchaseService::FindShortfall(
    const PurchaseItemModel& item) const {
    if (!item.IsCurrencyPurchase()) return std::nullopt;
    for (auto& [key, quantity] : item.GetUniqueDebits()) {
        if (const int missing = quantity - _profile->GetInventory(key); missing > 0) {
            return PurchaseCommodityModel{key, missing};
        }
    }
    return std::nullopt;
}

bool LexaroPurchaseService::EnsureCanAfford(
    const PurchaseItemModel& item, const Text& fromPath, const Text& trigger) {
    const auto shortfall = FindShortfall(item);
    if (shortfall) DisplayUpsell(shortfall->CommodityKey, shortfall->Quantity, fromPath, trigger);
    return !shortfall;
}

void LexaroPurchaseService::DisplayUpsell(
    const Text& commodityKey, int missing, const Text& fromPath, const Text& trigger) {
    _messaging->DisplayIACCannotAfford(commodityKey, missing, fromPath, trigger);
}

// ---- Buying ----

void LexaroPurchaseService::Buy(Ref<LexaroPurchaseModel> purchase) {
    if (_purchaseRoutine.IsRunning()) {
        Log().Warn("Purchase In Progress");
        return purchase->LaunchTransaction(
            PurchaseTransaction::MakeRefused(purchase->Model, PurchaseState::UNDEFINED));
    }
    if (!EnsureCanAfford(*purchase->Model, purchase->FromPath, purchase->Trigger)) {
        return purchase->LaunchTransaction(
            PurchaseTransaction::MakeRefused(purchase->Model, PurchaseState::FAILED_CANNOT_AFFORD));
    }
    _purchaseRoutine = _routines.Start(RunPurchase(purchase));
}

Routine LexaroPurchaseService::RunPurchase(Ref<LexaroPurchaseModel> purchase) {
    const auto item = purchase->Model;
    Awaited<bool> isConfirmed;
    if (item->IsVideoAd()) {
        co_await WatchVideos(purchase, isConfirmed.Callback());
    } else {
        _messaging->RequestPurchaseConfirmation(item, isConfirmed.Callback());
    }

    auto transaction = PurchaseTransaction::MakeRefused(item, PurchaseState::CANCELED);
    bool hasGivenUp = false;
    if (co_await isConfirmed) co_await BuyWithLoadingScreen(transaction, &hasGivenUp);
    const bool isPending = transaction->TransactionState == TransactionState::PENDING_RECOVERY;
    // The videos also pay for a purchase whose request still has to reach the server. CountPurchase handles
    // the others that have succeeded. After a failure, the videos count for the next attempt.
    if (isPending) item->ItemLimit->VideosWatched = 0;
    // The callbacks may start another purchase.
    _purchaseRoutine = {};
    ConcludePurchase(*purchase, transaction);
    // The server may have completed the purchase before it was cancelled.
    if (hasGivenUp || transaction->IsCancelled()) CheckRecovery();
}

static void ReportVideo(const PurchaseItemModel& item, Text button, Text trigger = nullptr) {
    const bool isUpsell = VideoPlacementOf(item) == AdsPlacement::OUT_OF_CURRENCY_REWARDED;
    if (!isUpsell && VideoPlacementOf(item) != AdsPlacement::STORE_REWARDED) return;
    ScreenInteractionEvent click;
    click.InteractionType = EnumName(InteractionType::CLICK);
    click.InteractionCategory = "rewarded_video";
    click.InteractionTrigger = std::move(trigger);
    click.ButtonName = std::move(button);
    click.ScreenName = "store";
    click.EntityName = isUpsell ? "upsellGemsStore" : "store_more_offers_section";
    click.EntityID = item.ListingId;
    AnalyticsModule().Publish(click);
}

// Shows as many videos as the item costs. If the player closes one of them early, the videos before it still
// count at the next attempt.
Routine LexaroPurchaseService::WatchVideos(Ref<LexaroPurchaseModel> purchase, Answer<bool> onFinished) {
    const auto item = purchase->Model;
    int& videosWatched = item->ItemLimit->VideosWatched;
    while (videosWatched < std::max(item->FirstDebitQuantity(), 1)) {
        const Awaited<bool> watched;
        ReportVideo(*item, "watch_ad");
        Service<IAdsService>()->ShowRewardedVideo(
            {VideoPlacementOf(*item), purchase->VideoDetails}, watched.Callback());
        const bool isWatchedToEnd = co_await watched;
        ReportVideo(*item, "close", isWatchedToEnd ? "closed_when_video_ended" : "close_before_video_ended");
        if (!isWatchedToEnd) co_return onFinished(false);
        ++videosWatched;
    }
    onFinished(true);
}

Routine LexaroPurchaseService::BuyWithLoadingScreen(Ref<PurchaseTransaction> transaction, bool* hasGivenUp) {
    const MeasuredStep step("PurchaseService.Buy " + transaction->ItemModel->ListingId);
    transaction->UpdateStates(TransactionState::UNDEFINED, PurchaseState::UNDEFINED);
    Service<ILoadingScreenService> loading;
    const auto isCancelled = Make<bool>(false);
    auto buyRoutine = _routines.Start(BuyAfterRecovery(transaction));
    while (buyRoutine.IsRunning() && !*isCancelled) {
        if (_transactions->IsPaying()) {
            // The player is busy with the platform's store, so the loading screen's time limit must not run.
            loading->StopLoading(this);
        } else if (!loading->IsLoading(this)) {
            loading->StartLoading(
                this, [this, isCancelled] { *isCancelled = !_transactions->IsPaying(); },
                LoadingScreenType::SERVER);
        }
        co_await NextFrame();
    }
    *hasGivenUp = buyRoutine.IsRunning();
    if (*hasGivenUp) {
        buyRoutine.Stop();
        _awaitedPurchase = nullptr;
        _transactions->AbandonPurchase(*transaction);
    }
    loading->StopLoading(this);
}

// An earlier purchase of the same item may still be open. If the recovery completes it, the player doesn't
// pay a second time. Without a server, all other items are bought at once.
Routine LexaroPurchaseService::BuyAfterRecovery(Ref<PurchaseTransaction> transaction) {
    const bool isOffline = CommonServiceFactory::GetServiceIfExists<OfflineResponses>() &&
        !NetworkHealthHelper::IsInternetReachable();
    _awaitedPurchase = transaction;
    if (!isOffline || _transactions->IsOpen(transaction->ItemModel->Name)) co_await _recoveryRoutine;
    // If the recovery has delivered the item, OnRecovered has cleared this.
    if (std::exchange(_awaitedPurchase, nullptr)) co_await _transactions->Buy(transaction);
}

// Updates the limits of an item that was bought, just now or in a recovered purchase.
void LexaroPurchaseService::CountPurchase(const PurchaseItemModel& item) {
    item.ItemLimit->IncreasePurchaseCount();
    item.ItemLimit->VideosWatched = 0;
    if (item.DisplayDetails.HasCooldown) item.DisplayDetails.StartCooldown();
    // A purchase with money may also end other offers.
    if (item.IsRealMoneyPurchase()) _listings->Reload();
}

void LexaroPurchaseService::ConcludePurchase(
    const LexaroPurchaseModel& purchase, const Ref<PurchaseTransaction>& transaction) {
    auto& item = *purchase.Model;
    const bool isSuccessful = transaction->IsSuccesfulPurchase();
    if (isSuccessful && !purchase.SupressInventoryAutoUpdate) UpdateInventory(*transaction);
    if (isSuccessful) CountPurchase(item);
    // The server has refused the purchase. It may have a different price, limit or balance than this device.
    if (transaction->PurchaseState == PurchaseState::FAILED_ERROR) {
        _listings->ReloadPrice(purchase.Model);
        _profile->RefreshInventory();
    }
    purchase.LaunchTransaction(transaction);

    if (!isSuccessful) return _messaging->DisplayError(*transaction, purchase.Retry);
    if (item.HasPlayableDebits()) LexaroAudioConfig::PlaySound(LexaroAudioType::Purchase);
    if (purchase.HasToShowConfirmation) _messaging->DisplayConfirmation(transaction);
}

// Takes the new amounts from the server's answer. This device may have received them already, with a whole
// inventory. So the item's credits and debits can't simply be added.
void LexaroPurchaseService::UpdateInventory(const PurchaseTransaction& transaction) {
    auto& item = *transaction.ItemModel;
    auto granted = transaction.PurchaseResponse ? transaction.PurchaseResponse->TransactionResponse : nullptr;
    if (!granted || !granted->Inventory) return _profile->RefreshInventory();

    LocalInventoryEvent change;
    OrderedSet<Text> countedKeys;
    // Listings name a generic currency, which stands for the medals of the current masters event.
    const auto medals = Service<ILexaroMastersService>()->CurrencyCommodity();
    for (auto* lines : {&item.Credits, &item.Debits}) {
        for (auto line : *lines) {
            if (medals && line.CommodityKey == "LexaroMastersCurrency") {
                line.CommodityKey = medals->CommodityKey;
            }
            // Inventories don't contain charms, so there is no amount to compare.
            if (line.CommodityCategoryKey == "InboxTokens" && lines == &item.Credits) {
                change.Credits.push_back(line);
            }
            auto owned = granted->Inventory->OwnedItems.Get(line.CommodityKey);
            if (!owned || !countedKeys.Add(line.CommodityKey)) continue;
            const int gain = owned->Count - _profile->GetInventory(line.CommodityKey);
            line.Quantity = std::abs(gain);
            auto& side = gain < 0 ? change.Debits : change.Credits;
            side.push_back(line);
        }
    }
    DomainEvents::Raise(change);
}

// ---- Interrupted purchases ----

void LexaroPurchaseService::CheckRecovery() {
    if (!_purchaseRoutine.IsRunning() && !_recoveryRoutine.IsRunning()) {
        _recoveryRoutine = _routines.Start(_transactions->Recover());
    }
}

void LexaroPurchaseService::OnRecovered(const Ref<PurchaseTransaction>& transaction) {
    // The purchase counts that this device knows may include this purchase already.
    _listings->Reload();
    const bool isAwaited =
        _awaitedPurchase && _awaitedPurchase->ItemModel->Name == transaction->ItemModel->Name;
    if (isAwaited && transaction->IsSuccesfulPurchase()) {
        _awaitedPurchase->UpdateStates(
            transaction->TransactionState, transaction->PurchaseState, transaction->RedemptionState);
        _awaitedPurchase->PurchaseResponse = transaction->PurchaseResponse;
        _awaitedPurchase->TransactionId = transaction->TransactionId;
        _awaitedPurchase = nullptr;
        return;
    }
    if (!transaction->IsSuccesfulPurchase()) {
        // If the player is just buying the item again, only the result of that purchase is shown.
        if (!isAwaited) _messaging->DisplayError(*transaction, nullptr);
        return;
    }
    CountPurchase(*transaction->ItemModel);
    UpdateInventory(*transaction);
    if (transaction->RedemptionState != RedemptionState::ACKNOWLEDGED) {
        _messaging->DisplayConfirmation(transaction);
    }
}

}
