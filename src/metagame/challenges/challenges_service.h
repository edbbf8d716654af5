// "Challenges" of the type EXERCISE are quests, with SUBTASKs as their tasks; those of POINTS_IN_PERIOD fill the daily chest.
// Keeps the player's challenges, and the day's row of chests, in step with the server. Tells by ChallengesUpdatedEvent.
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
    // Lasts from sign-in to teardown: what is answered later belongs to another player.
    struct Session {
        std::vector<Ref<ChallengeModel>> available, assigned;
        std::optional<DateTime> nextRefill;
        bool isLoaded = false;
        bool didFail = false;
        TickerTimeout refresh;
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

    bool IsLoaded() const { return _session && _session->isLoaded; }  // from this device at least
    Challenges GetAvailableByType(ChallengeType type) const;
    Challenges GetActiveByType(ChallengeType type) const;
    Challenges GetActiveById(const std::vector<Text>& ids) const;  // in their own order
    std::optional<DateTime> NextRefill() const { return _session ? _session->nextRefill : std::nullopt; }

    void RefreshAllChallengesFromServer(Done done = nullptr);
    void RefreshAssignedChallenges(Done done = nullptr);

    // ---- Collecting: these answer once the player has seen his rewards, and the challenges are fresh ----
    // its milestones
    void AcknowledgedProgress(const Text& id, std::optional<int> upTo, Done done = nullptr);
    void AcknowledgeAndDismiss(const Text& id, Done done);
    void Dismiss(const Text& id, Dismissal how, Done done = nullptr);
    Signal<Text> OnPostponed;  // he plays a match meanwhile: the challenge's prizes are shown after it
    Signal<> OnClaiming;  // the server has granted something, which is about to be shown
    Signal<Text> OnClaimed;  // it has been: of the challenge with this id

    void ExtendChallenge(const Text& id, Done done);
    void PurchaseProgress(const Text& id, Ref<PurchaseItemModel> cost,
        Ref<PurchaseChallengeProgressRequest> request, Done done);

    // one for each prize box
    static Rewards Convert(const std::vector<Ref<ChallengeInventoryAdjustmentsDto>>& granted);

private:
    void Init() override;
    void Listen();
    void LoadAvailable(const DailyPointsManifestResponse& manifest);
    void LoadAssigned(const ChallengesGetResponse& answer);
    Function<void(Ref<ResponseOf<ChallengesGetResponse>>)> TakeAssigned(const char* what, Done done);
    template <class R>
    Function<void(Ref<ResponseOf<R>>)> TakeGrant(Text id, Done done);
    Routine Claim(Function<bool()> mayOpen, Text id, Rewards rewards, HarbixResponse<> result, Done done);
    void OnUpdated(const ChallengeUpdatedDomainEvent& event);
    void OnLocksChanged();
};

}
