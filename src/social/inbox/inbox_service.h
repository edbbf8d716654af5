// Keeps the player's inbox up to date, and leads the player through claims, from the loading screen to the
// last popup with rewards.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "social/api/inbox_service.h"
#include "social/inbox/inbox_config.h"
#include "social/inbox/inbox_data_module.h"

namespace Lexaro {

struct InboxOfPlayer {
    // One claim, from the click to the last popup with rewards. Callbacks only hold it by a Weak reference,
    // so that they do nothing once the claim has ended.
    struct RunningClaim : Object {
        Answer<> callback;
        bool isHeaderRaised = false;  // the header with currencies lies above the loading screen
    };

    Ref<InboxThemeRepository> _theme;
    std::unique_ptr<InboxDataModule> _data = std::make_unique<InboxDataModule>();
    std::unique_ptr<InboxSubscriberModule> _tickets = std::make_unique<InboxSubscriberModule>();
    std::optional<double> _lastRefreshTime;  // empty if the next Refresh has to request the items
    Ref<RunningClaim> _runningClaim;
    // The prizes that the last refresh has listed, and how many rewards were in each. They aren't claimed
    // automatically a second time.
    std::set<std::pair<Text, int>> _listedPrizes;
    Routines _routines;
};

class InboxService final : public BaseService, OfPlayer<InboxOfPlayer>, public IInboxService, public Tracked {
public:
    Ref<InboxViewConfig> Config() const override { return _config; }
    Items GetInbox() override { return _data->GetInbox(); }
    void Refresh(bool force, Answer<Items> callback = nullptr) override;
    void MarkDirtyCache() override { _lastRefreshTime.reset(); }

    void Claim(const Text& inboxId, Answer<> callback) override;
    void Claim(const Ref<InboxModel>& item, Answer<> callback) override;
    void ClaimAll(const Items& items, Answer<> callback) override;
    void ClaimAll(Answer<> callback) override;

    int Tickets() const override { return _tickets->Tickets(); }
    void GetTickets(Answer<HarbixResponse<int>> callback) override { _tickets->Get(std::move(callback)); }
    void ClaimTickets(Answer<HarbixResponse<>> callback) override;

    bool HasArenaItem() override;
    void GetArenaTrophies(bool allowCached, DateTime start, DateTime end, Answer<int> callback) override;

private:
    static constexpr double THROTTLE_REFRESH_SECONDS = 15;

    void Init() override;
    Items PrepareItems();  // gives the items their ids, pictures and sort indexes, and returns them
    void SetAppearance(InboxModel& item);
    Ref<InboxModel> FindItem(const Text& inboxId);

    // Begins a claim, which takes over the callback. If another claim is running, calls the callback at once
    // and returns false.
    bool TryBeginClaim(Answer<>& callback);
    void ClaimPrizesAutomatically(Items prizes);
    void ClaimDefault(const Ref<InboxModel>& item, bool chestsAndCardpacksOnly);
    void ClaimArena(const Ref<InboxModel>& item);
    void ClaimGameRoomInvite(const Ref<InboxModel>& item);
    Answer<> ClaimEndCallback();  // returns a callback that ends the current claim
    // `isAwaited`: the player is waiting for the rewards.
    Routine ShowRewards(bool isAwaited, InboxDataModule::Rewards rewards, Answer<> onSeen);
    void StopWaiting();
    void ClaimComplete();

    Ref<InboxViewConfig> _config = InboxViewConfig::Default();
};

}
