// Loads the items of the inbox, and claims them. InboxService adds what they look like. If a module is
// destroyed, answers to its requests are ignored.
#pragma once
#include "framework/mvvm/harbix_response.h"
#include "social/api/inbox_model.h"

namespace Lexaro {

struct LexaroRewardInboxEntryModel;
struct LexaroUnclaimedRewardsResponse;

class InboxDataModule : public Tracked {
public:
    using Items = std::vector<Ref<InboxModel>>;
    using Rewards = std::vector<Ref<HarbixRewardModel>>;

    static Ref<InboxModel> CreateItem(const LexaroRewardInboxEntryModel& entry);

    Items GetInbox();
    void Refresh(Answer<> callback);

    // An item isn't in the inbox while it is being claimed. If the claim fails, the item returns, and the
    // callback gets no rewards.
    void Claim(const Ref<InboxModel>& item, Answer<Rewards> callback);
    void ClaimMultiple(const Items& items, Answer<Rewards> callback);
    // Called after the rewards were shown. If a chest wasn't opened, the next Refresh lists it again.
    void EndClaim();

private:
    void HydrateInbox();
    void HideWhileClaiming(const Items& items);
    // Called with the server's answer to a claim. If the claim has failed, the items return to the inbox.
    void ApplyClaimResult(const Items& items, bool isClaimed);
    // Remembers the chests among the rewards until EndClaim, and returns the rewards.
    Rewards RememberChests(Rewards rewards);

    Items _items;
    std::set<Text> _idsBeingClaimed;
    // The ids of chests from claimed items. The server lists each as an item of its own until it is open.
    std::set<Text> _unopenedChestIds;
    Ref<LexaroUnclaimedRewardsResponse> _lastAnswer;
    Text _version = "";
};

// The tickets that the server keeps for a subscriber until they are claimed. Raises an InboxSubscriberEvent
// with their number.
class InboxSubscriberModule : public Tracked {
public:
    int Tickets() const { return _tickets; }
    void Init();
    void Get(Answer<HarbixResponse<int>> callback);  // requests their number
    void Claim(Answer<HarbixResponse<InboxDataModule::Rewards>> callback);

private:
    void SetTickets(int count);

    int _tickets = 0;
};

}
