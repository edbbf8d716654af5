#include "modes/daily_puzzle/progress_views.h"

#include "engine/template.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "modes/daily_puzzle/popups.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- Rows ----

void DailyPuzzleWordRowCellVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _premiumTileType, _isHinted, _isFound, _hintLetter, _hintScore);
    ViewModel::Fields(binder);
}

void DailyPuzzleWordRowCellVM::OnModelBind() {
    ViewModel::OnModelBind();
    _isFound.Set(Model()->IsFound);  // so that OnModelUpdate doesn't animate a row that is already complete
}

void DailyPuzzleWordRowCellVM::OnModelUpdate() {
    static constexpr float SecondsPerCell = 0.1f;
    ViewModel::OnModelUpdate();
    const bool isInCompletedRow = Model()->IsFound && !_isFound;
    const bool hasNewHint = Model()->IsHinted() && !_isHinted && !_isFound;
    const bool hasNewPremium =
        Model()->TileType != PremiumTileType::NONE && Model()->TileType != _premiumTileType;
    _premiumTileType.Set(Model()->TileType);
    _isHinted.Set(Model()->IsHinted());
    _isFound.Set(Model()->IsFound);
    _hintLetter.Set(Model()->HintLetter);
    _hintScore.Set(Model()->HintScore);
    if (!IsActiveAndEnabled()) return;
    if (isInCompletedRow) {
        // A wave runs through the row.
        After(SecondsPerCell * float(node->SiblingIndex()), [this] { Start(Bump(node)); });
    } else if (hasNewHint || hasNewPremium) {
        Start(Bump(node));
    }
}

void DailyPuzzleWordRowVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleWordRowVM, _cellTemplate, _cells, _counter);
}

void DailyPuzzleWordRowVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _progress, _foundWords, _sectionCompleted);
    ViewModel::Fields(binder);
}

void DailyPuzzleWordRowVM::OnModelBind() {
    ViewModel::OnModelBind();
    for (size_t i = 0; i < Model()->Cells.size(); ++i) {
        Node& cell = i < _cells->ChildCount() ? _cells->Child(i) : _cellTemplate->Instantiate(_cells.Get());
        cell.Get<DailyPuzzleWordRowCellVM>()->Bind(Model()->Cells[i]);
    }
    _progress.Set(nullptr);  // so that OnModelUpdate doesn't animate the first value
}

void DailyPuzzleWordRowVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const Text progress = Concat(Model()->NumRequiredWordsPlayed, '/', Model()->NumRequiredWords);
    if (!_progress.Value().Empty() && _progress != progress && IsActiveAndEnabled()) Start(Bump(_counter));
    _progress.Set(progress);
    _foundWords.Set(Model()->FoundWords);
    _sectionCompleted.Set(Model()->SectionCompleted());
}

// ---- The score ----

void DailyPuzzleScoreMeterVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleScoreMeterVM, _pieces, _scoreNode, _calendar, _flyingPieces);
}

void DailyPuzzleScoreMeterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _score, _scoreBarFill);
}

float DailyPuzzleScoreMeterVM::StagesReached(int score, std::span<const int> milestones) {
    float stages = 0;
    for (int previous = 0; int milestone : milestones) {
        if (score >= milestone) {
            stages += 1;
        } else {
            stages += float(std::max(0, score - previous)) / float(std::max(1, milestone - previous));
        }
        previous = milestone;
    }
    return stages;
}

void DailyPuzzleScoreMeterVM::OnEnabled() {
    auto puzzle = TheDailyPuzzle();
    if (!puzzle->DayData()) return;
    _scorePerMilestone = puzzle->DayData()->ScoreMilestones;
    if (_scorePerMilestone.size() + 1 != _pieces.size()) Log::Error("Not proper milestones size set!");
    _score.Set(puzzle->Progress().TotalScore);
    const int solvedStages = puzzle->IsDayCompleted() ? 1 : 0;
    _targetStages = StagesReached(_score, _scorePerMilestone) + float(solvedStages);
    _shownStages = {_targetStages, 0};
    ShowPieces(size_t(_targetStages));
}

void DailyPuzzleScoreMeterVM::ShowPieces(size_t count) {
    _collectedPieces = std::min(count, _pieces.size());
    for (size_t i = 0; i < _pieces.size(); ++i) _pieces[i]->SetActive(i < count);
}

void DailyPuzzleScoreMeterVM::AddScore(int score) {
    _score.Set(_score + score);
    _targetStages = StagesReached(_score, _scorePerMilestone);
    Start(Bump(_scoreNode));
}

