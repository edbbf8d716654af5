#include "metagame/prize_boxes/prize_box_service.h"

#include "app/lobby/api/lobby_events.h"
#include "app/popups/api/error_popups.h"
#include "app/popups/api/interruptions.h"
#include "base/strings.h"
#include "engine/camera.h"
#include "engine/input.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/card_packs.h"
#include "metagame/collections/requests.h"
#include "metagame/prize_boxes/prize_box_popup.h"
#include "metagame/rewards/fly_ups.h"
#include "modes/api/league_models.h"
#include "modes/api/leagues_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/services/inventory_service.h"
#include "sdk/ads/api/records/ads.h"
#include "sdk/analytics/api/records/client_events.h"
#include "social/api/inbox_service.h"

namespace Lexaro {

namespace {

constexpr double TIMEOUT = 15;  // seconds
constexpr std::string_view LEAGUE_CARD_TAG = "LeagueCard";

struct PrizeBoxClaimEvent final : AnalyticsEvent {
    Text CommodityKey, StyleId;

    Text GetAnalyticsEventName() const override { return "prizebox_claim"; }
    Value::Map ToEventSpec() const override {
        return {{"commodity_key", CommodityKey}, {"style_id", StyleId}};
    }
    bool TrackMarketing() const override { return true; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), CommodityKey}; }
};

// Covers the screen until the answer arrives, but not longer than TIMEOUT. It may still arrive later.
template <class R>
Routine WaitWithLoadingScreen(Awaited<Ref<ResponseOf<R>>> answer, Text chestStyle = nullptr) {
    Service<ILoadingScreenService> loading;
    const void* const sender = &answer;
    loading->StartLoading(sender, nullptr,
        chestStyle.Empty() ? LoadingScreenType::SERVER : LoadingScreenType::SERVER_CHEST, chestStyle);
    co_await Until([answer] { return answer.Ready(); }, TIMEOUT);
    loading->StopLoading(sender);
    if (!answer.Ready()) Log::Warn("PrizeBoxService Timeout!");
}

const LocalizableString FailureMessage{"PRIZEBOX_FAILED"_text};
const LocalizableString DelayMessage{"PRIZEBOX_DELAYED"_text};

bool IsWearable(const HarbixRewardModel& reward) {
    return reward.Category() == HarbixCategoryEnum::VANITY_TILE ||
        reward.Category() == HarbixCategoryEnum::VANITY_FRAME;
}

// Whether the rewards need no popup: the player has seen them next to the button that was clicked, and their
// counters are visible, so they only have to fly there.
bool CanSkipPopup(const PrizeBoxModel& model) {
    const Text& place = model.AdvertismentModel->Place;
    const bool isBox = model.Tier != PrizeBoxTiers::Tier_0 || !model.CommodityKey.Empty();
    if (isBox || (place != PrizeBoxPlace::CHALLENGE && place != PrizeBoxPlace::INBOX)) return false;
    if (Service<IPopupsService>()->IsPopupOpen() &&
        !Service<IRewardService>()->RewardHeaderModel()->IsEnabled) {
        return false;
    }
    return std::ranges::all_of(model.Rewards, [](auto& line) {
        const auto* config = Service<IRewardService>()->GetCommodityConfig(line.RewardModel->CommodityKey);
        return line.RewardModel->IsCurrency() && config && RewardFlyUpTargetVM::FindPrimary(config->Target);
    });
}

void FlyRewardsFromPointer(const PrizeBoxModel& model) {
    float delay = 0;
    for (auto& line : model.Rewards) {
        const Text key = line.RewardModel->CommodityKey;
        auto& counter =
            *RewardFlyUpTargetVM::FindPrimary(Service<IRewardService>()->GetCommodityConfig(key)->Target);
        const Vec2 click = Camera::Of(*counter.node).ScreenToLocal(Input::MousePosition(), *counter.Place());
        Service<IRewardService>()->FlyUp({.CommodityKeys{key},
            .Counts{line.RewardModel->Quantity},
            .Source = counter.Place()->ToWorld(click),
            .Delay = delay});
        delay += 0.5f;
    }
}

// Shows the player's league and its bonus, which the server has already added to the amounts. The bonus is
// that of the tier that the player has reached by now, even if the box was won in the tier before.
void ShowLeague(PrizeBoxModel& model, bool hasBonus) {
    Service<ILeaguesService> leagues;
    const auto tier = leagues->CurrentLeague()->Tier;
    const auto reached = leagues->ReachedTier();
    if (!tier || !reached) return;
    model.LeagueName = tier->LocalizedName();
    model.LeagueIcon = Make<AssetConfig>(tier->Theme.GemImageAsset);
    model.LeagueBonus = reached->GetBonusXpPercent();
    for (auto& line : model.Rewards) {
        line.EnableBonus |=
            hasBonus && model.LeagueBonus > 0 && line.RewardModel->RewardType() == PrizeBoxRewardType::XP;
    }
}

