/*
 * Builds and turns the reels of a word puzzle, finds the words that their front letters spell, and
 * applies the boosts that act on them. Tile 0 of a reel is its front tile, and a turn rotates the
 * reel's list in place. RaradidReels holds a reference to the collection and not a copy, so a turn
 * made through it changes the player's own state. FindReelWords gets words from ScanRack, which
 * knows only letters, and BestReelsFor then maps each word back to reels. GenerateReels judges the
 * first rack with the same scan.
 */
#include "rules/modes/tumbler.h"

#include "base/unicode.h"
#include "rules/board/character_mappings.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/puzzle_boost_actions.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

// ---- Reels ----

int RaradidReels::UnselectableWordPremiums() const {
    // Tile 1 is the one that a forward turn brings to the front. The minimum length that
    // GenerateReels demands guarantees that it exists.
    return int(std::ranges::count_if(
        _reels->Reels, [](auto& reel) { return IsWordPremium(reel->Tiles.at(1)->Type); }));
}

// With the tiles A B C, a forward turn gives B C A and a backward turn gives C A B. A premium that
// isn't temporary stays on its tile and comes round again with it.
void RaradidReels::TurnReel(int reel, bool isForward) {
    auto& tiles = _reels->Reels[size_t(reel)]->Tiles;
    auto& front = *tiles.at(0);
    if (front.IsTemporaryPremiumTile) front.Type = PremiumTileType::NONE;
    front.IsTemporaryPremiumTile = false;
    std::ranges::rotate(tiles, isForward ? tiles.begin() + 1 : tiles.end() - 1);
}

// Each entry turns its reel by one tile, so a reel that is listed twice would turn twice.
void RaradidReels::MoveSelectedTiles(std::span<const int> selection) {
    for (int reel : selection) TurnReel(reel, true);
}

void RaradidReels::TurnAll() {
    for (int reel = 0; reel < SelectableTilesCount(); ++reel) TurnReel(reel, true);
}

// ---- Words of the rack ----

static std::vector<Move> ScanRack(const RaradidReels& reels, const Ref<Dawg>& dawg) {
    // These are new tiles made from the letters alone. Scores and premiums of the reels play no
    // part in the scan.
    std::vector<Ref<Tile>> rack;
    for (int i = 0; i < reels.SelectableTilesCount(); ++i) {
        rack.push_back(
            Tile::CreateFromLocaleLetter({dawg->Locale(), reels.GetSelectableTileByIndex(i)->Letter}));
    }
    return DawgBoardScanner(dawg).ScanRack(rack);
}

// Returns the reels that spell a word. If several reels have the same letter, the premiums decide. A word
// premium multiplies only the letters up to its own here.
static std::vector<int> BestReelsFor(const RaradidReels& reels, std::span<const Text> letters) {
    std::vector<int> bestReels, chosenReels;
    // Starting below zero lets a word that scores 0 still get its reels. If the reels can't spell
    // the letters, the result stays empty.
    int bestScore = -1;
    auto chooseNextReel = [&](auto& self, int score) -> void {
        if (chosenReels.size() == letters.size()) {
            // Only a higher score replaces the choice, so among equal scores the first one found
            // stays, which is the one with the lower reel numbers.
            if (score > bestScore) bestReels = chosenReels;
            bestScore = std::max(bestScore, score);
            return;
        }
        // Tries each unused reel that shows the next letter, and goes on from there with the rest
        // of the word. Reels may be chosen in any order.
        for (int reel = 0; reel < reels.SelectableTilesCount(); ++reel) {
            auto tile = reels.GetSelectableTileByIndex(reel);
            if (tile->Letter != letters[chosenReels.size()] || std::ranges::count(chosenReels, reel)) {
                continue;
            }
            chosenReels.push_back(reel);
            const int letterScore = tile->Score * LetterMultiplier(tile->Type);
            // The order of the letters matters for this sum. With letter scores 1 and 3 and a word
            // multiplier of 2, a premium on the first letter gives (0 + 1) * 2 + 3 = 5, and one on
            // the last gives (1 + 3) * 2 = 8.
            self(self, (score + letterScore) * WordMultiplier(tile->Type));
            chosenReels.pop_back();
        }
    };
    chooseNextReel(chooseNextReel, 0);
    return bestReels;
}

