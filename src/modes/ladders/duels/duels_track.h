// Shows the duels ladder, and moves the player up from the position that the screen has shown last to the
// current one. On the way, the player passes the duels that were won, and collects prizes.
#pragma once
#include "engine/scroll_rect.h"
#include "metagame/api/player_model.h"
#include "modes/ladders/duels/duels_models.h"

namespace Lexaro {

class DuelsCollectionVM final : public ViewModel<DuelsCollectionModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<int> _tier;
    ObservableList<Ref<DuelsTierModel>> _tierItems{/*disableSorting=*/true, /*disableEquals=*/true};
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
    Observable<Ref<LexaroPlayerModel>> _player;  // the beaten opponent; in the current row, the player
    Observable<Text> _opponentName, _winsAwayParams;
    Observable<std::vector<Text>> _gameDescriptionArgs;
    Observable<LocalizableString> _winsAway;
    Observable<bool> _canShowDisclosure;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Action<>> _openProfile{{this, &DuelsTierVM::OpenProfile}},
        _showDisclosure{{this, &DuelsTierVM::ShowDisclosure}};
};

// The scrolling ladder.
class DuelsTrack final : public ObservableBehaviour {
public:
    // How a walk has ended. Completed: the player has collected the top prize. Interrupted: the server hasn't
    // granted a prize. GivenUp: the player has cancelled the wait for a prize.
    enum class Outcome { Arrived, Completed, Interrupted, GivenUp };

    static void Describe(PartFields& f);

    // Must be called before the position is acknowledged, which changes PreviousPosition.
    void Show(Ref<DuelsLeaderboardModel> ladder);
    // Scrolls at once to where the player stood last, or to the top prize. Called while the ladder is hidden.
    Routine GoToStart(bool atTheTop);
    // Moves the player from there up to the current position. The walk pauses while another popup covers the
    // screen.
    Routine WalkUp(bool fromTheTop, Function<void(Outcome)> onEnded);
    // Raised with true before a prize is collected, and with false when the player has seen it.
    Signal<bool> Collecting;

private:
    using Row = Ref<DuelsTierModel>;

    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _duels); }
    Node* NodeOf(const Row& row) const;
    std::vector<Row> RowsOnTheWay() const;
    Routine CollectPrize(Row prize);
    void ClaimHiddenRewards();

    Weak<ScrollRect> _scroll;
    float _tweenPositionTiming = 2, _delayBetweenIndicies = 0.5f;
    ObservableList<Ref<DuelsCollectionModel>> _duels{/*disableSorting=*/true, /*disableEquals=*/true};
    Ref<DuelsLeaderboardModel> _ladder;
    int _previousPosition = 0;
    bool _hasGivenUp = false;  // see Outcome
};

}
