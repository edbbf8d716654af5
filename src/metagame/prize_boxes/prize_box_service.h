// "Prize boxes" are chests on the screen, and "loot boxes" in some archives.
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
    RoutineHandle _showing;
    bool _interrupted = false;  // the sequence under way is not to go on
    bool _unlocksFeature = false;
    bool _leagueBanner = false;  // over the next one
    Ref<PrizeBoxModel> _presented;
    // asked for, and not shown yet, by the box's id
    std::map<Text, Awaited<Ref<ResponseOf<ClaimPrizeboxDto>>>> _claims;
    PrizeBoxVideos _videos;
    std::vector<Ref<HarbixRewardModel>> _cardPacksToClaim;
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
    // into what is shown together
    Routine Open(Ref<HarbixRewardModel> box, Ref<PrizeBoxModel> model, LocalInventoryEvent* change);
    Routine OpenLate(Text place, Ref<HarbixRewardModel> box);
    Routine Fill(Ref<HarbixRewardModel> box, Ref<ClaimPrizeboxDto> claimed, Ref<PrizeBoxModel> model,
        LocalInventoryEvent* change);
    Routine ClaimAdvert(Ref<PrizeBoxModel> model);
    Routine ShowWhenFree(Text place, std::vector<Ref<HarbixRewardModel>> rewards);
    bool IsFree() const;
    Routine PresentCosmetic(Text place, Ref<HarbixRewardModel> reward);
    Routine Present(Ref<PrizeBoxModel> model, LocalInventoryEvent change);
    bool KeepCardPack(const Ref<HarbixRewardModel>& reward);  // for the end of the sequence
    Routine OpenCardPacks(CardPackOpening how);
    void Tell(LocalizableString message);
    static void TellPlainly(const PrizeBoxModel& model);
};

}