ReelWords FindReelWords(const RaradidReels& reels, const Ref<Dawg>& dawg,
    std::span<const Text> submittedWords, const std::function<int(std::span<const int>)>& scoreOf) {
    ReelWords words;
    for (auto& move : ScanRack(reels, dawg)) {
        std::vector<Text> letters;
        std::string word;
        // Each code point of a scanned word stands for one tile. The conversion restores letters
        // such as the Spanish "ch", so that they can be compared with the letters on the reels and
        // count as one letter below.
        for (char32_t letter : CodePoints(move.word)) {
            letters.push_back(
                CharacterMappings::ConvertAllToMultiCharacters(dawg->Locale(), FromCodePoints({&letter, 1})));
            word += std::string_view(letters.back());
        }
        if (letters.size() < 2 || std::ranges::count(words.PossibleSolutions, word)) continue;
        words.PossibleSolutions.push_back(word);
        // Submitted and offensive words remain in PossibleSolutions. They are only kept from
        // becoming the best solution.
        if (std::ranges::count(submittedWords, word) || IsOffensiveWord(dawg->Locale(), word)) continue;
        auto solution = BestReelsFor(reels, letters);
        // The score of BestReelsFor only selects the reels. Words are compared by the caller's
        // scoring, and on a tie the earlier word stays.
        const int score = scoreOf(solution);
        if (score <= words.BestSolutionScore) continue;
        words.BestSolution = std::move(solution);
        words.BestSolutionScore = score;
    }
    return words;
}

// ---- New reels ----

static std::vector<std::string_view> RareLettersOf(GameLocale locale) {
    // The letters are in lower case because NextLetter lowers a drawn letter before it looks here.
    // A locale without a list has no rare letters, so none of its letters is limited to one use.
    switch (locale) {
        case GameLocale::English_US:
        case GameLocale::English_GB:
        case GameLocale::English_NORVEX: return {"j", "q", "x", "z"};
        case GameLocale::Spanish: return {"ch", "f", "j", "ll", "ñ", "q", "rr", "v", "x", "y", "z"};
        case GameLocale::Portuguese: return {"q", "x", "z"};
        case GameLocale::Italian:
        case GameLocale::Italian_Radarevedo: return {"q"};
        case GameLocale::German: return {"j", "k", "q", "x", "z", "ä", "ü", "ö"};
        case GameLocale::French: return {"j", "k", "q", "w", "x", "y", "z"};
        default: return {};
    }
}

// Draws the letters of one reel after the other, if possible without repeating a letter on the same reel.
class ReelLetterGenerator {
public:
    ReelLetterGenerator(GameLocale locale, const Veruvov::GeneratorConfiguration& settings, IRandom& random)
        : _locale(locale),
          _random(random),
          _rareLettersLeft(RareLettersOf(locale)),
          _rareLetters(_rareLettersLeft),
          _generator(locale, settings.LetterWeights, settings.MinVowelsRatioPercent,
              settings.MaxVowelsRatioPercent, settings.DefaultSameLetterLimit) {}

    // Vowels and excluded letters are counted afresh for each reel, but _letterCounts runs on over
    // all reels of this generator.
    std::vector<Ref<LetterWeightData>> NextReel(int length) {
        std::vector<Ref<LetterWeightData>> reel;
        std::vector<Text> excludedLetters;
        int vowelCount = 0;
        for (int i = 0; i < length; ++i) {
            auto letter = reel.emplace_back(NextLetter(i - vowelCount, vowelCount, excludedLetters));
            excludedLetters.push_back(letter->Letter);
            vowelCount += CharacterMappings::IsVowel(_locale, letter->Letter);
            ++_letterCounts[letter->Letter];
        }
        return reel;
    }

private:
    Ref<LetterWeightData> NextLetter(
        int consonantCount, int vowelCount, std::span<const Text> excludedLetters) {
        static constexpr int MaxDraws = 10'000;
        // A rare letter that is already used up is thrown away and drawn again. The limit turns a
        // possible endless loop into an exception, for example if the weights offer nothing but
        // used rare letters.
        for (int draws = 0; draws < MaxDraws; ++draws) {
            auto letter =
                _generator.NextLetter(consonantCount, vowelCount, _letterCounts, excludedLetters, _random);
            const std::string lower = ToLower(letter->Letter);
            if (!std::ranges::count(_rareLetters, lower)) return letter;
            // Each rare letter can be used once.
            const bool isUnused = std::erase(_rareLettersLeft, lower) > 0;
            if (isUnused) return letter;
        }
        throw InvalidOperation("The reels have only rare letters left, and those are used up");
    }

    GameLocale _locale;
    IRandom& _random;
    // _rareLettersLeft must be declared before _rareLetters, because members are initialised in
    // this order and the second is copied from the first. The first shrinks as letters are drawn,
    // and the second stays complete.
    std::vector<std::string_view> _rareLettersLeft, _rareLetters;
    BalancedLetterGenerator _generator;
    OrderedMap<Text, int> _letterCounts;
};

// A rack needs at least one vowel and one consonant. This cheap test comes first and spares the
// scan for racks that fail it.
static bool IsPlayableRack(const RaradidReels& reels, const Ref<Dawg>& dawg) {
    int vowelCount = 0;
    for (int i = 0; i < reels.SelectableTilesCount(); ++i) {
        vowelCount += CharacterMappings::IsVowel(dawg->Locale(), reels.GetSelectableTileByIndex(i)->Letter);
    }
    return vowelCount > 0 && vowelCount < reels.SelectableTilesCount() && !ScanRack(reels, dawg).empty();
}

