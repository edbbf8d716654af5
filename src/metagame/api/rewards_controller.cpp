#include "metagame/api/rewards_controller.h"

#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/prize_box_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static constexpr float CallbackDelaySeconds = 1;
static constexpr float MaxFlightSeconds = 3;

struct RewardsController::RewardSequence {
    Rewards rewards, tiles;
    Text prizeBoxPlace;
    Answer<> callback;
    Connection countersLock;  // the counters don't change until the last reward has arrived
    size_t nextIndex = 0;          // the index of the next reward
    size_t flightNumber = 0;  // the number of the reward that is flying, from 1 on; 0 if there is none
    Rewards boxedRewards{};
};

static void StopLoading(const void* sender) {
    if (auto loading = CommonServiceFactory::GetServiceIfExists<ILoadingScreenService>()) {
        loading->StopLoading(sender);
    }
}

// IsVanityItem() is also true for tickets, but they have a counter to which they can fly.
static bool IsBoxed(const HarbixRewardModel& reward) {
    return reward.IsChest() || reward.IsCardPack() ||
        (reward.IsVanityItem() && reward.RewardType() != PrizeBoxRewardType::TICKET);
}

RewardsController::~RewardsController() {
    StopLoading(this);
}

void RewardsController::ShowRewards(
    Rewards rewards, Rewards tileRewards, Text prizeBoxPlace, Answer<> callback) {
    // The rewards are credited at once. If the inventory is fetched while they fly, it contains them already.
    // The counters on the screen wait until the rewards have arrived.
    LocalInventoryEvent inventoryChange;
    for (auto& reward : rewards) {
        if (!IsBoxed(*reward)) inventoryChange.Credits.push_back(reward->ToPurchaseCommodityModel());
    }
    auto countersLock = Service<IRewardService>()->HoldCounters();
    DomainEvents::Raise(inventoryChange);
    ShowNextReward(Make<RewardSequence>(std::move(rewards), std::move(tileRewards), std::move(prizeBoxPlace),
        std::move(callback), std::move(countersLock)));
}

void RewardsController::ShowNextReward(Ref<RewardSequence> sequence) {
    while (sequence->nextIndex < sequence->rewards.size()) {
        auto reward = sequence->rewards[sequence->nextIndex];
        ++sequence->nextIndex;
        if (IsBoxed(*reward)) {
            sequence->boxedRewards.push_back(reward);
            continue;
        }
        auto tile = std::ranges::find(
            sequence->tiles, reward->CommodityKey, [](auto& shown) { return shown->CommodityKey; });
        if (tile == sequence->tiles.end()) continue;
        Action<> onLanded = [self = Weak(this), sequence, flight = sequence->nextIndex] {
            if (!self || sequence->flightNumber != flight) return;
            sequence->flightNumber = 0;
            self->ShowNextReward(sequence);
        };
        sequence->flightNumber = sequence->nextIndex;
        // A flight that is cancelled doesn't call back, so the next reward doesn't wait longer than this.
        TickerTimeout(MaxFlightSeconds, onLanded).Detach();
        return (*tile)->FlyUp(onLanded);
    }
    sequence->countersLock = {};
    if (sequence->boxedRewards.empty()) {
        sequence->callback();
    } else {
        ShowBoxedRewards(sequence);
    }
}

void RewardsController::ShowBoxedRewards(Ref<RewardSequence> sequence) {
    // The caller may have paused the popups, as the adventures do while they claim rewards.
    Service<IPopupsService>()->Unpause();
    auto& boxes = sequence->boxedRewards;
    const bool areChests = std::ranges::all_of(boxes, [](auto& box) { return box->IsChest(); });
    const bool hasOwnLoadingScreen = areChests && !boxes[0]->StyleId.Empty();
    if (hasOwnLoadingScreen) {
        auto stop = [sender = this] { StopLoading(sender); };
        Service<ILoadingScreenService>()->StartLoading(
            this, stop, LoadingScreenType::CHEST, boxes[0]->StyleId);
        _boxPopupOpened =
            DomainEvents::RegisterDomainEventHandler<PrizeBoxPopupOpenedEvent>([stop](auto&) { stop(); });
    }
    Service<IPrizeBoxService>()->Show(
        sequence->prizeBoxPlace, boxes, [sender = this, sequence](const HarbixResponse<>&) {
            StopLoading(sender);
            TickerTimeout(CallbackDelaySeconds, [sequence] { sequence->callback(); }).Detach();
        });
}

}
