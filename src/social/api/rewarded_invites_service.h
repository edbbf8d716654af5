// Friends whom the player brings into the game by his links, and what he gets for them.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct HarbixRewardModel;

enum class ShareApplication : int32_t {
    Facebook = 0,
    Messenger = 1,
    WhatsApp = 2,
    AddressBook = 3,
    Share = 4,  // whatever the system offers
};

// The player's link for one way of sending it.
struct RewardedInviteData {
    ::Lexaro::ShareApplication ShareApplication{};
    Text Channel, InviteId = "";
    Text Url = "";  // empty when there was no answer

    bool HasURL() const { return !Url.Empty(); }
};

struct RewardedInvitesMilestoneModel : ModelBase {
    int StartValue = 0, Target = 0;  // friends who have joined: at the milestone before it, and at this one
    bool IsComplete = false, IsCollected = false, IsCurrent = false;
    Ref<HarbixRewardModel> Reward;  // or null

    bool CanCollect() const { return IsCurrent && IsComplete && !IsCollected; }
};

// Some milestones in a row, as one bar shows them.
struct RewardedInvitesTrackModel : ModelBase {
    static constexpr size_t Length = 5;

    int Progress = 0, Index = 0;
    std::vector<Ref<RewardedInvitesMilestoneModel>> Milestones;  // the last track may have fewer

    size_t CurrentMilestoneIndex() const;  // the first that is not collected, or the last
};

// One lasts as long as its service.
struct RewardedInvitesModel : ModelBase {
    Text Id = "";  // of the challenge
    int Progress = 0, AcknowledgedProgress = 0;
    std::vector<Ref<RewardedInvitesTrackModel>> Tracks;
    Ref<RewardedInvitesTrackModel> CurrentTrack;
    Ref<RewardedInvitesMilestoneModel> CurrentMilestone;  // null while the server has none

    // `targets` with their rewards, in their order.
    void SetMilestones(const std::vector<std::pair<int, Ref<HarbixRewardModel>>>& targets);
    bool CanCollect() const { return CurrentMilestone && CurrentMilestone->CanCollect(); }
};

struct RewardedInvitesEvent : SingletonEvent<RewardedInvitesEvent> {  // the model has changed
    Ref<RewardedInvitesModel> Model;
};

class IRewardedInvitesService : public virtual IBaseService {
public:
    virtual Ref<RewardedInvitesModel> Model() const = 0;
    virtual void GetLink(ShareApplication, Answer<RewardedInviteData>) = 0;
    // the reward of the current milestone; answers once the player has seen it
    virtual void Collect(Answer<>) = 0;
    virtual void DismissToasts() = 0;
    virtual bool TryShowFtue() = 0;
};

}
