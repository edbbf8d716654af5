#include "rules/modes/daily_puzzle.h"

#include "base/unicode.h"
#include "platform/foundation/algorithms.h"
#include "platform/foundation/log.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

ValidationResult DailyPuzzleLanguageRequest::IsValid() const {
    return IsInUse(Language) ? ValidationResult() : ValidationResult().AddError("Language not supported");
}

std::vector<int> SpellOnWheel(const DailyPuzzleTileCollection& wheel, std::string_view word) {
    std::vector<int> selection;
    for (std::string_view rest = word; !rest.empty();
        rest.remove_prefix(wheel.Tiles[size_t(selection.back())]->Letter.View().size())) {
        size_t index = 0;
        while (index < wheel.Tiles.size() &&
            (!rest.starts_with(wheel.Tiles[index]->Letter.View()) ||
                std::ranges::count(selection, int(index)))) {
            ++index;
        }
        if (index == wheel.Tiles.size()) throw InvalidArgument(Concat("The wheel cannot spell ", word));
        selection.push_back(int(index));
    }
    return selection;
}

// ---- What has been achieved ----

DailyPuzzleProgress::DailyPuzzleProgress(
    DailyPuzzleDataParcel& puzzle, Ref<DailyPuzzleBoostsDataParcel> boosts, GameLocale locale, int randomSeed)
    : Hints(std::move(boosts)), _puzzle(puzzle), _locale(locale), _random(randomSeed) {
    int sum = 0;
    for (auto& spelled : puzzle.RequiredWords) {
        Word word = Fold(spelled);
        if (std::ranges::count(RequiredWords, word)) continue;  // nobody could find it twice
        RequiredWords.push_back(word);
        AcceptedSizes.insert(int(word.size()));
        RemainingWords[int(word.size())].push_back(word);
        sum += GetWordScore(word);
    }
    MinScoreToComplete = SaturatedInt(puzzle.BaseScoreMinPercentageCompletion * float(sum));
    puzzle.ScoreMilestones.clear();
    for (float share : puzzle.NormalizedScoreMilestones) {
        puzzle.ScoreMilestones.push_back(SaturatedInt(share * float(MinScoreToComplete)));
    }
    GenerateNextPremiumTile();

    for (auto& action : puzzle.Actions) {
        if (auto hint = action.As<DailyPuzzleHintBoostAction>()) {
            UseHint(*hint);
        } else if (auto skip = action.As<SkipBoostVariablePriceAction>()) {
            Hints.UpdateHintPrice(skip->CommoditiesToSkip);
        } else if (auto submit = action.As<WordSubmitAction>(); submit && submit->PlayedWord) {
            AddWord(*submit->PlayedWord);
        }
    }
}

DailyPuzzleProgress::Word DailyPuzzleProgress::Fold(std::string_view spelled) const {
    return ToUtf16(CharacterMappings::ConvertAllMultiCharacters(_locale, spelled));
}

int DailyPuzzleProgress::GetWordScore(const Word& word) const {
    int score = 0;
    for (char16_t character : word) {
        if (auto id = CharacterMappings::LetterId(_locale, character)) {
            score += CharacterMappings::CharacterScoreMap(_locale)[*id];
        }
    }
    return score;
}

void DailyPuzzleProgress::GenerateNextPremiumTile() {
    CurrentPremiumTileData = {};
    auto& config = _puzzle.PremiumTileGeneratorConfiguration;
    if (!config) return;
    std::vector<Ref<WordLengthWeightData>> lengths;
    std::ranges::copy_if(config->WordLengthWeights, std::back_inserter(lengths),
        [&](auto& weight) { return RemainingWords.contains(weight->WordLength); });
    if (lengths.empty()) return;
    CurrentPremiumTileData.WordLength = PickWeightedObject(lengths, _random)->WordLength;
    CurrentPremiumTileData.Type = PickWeightedObject(config->PremiumWeights, _random)->PremiumType;
    CurrentPremiumTileData.TileIndex = _random.Next(CurrentPremiumTileData.WordLength);
}

bool DailyPuzzleProgress::WordHasPremiumTile(std::string_view spelled) const {
    return CurrentPremiumTileData.IsActive() &&
        CurrentPremiumTileData.WordLength == int(Fold(spelled).size()) && IsRequiredWord(spelled);
}