// Completes the tiles whose last card was among the rewards.
Routine CompleteTiles(Ref<PrizeBoxModel> model) {
    for (auto& line : model->Rewards) {
        if (!line.Parent || line.CompletionState() != PrizeBoxCompletionStates::COMPLETING) continue;
        const Awaited<std::vector<Text>> evaluated;
        Service<IMetagameObjectService>()->Eval({line.RewardModel->CommodityKey}, evaluated.Callback());
        co_await Until([evaluated] { return evaluated.Ready(); }, TIMEOUT);
        const Awaited<bool> completed;
        Service<IVanityService>()->Complete(*line.Parent, completed.Callback());
        co_await Until([completed] { return completed.Ready(); }, TIMEOUT);
    }
}

}

// ---- Showing ----

void PrizeBoxService::Show(
    const Text& place, std::vector<Ref<HarbixRewardModel>> rewards, Answer<HarbixResponse<>> callback) {
    if (rewards.empty()) return callback(HarbixDataState::SUCCESS);
    if (!_showRoutine.IsRunning()) {
        _showRoutine = _routines.Start(ShowAll(place, std::move(rewards), std::move(callback)));
        return;
    }
    _leagueBanner = false;
    LocalInventoryEvent charms;
    // Other rewards are being shown, so chests and card packs have to wait. Everything else comes with
    // the next inventory from the server, except charms, which must be reported here.
    std::erase_if(rewards, [&](auto& reward) {
        if (reward->CategoryKey == "InboxTokens") {
            charms.Credits.push_back(reward->ToPurchaseCommodityModel());
        }
        const bool canBeOpened = reward->IsChest() ||
            (reward->IsCardPack() && Service<ICollectionsService>()->CanOpenCardPack(reward->CommodityKey));
        return !canBeOpened || reward->PrizeBoxId.Empty();
    });
    if (!charms.Credits.empty()) DomainEvents::Raise(charms);
    if (!rewards.empty()) _routines.Start(ShowWhenFree(place, std::move(rewards)));
    callback(HarbixDataState::ERROR);
}

Routine PrizeBoxService::ShowAll(
    Text place, std::vector<Ref<HarbixRewardModel>> rewards, Answer<HarbixResponse<>> callback) {
    LogInfo().WithDimension("place", place).Message("Show");
    _wasInterrupted = false;
    _cardPacksToClaim.clear();
    auto model = Make<PrizeBoxModel>();
    model->AdvertismentModel->Place = place;
    LocalInventoryEvent change;
    for (auto& reward : rewards) {
        if (reward->IsChest() || reward->Quantity <= 0 || TryQueueCardPack(reward)) continue;
        if (IsWearable(*reward) || reward->Category() == HarbixCategoryEnum::FEATURES) {
            co_await PresentCosmetic(place, reward);
        } else {
            model->AddReward(reward->CommodityKey, reward->Quantity);
            change.Credits.push_back(reward->ToPurchaseCommodityModel());
        }
    }
    // If the player was called away, the remaining rewards are credited, but not shown.
    if (_wasInterrupted) model->Rewards.clear();
    for (auto& box : rewards) {
        if (!_wasInterrupted && box->IsChest() && !box->PrizeBoxId.Empty()) {
            co_await OpenBox(box, model, &change);
        }
    }
    co_await PresentRewards(model, change);
    _leagueBanner = false;
    if (_wasInterrupted) {
        SendPacksToInbox(std::exchange(_cardPacksToClaim, {}));
    } else {
        co_await OpenCardPacks(
            place == PrizeBoxPlace::PURCHASE ? CardPackOpening::BY_CHOICE : CardPackOpening::ALL_AT_ONCE);
    }
    Service<IMetagameObjectService>()->Eval();
    if (std::exchange(_hasUnlockedFeature, false)) Service<ILevelUpService>()->PostFeature(nullptr);
    _showRoutine = {};  // the callback may show more rewards
    callback(_wasInterrupted ? HarbixDataState::ERROR : HarbixDataState::SUCCESS);
    // The inbox counts the player's chests.
    if (std::ranges::any_of(rewards, [](auto& reward) { return reward->IsChest(); })) {
        Service<IInboxService>()->Refresh(true);
    }
}

