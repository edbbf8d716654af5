// The views around the wheel: the rows of words, the score with its pieces, the hint button and the header.
// A popup that covers them stops their animations. When they are visible again, they show the current state.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "match/core/api/dictionary_sources.h"
#include "framework/mvvm/view_model.h"
#include "modes/daily_puzzle/models.h"
#include "modes/shared/motion.h"

namespace Lexaro {

class DailyPuzzleWordRowCellVM final : public ViewModel<DailyPuzzleWordRowCellModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    Observable<PremiumTileType> _premiumTileType;
    Observable<bool> _isHinted, _isFound;
    Observable<Text> _hintLetter;
    Observable<int> _hintScore;
};

class DailyPuzzleWordRowVM final : public ViewModel<DailyPuzzleWordRowModel> {
public:
    static void Describe(PartFields& f);

    std::vector<Node*> Cells() const { return _cells->Children(); }
    Node& Counter() const { return *_counter; }
    void RaiseDuplicatedWord() { Start(Bump(node, 0.05f)); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUpdate() override;

    Ref<Template> _cellTemplate;
    Weak<Node> _cells, _counter;
    Observable<Text> _progress, _foundWords;
    Observable<bool> _sectionCompleted;
};

// The score bar. Each of its stages ends at a puzzle piece. The last piece is earned by solving the day, the
// others by points.
class DailyPuzzleScoreMeterVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    // How many milestones the score has reached. The fraction is the progress towards the next one.
    static float StagesReached(int score, std::span<const int> milestones);

    Node& ScoreNode() const { return *_scoreNode; }
    void AddScore(int score);
    void CollectLastPiece() { _targetStages = float(_pieces.size()); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnTick() override;
    void ShowPieces(size_t count);

    std::vector<Weak<Node>> _pieces;  // each is shown once it has been collected
    Weak<Node> _scoreNode;
    Weak<class DailyPuzzlePiecesVM> _calendar;
    Weak<DailyPuzzleFlights> _flyingPieces;
    Observable<int> _score;
    Observable<float> _scoreBarFill;
    std::vector<int> _scorePerMilestone;
    size_t _collectedPieces = 0;
    float _targetStages = 0;  // where the bar should end, in stages
    Spring _shownStages;  // where it ends now
};

// The button that opens the calendar. It shows how many pieces the player has collected this month.
class DailyPuzzlePiecesVM final : public ObservableBehaviour {
public:
    void UpdatePiecesCount();  // called when a flying piece has arrived

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void UpdateBadge();
    void OpenCalendar();

    Observable<int> _numPieces;
    Observable<bool> _showCalendarPip;
    Observable<Action<>> _onCalendarPressed{{this, &DailyPuzzlePiecesVM::OpenCalendar}};
};

class DailyPuzzleHintVM final : public ObservableBehaviour {
public:
    enum class CostType : int32_t { FREE, VIDEO_AD, GEMS };

    void UpdateValues();

private:
    void Fields(ObservableBinder& binder) override;

    Observable<bool> _canUseHint, _canAffordHint;
    Observable<int> _quantityCost;
    Observable<Ref<AssetConfig>> _costIcon;
    Observable<CostType> _costType;
};

class DailyPuzzleHeaderVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnTick() override;
    void NavigateGems();
    void OnLanguageClicked();

    Observable<int> _gems;
    Observable<DateTime> _expireTime;
    Observable<GameLocale> _locale;
    Observable<bool> _displayLanguageButton;  // whether the button with the flag is shown
    Observable<bool> _displayLanguageInfo;  // whether the panel with the word lists is open
    ObservableList<Ref<DictionaryInfoModel>> _dictionaries;
    Observable<Action<>> _toggleLanguageInfo{[this] { _displayLanguageInfo.Set(!_displayLanguageInfo); }};
    Observable<Action<>> _hideLanguageInfo{[this] { _displayLanguageInfo.Set(false); }};
    Observable<Action<>> _navigateGems{{this, &DailyPuzzleHeaderVM::NavigateGems}};
    Observable<Action<>> _onLanguageTouch{{this, &DailyPuzzleHeaderVM::OnLanguageClicked}};
};

}
