// A tutorial on the screen. Steps that only show something run in one go; it rests on those that wait.
#pragma once
#include "education/tutorial/step_views.h"

namespace Lexaro {

class FtueVM final : public ObservableBehaviour {
public:
    static constexpr const char* Context = "Ftue";
    static void Describe(PartFields& f);

    void Run(Ref<FtueModel> model, Action<> onFinished);
    void NextStep(bool forceEnd);
    void TryUnblockSequence(const Text& trigger);
    bool LeavesPlayerFree() const;  // he is at work on the board, and may open what he likes
    void ChangeActive(bool active) { node->SetActive(active); }  // meanwhile its time stands still
    void FadeAway();

    // a tip that only frames a thing, or is still coming: nobody takes it for a window that the key would close
    bool LeavesBackKey() const;
    bool WaitsForClick() const { return _canSkipStep; }  // then it takes the back key, too
    bool BlocksNavigation() const { return _blocksNavigation && !IsTip(); }
    bool IsFollowed() const { return _isWindowPressed; }  // the player is tapping what it shows
    bool IsAt(FtueSequences sequence, const std::vector<int>& steps) const;
    std::vector<Weak<Node>> InvertedMasks;  // further windows in the overlay

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    void OnLateTick() override;

    void Enter(int step, bool forceEnd);
    void Exit();  // leads home
    bool Perform(const FtueScriptStep& step);  // true when it has to be waited for
    void Show(const FtueScriptStep& step);
    void Clear(const FtueScriptStep& step);
    void Scroll(const FtueScriptStep& step);
    void PutListBack();
    bool IsTip() const { return _model && _model->Script->IsTip; }
    bool Explains(Vec2 screen) const;  // what is there
    void LetSkip(bool can);
    bool IsAnyViewClosing() const;
    bool HasLostItsObject() const { return _explainsObject && !_highlightVM[0]->HasTarget(); }

    Weak<FtueTemplateVM> _overlayVM, _floatingCharacterVM, _fullscreenCharacterVM, _ledgerBubbleVM,
        _smallBubbleVM, _smallBubbleVerticalVM, _pointerVM, _sortOrderVM;
    std::vector<Weak<FtueOverlayHighlightVM>> _highlightVM;

    Observable<bool> _canSkipStep;  // a tap anywhere goes on
    Observable<bool> _catchesTaps;  // and reaches nothing else
    Observable<bool> _hasMoreToSay;  // after this step
    Observable<Action<>> _skipStep{[this] { _canSkipStep ? NextStep(false) : void(); }};
    Observable<Action<>> _nextFtueStep{[this] { NextStep(false); }}, _skipFtue{[this] { NextStep(true); }};
    Observable<Action<>> _exitFtueStep{[this] { Exit(); }};

    Ref<FtueModel> _model;  // none once it is over
    Action<> _onFinished;
    int _step = 0;
    Ref<FtueScriptStep> _currentStep;
    std::optional<float> _secondsLeft;  // of a step that ends by itself
    bool _blocksNavigation = true;
    bool _isWindowPressed = false;
    bool _explainsObject = false;  // rather than something that can't be pointed at
    bool _hasFoundObject = false;  // any of those that it explains
    Connection _keys;

    struct {
        Weak<ScrollRect> list;
        Weak<RectTransform> item;
        Vec2 from;  // where its content stood before
    } _scrolled;
};

}