// The server opens the box when the request arrives, even if the answer takes too long. So the request is
// kept, and isn't sent a second time.
Routine PrizeBoxService::OpenBox(
    Ref<HarbixRewardModel> box, Ref<PrizeBoxModel> model, LocalInventoryEvent* change) {
    if (!_claims.contains(box->PrizeBoxId)) {
        _claims.emplace(box->PrizeBoxId, SendRequest(Api::ClaimPrizeBox(box->PrizeBoxId)));
    }
    const Claim claim = _claims.at(box->PrizeBoxId);
    co_await WaitWithLoadingScreen(claim, box->StyleId);
    if (!claim.Ready()) {
        _wasInterrupted = true;
        _routines.Start(OpenLateBox(model->AdvertismentModel->Place, box));
        co_return ShowMessage(DelayMessage);
    }
    _claims.erase(box->PrizeBoxId);
    const auto claimed = claim.Result()->Data;
    if (!claimed) {
        Log().WithDimension("commodity_key", box->CommodityKey).Warn("Prizebox Show Error");
        _wasInterrupted = true;
        co_return ShowMessage(FailureMessage);
    }
    co_await AddContents(box, claimed, model, change);
}

Routine PrizeBoxService::OpenLateBox(Text place, Ref<HarbixRewardModel> box) {
    co_await _claims.at(box->PrizeBoxId);
    co_await Until([this] { return IsFree(); });
    // The player may have opened the box meanwhile.
    if (!_claims.contains(box->PrizeBoxId)) co_return;
    // If an inventory has arrived meanwhile, it contained the rewards already, and Show adds them again.
    // A new inventory corrects this.
    Show(place, {box}, [](auto) { Service<ILexaroProfileService>()->RefreshInventory(); });
}

Routine PrizeBoxService::ShowWhenFree(Text place, std::vector<Ref<HarbixRewardModel>> rewards) {
    Ref<ResponseOf<LexaroInventoryResponse>> answer;
    // The player may begin a match while the inventory is loaded. Then this waits once more.
    do {
        co_await Until([this] { return IsFree(); });
        answer = co_await SendRequest(Api::GetFullInventory());
    } while (!IsFree());
    // Leaves out the card packs that the player has opened meanwhile.
    std::erase_if(rewards, [&](auto& reward) {
        if (!answer->Data || !reward->IsCardPack() || reward->PrizeBoxId.Empty()) return false;
        const auto owned = answer->Data->OwnedItems.Get(reward->CommodityKey);
        return !owned || owned->Count < 1;
    });
    // As in OpenLateBox, a new inventory corrects the amounts.
    Show(place, std::move(rewards), [](auto) { Service<ILexaroProfileService>()->RefreshInventory(); });
}

// Chests must not open during a match.
bool PrizeBoxService::IsFree() const {
    return !_showRoutine.IsRunning() && !IsAtMatch();
}

static PrizeBoxItemTiers TierOfTag(const Text& tag) {
    if (tag == "Epic") return PrizeBoxItemTiers::TIER_3;
    return tag == "Rare" ? PrizeBoxItemTiers::TIER_2 : PrizeBoxItemTiers::NONE;
}

Routine PrizeBoxService::AddContents(Ref<HarbixRewardModel> box, Ref<ClaimPrizeboxDto> claimed,
    Ref<PrizeBoxModel> model, LocalInventoryEvent* change) {
    PrizeBoxClaimEvent event;
    event.CommodityKey = box->CommodityKey;
    event.StyleId = box->StyleId;
    AnalyticsModule().Publish(event);
    model->CommodityKey = model->Rewards.empty() ? box->CommodityKey : Text();

    for (auto& content : claimed->Contents) {
        const bool isLeagueCard =
            std::ranges::find(content->Tags, Text(LEAGUE_CARD_TAG)) != content->Tags.end();
        const auto perk = isLeagueCard ? PrizeBoxPerk::LEAGUE : PrizeBoxPerk::NONE;
        model->AddReward(content->CommodityKey, content->Quantity, TierOfTag(content->Tag), perk);
        if (claimed->Claimed) continue;  // the box was opened before, and its contents were credited then
        change->Credits.push_back({content->CommodityKey, content->Quantity});
        for (auto& pack : HarbixRewardModel::Parse(content->CommodityKey, content->Quantity, content->Tags)) {
            TryQueueCardPack(pack);
        }
    }
    // The box leaves the inventory, if this device has it there.
    const auto openedCount =
        std::ranges::count(change->Debits, box->CommodityKey, &PurchaseCommodityModel::CommodityKey);
    if (!claimed->Claimed &&
        Service<ILexaroProfileService>()->GetInventory(box->CommodityKey) > openedCount) {
        change->Debits.push_back({box->CommodityKey, 1});
    }
    AddVideoOffer(*claimed, *model->AdvertismentModel);
    const bool hasLeagueCard =
        std::ranges::any_of(model->Rewards, [](auto& line) { return line.Perk == PrizeBoxPerk::LEAGUE; });
    if (_leagueBanner || box->ShouldShowLeagueBonus || hasLeagueCard) {
        ShowLeague(*model, box->ShouldShowLeagueBonus);
    }
    const auto tier = ChestTier(box->StyleId);
    // If there are several chests, the popup shows the finest.
    if (tier <= model->Tier) co_return;
    model->Tier = tier;
    co_await FindChestArchive(box->StyleId, &model->Archive);
}

