// Keeps the player's adventure as the server has it, and makes its calls. Failures are logged, and leave the model unloaded.
#pragma once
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

    // also tells when its time is over
    const Ref<AdventuresTreeClimbModel> Model = Make<AdventuresTreeClimbModel>();
    // that are open to the player, now or soon; the earliest first
    std::vector<Ref<LexaroTreeClimbAdventuresDto>> EnabledTreeClimbs;
    Signal<> TreesLoaded;
    Signal<> ArtLoaded;
    Signal<LexaroTreeClimbAdventureResponse&> Answered;  // before it is read: the console may change it

    Ref<EventInfoModel> InfoModel() const { return _dlc.InfoModel; }
    Ref<AssetConfig> Background() const;  // or null

    void Sync();
    void LoadNext();  // meanwhile there is none
    void Unload();

    void EndGame(bool won);
    // none when it failed
    void ClaimRewards(const AdventuresRewardsItemModel& step, Answer<Rewards> granted);
    void CompleteRun(Answer<bool> completed);

private:
    void OnAnswer(const Ref<ResponseOf<LexaroTreeClimbAdventureResponse>>& response);
    void ResetLives(Ref<LexaroTreeClimbAdventuresDto> tree);
    void Show(const LexaroTreeClimbAdventuresDto& tree);

    AdventuresHeartsController& _hearts;
    Connection _artLoad;
    DlcController _dlc;
    int _requests = 0;  // only the answer to the last one counts
    DelayedCallback _start{[this] { Sync(); }};
    DelayedCallback _end{[this] { Model->IsExpired() ? Model->RaiseChange() : _end.Start(1.0); }};
};

}
