/*
 * Turns plays and ended games into named statistics, and plays into records of their words. Each
 * event constructor fills StatUpdates from the game or submission it is given, and the small Count
 * functions add their share to the same map. Some keys are set to 0 even if nothing was counted,
 * while others, such as those for bingo streaks, are there only when they apply. Board plays read
 * their squares from the game's layout, but puzzle tiles carry their own score and premium type.
 * The converters at the end build separate objects and don't touch the statistics.
 */
#include "rules/play/classic_stats.h"

#include "base/culture.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/records/board.h"
#include "rules/board/mode_rules.h"
#include "rules/board/tile.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

using Stats = OrderedMap<Text, int>;

// Letters with at least this score count as tough in the statistics.
static constexpr int MinToughScore = 8;
// "Words.Length.6" counts words of six letters or more.
static constexpr size_t MinCountedLength = 2, MaxCountedLength = 15;

// A blank is worth nothing, whatever letter it stands for, so it never counts as tough. For other
// tiles, the flags are the index into the language's score table.
static int ScoreOf(const TransferTile& tile, GameLocale locale) {
    return Tile::IsBlankTile(tile.Flags) ? 0 : CharacterMappings::CharacterScoreMap(locale)[tile.Flags];
}

static bool HasBingo(const PlayTilesAction& play) {
    return std::ranges::any_of(play.WordsPlayed, [](auto& word) { return word->IsBingoWord; });
}

// One player against the computer makes a count of 1, so the result is false.
static bool HasOpponents(const GameDetailDto& game) {
    return std::ranges::count_if(game.Players,
               [](auto& player) { return Constants::UserConstants::IsRealUser(player->UserId); }) > 1;
}

// Expects `turns` in order of play. The search from the start finds the player's own first turn,
// while the search from the end finds the last earlier turn of any player.
static void CountBingos(
    Stats& stats, const std::vector<Ref<CompleteTurnActionBase>>& turns, const PlayTilesAction& play) {
    if (!HasBingo(play)) return;
    auto first = std::ranges::find(turns, play.UserId, [](auto& turn) { return turn->UserId; });
    if (first != turns.end() && (*first)->Id == play.Id) stats.Set("Words.FirstTurnBingos", 1);
    auto previousTurn = std::find_if(
        turns.rbegin(), turns.rend(), [&](auto& turn) { return turn->TurnDate < play.TurnDate; });
    // A previous turn that played no tiles becomes null here, so it ends the streak.
    auto previousPlay = previousTurn == turns.rend() ? nullptr : previousTurn->As<PlayTilesAction>();
    if (previousPlay && HasBingo(*previousPlay)) stats.Set("Words.BingosAfterBingo", 1);
}

static void CountPremium(Stats& stats, bool isLetter, int multiplier) {
    int count =
        ++stats[Concat("PremiumTiles.", isLetter ? "TileMultiplier." : "WordMultiplier.", multiplier)];
    // Reached at the second square with this multiplier; further squares leave the key at 1. Three
    // double letter squares give TileMultiplier.2 = 3, TwoTileMultipliersOneTurn.2 = 1 and a total
    // of 3.
    if (count == 2) {
        stats.Set(Concat("PremiumTiles.",
                      isLetter ? "TwoTileMultipliersOneTurn." : "TwoWordMultipliersOneTurn.", multiplier),
            1);
    }
    ++stats["PremiumTiles.TotalPlayed"];
}

static void CountScore(Stats& stats, int score) {
    static constexpr std::pair<int, const char*> buckets[] = {{25, "TwentyFive"}, {30, "Thirty"},
        {40, "Forty"}, {50, "Fifty"}, {75, "SeventyFive"}, {100, "Hundred"}};
    // The buckets overlap: a score of 50 sets TwentyFive, Thirty, Forty and Fifty to 1, and
    // SeventyFive and Hundred to 0.
    for (auto [from, name] : buckets) stats.Set(Concat("Words.ScoreBuckets.", name), score >= from);
}

static void CountTiles(
    Stats& stats, const ClassicLexaroDataParcel& classic, const PlayTilesAction& play, GameLocale locale) {
    for (auto& tile : play.Tiles) {
        if (!tile->BoardIndex) continue;
        if (ScoreOf(*tile, locale) >= MinToughScore) ++stats["Letters.ToughCount"];
        auto& square = classic.BoardLayout->Squares.at(*tile->BoardIndex);
        if (square.IsPremium()) {
            // A premium square that doesn't multiply the letter is taken to multiply the word.
            const bool isLetter = square.TileMultiplier > 1;
            CountPremium(stats, isLetter, isLetter ? square.TileMultiplier : square.WordMultiplier);
        }
    }
}

