#include "modes/daily_puzzle/popups.h"

#include "base/culture.h"
#include "engine/app.h"
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/mvvm/time_texts.h"
#include "match/core/api/dictionary_sources.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void DailyPuzzlePopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    On<DailyPuzzleClosedEvent>([this](auto&) {
        _isVisitOver = true;
        CloseEvenIfCovered();
    });
}

void DailyPuzzlePopup::CloseEvenIfCovered() {
    if (IsBeingClosed() || _beingDestroyed) return;
    // A popup that is covered by another one is inactive, and can't play its outro.
    if (node->ActiveInHierarchy()) {
        Accept();
    } else {
        DestroyPopup();
    }
}

void DailyPuzzlePopup::OnClose() {
    PopupContent::OnClose();
    _connections.Clear();
}

// ---- Messages ----

void DailyPuzzlePrompt::OnClose() {
    PopupContent::OnClose();
    if (auto& onClose = ConfigAs<Config>().OnClose) onClose();
}

void DailyPuzzleGenericMascotPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _type, _newPuzzleDate, _chestSprite, _chestIndex);
    PopupContent::Fields(binder);
}

void DailyPuzzleGenericMascotPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    _type.Set(ConfigAs<Config>().Type);
    _newPuzzleDate.Set(ConfigAs<Config>().NewPuzzleDate);
    const int chestIndex = ConfigAs<Config>().ChestIndex;
    static constexpr const char* ordinals[] = {
        "ORDINAL_PLACEMENT_1", "ORDINAL_PLACEMENT_2", "ORDINAL_PLACEMENT_3"};
    const bool hasOrdinal = chestIndex >= 0 && chestIndex < std::ssize(ordinals);
    _chestIndex.Set(hasOrdinal ? LocalizableString{ordinals[chestIndex]}.Localize() : Text(""));
    auto& chests = Service<IDailyPointChestService>()->Model->AvailableChallenges;
    auto prize = chestIndex >= 0 && chestIndex < std::ssize(chests) ? chests[size_t(chestIndex)]->FirstPrize()
                                                                    : nullptr;
    if (prize) _chestSprite.Set(prize->GetIcon());
}

void DailyPuzzleTitle::OnIntroComplete() {
    constexpr float DisplaySeconds = 1.5;
    PopupContent::OnIntroComplete();
    _secondsLeft = DisplaySeconds;
}

// While another popup covers this one, OnTick isn't called, and the countdown pauses.
void DailyPuzzleTitle::OnTick() {
    if (!_secondsLeft || IsBeingClosed()) return;
    *_secondsLeft -= Time::Delta();
    if (*_secondsLeft < 0) Accept();
}

void DailyPuzzleIntroPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _today, _numRequiredWords, _isNewCalendar);
    PopupContent::Fields(binder);
}

void DailyPuzzleIntroPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto puzzle = TheDailyPuzzle();
    _today.Set(ReadableFormatDatetime(puzzle->DayData()->PuzzleDate));
    _numRequiredWords.Set(int(puzzle->Progress().RequiredWords.size()));
    _isNewCalendar.Set(puzzle->CalendarData->IsNew);
}

// ---- Found words ----

void DailyPuzzleWordLedgerPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isInRequiredWordsView, _requiredWords, _bonusWords, _totalRequiredWordsScore,
        _showRequiredWords, _showBonusWords);
    PopupContent::Fields(binder);
}

void DailyPuzzleWordLedgerPopupContent::ProcessConfig() {
    DailyPuzzlePopup::ProcessConfig();
    On<DailyPuzzleExpiredEvent>([this](auto&) { CloseEvenIfCovered(); });
    auto puzzle = TheDailyPuzzle();
    auto& progress = puzzle->Progress();
    OrderedMap<Text, int> required;
    for (auto& word : puzzle->DayData()->RequiredWords) {
        auto playedWord = std::ranges::find(progress.RequiredWordsPlayed, progress.ToWord(word),
            [&](auto& played) { return progress.ToWord(played.first); });
        required.Set(word, playedWord == progress.RequiredWordsPlayed.end() ? 0 : playedWord->second);
    }
    _requiredWords.AddRange(GroupWords(required, puzzle->CurrentLanguage));
    _bonusWords.AddRange(GroupWords(progress.BonusWordsPlayed, puzzle->CurrentLanguage));
    _totalRequiredWordsScore.Set(progress.TotalScore);
    _isInRequiredWordsView.Set(!ConfigAs<Config>().DisplayBonusWordsTab);
}

void DailyPuzzleWordsGroupVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _wordsSize, _wordsList);
    ViewModel::Fields(binder);
}

void DailyPuzzleWordsGroupVM::OnModelBind() {
    ViewModel::OnModelBind();
    _wordsSize.Set(Model()->WordsSize);
    _wordsList.Clear();
    _wordsList.AddRange(Model()->Words);
}

void DailyPuzzleWordsLedgerRowVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _word, _score);
    ViewModel::Fields(binder);
}

void DailyPuzzleWordsLedgerRowVM::OnModelBind() {
    static constexpr const char* NOT_FOUND_WORD = "-";
    ViewModel::OnModelBind();
    const bool isFound = Model()->Score > 0;
    _word.Set(isFound ? Model()->Word : NOT_FOUND_WORD);
    _score.Set(isFound ? Concat(Model()->Score) : NOT_FOUND_WORD);
}

// ---- The calendar ----

void DailyPuzzleCalendarPopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, DailyPuzzleCalendarPopupContent, _rewardRows);
}

void DailyPuzzleCalendarPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _background, _puzzleState, _endDate, _newPuzzleDate, _piecesCount,
        _areAllRewardsClaimed, _isCelebrating);
    PopupContent::Fields(binder);
}

void DailyPuzzleCalendarPopupContent::ProcessConfig() {
    using enum PuzzleState;
    DailyPuzzlePopup::ProcessConfig();
    auto puzzle = TheDailyPuzzle();
    auto calendar = puzzle->CalendarData;
    if (!puzzle->IsDayCompleted()) {
        _puzzleState.Set(ONGOING);
    } else {
        _puzzleState.Set(puzzle->IsLastPuzzleInCalendar() ? LAST_DAY_COMPLETED : DAY_COMPLETED);
    }
    _endDate.Set(calendar->EndDate);
    _newPuzzleDate.Set(puzzle->Expires());
    _piecesCount.Set(calendar->State->MonthlyPieces);
    _areAllRewardsClaimed.Set(calendar->AreAllRewardsClaimed());
    if (calendar->BackgroundAsset.IsValid()) _background.Set(Make<AssetConfig>(calendar->BackgroundAsset));

    const auto rewardViews = _rewardRows->GetInChildren<DailyPuzzleCalendarRewardVM>(/*inactiveToo=*/true);
    if (calendar->Rewards.size() > rewardViews.size()) {
        Log::Error(Concat("The calendar has room for only ", rewardViews.size(), " rewards"));
    }
    for (size_t i = 0; i < rewardViews.size(); ++i) {
        rewardViews[i]->node->SetActive(i < calendar->Rewards.size());
        if (i < calendar->Rewards.size()) rewardViews[i]->Bind(calendar->Rewards[i]);
    }
    On<DailyPuzzleCalendarCompletedEvent>([this](auto&) {
        _calendarJustCompleted = true;
        _areAllRewardsClaimed.Set(true);
        _isCelebrating.Set(true);
    });
    On<DailyPuzzleExpiredEvent>([this, calendar](auto&) {
        _hasExpired = calendar->IsExpired();
        if (_hasExpired) CloseEvenIfCovered();
    });
}

void DailyPuzzleCalendarPopupContent::OnClose() {
    using enum GenericPopupType;
    DailyPuzzlePopup::OnClose();
    auto puzzle = TheDailyPuzzle();
    auto& onClose = ConfigAs<Config>().OnClose;
    if (_isVisitOver) return;
    if (_hasExpired) return puzzle->ShowMascot(MonthlyCalendarExpired, onClose);
    if (!_calendarJustCompleted) {
        if (onClose) onClose();
        return;
    }
    const bool isLastDay = (_endDate.Value() - Clock::Instance()->ServerTime()).TotalDays() < 1;
    GenericPopupType message = MonthlyCalendarCompleted;
    if (puzzle->IsDayCompleted()) message = isLastDay ? MonthlyCalendarComingUp : MonthlyCalendarFinished;
    puzzle->ShowMascot(message, onClose);
}

void DailyPuzzleCalendarRewardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _claimState, _rewardAsset, _rewardQuantity, _requiredPieces, _onButtonTouch);
    ViewModel::Fields(binder);
}

void DailyPuzzleCalendarRewardVM::OnModelUpdate() {
    using enum ClaimState;
    ViewModel::OnModelUpdate();
    if (Model()->IsClaimed) {
        _claimState.Set(CLAIMED);
    } else {
        const bool canClaim = TheDailyPuzzle()->CalendarData->CanClaim(*Model());
        _claimState.Set(canClaim ? READY_TO_CLAIM : LOCKED);
    }
    _requiredPieces.Set(Model()->RequiredPieces);
    if (Model()->Rewards.empty()) return;
    _rewardAsset.Set(Model()->Rewards[0]->GetIcon());
    _rewardQuantity.Set(Format("{0:N0}", Model()->Rewards[0]->Quantity));
}

void DailyPuzzleCalendarRewardVM::OnButtonTouch() {
    auto& rewards = Model()->Rewards;
    if (_claimState == ClaimState::READY_TO_CLAIM) {
        TheDailyPuzzle()->ClaimCalendarReward(Model());
    } else if (!rewards.empty() && rewards[0]->IsChest()) {
        Service<IPrizeBoxService>()->ShowDisclosure(rewards[0]);
    }
}

// ---- Languages ----

void DailyPuzzleLanguagePopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _currentLocale, _setDefaultLanguage, _onToggleDefaultLanguageTouch);
    PopupContent::Fields(binder);
}

void DailyPuzzleLanguagePopup::SaveLanguage() {
    TheDailyPuzzle()->SetDefaultLanguage(_setDefaultLanguage ? _currentLocale.Value() : GameLocale::Unknown);
}

void DailyPuzzleCurrentLanguagePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _dictionaryInfos);
    DailyPuzzleLanguagePopup::Fields(binder);
}

void DailyPuzzleCurrentLanguagePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    _currentLocale.Set(TheDailyPuzzle()->CurrentLanguage);
    _setDefaultLanguage.Set(TheDailyPuzzle()->DefaultLanguage() != GameLocale::Unknown);
    for (auto& source : GetDictionarySourcesByLocale(_currentLocale)) _dictionaryInfos.Add(source);
}

void DailyPuzzleLanguageSelectionPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _dictionariesAvailability);
    DailyPuzzleLanguagePopup::Fields(binder);
}

// Offers the languages in which the player plays, or English if none of them has puzzles.
void DailyPuzzleLanguageSelectionPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto offeredLanguages = Service<ILexaroProfileService>()->GameLanguages();
    std::erase_if(offeredLanguages, DailyPuzzleService::IsHidden);
    if (offeredLanguages.empty()) offeredLanguages = {GameLocale::English_US};
    for (GameLocale locale : offeredLanguages) {
        auto model = Make<GameLocaleModel>();
        model->GameLocale = locale;
        model->IsAvailable = true;
        model->SelectLocale = {this, &DailyPuzzleLanguageSelectionPopupContent::SelectLanguage};
        _dictionariesAvailability.Add(model);
    }
    const GameLocale primary = Service<ILexaroProfileService>()->PrimaryLanguage();
    SelectLanguage(std::ranges::count(offeredLanguages, primary) ? primary : offeredLanguages[0]);
}

void DailyPuzzleLanguageSelectionPopupContent::SelectLanguage(GameLocale locale) {
    _currentLocale.Set(locale);
    for (auto model : _dictionariesAvailability) {
        model->IsCurrent = model->GameLocale == locale;
        model->RaiseChange();
    }
}

void DailyPuzzleLanguageSelectionPopupContent::OnOutroAfterAcceptComplete() {
    SaveLanguage();
    ConfigAs<Config>().Handler(_currentLocale);
}

}