void PrizeBoxService::AddVideoOffer(const ClaimPrizeboxDto& claimed, PrizeBoxAdvertismentModel& offer) {
    const bool hasVideo = !claimed.RewardedAdId.Empty() && !claimed.RewardedAdRewards.empty();
    if (!hasVideo || !PrizeBoxVideos::PrepareVideo()) return;
    offer.State = PrizeBoxAdvertismentState::ADVERT_INIT;
    offer.RewardedAdId = claimed.RewardedAdId;
    offer.VideoAdCardCommodity = Make<HarbixRewardModel>(
        claimed.RewardedAdRewards[0]->CommodityKey, claimed.RewardedAdRewards[0]->Quantity);
    offer.AdsHandler = [this] { _routines.Start(ClaimAdvert(_openModel)); };
}

Routine PrizeBoxService::ClaimAdvert(Ref<PrizeBoxModel> model) {
    auto& offer = *model->AdvertismentModel;
    bool isEarned = false;
    co_await _videos.Play(offer.Place, &isEarned);
    if (!isEarned) co_return offer.ChangeState(PrizeBoxAdvertismentState::ADVERT_IDLE);
    const auto claim = SendRequest(Api::ClaimPrizeBoxVideo(offer.RewardedAdId));
    co_await WaitWithLoadingScreen(claim);
    if (!claim.Ready()) {
        offer.ChangeState(PrizeBoxAdvertismentState::ADVERT_DISMISS);
        co_await claim;
    }
    const auto extra = claim.Result()->Data;
    if (!extra || extra->Rewards.empty()) {
        Log()
            .WithDimension("rewarded_ad_id", offer.RewardedAdId)
            .Warn("Cannot claim the chest reward video!");
        if (offer.IsPending()) offer.ChangeState(PrizeBoxAdvertismentState::ADVERT_IDLE);
        co_return;
    }
    // If the popup has closed or has stopped waiting, the rewards are shown later.
    if (_openModel != model || !offer.IsPending()) {
        std::vector<Ref<HarbixRewardModel>> lateRewards;
        for (auto& line : extra->Rewards) {
            std::ranges::move(
                HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, line->CommodityInstanceIds),
                std::back_inserter(lateRewards));
        }
        co_await ShowWhenFree(PrizeBoxPlace::REWARDS_GRANTED, std::move(lateRewards));
        co_return;
    }
    const size_t first = model->Rewards.size();
    LocalInventoryEvent change;
    for (auto& line : extra->Rewards) {
        model->AddReward(line->CommodityKey, line->Quantity, {}, PrizeBoxPerk::VIDEO);
        change.Credits.push_back({line->CommodityKey, line->Quantity});
        for (auto& pack :
            HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, line->CommodityInstanceIds)) {
            TryQueueCardPack(pack);
        }
    }
    model->CalculateProgress(first);
    DomainEvents::Raise(change);
    offer.IsRewardedVideoFlowActive = true;
    offer.ChangeState(PrizeBoxAdvertismentState::ADVERT_DISMISS);
}