int DailyPuzzleProgress::AddWord(const WordSubmissionResult& found) {
    if (HasPlayedWord(found.Word)) return 0;
    if (!IsRequiredWord(found.Word)) return AddBonusWord(found), 0;
    Word word = Fold(found.Word);
    auto& ofItsLength = RemainingWords[int(word.size())];
    std::erase(ofItsLength, word);
    if (ofItsLength.empty()) RemainingWords.erase(int(word.size()));
    if (WordHasPremiumTile(found.Word)) GenerateNextPremiumTile();
    RequiredWordsPlayed.Add(found.Word, found.Score);
    Hints.PlayedWord(word);
    const int before = std::exchange(TotalScore, TotalScore + found.Score);
    return int(std::ranges::count_if(_puzzle.ScoreMilestones,
        [&](int milestone) { return before < milestone && milestone <= TotalScore; }));
}

// The meter stands still while a free hint waits, and when there is nothing to hint at.
void DailyPuzzleProgress::AddBonusWord(const WordSubmissionResult& found) {
    BonusWordsPlayed.Add(found.Word, found.Score);
    if (Hints.IsHintFree() || !CanUseHint()) return;
    const int before = std::exchange(BonusWordsScore, BonusWordsScore + found.Score);
    if (before < _puzzle.BonusWordsMeterScore && BonusWordsScore >= _puzzle.BonusWordsMeterScore) {
        Hints.AddFreeHint();
    }
}

float DailyPuzzleProgress::BonusWordsMeterRange() const {
    return _puzzle.BonusWordsMeterScore > 0
        ? std::min(1.f, float(BonusWordsScore) / float(_puzzle.BonusWordsMeterScore))
        : 0;
}

// The most valuable missing one, of a length that has no hint yet.
DailyPuzzleProgress::Word DailyPuzzleProgress::FindNextWordHint() const {
    Word best;
    for (auto& word : RequiredWords) {
        auto missing = RemainingWords.find(int(word.size()));
        if (missing == RemainingWords.end() || !std::ranges::count(missing->second, word)) continue;
        if (std::ranges::count(Hints.ActiveHintWords, word.size(), &Word::size)) continue;
        if (GetWordScore(word) > GetWordScore(best)) best = word;
    }
    return best;
}

DailyPuzzleHintResult DailyPuzzleProgress::UseHint(const DailyPuzzleHintBoostAction& action) {
    auto result = Hints.UseHint(RemainingWords.size(), FindNextWordHint());
    if (result == DailyPuzzleHintResult::SUCCESS && Hints.HintUsed(!action.IsPriceOverridden)) {
        BonusWordsScore = 0;
    }
    return result;
}

// ---- Words ----

void DailyPuzzleGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    auto header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
    _puzzle = GetParcelOrFail<DailyPuzzleDataParcel>(parcels);
    _puzzle->Progress = std::make_shared<DailyPuzzleProgress>(
        *_puzzle, GetParcelOrFail<DailyPuzzleBoostsDataParcel>(parcels), header->Locale, header->RandomSeed);
}

Ref<ActionBase> DailyPuzzleGameModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    if (auto submit = action.As<WordSubmitAction>()) return Submit(*submit, flags);
    if (auto start = action.As<StartGameAction>();
        start && _puzzle->Players.empty() && !Has(flags, GameModuleProcessFlags::Simulate)) {
        auto player = Make<DailyPuzzlePlayerStateDataParcel>();
        player->UserId = start->UserId > 0 ? start->UserId : start->Players.at(0);
        _puzzle->Players = {player};
    }
    return nullptr;
}

