/*
 * Shows one letter and animates it when the State of its model changes. OnStarted binds the model,
 * OnModelBind listens to its State, and OnStateChanged starts a routine: Hop moves a node in code,
 * while PlayClip drives the animator and reports the end through the same State.
 */
#include "match/summary/letter_vm.h"

#include "engine/animator.h"
#include "engine/random.h"
#include "match/board/view/motion.h"

namespace Lexaro {

// Values of the parameter "state" in the letter's animator graph.
static constexpr int SelfClip = 1, OpponentClip = 2, FinishedClip = 3;

void LexaroLetterVM::Describe(PartFields& f) {
    PART_FIELDS(f, LexaroLetterVM, _lexaroLetterModel, _hopping);
}

void LexaroLetterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _letter, _score, _isSpace);
    ViewModel::Fields(binder);
}

void LexaroLetterVM::OnStarted() {
    _lexaroLetterModel.BindModel([this](const Ref<Object>& model) { Bind(model); });
}

void LexaroLetterVM::OnModelBind() {
    ViewModel::OnModelBind();
    _stateConnection = Model()->State.AddListener([this](LexaroLetterState state) { OnStateChanged(state); });
}

void LexaroLetterVM::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _stateConnection = {};
    // A routine that ran on would use Model() after the model is gone, as PlayClip does in its
    // last step.
    StopAll();
}

void LexaroLetterVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _letter.Set(Model()->Letter);
    _score.Set(Model()->Score);
    _isSpace.Set(Model()->IsSpace);
}

void LexaroLetterVM::OnStateChanged(LexaroLetterState state) {
    using enum LexaroLetterState;
    if (_hopping && state == RANDOM_WAVE) Start(Hop(Random::Range(0.2f, 0.5f)));
    // The letter at index 3 starts after 0.2 + 0.3 = 0.5 seconds, 0.1 seconds behind its left
    // neighbour.
    if (_hopping && state == WAVE) Start(Hop(0.2f + 0.1f * float(Model()->Index)));
    if (node->Get<Animator>() && state == ANIMATOR_START_SELF) Start(PlayClip(SelfClip));
    if (node->Get<Animator>() && state == ANIMATOR_START_OPPONENT) Start(PlayClip(OpponentClip));
}

Routine LexaroLetterVM::Hop(float delaySeconds) {
    static constexpr float Height = 50;
    auto setHeight = [this](float height) {
        _hopping->Place().position = Vec3(_hopping->Place().position->x, height);
    };
    co_await Seconds(delaySeconds);
    co_await AnimateProgress(
        0.2f, EquationEnum::QuadEaseOut, [&](float progress) { setHeight(Height * progress); });
    // Progress 1 gives height 0, so the node ends where it rests and the next hop starts from
    // there.
    co_await AnimateProgress(
        0.2f, EquationEnum::QuadEaseIn, [&](float progress) { setHeight(Height * (1 - progress)); });
}

Routine LexaroLetterVM::PlayClip(int clip) {
    auto& animator = *node->Get<Animator>();
    animator.SetInt("state", clip);
    // The clip counts as played once the animator graph reaches its state "End".
    co_await Until([&] { return animator.StateHash() == Animator::Hash("End"); });
    animator.SetInt("state", FinishedClip);
    co_await Seconds(0.1);
    // OnStateChanged starts nothing for this value, so the clip doesn't set itself off again.
    Model()->State.Set(LexaroLetterState::ANIMATOR_FINISHED);
}

}
