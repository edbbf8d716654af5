// Keeps the player's challenges in step with the server, and raises ChallengesUpdatedEvent when they change.
// Challenges of the type EXERCISE are quests, those of the type SUBTASK are the tasks of quests, and those of
// the type POINTS_IN_PERIOD are the daily chests.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/challenge_model.h"
#include "platform/foundation/clock.h"

namespace Kindrel {
class NetworkRequest;
}

namespace Lexaro {

struct PurchaseItemModel;

struct ChallengesOfPlayer {
    // Exists from sign-in to teardown. Later answers belong to the previous player, so they are ignored.
    struct Session {
        std::vector<Ref<ChallengeModel>> availableChallenges;  // all daily chests
        std::vector<Ref<ChallengeModel>>
            assignedChallenges;  // those in which the player can make progress now
        std::optional<DateTime> nextRefill;
        bool isLoaded = false;
        bool hasLastLoadFailed = false;  // the last request for the assigned challenges has failed
        TickerTimeout refreshTimer;  // asks for new challenges when the first of these ends
        Connections connections;
        Routines routines;
    };

    Ref<Session> _session;
};

class ChallengesService final : public BaseService, OfPlayer<ChallengesOfPlayer> {
public:
    using Challenges = std::vector<Ref<ChallengeModel>>;
    using Rewards = std::vector<Ref<HarbixRewardModel>>;
    using Done = Answer<HarbixResponse<>>;
    enum class Dismissal { Plain, ToInbox, ViaAd };

    bool IsLoaded() const { return _session && _session->isLoaded; }  // perhaps from the copy on this device
    Challenges GetAvailableByType(ChallengeType type) const;
    Challenges GetActiveByType(ChallengeType type) const;
    Challenges GetActiveById(const std::vector<Text>& ids) const;  // sorted by ChallengeModel::CompareTo
    std::optional<DateTime> NextRefill() const { return _session ? _session->nextRefill : std::nullopt; }

    void RefreshAllChallengesFromServer(Done done = nullptr);
    void RefreshAssignedChallenges(Done done = nullptr);

    // ---- Collecting rewards ----
    // These functions answer when the player has seen the rewards and the challenges are up to date again.

    // Collects the rewards of the milestones that the player has reached, up to the progress `upTo`.
    void AcknowledgedProgress(const Text& id, std::optional<int> upTo, Done done = nullptr);
    void AcknowledgeAndDismiss(const Text& id, Done done);
    void Dismiss(const Text& id, Dismissal dismissal, Done done = nullptr);
    // The player has started a match meanwhile. The rewards of the challenge with this id are shown after it.
    Signal<Text> OnPostponed;
    Signal<> OnClaiming;  // the rewards are about to be shown
    Signal<Text> OnClaimed;  // the rewards of the challenge with this id have been shown

    void ExtendChallenge(const Text& id, Done done);
    void PurchaseProgress(const Text& id, Ref<PurchaseItemModel> cost,
        Ref<PurchaseChallengeProgressRequest> request, Done done);

    // Makes a separate reward for each prize box.
    static Rewards ToRewards(const std::vector<Ref<ChallengeInventoryAdjustmentsDto>>& granted);

private:
    void Init() override;
    void SubscribeToEvents();
    void LoadAvailable(const DailyPointsManifestResponse& manifest);
    void LoadAssigned(const ChallengesGetResponse& answer);
    // These make the handlers for the server's answers. `requestName` is for the log.
    Function<void(Ref<ResponseOf<ChallengesGetResponse>>)> MakeChallengesHandler(
        const char* requestName, Done done);
    template <class R>
    Function<void(Ref<ResponseOf<R>>)> MakeGrantHandler(Text id, Done done);
    // Waits until `mayOpen` returns true, shows the rewards, and refreshes the challenges. Then answers with
    // `result`.
    Routine ShowGrantedRewards(
        Function<bool()> mayOpen, Text id, Rewards rewards, HarbixResponse<> result, Done done);
    void OnChallengeUpdated(const ChallengeUpdatedDomainEvent& event);
    void OnLocksChanged();
};

}
