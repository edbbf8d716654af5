/*
 * Runs a puzzle in which the player spells words from a wheel of tiles, and keeps score, premium
 * tile, milestones and hints up to date. A submission travels from tile indexes through SpellWord
 * and CheckWord to AddWord, and may come back as an action that ends the game or awards pieces.
 * Both modules share one DailyPuzzleProgress through the puzzle parcel. The game module's Init
 * creates it, so that has to happen before the boost module processes an action. Its state is not
 * loaded but rebuilt by replaying the recorded actions with the game's random seed.
 */
#include "rules/modes/daily_puzzle.h"

#include "base/unicode.h"
#include "platform/foundation/random_choices.h"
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

// Takes the first unused tile that matches the start of what is left. On a wheel of A, N, A the
// word ANA gives 0, 1, 2, since the first A is already used when the second is needed. Throws when
// no tile fits.
std::vector<int> SpellOnWheel(const DailyPuzzleTileCollection& wheel, std::string_view word) {
    std::vector<int> selection;
    std::string_view rest = word;
    while (!rest.empty()) {
        auto matches = [&](size_t index) {
            return rest.starts_with(wheel.Tiles[index]->Letter.View()) &&
                std::ranges::count(selection, int(index)) == 0;
        };
        size_t index = 0;
        while (index < wheel.Tiles.size() && !matches(index)) ++index;
        if (index == wheel.Tiles.size()) throw InvalidArgument(Concat("The wheel cannot spell ", word));
        selection.push_back(int(index));
        // Advances by the length of the tile's letter, which can be more than one byte.
        rest.remove_prefix(wheel.Tiles[index]->Letter.View().size());
    }
    return selection;
}

// ---- What has been achieved ----

DailyPuzzleProgress::DailyPuzzleProgress(
    DailyPuzzleDataParcel& puzzle, Ref<DailyPuzzleBoostsDataParcel> boosts, GameLocale locale, int randomSeed)
    : Hints(std::move(boosts)), _puzzle(puzzle), _locale(locale), _random(randomSeed) {
    int totalScore = 0;
    for (auto& spelling : puzzle.RequiredWords) {
        Word word = ToWord(spelling);
        // The player can find each word only once.
        if (std::ranges::count(RequiredWords, word)) continue;
        RequiredWords.push_back(word);
        // Sizes stay accepted after their last word is found, unlike the entries in
        // RemainingWords, so bonus words of that size can still be played.
        AcceptedSizes.insert(int(word.size()));
        RemainingWords[int(word.size())].push_back(word);
        totalScore += GetWordScore(word);
    }
    // Milestones are shares of this minimum, not of the total. With a total of 200 and a
    // percentage of 0.5 the minimum is 100, and a milestone of 0.25 lies at 25.
    MinScoreToComplete = SaturatedInt(puzzle.BaseScoreMinPercentageCompletion * float(totalScore));
    // The list belongs to the parcel, so without this it would grow each time a progress is built
    // from the same puzzle.
    puzzle.ScoreMilestones.clear();
    for (float share : puzzle.NormalizedScoreMilestones) {
        puzzle.ScoreMilestones.push_back(SaturatedInt(share * float(MinScoreToComplete)));
    }
    // The first premium tile has to be drawn before the replay, because AddWord draws the next one
    // only when a word matches the current one. The same seed and actions then lead to the same
    // tiles.
    GenerateNextPremiumTile();

    for (auto& action : puzzle.Actions) {
        if (auto hint = action.As<DailyPuzzleHintBoostAction>()) {
            UseHint(*hint);
        } else if (auto skip = action.As<SkipBoostVariablePriceAction>()) {
            // Replays the price change that DailyPuzzleBoostModule makes when it processes this
            // action.
            Hints.UpdateHintPrice(skip->CommoditiesToSkip);
        } else if (auto submit = action.As<WordSubmitAction>(); submit && submit->PlayedWord) {
            AddWord(*submit->PlayedWord);
        }
    }
}

// Turns letters of several characters into single ones, so that size() can be compared with the
// number of tiles.
DailyPuzzleProgress::Word DailyPuzzleProgress::ToWord(std::string_view spelling) const {
    return ToUtf16(CharacterMappings::ConvertAllMultiCharacters(_locale, spelling));
}

// Characters without a letter id add nothing, and an empty word scores 0. Premium tiles play no
// part here.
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
    // Cleared first, so that the early returns below leave no premium tile active.
    CurrentPremiumTileData = {};
    auto& config = _puzzle.PremiumTileGeneratorConfiguration;
    if (!config) return;
    std::vector<Ref<WordLengthWeightData>> lengths;
    // Only lengths that still have a missing word can be drawn. This relies on AddWord removing a
    // length once its list is empty.
    std::ranges::copy_if(config->WordLengthWeights, std::back_inserter(lengths),
        [&](auto& weight) { return RemainingWords.contains(weight->WordLength); });
    if (lengths.empty()) return;
    // The order of the draws is part of the result: changing it would give other tiles for the
    // same seed, and a replay would no longer match the game as played.
    CurrentPremiumTileData.WordLength = PickWeightedObject(lengths, _random)->WordLength;
    CurrentPremiumTileData.Type = PickWeightedObject(config->PremiumWeights, _random)->PremiumType;
    CurrentPremiumTileData.TileIndex = _random.Next(CurrentPremiumTileData.WordLength);
}

