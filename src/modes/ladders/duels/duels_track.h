// The ladder on the screen, and the player's way up from where he was seen last: past the duels that he has won, and the
// prizes, which he collects.
#pragma once
#include "engine/scroll_rect.h"
#include "metagame/api/player_model.h"
#include "modes/ladders/duels/duels_models.h"

namespace Lexaro {

class DuelsCollectionVM final : public ViewModel<DuelsCollectionModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<int> _tier;
    ObservableList<Ref<DuelsTierModel>> _tierItems{true, true};
};

class DuelsTierVM final : public ViewModel<DuelsTierModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;
    void OpenProfile();
    void ShowDisclosure();

    Observable<DuelsLeaderboardRows> _type;
    Observable<DuelsLeaderboardRowsSubtype> _subType;
    Observable<int> _number, _opponentsTotal;
    Observable<Ref<LexaroPlayerModel>> _player;  // who was beaten there; where the player stands, he himself
    Observable<Text> _opponentName, _winsAwayParams;
    Observable<std::vector<Text>> _gameDescriptionArgs;
    Observable<LocalizableString> _winsAway;
    Observable<bool> _canShowDisclosure;
    ObservableList<Ref<HarbixRewardModel>> _rewards{true, true};
    Observable<Action<>> _openProfile{{this, &DuelsTierVM::OpenProfile}},
        _showDisclosure{{this, &DuelsTierVM::ShowDisclosure}};
};

class DuelsTrack final : public ObservableBehaviour {
public:
    // a prize could not be had; he has lost patience
    enum class Outcome { Arrived, Completed, Interrupted, GivenUp };

    static void Describe(PartFields& f);

    void Show(Ref<DuelsLeaderboardModel> ladder);  // before its position is acknowledged
    // it stands still while the screen is covered
    Routine Walk(bool fromTheTop, Function<void(Outcome)> ended);
    Signal<bool> Collecting;

private:
    using Row = Ref<DuelsTierModel>;

    void Fields(ObservableBinder& binder) override { FIELDS(binder, _duels); }
    Node* NodeOf(const Row& row) const;
    std::vector<Row> Steps() const;
    Routine Collect(Row prize);
    void ClaimHiddenRewards();

    Weak<ScrollRect> _scroll;
    float _tweenPositionTiming = 2, _delayBetweenIndicies = 0.5f;
    ObservableList<Ref<DuelsCollectionModel>> _duels{true, true};
    Ref<DuelsLeaderboardModel> _ladder;
    int _previousPosition = 0;
    bool _hasGivenUp = false;
};

}
