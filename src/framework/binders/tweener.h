// Animates properties of its node. Code starts single tweens:
//
//   tweener.Tween(0.2f).ScaleTo(0.94f).ColorTo(grey).SetCompleteDelegate({this, &Button::Pressed});
//
// Screen files contain sequences, which are played one after the other. Files and code can start them:
//
//   "Tweener": {"_startSequenceOnEnable": true, "_tweenerSequences": [
//       {"duration": 0.3, "equation": "BackEaseOut",
//        "tweenTypeValues": [["ScaleFrom", 0.5], ["CanvasGroupAlpha", 1]]}]}
//
// A property moves from the value that it has when it is added to the tween. If it is added twice, the last
// call counts.
#pragma once
#include "engine/app.h"
#include "framework/binders/tweener_sequence.h"

namespace Harbix {

// Implemented by components that show a number in a format of their own, so that tweens can change the
// number.
struct IShowsNumber {
    virtual float ShownNumber() const = 0;
    virtual void ShowNumber(float number) = 0;
};

// A callback of a tween: any function, or {this, &Class::Method}, which isn't called after the object is
// gone.
class TweenHandler {
public:
    template <class C, class D>
    TweenHandler(C* owner, void (D::*method)())
        : _call(owner, method), _owner(owner), _method(std::bit_cast<Method>(method)) {}
    template <std::invocable F>
    TweenHandler(F function) : _call(std::move(function)) {}

    void operator()() const { _call(); }
    friend bool operator==(const TweenHandler& a, const TweenHandler& b) {
        return a._owner && a._owner == b._owner && a._method == b._method;
    }

private:
    using Method = std::array<intptr_t, sizeof(void (Component::*)()) / sizeof(intptr_t)>;
    Action<> _call;
    const void* _owner = nullptr;
    Method _method{};
};

class Tweener : public Component {
public:
    static void Describe(PartFields& f);

    // ---- One tween ----
    // Starts a tween. Properties that were added before go on moving in it, unless StopTween is called first.
    Tweener& Tween(float durationInSeconds, float delay = 0);
    Tweener& SetEquation(EquationEnum equation);

    Tweener& To(TweenType property, float value);
    Tweener& From(TweenType property, float value);  // sets the value at once; the tween leads back

    Tweener& MoveToX(float x) { return To(TweenType::MoveToX, x); }
    Tweener& MoveToY(float y) { return To(TweenType::MoveToY, y); }
    Tweener& MoveToZ(float z) { return To(TweenType::MoveToZ, z); }
    Tweener& MoveTo(Vec3 place) { return MoveToX(place.x).MoveToY(place.y).MoveToZ(place.z); }
    Tweener& MoveFrom(Vec3 place) {
        return From(TweenType::MoveToX, place.x)
            .From(TweenType::MoveToY, place.y)
            .From(TweenType::MoveToZ, place.z);
    }
    Tweener& MoveToWorldX(float x) { return To(TweenType::MoveToWorldX, x); }
    Tweener& MoveToWorldY(float y) { return To(TweenType::MoveToWorldY, y); }
    Tweener& MoveToWorldZ(float z) { return To(TweenType::MoveToWorldZ, z); }
    Tweener& MoveToWorld(Vec3 place) {
        return MoveToWorldX(place.x).MoveToWorldY(place.y).MoveToWorldZ(place.z);
    }
    Tweener& MoveToTransform(const Transform& other) { return MoveTo(other.position); }
    Tweener& TransformTo(const Transform& other);
    Tweener& ParabolaMove(const ParabolaMovementData& movement);
    Tweener& RotateToX(float degrees) { return To(TweenType::RotateToX, degrees); }
    Tweener& RotateToY(float degrees) { return To(TweenType::RotateToY, degrees); }
    Tweener& RotateToZ(float degrees) { return To(TweenType::RotateToZ, degrees); }
    Tweener& RotateTo(Vec3 degrees) { return RotateToX(degrees.x).RotateToY(degrees.y).RotateToZ(degrees.z); }
    Tweener& ScaleTo(float size) { return To(TweenType::ScaleTo, size); }
    Tweener& ScaleToX(float width) { return To(TweenType::ScaleToX, width); }
    Tweener& ScaleToY(float height) { return To(TweenType::ScaleToY, height); }
    Tweener& ScaleFrom(float size) { return From(TweenType::ScaleTo, size); }
    Tweener& MoveAnchoredX(float x) { return To(TweenType::MoveAnchoredX, x); }
    Tweener& MoveAnchoredY(float y) { return To(TweenType::MoveAnchoredY, y); }
    Tweener& ScaleSizeWidth(float width) { return To(TweenType::ScaleSizeWidth, width); }
    Tweener& ScaleSizeHeight(float height) { return To(TweenType::ScaleSizeHeight, height); }
    Tweener& CanvasGroupAlpha(float alpha) { return To(TweenType::CanvasGroupAlpha, alpha); }
    Tweener& FillAmountTo(float amount) { return To(TweenType::FillAmountTo, amount); }
    Tweener& ColorTo(Color color);  // the colour of the node's ColorMultiplier
    Tweener& ColorFrom(Color color);
    Tweener& ImageColorTo(Color color);