bool DailyPuzzleProgress::WordHasPremiumTile(std::string_view spelling) const {
    return CurrentPremiumTileData.IsActive() &&
        CurrentPremiumTileData.WordLength == int(ToWord(spelling).size()) && IsRequiredWord(spelling);
}

// Returns how many milestones this word has reached, which is 0 for repeated and bonus words.
int DailyPuzzleProgress::AddWord(const WordSubmissionResult& submission) {
    if (HasPlayedWord(submission.Word)) return 0;
    if (!IsRequiredWord(submission.Word)) {
        AddBonusWord(submission);
        return 0;
    }
    Word word = ToWord(submission.Word);
    auto& wordsOfLength = RemainingWords[int(word.size())];
    std::erase(wordsOfLength, word);
    if (wordsOfLength.empty()) RemainingWords.erase(int(word.size()));
    // Comes after the removal above, so that the next premium tile can't ask for a length whose
    // last word was just found.
    if (WordHasPremiumTile(submission.Word)) GenerateNextPremiumTile();
    RequiredWordsPlayed.Add(submission.Word, submission.Score);
    Hints.PlayedWord(word);
    const int previousScore = TotalScore;
    TotalScore += submission.Score;
    // Counts a milestone only on the step that reaches it. With milestones 25, 50 and 100, going
    // from 20 to 50 gives 2, and the next word doesn't count 50 again.
    return int(std::ranges::count_if(_puzzle.ScoreMilestones,
        [&](int milestone) { return previousScore < milestone && milestone <= TotalScore; }));
}

// The bonus meter stands still while the next hint is free, and when there is nothing left to hint at.
void DailyPuzzleProgress::AddBonusWord(const WordSubmissionResult& submission) {
    BonusWordsPlayed.Add(submission.Word, submission.Score);
    if (Hints.IsHintFree() || !CanUseHint()) return;
    const int previousScore = BonusWordsScore;
    BonusWordsScore += submission.Score;
    // True only for the word that crosses the threshold, so one filling gives one free hint. With
    // a threshold of 100, going from 90 to 110 adds it.
    if (previousScore < _puzzle.BonusWordsMeterScore && BonusWordsScore >= _puzzle.BonusWordsMeterScore) {
        Hints.AddFreeHint();
    }
}

// The score can pass the threshold, so the share is capped at 1. A threshold of 0 gives 0 instead
// of a division by zero.
float DailyPuzzleProgress::BonusWordsMeterRange() const {
    return _puzzle.BonusWordsMeterScore > 0
        ? std::min(1.f, float(BonusWordsScore) / float(_puzzle.BonusWordsMeterScore))
        : 0;
}

// Returns the most valuable missing word whose length has no hint yet, or "".
DailyPuzzleProgress::Word DailyPuzzleProgress::FindNextWordHint() const {
    Word bestWord;
    for (auto& word : RequiredWords) {
        auto missingWords = RemainingWords.find(int(word.size()));
        if (missingWords == RemainingWords.end() || !std::ranges::count(missingWords->second, word)) continue;
        if (std::ranges::count(Hints.ActiveHintWords, word.size(), &Word::size)) continue;
        // The comparison is strict, so the earlier required word wins a tie, and a word that
        // scores 0 is not chosen over the empty start value.
        if (GetWordScore(word) > GetWordScore(bestWord)) bestWord = word;
    }
    return bestWord;
}

DailyPuzzleHintResult DailyPuzzleProgress::UseHint(const DailyPuzzleHintBoostAction& action) {
    auto result = Hints.UseHint(RemainingWords.size(), FindNextWordHint());
    if (result != DailyPuzzleHintResult::SUCCESS) return result;
    const bool wasFree = Hints.HintUsed(!action.IsPriceOverridden);
    // Spending the free hint empties the meter, including any points beyond the threshold, so that
    // it can fill again.
    if (wasFree) BonusWordsScore = 0;
    return result;
}

// ---- Words ----

void DailyPuzzleGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    auto header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
    _puzzle = GetParcelOrFail<DailyPuzzleDataParcel>(parcels);
    // Building the progress replays the puzzle's actions at once. It is stored in the parcel,
    // where DailyPuzzleBoostModule finds it.
    _puzzle->Progress = std::make_shared<DailyPuzzleProgress>(
        *_puzzle, GetParcelOrFail<DailyPuzzleBoostsDataParcel>(parcels), header->Locale, header->RandomSeed);
}

Ref<ActionBase> DailyPuzzleGameModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags flags) {
    if (auto submit = action.As<WordSubmitAction>()) return SubmitWord(*submit, flags);
    // A player is registered only while there is none, so a repeated start changes nothing.
    if (auto start = action.As<StartGameAction>();
        start && _puzzle->Players.empty() && !HasFlag(flags, GameModuleProcessFlags::Simulate)) {
        auto player = Make<DailyPuzzlePlayerStateDataParcel>();
        player->UserId = start->UserId > 0 ? start->UserId : start->Players.at(0);
        _puzzle->Players = {player};
    }
    return nullptr;
}