static void CountWords(Stats& stats, const PlayTilesAction& play) {
    stats.Set("TilesPlaced", int(play.Tiles.size()));
    stats.Set("BingoWordsPlayed",
        int(std::ranges::count_if(play.WordsPlayed, [](auto& word) { return word->IsBingoWord; })));
    // Each word is counted at every length up to its own. Words of 4 and 2 letters give 2 for
    // length 2, 1 for lengths 3 and 4, and 0 from length 5 on.
    for (size_t length = MinCountedLength; length <= MaxCountedLength; ++length) {
        auto isLongEnough = [&](auto& word) { return word->Tiles.size() >= length; };
        stats.Set(
            Concat("Words.Length.", length), int(std::ranges::count_if(play.WordsPlayed, isLongEnough)));
    }
    CountScore(stats, play.Score());
}

LexaroGameTurnTakenEvent::LexaroGameTurnTakenEvent(const GameDetailDto& game, const PlayTilesAction& play) {
    UserId = play.UserId;
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    // Without both parcels, the event names the player but updates nothing.
    if (!classic || !header) return;
    std::vector<Ref<CompleteTurnActionBase>> turns;
    for (auto& action : classic->Actions) {
        // Actions that don't complete a turn are left out, so they neither break a bingo streak
        // nor shorten the delay.
        if (auto turn = action.As<CompleteTurnActionBase>()) turns.push_back(turn);
    }

    StatUpdates = {{"PremiumTiles.TotalPlayed", 0}, {"Letters.ToughCount", 0}, {"Words.PlayedCount", 0}};
    CountBingos(StatUpdates, turns, play);
    CountTiles(StatUpdates, *classic, play, header->Locale);
    CountWords(StatUpdates, play);
    if (ModeRules::CountsWords(game.GameMode)) {
        // Adds 1 for the play, however many words it formed.
        StatUpdates.Set("Words.PlayedCount", 1);
        StatUpdates.Set("Words.TotalScore", play.Score());
    }
    if (!HasOpponents(game)) return;
    // The play itself is in the list and meets the date condition, so it has to be excluded by its
    // id.
    auto previousTurn = std::find_if(turns.rbegin(), turns.rend(),
        [&](auto& turn) { return turn->TurnDate <= play.TurnDate && turn->Id != play.Id; });
    if (previousTurn != turns.rend()) {
        // Parts of an hour are cut off: 1.6 hours are stored as 1.
        StatUpdates.Set("TotalTurnDelay", int((play.TurnDate - (*previousTurn)->TurnDate).TotalHours()));
    }
}

WordPuzzleGameTurnTakenEvent::WordPuzzleGameTurnTakenEvent(const WordSubmitAction& submit) {
    using enum PremiumTileType;
    UserId = submit.UserId;
    if (!submit.PlayedWord) return;
    auto& tiles = submit.PlayedWord->Tiles;
    StatUpdates = {{"PremiumTiles.TotalPlayed", 0}, {"Letters.ToughCount", 0}, {"Words.PlayedCount", 1}};
    for (auto& tile : tiles) {
        if (tile->Score >= MinToughScore) ++StatUpdates["Letters.ToughCount"];
        const bool isPremium = tile->Type != NONE && tile->Type != DISABLED;
        if (!isPremium) continue;
        const bool isLetter = tile->Type == DOUBLE_LETTER || tile->Type == TRIPLE_LETTER;
        const bool isDouble = tile->Type == DOUBLE_LETTER || tile->Type == DOUBLE_WORD;
        // Premium types other than the two doubles count as a multiplier of 3.
        CountPremium(StatUpdates, isLetter, isDouble ? 2 : 3);
    }
    StatUpdates.Set("TilesPlaced", int(tiles.size()));
    for (size_t length = MinCountedLength; length <= MaxCountedLength; ++length) {
        StatUpdates.Set(Concat("Words.Length.", length), tiles.size() >= length);
    }
    CountScore(StatUpdates, submit.Score());
    StatUpdates.Set("Words.TotalScore", submit.Score());
}

LexaroGameEndEvent::LexaroGameEndEvent(const GameDetailDto& game, int userId) {
    UserId = userId;
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    if (!classic || !HasOpponents(game)) return;
    if (game.Status == GameStatus::Rejected) StatUpdates.Set("RejectGamesCount", 1);
    if (game.Status == GameStatus::Won) {
        const bool hasWon = game.WinningPlayerId == userId;
        // The points won or lost by the tiles that were left on the racks, and the scores without them.
        int ownRackPoints = 0;
        int ownScore = 0;
        int bestOtherScore = std::numeric_limits<int>::min();
        // Both lists must have the players in the same order, since the seat is what links a score
        // to its rack points.
        for (size_t seat = 0; seat < std::min(classic->Players.size(), game.Players.size()); ++seat) {
            auto player = classic->Players[seat].As<LexaroPlayerStateDataParcel>();
            // The final score already contains the offset. A player with 110 and an offset of 12
            // had 98 before it, and one with 100 and -12 had 112.
            const int score = game.Players[seat]->Score - player->RackTilesOffset;
            if (player->UserId == userId) {
                ownRackPoints = player->RackTilesOffset;
                ownScore = score;
            } else {
                bestOtherScore = std::max(bestOtherScore, score);
            }
        }
        // With those numbers, the winner was behind by 98 to 112 until the racks were settled.
        // Equal scores set neither key.
        if (hasWon && ownScore < bestOtherScore) StatUpdates.Set("Game.CloseRackBonusWin", 1);
        if (!hasWon && ownScore > bestOtherScore) StatUpdates.Set("Game.CloseRackBonusLoss", 1);
        if (ownRackPoints > 0) StatUpdates.Set("TotalScore", ownRackPoints);
    }
    // Doesn't depend on the status, so a rejected game gets it too, as long as there are
    // opponents.
    StatUpdates.Set("RematchesAvailable", 1);
}

