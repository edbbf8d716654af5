// Keeps the player's adventure in line with the server, and sends the requests about it. Failures are logged.
// If the adventure can't be loaded, the model is unloaded.
#pragma once
#include "base/answer.h"
#include "framework/shell/event_branding.h"
#include "modes/adventures/hearts.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/response.h"

namespace Lexaro {

// The look of one adventure.
class AdventuresDLCData final : public DLCDataCommon {
public:
    enum class Assets { Background };

    static void Describe(PartFields& f);
    std::map<Key, AssetConfig> DynamicData() const override {
        return {{KeyOf(Assets::Background), _backgroundPrefab}};
    }

private:
    AssetConfig _backgroundPrefab;
};

class AdventuresTreeclimbController : public Tracked {
public:
    using Rewards = std::vector<Ref<HarbixRewardModel>>;

    explicit AdventuresTreeclimbController(AdventuresHeartsController& hearts) : _hearts(hearts) {}

    // Also raises a change when the adventure's time is over.
    const Ref<AdventuresTreeClimbModel> Model = Make<AdventuresTreeClimbModel>();
    // The adventures that the player can play now or soon, the earliest first.
    std::vector<Ref<LexaroTreeClimbAdventuresDto>> EnabledTreeClimbs;
    Signal<> TreesLoaded;
    Signal<> ArtLoaded;
    // Raised before an answer is read, so that console commands can change it.
    Signal<LexaroTreeClimbAdventureResponse&> ResponseReceived;

    Ref<EventInfoModel> InfoModel() const { return _dlc.InfoModel; }
    Ref<AssetConfig> Background() const;  // or null

    void Sync();
    void LoadNext();  // the model stays unloaded until the next adventure has arrived
    void Unload();

    void EndGame(bool won);
    // Answers with an empty list if the request has failed.
    void ClaimRewards(const AdventuresRewardsItemModel& step, Answer<Rewards> granted);
    void CompleteRun(Answer<bool> completed);

private:
    void OnTreesReceived(const Ref<ResponseOf<LexaroTreeClimbAdventureResponse>>& response);
    void ResetLives(Ref<LexaroTreeClimbAdventuresDto> tree);
    void ApplyTree(const LexaroTreeClimbAdventuresDto& tree);

    AdventuresHeartsController& _hearts;
    Connection _artRequest;
    DlcController _dlc;
    int _lastRequest = 0;  // the number of the last request; answers to earlier ones are ignored
    DelayedCallback _startTimer{[this] { Sync(); }};
    DelayedCallback _endTimer{[this] {
        if (Model->IsExpired()) {
            Model->RaiseChange();
        } else {
            // The server's time has been corrected meanwhile, so the end is still to come.
            _endTimer.Start(1.0);
        }
    }};
};

}
