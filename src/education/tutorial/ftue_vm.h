// The view of a tutorial that is running. It performs the steps one after the other, and stops at steps that
// wait for the player, a trigger or a time.
#pragma once
#include "education/tutorial/step_views.h"

namespace Lexaro {

class FtueVM final : public ObservableBehaviour {
public:
    static constexpr const char* Context = "Ftue";
    static void Describe(PartFields& f);

    void Run(Ref<FtueModel> model, Action<> onFinished);
    void NextStep(bool forceEnd = false);  // with `forceEnd`, the tutorial ends and counts as complete
    void TryUnblockSequence(const Text& trigger);
    // Whether the current step waits for a move on the board. The player can use the whole screen meanwhile.
    bool WaitsForMove() const;
    void ChangeActive(bool active) { node->SetActive(active); }  // while inactive, its time stands still
    void FadeAway();

    // Whether the back key works as if there were no tutorial. This is so for tips that aren't shown yet and
    // for tips without words, which don't look like a window that the key could close.
    bool IgnoresBackKey() const;
    bool WaitsForClick() const { return _canSkipStep; }  // the back key then ends the tutorial
    bool BlocksNavigation() const { return _blocksNavigation && !IsTip(); }
    bool IsWindowPressed() const {
        return _isWindowPressed;
    }  // the player is tapping what the tutorial shows
    bool IsAtStep(FtueSequences sequence, const std::vector<int>& steps) const;
    std::vector<Weak<Node>> InvertedMasks;  // nodes that have a window in the overlay, like the highlights

private:
    void Fields(ObservableBinder& binder) override;
    void OnTick() override;
    void OnLateTick() override;

    void EnterStep(int step, bool forceEnd);
    void ExitToLobby();  // ends the tutorial and leads the player to the lobby
    bool PerformStep(const FtueScriptStep& step);  // returns true if the tutorial has to wait at this step
    void ShowStep(const FtueScriptStep& step);
    void ClearViews(const FtueScriptStep& step);
    void ScrollToObject(const FtueScriptStep& step);
    void ScrollBack();
    bool IsTip() const { return _model && _model->Script->IsTip; }
    bool IsExplained(Vec2 screen) const;
    void SetCanSkip(bool can);
    bool IsAnyViewClosing() const;
    bool HasLostItsObject() const { return _explainsObject && !_highlightVM[0]->HasTarget(); }

    Weak<FtueTemplateVM> _overlayVM, _floatingCharacterVM, _fullscreenCharacterVM, _ledgerBubbleVM,
        _smallBubbleVM, _smallBubbleVerticalVM, _pointerVM, _sortOrderVM;
    std::vector<Weak<FtueOverlayHighlightVM>> _highlightVM;

    Observable<bool> _canSkipStep;  // a tap anywhere leads to the next step
    Observable<bool> _catchesTaps;  // these taps don't reach the screen below
    Observable<bool> _hasMoreToSay;  // a later step has words, too
    Observable<Action<>> _skipStep{[this] {
        if (_canSkipStep) NextStep();
    }};
    Observable<Action<>> _nextFtueStep{[this] { NextStep(); }};
    Observable<Action<>> _skipFtue{[this] { NextStep(/*forceEnd=*/true); }};
    Observable<Action<>> _exitFtueStep{[this] { ExitToLobby(); }};

    Ref<FtueModel> _model;  // null when the tutorial is over
    Action<> _onFinished;
    int _step = 0;
    Ref<FtueScriptStep> _currentStep;
    std::optional<float> _secondsLeft;  // until the current step ends by itself
    bool _blocksNavigation = true;
    bool _isWindowPressed = false;
    bool _explainsObject = false;  // the tutorial has highlighted an object and explains it
    bool _hasFoundObject = false;  // one of the explained objects was on the screen
    Connection _keystrokes;

    // The list that a step has scrolled.
    struct {
        Weak<ScrollRect> list;
        Weak<RectTransform> item;
        Vec2 start;  // the position of the list's content before
    } _scrolled;
};

}