void DailyPuzzleScoreMeterVM::OnTick() {
    static constexpr float TouchDistance = 0.05f;  // stages; the bar then reaches the icon of the piece
    _scoreBarFill.Set(
        _shownStages.StepTowards(_targetStages, /*stiffness=*/90, /*damping=*/19) / float(_pieces.size()));
    if (_collectedPieces == _pieces.size()) return;
    const float nextStage = float(_collectedPieces + 1);
    const bool isEarned = _targetStages >= nextStage;
    if (!isEarned || _shownStages.value < nextStage - TouchDistance) return;
    auto piece = _pieces[_collectedPieces];
    ShowPieces(_collectedPieces + 1);
    PlayNamedSound("puzzle_piece");
    Start(Bump(piece, 0.6f));
    _flyingPieces->Launch({.Letter = "",
                              .Start = piece->Place().WorldPosition(),
                              .Target = _calendar->node,
                              .InitialScale = 1.3f,
                              .FinalScale = 0.7f,
                              .InitialDelay = 0.15f},
        [calendar = _calendar] { calendar->UpdatePiecesCount(); });
}

void DailyPuzzlePiecesVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _numPieces, _showCalendarPip, _onCalendarPressed);
}

static int MonthlyPieces() {
    auto state = TheDailyPuzzle()->CalendarData->State;
    return state ? state->MonthlyPieces : 0;
}

void DailyPuzzlePiecesVM::OnEnabled() {
    _numPieces.Set(MonthlyPieces());
    UpdateBadge();
}

void DailyPuzzlePiecesVM::UpdatePiecesCount() {
    _numPieces.Set(std::min(_numPieces + 1, MonthlyPieces()));
    Start(Bump(node));
    UpdateBadge();
}

void DailyPuzzlePiecesVM::UpdateBadge() {
    _showCalendarPip.Set(
        TheDailyPuzzle()->GetCalendarRewardsPendingToClaim() > 0 || TheDailyPuzzle()->CalendarData->IsNew);
}

void DailyPuzzlePiecesVM::OpenCalendar() {
    TheDailyPuzzle()->OpenCalendarRewardsPopup();
}

// ---- Hints ----

void DailyPuzzleHintVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _canUseHint, _canAffordHint, _quantityCost, _costIcon, _costType);
}

void DailyPuzzleHintVM::UpdateValues() {
    auto puzzle = TheDailyPuzzle();
    _canUseHint.Set(puzzle->DayData() && puzzle->Progress().CanUseHint());
    if (!_canUseHint) return;
    _canAffordHint.Set(puzzle->CanAffordHint());
    _quantityCost.Set(puzzle->HintPrice->Price);
    _costIcon.Set(Service<ICommodityIconService>()->GetCostSprite(puzzle->HintPrice->CommodityKey));
    if (puzzle->IsHintFree()) {
        _costType.Set(CostType::FREE);
    } else {
        _costType.Set(puzzle->HintPrice->IsVideoAd() ? CostType::VIDEO_AD : CostType::GEMS);
    }
}

// ---- The header ----

void DailyPuzzleHeaderVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _gems, _expireTime, _locale, _displayLanguageButton, _displayLanguageInfo,
        _dictionaries, _toggleLanguageInfo, _hideLanguageInfo, _navigateGems, _onLanguageTouch);
}

void DailyPuzzleHeaderVM::OnEnabled() {
    auto puzzle = TheDailyPuzzle();
    _locale.Set(puzzle->CurrentLanguage);
    _dictionaries.Clear(/*disposeChildren=*/false);
    _dictionaries.AddRange(GetDictionarySourcesByLocale(_locale));
    _expireTime.Set(puzzle->Expires());
    auto& languages = Service<ILexaroProfileService>()->GameLanguages();
    const GameLocale firstLanguage =
        languages.empty() ? Service<ILexaroProfileService>()->PrimaryLanguage() : languages[0];
    _displayLanguageButton.Set(languages.size() > 1 || firstLanguage != _locale);
}

void DailyPuzzleHeaderVM::OnTick() {
    _gems.Set(Service<ILexaroProfileService>()->GetInventory("Gems"));
}

void DailyPuzzleHeaderVM::NavigateGems() {
    using namespace NavigationToUpsell;
    Service<ILexaroPurchaseService>()->DisplayUpsell(
        "Gems", TheDailyPuzzle()->GetGemsUpsellAmount(), HEADER, DAILY_PUZZLE);
}

void DailyPuzzleHeaderVM::OnLanguageClicked() {
    Service<IPopupsService>()->OpenPopup(Make<DailyPuzzleCurrentLanguagePopupContent::Config>());
}

}