Routine PrizeBoxService::PresentCosmetic(Text place, Ref<HarbixRewardModel> reward) {
    LocalInventoryEvent change;
    change.Credits.push_back(reward->ToPurchaseCommodityModel());
    DomainEvents::Raise(change);
    Service<IVanityService> vanity;
    auto cosmetic = vanity->GetBaseVanityModelByKey(reward->CommodityKey);
    // For an upgradeable tile, the popup shows the step that the player has got, not the next one.
    if (cosmetic.Is<UpgradeableTileModel>()) cosmetic = vanity->GetTileModelOrDefault(reward->CommodityKey);
    if (!cosmetic || _wasInterrupted) co_return;
    DomainEvents::Raise(PrizeBoxPopupOpenedEvent{});
    const Awaited<bool> seen;
    Service<IPopupsService>()->OpenPopup(VanityPopups::AcquiredItem(cosmetic, place, seen.Callback()),
        /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
    if (!co_await seen) _wasInterrupted = true;
}

// Credits the rewards first, so that the player has them whatever happens to the popup. The header's
// counters don't change until the rewards have been shown.
Routine PrizeBoxService::PresentRewards(Ref<PrizeBoxModel> model, LocalInventoryEvent change) {
    if (model->Rewards.empty() && change.Credits.empty() && change.Debits.empty()) co_return;
    auto headerLock = Service<IRewardService>()->HoldCounters();
    if (!model->Rewards.empty() && _leagueBanner) {
        _leagueBanner = false;
        model->LeagueBanner = true;
        if (model->LeagueName.Empty()) ShowLeague(*model, false);
    }
    model->SortRewards();
    model->CalculateProgress(0);
    DomainEvents::Raise(change);
    for (auto& line : change.Credits) {
        _hasUnlockedFeature |= Service<ILevelUpService>()->TryQueueFeatureUnlock(line.CommodityKey);
    }

    if (model->Rewards.empty() || Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        ListContents(*model);
    } else if (CanSkipPopup(*model)) {
        FlyRewardsFromPointer(*model);
    } else {
        Awaited<bool> seen;
        _openModel = model;
        Service<IPopupsService>()->OpenPopup(Make<PrizeBoxPopup::Config>(model, seen.Callback()),
            /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
        if (!co_await seen) _wasInterrupted = true;
        _openModel = nullptr;
    }
    headerLock = {};
    co_await CompleteTiles(model);
}

// Keeps a card pack until OpenCardPacks. Returns false for other rewards, and for a pack that the player
// can't open yet. Such a pack is shown like any reward, and comes to the inbox when it can be opened.
bool PrizeBoxService::TryQueueCardPack(const Ref<HarbixRewardModel>& reward) {
    if (reward->PrizeBoxId.Empty() ||
        !Service<ICollectionsService>()->CanOpenCardPack(reward->CommodityKey)) {
        return false;
    }
    _cardPacksToClaim.push_back(reward);
    return true;
}

Routine PrizeBoxService::OpenCardPacks(CardPackOpening how) {
    if (_cardPacksToClaim.empty()) co_return;
    DomainEvents::Raise(PrizeBoxPopupOpenedEvent{});
    Awaited<HarbixResponse<>> opened;
    Service<ICollectionsService>()->OpenCardPack(
        std::exchange(_cardPacksToClaim, {}), how, opened.Callback());
    _wasInterrupted = !(co_await opened).IsSuccess();
}

// For streamline mode, which has no animations for rewards. If the player has opened a chest, a message
// lists the contents.
void PrizeBoxService::ListContents(const PrizeBoxModel& model) {
    using namespace PrizeBoxPlace;
    const Text place = model.AdvertismentModel->Place;
    const bool isQuestChest = place == CHALLENGE && model.Tier != PrizeBoxTiers::Tier_0;
    if (model.Rewards.empty() ||
        (place != PURCHASE && place != LOOT_CHEST_DISCLOSURE && place != INVENTORY && !isQuestChest)) {
        return;
    }
    std::vector<Text> lines;
    for (auto& reward : model.Summary()) {
        lines.push_back(CommodityAmount(reward->CommodityKey, reward->Quantity));
    }
    auto config = Make<MessagePopupContent::Config>();
    config->message = Join(lines, "\n");
    Service<IPopupsService>()->OpenPopup(config, true);
}

void PrizeBoxService::ShowMessage(LocalizableString message) {
    auto config = Make<MessagePopupContent::Config>();
    config->localizedMessage = std::move(message);
    Service<IPopupsService>()->OpenPopup(config);
}

void PrizeBoxService::ShowDisclosure(const Ref<HarbixRewardModel>& box) {
    if (box->IsCardPack()) return Service<ICollectionsService>()->ShowCardpackContent(box->CommodityKey);
    if (Service<IVanityService>()->GetBaseVanityModelByKey(box->CommodityKey)) {
        return Service<IPopupsService>()->OpenPopup(VanityPopups::RewardDetails(box->CommodityKey),
            /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
    }
    Service<IPopupsService>()->OpenPopup(RewardPopups::Disclosure(box));
}

}
