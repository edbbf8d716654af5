// Applause for a good word: the more points, the louder.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "match/core/api/enums/turns.h"

namespace Lexaro {

struct LexaroTurnData;

// One effect. Its node is active only while it plays.
class CelebrationView final : public Component {
public:
    static void Describe(PartFields& f);
    void Play(Action<> onComplete);

private:
    Routine Show(Action<> onComplete);

    float _timer = 0;      // seconds until the game goes on
    float _lingering = 0;  // and for which it is still seen then
};

class CelebrationVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    // `celebrationOver` is called once; within the call when there is nothing to celebrate.
    void Hydrate(const Ref<LexaroTurnData>& turn, CELEBRATION_STATES boosterCelebrationState,
        Action<> celebrationOver);
    void Hydrate(CELEBRATION_STATES state, Action<> celebrationOver);
    // the word it praises: below one in the board's upper half, else above
    void LeaveInSight(bool isWordHigh);
    CELEBRATION_STATES State() const { return _state; }

private:
    using Views = std::vector<Weak<CelebrationView>>;

    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnDisabled() override;
    void Celebrate(CELEBRATION_STATES state, bool isBingo, Action<> celebrationOver);
    const Views* ViewsOf(CELEBRATION_STATES state) const;
    void End();

    Views _tierOneCelebrations, _tierTwoCelebrations, _tierThreeCelebrations, _tierFourCelebrations,
        _bingoCelebrations, _gauntletBonusCelebrations, _bestMoveFoundBooster, _luckyWordBooster;
    Observable<CELEBRATION_STATES> _state;
    Observable<int> _score;
    Action<> _celebrationOver;
    int _celebrations = 0;  // begun so far: the end of an earlier one ends no later one
    Connection _asked;
    float _belowHighWords = 0;  // so far from its usual place
};

}