// The picked tiles as they count; nothing for a place that the wheel does not have, or for one picked twice.
Ref<WordSubmissionResult> DailyPuzzleGameModule::Spell(std::span<const int> selection) const {
    auto& wheel = _puzzle->TilesCollection->Tiles;
    auto result = Make<WordSubmissionResult>();
    if (std::ranges::any_of(selection, [&](int index) {
            return size_t(index) >= wheel.size() || std::ranges::count(selection, index) > 1;
        })) {
        return result;
    }
    for (int index : selection) {
        result->Word =
            Concat(result->Word, result->Tiles.emplace_back(DeepCopy(wheel[size_t(index)]))->Letter);
    }
    auto& premium = _puzzle->Progress->CurrentPremiumTileData;
    if (_puzzle->Progress->WordHasPremiumTile(result->Word) && size_t(premium.TileIndex) < selection.size()) {
        result->Tiles[size_t(premium.TileIndex)]->Type = premium.Type;
        result->Tiles[size_t(premium.TileIndex)]->IsTemporaryPremiumTile = true;
    }
    result->Score = CalculateWordScore(result->Tiles);
    return result;
}

SubmissionResult DailyPuzzleGameModule::Judge(const WordSubmissionResult& word) const {
    using enum ::Lexaro::SubmissionResult;
    auto& progress = *_puzzle->Progress;
    if (!progress.AcceptedSizes.contains(int(word.Tiles.size()))) return InvalidSize;
    if (progress.HasPlayedWord(word.Word)) return DuplicatedWord;
    // lists change while a puzzle is open
    if (!progress.IsRequiredWord(word.Word) && !_dictionary->IsWordValid(word.Word)) return InvalidWord;
    return progress.WordHasPremiumTile(word.Word) ? RequiredPremiumWord
        : progress.IsRequiredWord(word.Word)      ? RequiredWord
                                                  : BonusWord;
}

Ref<ActionBase> DailyPuzzleGameModule::Submit(WordSubmitAction& action, GameModuleProcessFlags flags) {
    auto word = Spell(action.SelectedIndices);
    WordScore = word->Score;
    SubmissionResult = Judge(*word);
    ObtainedPuzzlePieces = 0;
    if (SubmissionResult < SubmissionResult::BonusWord) {
        action.StopPropagation = true;
        return nullptr;
    }
    action.PlayedWord = word;
    if (Has(flags, GameModuleProcessFlags::Simulate)) return nullptr;

    ObtainedPuzzlePieces = _puzzle->Progress->AddWord(*word);
    if (SubmissionResult != SubmissionResult::BonusWord && _puzzle->Progress->IsDayCompleted()) {
        auto over = EndGame(
            action, GameOverReason::LAST_TILE_PLAYED, GameStatus::Won, action.UserId, action.TurnDate, flags);
        ++ObtainedPuzzlePieces;
        if (!over) return nullptr;
        over->CloseGame = true;
        over->BonusScore = ObtainedPuzzlePieces;
        return over;
    }
    if (ObtainedPuzzlePieces == 0) return nullptr;
    auto earned = Make<DailyPuzzlePiecesEarnedAction>();
    earned->UserId = action.UserId;
    earned->PiecesEarned = ObtainedPuzzlePieces;
    return earned;
}

// ---- Hints ----

void DailyPuzzleBoostModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseBoostModule::Init(parcels, parameters);
    _puzzle = GetParcelOrFail<DailyPuzzleDataParcel>(parcels);
    Boosts = GetParcelOrFail<DailyPuzzleBoostsDataParcel>(parcels)->BoostsData;
}

Ref<ActionBase> DailyPuzzleBoostModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    if (Has(flags, GameModuleProcessFlags::Simulate)) return nullptr;
    BaseBoostModule::ProcessAction(action, flags);
    auto& progress = *_puzzle->Progress;
    if (action.Is<StartGameAction>()) ResolvePreGameBoosts();
    if (auto skip = action.As<SkipBoostVariablePriceAction>()) {
        progress.Hints.UpdateHintPrice(skip->CommoditiesToSkip);
    }
    if (auto hint = action.As<DailyPuzzleHintBoostAction>()) {
        hint->Result =
            progress.Hints.IsValidUsage(*hint) ? progress.UseHint(*hint) : DailyPuzzleHintResult::UNDEFINED;
        hint->StopPropagation = hint->Result != DailyPuzzleHintResult::SUCCESS;
        if (hint->StopPropagation) {
            Log::Warn("Daily Puzzle hint boost usage ignored");
            return nullptr;
        }
    }
    if (auto use = action.As<BoostUsageAction>()) Boosts->IncrementBoostUsage(use->UserId, use->BoostType());
    return nullptr;
}

}