    // Animates a value instead of a property. An update handler can read it with Value().
    Tweener& StartToEnd(float start, float end) { return StartToEnd(Vec3(start, 0), Vec3(end, 0)); }
    Tweener& StartToEnd(Vec3 start, Vec3 end);
    float Value() const { return _value.x; }

    // The handlers are removed when the tween ends. If the same method is set twice, it is still called once.
    Tweener& SetUpdateDelegate(TweenHandler handler);  // called after each step
    Tweener& SetCompleteDelegate(TweenHandler handler);  // called at the end; may start the next tween

    bool IsTweening() const { return _isTweening; }
    float TimeElapsed() const { return _timeElapsed; }
    float Percentage() const { return _percentage; }  // from 0 to 1, and with some equations beyond

    // Leaves the properties as they are now. No further sequence is played.
    void StopTween(bool callOnComplete);

    // ---- Sequences ----
    static constexpr int AllSequences = -1;
    // Plays `length` sequences from sequenceIndex on, or all if it is AllSequences. Repeats them `repeat`
    // times, or endlessly if it is −1.
    void StartTweeningSequence(int sequenceIndex, unsigned length = 1, int repeat = 0);
    // Replaces all sequences, and plays the new ones.
    void StartTweeningSequence(std::vector<TweenerSequence> sequences);
    void StartTweeningSequenceByName(std::string_view name);
    void StartDefaultTweeningSequence() { StartTweeningSequence(AllSequences, /*length=*/0, _repeat); }
    int GetSequencesCount() const { return int(_tweenerSequences.size()); }
    // Returns null if there is no such sequence. Changes take effect when the sequence is started again.
    TweenerSequence* GetTweenerSequence(int index);
    Tweener& SetCompleteAllSequencesDelegate(TweenHandler handler);  // called each time after the last one

    // Skips the rest of this sequence, if there is a next one.
    void NextTweenStep() { PlayNextSequence(/*calledByUpdate=*/false); }
    // Ends the current sequence and all that follow at once. Endless repetitions end with the last sequence.
    void CompleteTween();
    // Puts the properties where the sequences lead, and calls what the sequences call at their end. A running
    // tween isn't ended, but its properties jump to their end, too.
    void CompleteTweeningSequence();
    void SetSequenceImmediately(int index);  // puts the properties where one sequence leads, without any call
    void AffectTweenWithPercentage(float time);  // shows the tween at a part of its time, from 0 to 1

    float SpeedMultiplier = 1;

    // In seconds. Longer frames don't move anything: something has held up the program, such as the loading
    // of a screen.
    static constexpr float MaxFrameSeconds = 0.5f;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnTick() override {
        if (_isTweening) ProcessTween();
    }

    using Steps = std::vector<Function<void(float percentage)>>;  // each moves one property
    Steps CreateSteps(const TweenTypeValue& entry);  // begins at the property's current value
    void SetPercentage(float progress);

    EquationEnum _tweenEquation = EquationEnum::SineEaseOut;
    Curve _curve;  // used if the equation is Custom
    float _percentage = 0;

private:
    // If a handler throws an exception, the others are still called.
    struct Handlers {
        std::vector<TweenHandler> handlers;
        void Add(TweenHandler handler);
        void CallAll();
    };
    // Sequences that are being played.
    struct SequenceRun {
        int first = 0, end = 0;  // indices of the sequences, without `end` itself
        int next = 0;  // index of the sequence to be started next
        int repeat = 0;  // how many repetitions are left; −1: endless
        bool isPlaying = false;
    };
    struct SequenceRequest {
        int sequenceIndex;
        unsigned length;
        int repeat;
    };

    void OnBind(bool state);
    // Adds a property from a screen file to the tween. Those that can only be on or off are set at once.
    void SetTweenType(const TweenTypeValue& entry);
    template <class T, class Set>
    Tweener& Move(T begin, T end, Set set);
    void ApplySteps();
    void Show(float progress);
    void JumpToEnd();
    void ProcessTween();
    // Ends the tween, and starts the next sequence unless a handler has started others.
    void FinishTween(bool calledByUpdate);
    void StopCurrentTween(bool callOnComplete);  // ends the tween, but not the sequences
    void PlayNextSequence(bool calledByUpdate);
    void NotifyAllSequencesComplete();

    // ---- Set by screen files ----
    // Starts the sequences each time _dataSource becomes _state, and stops them at another value.
    bool _useStateBinder = false;
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _dataSource;
    int _state = 0;
    bool _inverseState = false;
    bool _dontCompleteIfStateChanges = false;
    bool _continueWhenStateChanges = false;
    int _repeat = 0;
    bool _startSequenceOnEnable = false, _startOnEnableOnce = false;
    Ref<TweenerSO> _tweenerSO;
    std::vector<TweenerSequence> _tweenerSequences;
    ActionObserver _onCompleteAllSequencesObserver;

    // ---- The tween ----
    bool _isTweening = false;
    float _durationInSeconds = 0, _delay = 0, _timeElapsed = 0;
    Vec3 _value;
    Steps _steps;
    Handlers _onUpdate, _onComplete, _onCompleteAllSequences;

    // ---- The sequences ----
    SequenceRun _run;
    int _runCount = 0;  // how many runs have been started
    std::optional<SequenceRequest> _pendingRequest;  // a call of StartTweeningSequence before OnCreated
    bool _isCreated = false, _wasEnabled = false;
};

}