LexaroDotComGameEndEvent::LexaroDotComGameEndEvent(const GameDetailDto& game, int userId) {
    UserId = userId;
    if (game.Status == GameStatus::Resigned) StatUpdates.Set("GamesCompleted", 1);
    // Set first so that both keys exist, with 0, for a player who played no tiles.
    StatUpdates.Set("Words.PlayedCount", 0);
    StatUpdates.Set("Words.TotalScore", 0);
    for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions) {
        if (action->UserId != userId || !action.Is<PlayTilesAction>()) continue;
        ++StatUpdates["Words.PlayedCount"];
        StatUpdates["Words.TotalScore"] += action->Score();
    }
}

// Screens turn the letter into upper case without knowing its language. That would go wrong with "i", which
// is "İ" in Turkish, so "i" is stored as the right capital.
static Text LetterToStore(std::string_view letter, GameLocale locale) {
    return letter == "i" ? Culture::Of(ToIsoString(locale)).ToUpper(letter) : std::string(letter);
}

Ref<StatWordPlay> ToStatWordPlay(const PlayTilesAction& play, GameLocale locale) {
    static constexpr uint8_t MultiplierBits =
        0x1E;  // the bits of a square's flags that say what it multiplies
    auto converted = Make<StatWordPlay>();
    for (auto& word : play.WordsPlayed) {
        auto& statWord = *converted->PlayedWords.emplace_back(Make<StatWord>());
        statWord.IsBingoWord = word->IsBingoWord;
        for (size_t i = 0; i < word->Tiles.size(); ++i) {
            auto& tile = *word->Tiles[i];
            auto& letter = *statWord.Letters.emplace_back(Make<StatWordLetter>());
            letter.Letter = LetterToStore(Tile::GetLetterForFlag(locale, tile.Flags).value(), locale);
            // SquareFlags runs parallel to the word's tiles, so it needs an entry for each of
            // them. The mask drops the flags that say nothing about multipliers. Tiles from
            // earlier turns get the modifier of their square as well.
            letter.Modifier = TileModifier(word->SquareFlags.at(i) & MultiplierBits);
            letter.Score = ScoreOf(tile, locale);
            // A word can run through tiles from earlier turns. A tile belongs to this play if one
            // of the play's own tiles has the same board position.
            bool isPlayed = std::ranges::any_of(
                play.Tiles, [&](auto& played) { return played->BoardIndex == tile.BoardIndex; });
            letter.LetterSource = isPlayed ? StatWordLetterSource::PLAYED : StatWordLetterSource::REUSED;
        }
    }
    return converted;
}

TileModifier ToTileModifier(PremiumTileType type) {
    switch (type) {
        case PremiumTileType::DOUBLE_LETTER: return TileModifier::DOUBLE_LETTER;
        case PremiumTileType::DOUBLE_WORD: return TileModifier::DOUBLE_WORD;
        case PremiumTileType::TRIPLE_LETTER: return TileModifier::TRIPLE_LETTER;
        case PremiumTileType::TRIPLE_WORD: return TileModifier::TRIPLE_WORD;
        default: return TileModifier::NONE;
    }
}

Ref<StatWord> ToStatWord(const WordSubmissionResult& word, GameLocale locale) {
    auto converted = Make<StatWord>();
    for (auto& tile : word.Tiles) {
        auto& letter = *converted->Letters.emplace_back(Make<StatWordLetter>());
        // A tile's letter can stand for several characters, so it is spelled out first. The score
        // is then looked up by that spelling, not taken from the tile.
        const std::string spelled = CharacterMappings::ConvertAllToMultiCharacters(locale, tile->Letter);
        letter.Letter = LetterToStore(spelled, locale);
        letter.Modifier = ToTileModifier(tile->Type);
        letter.Score = CharacterMappings::GetScoreForLetter(locale, spelled);
        letter.LetterSource = StatWordLetterSource::PLAYED;
    }
    return converted;
}

// The submission must have a PlayedWord, unlike in WordPuzzleGameTurnTakenEvent, which accepts one
// without.
Ref<StatWordPlay> ToStatWordPlay(const WordSubmitAction& submit, GameLocale locale) {
    auto converted = Make<StatWordPlay>();
    converted->PlayedWords = {ToStatWord(*submit.PlayedWord, locale)};
    return converted;
}

}