Ref<RaradidReelCollection> GenerateReels(GameLocale locale, const BoardConfiguration& board,
    const Veruvov::GeneratorConfiguration& settings, const Ref<Dawg>& dawg, IRandom& random) {
    static constexpr int VisibleTiles = 3;  // on each reel
    if (board.ReelLength < VisibleTiles) {
        throw InvalidArgument(Concat("A reel shows three tiles, but has ", board.ReelLength));
    }
    auto collection = Make<RaradidReelCollection>();
    ReelLetterGenerator letterGenerator(locale, settings, random);
    int wordPremiumCount = 0;
    for (int i = 0; i < board.ReelCount; ++i) {
        auto reel = collection->Reels.emplace_back(Make<RaradidReel>());
        int premiumCount = 0;
        for (auto& letter : letterGenerator.NextReel(board.ReelLength)) {
            auto tile = reel->Tiles.emplace_back(Make<PremiumTile>());
            tile->Letter = letter->Letter;
            tile->Score = letter->Score;
            const double randomNumber = random.NextDouble();
            // The premium limit counts per reel, while the limit for word premiums counts over all
            // reels. With an occurrence of 0.2, a number of 0.15 gives a premium and 0.5 gives
            // none.
            if (premiumCount >= settings.MaxPremiumTiles || randomNumber > settings.PremiumOccurrence) {
                continue;
            }
            tile->Type = PickPremiumType(
                settings.PremiumWeights, wordPremiumCount < settings.MaxWordPremiumTiles, random);
            wordPremiumCount += IsWordPremium(tile->Type);
            ++premiumCount;
        }
    }

    // Shares the collection, so the turns below change the reels that are returned.
    RaradidReels reels(collection);
    static constexpr int MaxAttempts = 10;  // to find a rack with a word
    // The rack is checked before each turn, so a playable first rack isn't turned at all. After
    // the tenth turn the loop ends, whatever the rack shows. With a length of 5, attempts 1 to 4
    // bring up the other four rows, and from attempt 5 on the odd reels turn back.
    for (int attempt = 1; attempt <= MaxAttempts && !IsPlayableRack(reels, dawg); ++attempt) {
        // Once every row of letters has been in front, every other reel turns back, so that new letters meet.
        const bool allTurnForward = attempt < board.ReelLength;
        for (int reel = 0; reel < board.ReelCount; ++reel) {
            reels.TurnReel(reel, allTurnForward || reel % 2 == 0);
        }
    }
    // The override comes after the turns, so that it ends up on the front tiles. Entries beyond
    // the number of reels are ignored.
    for (int i = 0; i < std::min(board.ReelCount, int(board.FirstRackOverride.size())); ++i) {
        auto tile = reels.GetSelectableTileByIndex(i);
        *tile = *board.FirstRackOverride[size_t(i)];
        // The override's own score is replaced by the one from the letter weights, or by 1 if the
        // letter has no weight.
        auto letterWeight = std::ranges::find(
            settings.LetterWeights, tile->Letter, [](auto& letter) { return letter->Letter; });
        tile->Score = letterWeight == settings.LetterWeights.end() ? 1 : (*letterWeight)->Score;
    }
    return collection;
}

// ---- The game ----

void RaradidGameModule::DealTiles(RaradidPlayerStateDataParcel& player) {
    player.Reels = GenerateReels(
        Header->Locale, *Data->BoardSettings, *Data->GeneratorSettings, Dictionary->Dawg(), *Random);
}

// Nothing is cached, so each call, also one through HasSolutions, scans the rack again.
ReelWords RaradidGameModule::FindWords() const {
    const RaradidReels reels(PlayerState()->Reels);
    return FindReelWords(reels, Dictionary->Dawg(), PlayerState()->SubmittedWords,
        [&](auto selection) { return ScoreOf(reels, selection); });
}

void RaradidBoostModule::ApplyBoost(
    const Ref<BoostUsageAction>& boost, RaradidPlayerStateDataParcel& player) {
    // The wrapper works on the player's own reels, so nothing has to be written back. A boost of
    // another kind leaves them as they are.
    RaradidReels reels(player.Reels);
    if (boost.Is<RaradidRespinBoostAction>()) reels.TurnAll();
    if (boost.Is<RaradidUpgradeBoostAction>()) {
        UpgradeTiles(reels, Boosts->UpgradeSpawnPremiumCount, Data->GeneratorSettings->PremiumWeights,
            Data->GeneratorSettings->MaxWordPremiumTiles, *Random);
    }
}

}
