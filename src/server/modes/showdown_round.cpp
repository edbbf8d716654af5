#include "server/modes/showdown_round.h"

#include "modes/api/records/showdown.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/showdown_dealer.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/auto_refill_bag.h"
#include "rules/play/game_progress_manager.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"
#include "server/games/opponents.h"

namespace Lexaro::Server {

using ShowdownScoreCalculator::CalculateScore;

// ---- Computer players ----

namespace {

// The rack of a computer player.
class ComputerRack {
public:
    ComputerRack(const ShowdownDataParcel& round, IRandom& random) : _round(round), _random(random) {}

    // Lays a word and returns its score. If there is none, this discards the rack and returns 0.
    int PlayWord(const Skill& skill) {
        FillRack();
        auto words = FindWords();
        if (words.empty()) {
            _letters.clear();
            _scores.clear();
            return 0;
        }
        const double percentile =
            std::clamp(skill.Choice + 0.4 * (_random.NextDouble() - 0.6), 0.0, MaxPercentile);
        auto& word = words[size_t(percentile * double(words.size() - 1))];
        std::ranges::sort(word.tiles, std::greater());
        for (size_t tile : word.tiles) {
            _letters.erase(_letters.begin() + ptrdiff_t(tile));
            _scores.erase(_scores.begin() + ptrdiff_t(tile));
        }
        return word.score;
    }

private:
    static constexpr double MaxPercentile = 0.87;  // people don't find the best words in a few seconds

    struct Word {
        std::vector<size_t> tiles;
        int score = 0;
    };

    void FillRack() {
        const size_t missing = size_t(_round.Round->Level->RackSize) - _letters.size();
        const size_t firstNew = _letters.size();
        const auto drawn =
            DrawFromRefillingBag(*_round.TileBag, *_round.RiggedRack, missing, _letters, _random).value();
        for (auto& tile : drawn) {
            _letters.push_back(tile.Letter);
            _scores.push_back(CharacterMappings::GetScoreForLetter(_round.Locale, tile.Letter));
        }
        // One of the new tiles is special.
        const size_t special = firstNew + size_t(_random.Next(int(missing)));
        _scores[special] = SpecialTilesConfig(_round.SpecialTiles).PickKind(_random).Score;
    }

    // Which tiles spell a word with these letters, and its score. Nothing if the rack lacks one of them.
    std::optional<Word> SpellWord(std::span<const uint8_t> letters) const {
        Word word;
        std::vector<int> scores;
        for (uint8_t letter : letters) {
            const std::string_view wanted = CharacterMappings::CharacterMap(_round.Locale)[letter];
            size_t tile = 0;
            while (tile < _letters.size() &&
                (_letters[tile] != wanted || std::ranges::count(word.tiles, tile))) {
                ++tile;
            }
            if (tile == _letters.size()) return std::nullopt;
            word.tiles.push_back(tile);
            scores.push_back(_scores[tile]);
        }
        word.score = CalculateScore(scores, _round.Round->Level->PremiumSquares);
        return word;
    }

    // All words that the rack can lay and that people know. The lowest score comes first.
    std::vector<Word> FindWords() const {
        const DawgBoardScanner scanner(DictionaryManager::ForLocale(_round.Locale, DawgType::Common)->Dawg());
        std::vector<Word> words;
        std::set<Text> seenWords;
        for (auto& move : scanner.ScanRack(BotMoveHelper::CreateRack(_round.Locale, _letters))) {
            const auto letters = CharacterMappings::ToLetterIds(_round.Locale, move.word).value();
            if (letters.size() < 2 || std::ssize(letters) > _round.Round->Level->WordSize) continue;
            if (!seenWords.insert(move.word).second) continue;
            if (auto word = SpellWord(letters)) words.push_back(*word);
        }
        std::ranges::stable_sort(words, {}, &Word::score);
        return words;
    }

