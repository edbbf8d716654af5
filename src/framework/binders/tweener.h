// Moves what a player sees: one value over time, and the properties of its node that follow it. By code,
//
//   tweener.Tween(0.2f).ScaleTo(0.94f).ColorTo(grey).SetCompleteDelegate({this, &Button::Pressed});
//
// or in sequences, one after the other, which files and code may start:
//
//   "Tweener": {"_startSequenceOnEnable": true, "_tweenerSequences": [
//       {"duration": 0.3, "equation": "BackEaseOut", "tweenTypeValues": [["ScaleFrom", 0.5], ["CanvasGroupAlpha", 1]]}]}
//
// Each property starts where it is when it is named. One that is named twice goes where the last one says.
#pragma once
#include "engine/app.h"
#include "framework/binders/tweener_sequence.h"

namespace Harbix {

// Shows a number in a form of its own.
struct IShowsNumber {
    virtual float ShownNumber() const = 0;
    virtual void ShowNumber(float number) = 0;
};

// Who hears of a tween: {this, &Class::Method}, until the object is gone, or any function.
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
    // Starts the clock. What was named before stays in; stop the tween first to begin afresh.
    Tweener& Tween(float durationInSeconds, float delay = 0);
    Tweener& SetEquation(EquationEnum equation);

    Tweener& To(TweenType property, float value);
    Tweener& From(TweenType property, float value);  // puts it there at once; the tween brings it back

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
    Tweener& ParabolaMove(const ParabolaMovementData& way);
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
    Tweener& ColorTo(Color color);  // of the ColorMultiplier
    Tweener& ColorFrom(Color color);
    Tweener& ImageColorTo(Color color);

    // Moves no property: an update handler takes the value.
    Tweener& StartToEnd(float start, float end) { return StartToEnd(Vec3(start, 0), Vec3(end, 0)); }
    Tweener& StartToEnd(Vec3 start, Vec3 end);
    float Value() const { return _value.x; }

    // Until the tween has ended. The same method is called once, however often it is given.
    Tweener& SetUpdateDelegate(TweenHandler handler);  // after each step
    Tweener& SetCompleteDelegate(TweenHandler handler);  // at the end; may start the next tween

    bool IsTweening() const { return _isTweening; }
    float TimeElapsed() const { return _timeElapsed; }
    float Percentage() const { return _percentage; }  // of the way; an equation may lead beyond 0 and 1

    // Everything stays where it is, and no sequence follows.
    void StopTween(bool callOnComplete);

    // ---- Sequences ----
    // −1: all; repeat −1: for ever
    void StartTweeningSequence(int sequenceIndex, unsigned length = 1, int repeat = 0);
    void StartTweeningSequence(std::vector<TweenerSequence> sequences);  // these from now on
    void StartTweeningSequenceByName(std::string_view name);
    void StartDefaultTweeningSequence() { StartTweeningSequence(-1, 0, _repeat); }
    int GetSequencesCount() const { return int(_tweenerSequences.size()); }
    // null when there is none; changes count from its next start
    TweenerSequence* GetTweenerSequence(int index);
    Tweener& SetCompleteAllSequencesDelegate(TweenHandler handler);  // after the last one, each time

    void NextTweenStep() { PlayNext(false); }  // what is left of this sequence is skipped
    // runs what is left to its end now; an endless run ends with its last sequence
    void CompleteTween();
    void CompleteTweeningSequence();  // puts everything where the sequences lead, and leaves alone what runs
    void SetSequenceImmediately(int index);  // the same for one of them, and nobody hears of it
    void AffectTweenWithPercentage(float time);  // shows this part of the time, 0 to 1

    float SpeedMultiplier = 1;

    // A frame as long as this is a hitch, a screen being loaded for instance: it moves nothing.
    static constexpr float LongestFrame = 0.5f;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnTick() override {
        if (_isTweening) ProcessTween();
    }

    using Steps = std::vector<Function<void(float percentage)>>;  // each moves one property
    Steps StepsOf(const TweenTypeValue& entry);  // from where its property is now
    void SetPercentage(float way);

    EquationEnum _tweenEquation = EquationEnum::SineEaseOut;
    Curve _curve;  // for Custom
    float _percentage = 0;

private:
    struct Handlers {
        std::vector<TweenHandler> all;
        void Set(TweenHandler handler);
        void Run() const;
    };
    struct Run {
        int first = 0, end = 0;  // among the sequences
        int next = 0;
        int repeat = 0;  // how many times more; −1: for ever
        bool on = false;
    };
    struct Request {
        int sequenceIndex;
        unsigned length;
        int repeat;
    };

    void OnBind(bool state);
    void SetTweenType(const TweenTypeValue& entry);
    template <class T, class Set>
    Tweener& Move(T begin, T end, Set set);
    void MoveSteps();
    void Show(float way);
    void ShowEnd();
    void ProcessTween();
    void End(bool calledByUpdate);
    void Halt(bool callOnComplete);  // this tween alone
    void PlayNext(bool calledByUpdate);
    void TellCompleteAll();

    // From the file
    // starts the sequences whenever _dataSource is _state, and stops them when it no longer is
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

    // The tween
    bool _isTweening = false;
    float _durationInSeconds = 0, _delay = 0, _timeElapsed = 0;
    Vec3 _value;
    Steps _steps;
    Handlers _onUpdate, _onComplete, _onCompleteAllSequences;

    // The sequences
    Run _run;
    int _runs = 0;  // started so far
    std::optional<Request> _pending;  // came before this component woke
    bool _isAwake = false, _didEnable = false;
};

}
