// The inbox as the server has it, without any of its looks. Answers that come when a module is gone are dropped.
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

    static Ref<InboxModel> Hydrate(const LexaroRewardInboxEntryModel& entry);

    Items GetInbox();
    void Refresh(Answer<> callback);

    // What is being claimed is not in the inbox; after a failure it is there again, and there are no rewards.
    void Claim(const Ref<InboxModel>& item, Answer<Rewards> callback);
    void ClaimMultiple(const Items& items, Answer<Rewards> callback);
    void EndClaim();  // what its chests held has been shown, or they still wait

private:
    void HydrateInbox();
    void Withhold(const Items& items);
    void Settle(const Items& items, bool claimed);
    Rewards Opening(Rewards rewards);

    Items _items;
    std::set<Text> _escrow;  // the ids of those that are being claimed,
    // and of the chests that came with them: the server lists them until they are open
    std::set<Text> _opening;
    Ref<LexaroUnclaimedRewardsResponse> _dto;
    Text _version = "";
};

// The tickets that the server puts aside for a subscriber. InboxSubscriberEvent tells their number.
class InboxSubscriberModule : public Tracked {
public:
    int Tickets() const { return _tickets; }
    void Init();
    void Get(Answer<HarbixResponse<int>> callback);
    void Claim(Answer<HarbixResponse<InboxDataModule::Rewards>> callback);

private:
    void SetTickets(int count);

    int _tickets = 0;
};

}
