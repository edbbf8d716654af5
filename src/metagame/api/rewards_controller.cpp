#include "metagame/api/rewards_controller.h"

#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/prize_box_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

static constexpr float CallbackDelaySeconds = 1;
static constexpr float LongestFlightSeconds = 3;

struct RewardsController::Showing {
    Rewards rewards, tiles;
    Text place;
    Answer<> callback;
    Connection countersLock;  // the counters don't change until the last reward has arrived
    size_t next = 0;          // the index of the next reward
    size_t flying = 0;        // the number of the reward that is flying, from 1 on; 0 if there is none
    Rewards boxed{};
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
    LocalInventoryEvent loose;
    for (auto& reward : rewards) {
        if (!IsBoxed(*reward)) loose.Credits.push_back(reward->ToPurchaseCommodityModel());
    }
    Service<IRewardService>()->SetLockState(true);
    Connection countersLock([] {
        if (auto counters = CommonServiceFactory::GetServiceIfExists<IRewardService>()) {
            counters->SetLockState(false);
        }
    });
    DomainEvents::Raise(loose);
    ShowNext(Make<Showing>(std::move(rewards), std::move(tileRewards), std::move(prizeBoxPlace),
        std::move(callback), std::move(countersLock)));
}

void RewardsController::ShowNext(Ref<Showing> showing) {
    while (showing->next < showing->rewards.size()) {
        auto reward = showing->rewards[showing->next];
        ++showing->next;
        if (IsBoxed(*reward)) {
            showing->boxed.push_back(reward);
            continue;
        }
        auto tile = std::ranges::find(
            showing->tiles, reward->CommodityKey, [](auto& shown) { return shown->CommodityKey; });
        if (tile == showing->tiles.end()) continue;
        Action<> landed = [self = Weak(this), showing, flight = showing->next] {
            if (!self || showing->flying != flight) return;
            showing->flying = 0;
            self->ShowNext(showing);
        };
        showing->flying = showing->next;
        // A flight that is cancelled doesn't call back, so the next reward doesn't wait longer than this.
        TickerTimeout(LongestFlightSeconds, landed).Detach();
        return (*tile)->FlyUp(landed);
    }
    showing->countersLock = {};
    if (showing->boxed.empty()) {
        showing->callback();
    } else {
        OpenBoxes(showing);
    }
}

void RewardsController::OpenBoxes(Ref<Showing> showing) {
    // The caller may have paused the popups, as the adventures do while they claim rewards.
    Service<IPopupsService>()->Unpause();
    auto& boxes = showing->boxed;
    const bool areChests = std::ranges::all_of(boxes, [](auto& box) { return box->IsChest(); });
    const bool hasOwnLoadingScreen = areChests && !boxes[0]->StyleId.Empty();
    if (hasOwnLoadingScreen) {
        auto stop = [sender = this] { StopLoading(sender); };
        Service<ILoadingScreenService>()->StartLoading(
            this, stop, LoadingScreenType::CHEST, boxes[0]->StyleId);
        _boxOpened =
            DomainEvents::RegisterDomainEventHandler<PrizeBoxPopupOpenedEvent>([stop](auto&) { stop(); });
    }
    Service<IPrizeBoxService>()->Show(
        showing->place, boxes, [sender = this, showing](const HarbixResponse<>&) {
            StopLoading(sender);
            TickerTimeout(CallbackDelaySeconds, [showing] { showing->callback(); }).Detach();
        });
}

}
