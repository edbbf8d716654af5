// Invites friends to the game with links, and rewards the player for those who join.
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
    Share = 4,  // any other application
};

// The link that the player sends with one of these applications.
struct RewardedInviteData {
    ::Lexaro::ShareApplication ShareApplication{};
    Text Channel, InviteId = "";
    Text Url = "";  // empty if the server didn't answer

    bool HasURL() const { return !Url.Empty(); }
};

// A number of friends who have to join, and the reward for it.
struct RewardedInvitesMilestoneModel : ModelBase {
    int StartValue = 0;  // the target of the milestone before this one
    int Target = 0;
    bool IsComplete = false, IsCollected = false, IsCurrent = false;
    Ref<HarbixRewardModel> Reward;  // or null

    bool CanCollect() const { return IsCurrent && IsComplete && !IsCollected; }
};

// The milestones that are shown together in one progress bar.
struct RewardedInvitesTrackModel : ModelBase {
    static constexpr size_t Length = 5;

    int Progress = 0, Index = 0;
    // `Length` of them, or fewer in the last track.
    std::vector<Ref<RewardedInvitesMilestoneModel>> Milestones;

    // The first milestone whose reward isn't collected, or the last one.
    size_t CurrentMilestoneIndex() const;
};

// The player's progress. It stays the same object until the client restarts.
struct RewardedInvitesModel : ModelBase {
    Text Id = "";      // of the challenge that counts the friends
    int Progress = 0;  // friends who have joined
    int AcknowledgedProgress = 0;  // the last target whose reward was collected
    std::vector<Ref<RewardedInvitesTrackModel>> Tracks;
    Ref<RewardedInvitesTrackModel> CurrentTrack;
    Ref<RewardedInvitesMilestoneModel> CurrentMilestone;  // null if the server has no milestones

    // `targets` has the targets in ascending order, with their rewards. Uses the current Progress.
    void SetMilestones(const std::vector<std::pair<int, Ref<HarbixRewardModel>>>& targets);
    bool CanCollect() const { return CurrentMilestone && CurrentMilestone->CanCollect(); }
};

// The model has changed.
struct RewardedInvitesEvent : SingletonEvent<RewardedInvitesEvent> {
    Ref<RewardedInvitesModel> Model;
};

class IRewardedInvitesService : public virtual IBaseService {
public:
    virtual Ref<RewardedInvitesModel> Model() const = 0;
    virtual void GetLink(ShareApplication, Answer<RewardedInviteData>) = 0;
    // Collects the reward of the current milestone. Answers once the player has seen it.
    virtual void Collect(Answer<>) = 0;
    virtual void DismissToasts() = 0;
    // If a friend who followed a link has begun a game, this explains it to the player, but only once.
    // Returns whether it does.
    virtual bool TryShowFtue() = 0;
};

}
