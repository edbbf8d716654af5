// What stands around the wheel: the rows of words, the score with its pieces, the hint button and the header.
// A popup above stops their movements; they show the day as it is whenever they are seen again.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "match/core/api/dictionary_sources.h"
#include "framework/mvvm/view_model.h"
#include "modes/daily_puzzle/models.h"
#include "modes/shared/motion.h"

namespace Lexaro {

class DailyPuzzleWordRowCellVM final : public ViewModel<DailyPuzzleWordRowCellModel> {
    void Fields(ObservableBinder& binder) override;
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

// Each stretch of its bar leads to a piece: three for points, the last for the day.
class DailyPuzzleScoreMeterVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    static float Stages(int score, std::span<const int> milestones);  // passed, and the part of the next

    Node& Score() const { return *_scoreNode; }
    void AddScore(int score);
    void CollectLastPiece() { _aim = float(_pieces.size()); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnTick() override;
    void ShowPieces(size_t count);

    std::vector<Weak<Node>> _pieces;  // each is seen once it is collected
    Weak<Node> _scoreNode;
    Weak<class DailyPuzzlePiecesVM> _calendar;
    Weak<DailyPuzzleFlights> _flyingPieces;
    Observable<int> _score;
    Observable<float> _scoreBarFill;
    std::vector<int> _scorePerMilestone;
    size_t _collectedPieces = 0;
    float _aim = 0;  // in stages
    Spring _shown;
};

// The month's pieces, on the button that leads to the calendar.
class DailyPuzzlePiecesVM final : public ObservableBehaviour {
public:
    void UpdatePiecesCount();  // one has arrived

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
    // the button with the flag; the panel with the word lists
    Observable<bool> _displayLanguageButton, _displayLanguageInfo;
    ObservableList<Ref<DictionaryInfoModel>> _dictionaries;
    Observable<Action<>> _toggleLanguageInfo{[this] { _displayLanguageInfo.Set(!_displayLanguageInfo); }},
        _hideLanguageInfo{[this] { _displayLanguageInfo.Set(false); }};
    Observable<Action<>> _navigateGems{{this, &DailyPuzzleHeaderVM::NavigateGems}},
        _onLanguageTouch{{this, &DailyPuzzleHeaderVM::OnLanguageClicked}};
};

}