    const ShowdownDataParcel& _round;
    IRandom& _random;
    std::vector<Text> _letters;
    std::vector<int> _scores;
};

}

ShowdownResult PlayShowdownRound(const ShowdownDataParcel& round, const Skill& skill, double seconds,
    bool stopsAtTarget, IRandom& random) {
    static constexpr double SlowestWord = 10.5, QuickestWord = 5;  // seconds, on average
    ComputerRack rack(round, random);
    ShowdownResult result;
    for (double time = 0;;) {
        time += std::lerp(SlowestWord, QuickestWord, skill.Choice) * (0.6 + 0.8 * random.NextDouble());
        if (time > seconds) return result;
        const int word = rack.PlayWord(skill);
        result.Score += word;
        result.BestWord = std::max(result.BestWord, word);
        if (stopsAtTarget && result.Score >= round.Round->Level->TargetScore) {
            result.TargetReachedAfter = time;
            return result;
        }
    }
}

// ---- People ----

static void Require(bool condition) {
    if (!condition) throw CommonException(Errors::Turns::InvalidStateTransition);
}

// Whether the action names the boost's own listing, or none. Uses without a listing are free, and the rules
// count them.
static bool HasValidListing(const BoostUsageAction& use) {
    const auto own = BoostActionFactory::FromBoostType(use.BoostType());
    return use.BoostListing.Empty() ||
        (use.BoostListing == own->BoostListing && use.BoostStorefrontContext == own->BoostStorefrontContext);
}

// The highest score of tiles that lie in the slots, if `specialTiles` of them are special and worth
// `specialScore` each. `scores` has what their letters are worth.
static int HighestScore(
    const ShowdownLevelDto& level, std::vector<int> scores, int specialTiles, int specialScore) {
    for (; specialTiles > 0; --specialTiles) {
        auto bestScores = scores;
        for (size_t i = 0; i < scores.size(); ++i) {
            auto gilded = scores;
            gilded[i] = specialScore;
            if (CalculateScore(gilded, level.PremiumSquares) >
                CalculateScore(bestScores, level.PremiumSquares)) {
                bestScores = gilded;
            }
        }
        scores = bestScores;
    }
    return CalculateScore(scores, level.PremiumSquares);
}

namespace {

// A person's rack, dealt again as on the player's device. The server knows its letters and the scores of its
// special tiles, but not which letters are special. That depends on how the player had arranged the tiles.
class DealtRack {
public:
    DealtRack(const ShowdownModule& rules, const GameDetailDto& game)
        : _dealer(rules, GetParcelOrFail<GameHeaderDataParcel>(game.Data)->RandomSeed,
              SpecialTilesConfig(GetParcelOrFail<ShowdownDataParcel>(game.Data)->SpecialTiles)) {
        RefillRack();
    }

    // Whether the player can lay the word with this score. If so, removes its tiles and refills the rack.
    bool TryRemoveWord(const ShowdownDataParcel& round, const WordSubmissionResult& word) {
        std::string spelledWord;
        std::vector<int> scores;
        for (auto& tile : word.Tiles) {
            const auto tileInRack = tile ? std::ranges::find(_letters, tile->Letter) : _letters.end();
            if (tileInRack == _letters.end()) return false;
            spelledWord += tileInRack->View();
            scores.push_back(CharacterMappings::GetScoreForLetter(round.Locale, *tileInRack));
            _letters.erase(tileInRack);
        }
        const bool isPossible = !spelledWord.empty() && word.Word == spelledWord &&
            TryUseSpecialTiles(*round.Round->Level, scores, word.Score);
        if (isPossible) RefillRack();
        return isPossible;
    }
    void ApplyBoost(BoostType type) {
        if (type == BoostType::ShowdownVortex) {
            _letters.clear();
            AddTiles(_dealer.ReplaceRack());
        }
        if (type != BoostType::ShowdownGilder) return;
        // The client has drawn one random number here. Its range doesn't change the draws that follow.
        _dealer.ChooseGoldenTile(1);
        _specialScores.insert(_dealer.SpecialTiles.GoldTile().Score);
    }

private:
    // Whether the word can have this score. Uses up as few special tiles as that takes, and those with the
    // lowest scores. So an honest player never has better special tiles than the server assumes.
    bool TryUseSpecialTiles(const ShowdownLevelDto& level, const std::vector<int>& scores, int score) {
        const int bestSpecial = _specialScores.empty() ? 0 : *_specialScores.rbegin();
        for (int usedSpecials = 0;
            usedSpecials <= std::ssize(_specialScores) && std::ssize(scores) <= level.WordSize;
            ++usedSpecials) {
            if (HighestScore(level, scores, usedSpecials, bestSpecial) < score) continue;
            _specialScores.erase(_specialScores.begin(), std::next(_specialScores.begin(), usedSpecials));
            return score > 0;
        }
        return false;
    }
    void RefillRack() {
        const auto deal = _dealer.RefillRack(_letters);
        for (auto& tile : deal.AddedTiles) {
            // If the whole rack is replaced, the special tiles keep their scores and get other letters.
            if (tile.Status != ShowdownPremiumTileStatus::NORMAL) _specialScores.insert(tile.Score);
        }
        if (!deal.ReplacementRack.empty()) _letters.clear();
        AddTiles(deal.ReplacementRack.empty() ? deal.AddedTiles : deal.ReplacementRack);
    }
    void AddTiles(const std::vector<ShowdownTile>& tiles) {
        for (auto& tile : tiles) _letters.push_back(tile.Letter);
    }

