// Celebrates a good word: the more points it has scored, the bigger the effect.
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
    float _lingering = 0;  // seconds in which the effect fades out after that
};

class CelebrationVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

    // Calls `celebrationOver` once: when the game can go on, or at once if there is nothing to
    // celebrate. If the player leaves the match before that, it isn't called.
    void Hydrate(const Ref<LexaroTurnData>& turn, CELEBRATION_STATES boosterCelebrationState,
        Action<> celebrationOver);
    void Hydrate(CELEBRATION_STATES state, Action<> celebrationOver);
    // Moves the effects so that they don't cover the celebrated word, if it
    // lies in the board's upper half.
    void AvoidCoveringWord(bool isWordHigh);
    CELEBRATION_STATES State() const { return _state; }

private:
    using Views = std::vector<Weak<CelebrationView>>;

    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnDisabled() override;
    void Celebrate(CELEBRATION_STATES state, bool isBingo, Action<> celebrationOver);
    const Views* ViewsOf(CELEBRATION_STATES state) const;
    void EndCelebration();

    Views _tierOneCelebrations, _tierTwoCelebrations, _tierThreeCelebrations, _tierFourCelebrations,
        _bingoCelebrations, _gauntletBonusCelebrations, _bestMoveFoundBooster, _luckyWordBooster;
    Observable<CELEBRATION_STATES> _state;
    Observable<int> _score;
    Action<> _celebrationOver;
    int _celebrationCount = 0;  // counts them, so that the end of an earlier effect doesn't end a later one
    Connection _showEventConnection;
    float _belowHighWords = 0;  // how far AvoidCoveringWord moves the effects
};

}
