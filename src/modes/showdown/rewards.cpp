/*
 * Turns the reward lines of an event into models for display, and takes the player from the
 * rewards popup through the claim to the opened prize boxes. StartGetRewardsFlow keeps the final
 * callback and opens the popup, the popup's callback sends the claim, and the granted items pass
 * through UpdateInventory before FinishFlow ends it all. The popup shows what the event promises,
 * while the inventory changes only by what the server's answer contains. The callbacks of the
 * popup and of the request hold the controller weakly, because both can outlast it.
 */
#include "modes/showdown/rewards.h"

#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/vanity_service.h"
#include "modes/api/masters_service.h"
#include "modes/showdown/network.h"
#include "modes/showdown/popups.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

Ref<LineItemAdjustmentDto> MakeLineItem(const Text& commodityKey, int quantity) {
    auto line = Make<LineItemAdjustmentDto>();
    line->CommodityKey = commodityKey;
    line->Quantity = quantity;
    return line;
}

// Owned vanity frames are removed in any case. Masters currency is removed too while the masters
// service is not ready, so the result can be shorter than `lines`, or even empty.
ShowdownRewards ParseShowdownRewards(const std::vector<Ref<LineItemAdjustmentDto>>& lines) {
    auto rewards = HarbixRewardModel::CreateRewards(lines);
    RewardUtils::FilterOwnedVanityFrame(rewards, *Service<IVanityService>().Get());
    return Service<ILexaroMastersService>()->IsReady()
        ? rewards
        : RewardUtils::FilterLexaroMastersCurrencyRewards(rewards);
}

std::vector<Ref<ShowdownRewardsItemModel>> ShowdownRewardsItemModel::AllOf(const ShowdownEventModel& event) {
    std::vector<Ref<ShowdownRewardsItemModel>> items;
    // `round` counts from 1, but event.Round() takes an index from 0. Three rounds give the rows
    // 3, 2 and 1, and row 3 reads index 2.
    for (int round = int(event.Rounds.size()); round > 0; --round) {
        auto& item = *items.emplace_back(Make<ShowdownRewardsItemModel>());
        item.Round = round;
        // The size is 1 only right after the first row was added, which is the row of the highest
        // round.
        item.IsLastOne = items.size() == 1;
        item.Rewards = ParseShowdownRewards(event.Round(round - 1)->Rewards);
    }
    return items;
}

ShowdownRewardsController::ShowdownRewardsController(Ref<ShowdownEventModel> event)
    : _event(std::move(event)),
      _bonusVideo(AdsPlacement::SHOWDOWN_REWARDS_IMPROVED, StoreFrontContexts::ShowdownImprovedRewards,
          CommodityKeys::SHOWDOWN_IMPROVED_REWARDS) {}

void ShowdownRewardsController::StartGetRewardsFlow(
    int roundsCompleted, OrderedMap<Text, Text> videoDetails, Action<> onFinish) {
    _onFinish = std::move(onFinish);
    // A player who lost the first round has completed none, so the index is -1. The null checks
    // below then choose RewardsForFirstRoundLose and no extra rewards.
    auto* round = _event->Round(roundsCompleted - 1);
    const bool hasExtraRewards = round && !round->ExtraRewards.empty();
    auto config = Make<ShowdownRewardsPlayerEliminatedPopup::Config>();
    config->RoundNumber = roundsCompleted;
    // With five rounds in the list, 5 completed rounds make a winner, but 4 are enough for the
    // jackpot rewards, because that player has reached the last round.
    config->IsJackpotWinner = roundsCompleted == std::ssize(_event->Rounds);
    config->IsJackpotRewards = roundsCompleted + 1 >= std::ssize(_event->Rounds);
    config->BasicRewards = ParseShowdownRewards(round ? round->Rewards : _event->RewardsForFirstRoundLose);
    // `hasExtraRewards` implies that `round` is not null, so it can be dereferenced here.
    if (hasExtraRewards && _bonusVideo.IsAvailable()) {
        config->BonusRewards = ParseShowdownRewards(round->ExtraRewards);
    }
    config->OnWatchVideo = [self = Weak(this), videoDetails = std::move(videoDetails)](Action<bool> watched) {
        if (self) self->_bonusVideo.TryToPayWithAd(watched, videoDetails);
    };
    // If the round has extra rewards, they are always requested. The server adds them only if the player has
    // watched the video.
    config->OnGetRewards = [self = Weak(this), isWinner = config->IsJackpotWinner, hasExtraRewards,
                               expected = config->BasicRewards] {
        if (!self) return;
        const auto exit = isWinner ? ShowdownExitType::JACKPOT_WINNER : ShowdownExitType::ELIMINATION;
        const auto type =
            hasExtraRewards ? ShowdownClaimRewardsType::IMPROVED : ShowdownClaimRewardsType::BASIC;
        self->ClaimRewards(exit, type, expected);
    };
    Service<IPopupsService>()->OpenPopup(config);
}