    ShowdownDealer _dealer;
    std::vector<Text> _letters;
    std::multiset<int> _specialScores;
};

}

ShowdownResult ApplyShowdownRound(
    const Ref<GameDetailDto>& game, std::span<const Ref<ActionBase>> actions, bool trustsTotal) {
    static constexpr double ClockToleranceSeconds = 3;  // by which the client's clock may differ
    static constexpr double MinSecondsPerWord = 0.4;  // the client takes at least as long to count a word
    auto round = GetParcelOrFail<ShowdownDataParcel>(game->Data);
    auto& cooldowns = GetParcelOrFail<ShowdownBoostsDataParcel>(game->Data)->BoostCooldowns;
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(round->Locale));
    auto gameOver = actions.empty() ? nullptr : actions.back().As<ShowdownGameOverAction>();
    Require(gameOver && gameOver->BonusScore == 0 && gameOver->UserId == game->CurrentPlayerId);

    const DateTime latestDate = std::min(*game->Expires, Now()).AddSeconds(ClockToleranceSeconds);
    const DateTime earliestDate = game->StartDate.AddSeconds(-ClockToleranceSeconds);
    // How early a word or a boost can come follows from the number of those before it, not from the date of
    // the last one, because the client's clock may stand still for a moment.
    DateTime nextWordDate = earliestDate;
    std::map<BoostType, int> useCounts;
    DealtRack rack(manager.Module<ShowdownModule>(), *game);
    ShowdownResult result;
    for (auto& action : actions.first(actions.size() - 1)) {
        Require(action && action->UserId == game->CurrentPlayerId && action->TurnDate <= latestDate);
        if (auto use = action.As<BoostUsageAction>()) {
            const BoostType type = use->BoostType();
            const int earlierUses = useCounts[type]++;
            Require(cooldowns.Find(type) && HasValidListing(*use) &&
                use->TurnDate >= earliestDate.AddSeconds(earlierUses * cooldowns.Get(type)));
            rack.ApplyBoost(type);
        } else {
            auto submit = action.As<WordSubmitAction>();
            Require(submit && submit->PlayedWord && submit->TurnDate >= nextWordDate);
            auto& word = *submit->PlayedWord;
            Require(
                manager.Module<ShowdownModule>().IsWordValid(word.Word) && rack.TryRemoveWord(*round, word));
            nextWordDate = nextWordDate.AddSeconds(MinSecondsPerWord);
            result.Score += word.Score;
            result.BestWord = std::max(result.BestWord, word.Score);
        }
        Require(manager.ProcessAction(action));
    }
    if (trustsTotal) result = {gameOver->RoundScore, gameOver->WordHighScore};
    Require(gameOver->RoundScore == result.Score && gameOver->WordHighScore == result.BestWord);
    Require(manager.ProcessAction(gameOver));
    return result;
}

}
