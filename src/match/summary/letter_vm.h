// One letter of a word that is shown large. The view that shows the word animates the letters: it sets the
// State of their models.
#pragma once
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Lexaro {

enum class LexaroLetterState : int32_t {
    STATIC = 0,
    RANDOM_WAVE = 1,
    WAVE = 2,  // one letter after the other
    ANIMATOR_START_SELF = 3,
    ANIMATOR_FINISHED = 4,
    ANIMATOR_START_OPPONENT = 5,
};
ENUM_NAMES(LexaroLetterState, STATIC, RANDOM_WAVE, WAVE, ANIMATOR_START_SELF, ANIMATOR_FINISHED,
    ANIMATOR_START_OPPONENT)

struct LexaroLetterModel : ModelBase {
    Text Letter;
    int Score = 0;
    bool IsSpace = false;
    int Index = 0;  // position in the word
    Observable<LexaroLetterState> State;
};

struct LexaroWordModel : ModelBase {
    std::vector<Ref<LexaroLetterModel>> Letters;
    int TotalScore = 0;
};

class LexaroLetterVM final : public ViewModel<LexaroLetterModel> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnModelBind() override;
    void OnModelUnBind() override;
    void OnModelUpdate() override;
    void OnStateChanged(LexaroLetterState state);
    Routine Hop(float delaySeconds);
    Routine PlayClip(int clip);

    Observable<Text> _letter;
    Observable<int> _score;
    Observable<bool> _isSpace;
    ObserverOf<ObservableValue> _lexaroLetterModel;
    Weak<Node> _hopping;  // the node that hops; it rests at height 0
    Connection _stateConnection;
};

}
