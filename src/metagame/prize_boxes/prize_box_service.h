// Implements IPrizeBoxService. Prize boxes are shown as chests, and some archives call them loot boxes.
#pragma once
#include "base/awaited.h"
#include "base/routine.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/records/vanity.h"
#include "metagame/prize_boxes/video_offer.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

enum class CardPackOpening;

struct BoxesOfPlayer {
    Routines _routines;
    RoutineHandle _showRoutine;
    bool _wasInterrupted = false;  // the player was called away, so ShowAll doesn't show the rest
    bool _hasUnlockedFeature = false;  // a reward has unlocked a feature, which is celebrated at the end
    bool _leagueBanner = false;  // the next popup says that the rewards are a prize of the league
    Ref<PrizeBoxModel> _openModel;  // the model of the open popup
    // The requests to open boxes whose contents haven't been shown yet, by PrizeBoxId.
    std::map<Text, Awaited<Ref<ResponseOf<ClaimPrizeboxDto>>>> _claims;
    PrizeBoxVideos _videos;
    std::vector<Ref<HarbixRewardModel>> _cardPacksToClaim;  // are opened after everything else
};

class PrizeBoxService final : public BaseService,
                              OfPlayer<BoxesOfPlayer>,
                              public IPrizeBoxService,
                              public Tracked {
public:
    void Show(const Text& place, std::vector<Ref<HarbixRewardModel>> rewards,
        Answer<HarbixResponse<>> callback) override;
    void SetLeagueBanner(bool showBanner) override { _leagueBanner = showBanner; }
    void ShowDisclosure(const Ref<HarbixRewardModel>& box) override;

private:
    Routine ShowAll(
        Text place, std::vector<Ref<HarbixRewardModel>> rewards, Answer<HarbixResponse<>> callback);
    using Claim = Awaited<Ref<ResponseOf<ClaimPrizeboxDto>>>;
    // Opens a box and adds its contents to `model`, which is shown afterwards.
    Routine OpenBox(Ref<HarbixRewardModel> box, Ref<PrizeBoxModel> model, LocalInventoryEvent* change);
    // Shows a box for which the server took too long.
    Routine OpenLateBox(Text place, Ref<HarbixRewardModel> box);
    Routine AddContents(Ref<HarbixRewardModel> box, Ref<ClaimPrizeboxDto> claimed, Ref<PrizeBoxModel> model,
        LocalInventoryEvent* change);
    // Offers the video that the server has announced with the box, if any.
    void AddVideoOffer(const ClaimPrizeboxDto& claimed, PrizeBoxAdvertismentModel& offer);
    Routine ClaimAdvert(Ref<PrizeBoxModel> model);
    Routine ShowWhenFree(Text place, std::vector<Ref<HarbixRewardModel>> rewards);
    bool IsFree() const;
    Routine PresentCosmetic(Text place, Ref<HarbixRewardModel> reward);
    Routine PresentRewards(Ref<PrizeBoxModel> model, LocalInventoryEvent change);
    bool TryQueueCardPack(const Ref<HarbixRewardModel>& reward);
    Routine OpenCardPacks(CardPackOpening how);
    void ShowMessage(LocalizableString message);
    static void ListContents(const PrizeBoxModel& model);
};

}