// Returns the selected tiles, with the premium tile among them if they spell its word, and what they score.
// The result is empty if the player has selected a tile that doesn't exist, or one tile twice.
Ref<WordSubmissionResult> DailyPuzzleGameModule::SpellWord(std::span<const int> selection) const {
    auto& wheel = _puzzle->TilesCollection->Tiles;
    auto result = Make<WordSubmissionResult>();
    auto isInvalid = [&](int index) {
        // The cast turns a negative index into a huge one, so one comparison covers both ends of
        // the wheel.
        return size_t(index) >= wheel.size() || std::ranges::count(selection, index) > 1;
    };
    if (std::ranges::any_of(selection, isInvalid)) return result;
    for (int index : selection) {
        // Copied because the premium marking below must not change the wheel itself.
        auto& tile = result->Tiles.emplace_back(DeepCopy(wheel[size_t(index)]));
        result->Word = Concat(result->Word, tile->Letter);
    }
    auto& premium = _puzzle->Progress->CurrentPremiumTileData;
    if (_puzzle->Progress->WordHasPremiumTile(result->Word) && size_t(premium.TileIndex) < selection.size()) {
        result->Tiles[size_t(premium.TileIndex)]->Type = premium.Type;
        result->Tiles[size_t(premium.TileIndex)]->IsTemporaryPremiumTile = true;
    }
    // Has to follow the premium marking, as the score is computed from these tiles.
    result->Score = CalculateWordScore(result->Tiles);
    return result;
}

SubmissionResult DailyPuzzleGameModule::CheckWord(const WordSubmissionResult& word) const {
    using enum ::Lexaro::SubmissionResult;
    auto& progress = *_puzzle->Progress;
    // An invalid selection arrives here without tiles and is refused for its size.
    if (!progress.AcceptedSizes.contains(int(word.Tiles.size()))) return InvalidSize;
    if (progress.HasPlayedWord(word.Word)) return DuplicatedWord;
    // Required words are always valid: the word list may have changed since the puzzle was made.
    if (!progress.IsRequiredWord(word.Word) && !_dictionary->IsWordValid(word.Word)) return InvalidWord;
    // Tested before the plain case, since a word with the premium tile is also a required word.
    if (progress.WordHasPremiumTile(word.Word)) return RequiredPremiumWord;
    return progress.IsRequiredWord(word.Word) ? RequiredWord : BonusWord;
}

static bool IsAccepted(SubmissionResult result) {
    using enum SubmissionResult;
    return result == BonusWord || result == RequiredWord || result == RequiredPremiumWord;
}

Ref<ActionBase> DailyPuzzleGameModule::SubmitWord(WordSubmitAction& action, GameModuleProcessFlags flags) {
    auto word = SpellWord(action.SelectedIndices);
    WordScore = word->Score;
    SubmissionResult = CheckWord(*word);
    ObtainedPuzzlePieces = 0;
    if (!IsAccepted(SubmissionResult)) {
        action.StopPropagation = true;
        return nullptr;
    }
    // Set for accepted words only, which is how the replay in DailyPuzzleProgress tells them from
    // refused ones. A simulation stops right after this, before any progress changes.
    action.PlayedWord = word;
    if (HasFlag(flags, GameModuleProcessFlags::Simulate)) return nullptr;

    ObtainedPuzzlePieces = _puzzle->Progress->AddWord(*word);
    // A bonus word can't end the game, even if the day already counts as completed.
    if (SubmissionResult != SubmissionResult::BonusWord && _puzzle->Progress->IsDayCompleted()) {
        auto gameOver = EndGame(
            action, GameOverReason::LAST_TILE_PLAYED, GameStatus::Won, action.UserId, action.TurnDate, flags);
        // Added whether or not EndGame returns an action. A last word that also reaches one
        // milestone yields 2 pieces.
        ++ObtainedPuzzlePieces;  // for the completed puzzle
        if (!gameOver) return nullptr;
        gameOver->CloseGame = true;
        gameOver->BonusScore = ObtainedPuzzlePieces;
        return gameOver;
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
    if (HasFlag(flags, GameModuleProcessFlags::Simulate)) return nullptr;
    BaseBoostModule::ProcessAction(action, flags);
    auto& progress = *_puzzle->Progress;
    if (action.Is<StartGameAction>()) ResolvePreGameBoosts();
    if (auto skip = action.As<SkipBoostVariablePriceAction>()) {
        progress.Hints.UpdateHintPrice(skip->CommoditiesToSkip);
    }
    if (auto hint = action.As<DailyPuzzleHintBoostAction>()) {
        hint->Result =
            progress.Hints.IsValidUsage(*hint) ? progress.UseHint(*hint) : DailyPuzzleHintResult::UNDEFINED;
        // A refused hint stops here and returns early, so it is not counted as a used boost below.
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