// If the claim fails, the tournament stays open on the server. The client forfeits it at the next entry or
// the next start of the program, and the rewards then arrive in the player's inbox.
void ShowdownRewardsController::ClaimRewards(
    ShowdownExitType exit, ShowdownClaimRewardsType type, const ShowdownRewards& expected) {
    // Only a chest with a style can shape the loading screen, and the first such chest decides.
    const auto chest = std::ranges::find_if(
        expected, [](auto& reward) { return reward->IsChest() && !reward->StyleId.Empty(); });
    const bool hasChest = chest != expected.end();
    const auto screen = hasChest ? LoadingScreenType::CHEST : LoadingScreenType::DEFAULT;
    const Text chestStyle = hasChest ? (*chest)->StyleId : Text();
    // The loading screen gets FinishFlow as well, so the flow can be ended from there or by the
    // answer to the claim.
    Service<ILoadingScreenService>()->StartLoading(
        this, {this, &ShowdownRewardsController::FinishFlow}, screen, chestStyle);
    ShowdownNetworkModule(_event->EventId)
        .Claim(exit, type, [self = Weak(this), sender = this, eventId = _event->EventId](auto& answer) {
            // `sender` only identifies who started the loading. It is not dereferenced here, so
            // the screen can be stopped even when the controller is gone.
            Service<ILoadingScreenService>()->StopLoading(sender);
            if (!answer->IsSuccess) {
                Log::Error("[SHOWDOWN] Claim rewards response error",
                    {{"event_id", eventId}, {"error", answer->Error ? answer->Error->Message : Text()}});
            }
            // Without `self`, the player has already left the tournament, but keeps the rewards.
            if (!self) return;
            if (answer->IsSuccess && answer->Data && answer->Data->Adjustments) {
                self->UpdateInventory(*answer->Data->Adjustments);
            } else {
                self->FinishFlow();
            }
        });
}

void ShowdownRewardsController::UpdateInventory(const InventoryAdjustmentDto& granted) {
    LocalInventoryEvent credits;
    ShowdownRewards toOpen;
    for (auto& line : granted.Adjustments) {
        const HarbixRewardModel reward(line->CommodityKey, line->Quantity);
        // A card pack is only opened, a chest is both credited and opened, and everything else is
        // only credited. Without instance ids, a chest or a pack is not passed to the prize boxes.
        if (!reward.IsCardPack()) credits.Credits.push_back(reward.ToPurchaseCommodityModel());
        if (!reward.IsChest() && !reward.IsCardPack()) continue;
        const auto ids = granted.CommodityInstanceIds.Get(line->CommodityKey, line->Tags);
        if (!ids.empty()) {
            std::ranges::move(HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, ids),
                std::back_inserter(toOpen));
        }
    }
    // The credits are announced before the boxes are shown, so they don't wait for the player to
    // finish opening them.
    DomainEvents::Raise(credits);
    Service<IPrizeBoxService>()->Show("Showdown", toOpen, [self = Weak(this)](auto) {
        if (self) self->FinishFlow();
    });
}

void ShowdownRewardsController::FinishFlow() {
    // The callback is taken out before it runs. A second call therefore does nothing, and a flow
    // that is started from inside the callback keeps its own `_onFinish`.
    if (auto onFinish = std::exchange(_onFinish, nullptr)) onFinish();
}

}
