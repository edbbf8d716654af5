/*
 * Checks the statistics events and the converted plays against small games built by hand. The
 * fixture sets up two players, 11 and 22, who are entered both in the game and in its rules
 * parcel. Play adds a play of one word to that parcel, and StatsOf then runs the event on the
 * game, so a play is judged together with those added before it in the same test.
 */
#include "rules/play/classic_stats.h"

#include <gmock/gmock.h>

#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/board/board_design.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"

using namespace Lexaro;

namespace {

struct ClassicStats : testing::Test {
    ClassicStats() {
        auto header = Make<GameHeaderDataParcel>();
        header->Locale = GameLocale::English_US;
        // The first four squares all double the word, which is why "quiz" is expected to count
        // four of them.
        rules->BoardLayout = ReadBoardDesign("* D D D d . . .");
        game.Data = {header, rules};
        // Both lists get the players in the same order, because LexaroGameEndEvent pairs them by
        // seat.
        for (int user : {11, 22}) {
            game.Players.push_back(Make<PlayerStateBase>());
            game.Players.back()->UserId = user;
            rules->Players.push_back(Make<LexaroPlayerStateDataParcel>());
            rules->Players.back()->UserId = user;
        }
    }
    // Adds a play of one word, which lies on the first squares of the board.
    PlayTilesAction& Play(int user, std::string_view letters, int score, bool isBingo = false) {
        auto play = Make<PlayTilesAction>();
        play->UserId = user;
        play->Id = Concat(rules->Actions.size());
        // Consecutive plays are 1.6 hours apart. That tells cutting off, which gives 1, from
        // rounding, which would give 2.
        play->TurnDate = DateTime(2024, 1, 1).AddHours(1.6 * double(rules->Actions.size()));
        auto word = play->WordsPlayed.emplace_back(Make<PlayedWord>());
        word->Score = score;
        word->IsBingoWord = isBingo;
        for (char letter : letters) {
            auto tile = play->Tiles.emplace_back(Make<TransferTile>());
            // Numbers the letters from 1, so 'a' is 1 and 'q' is 17.
            tile->Flags = uint8_t(letter - 'a' + 1);
            tile->BoardIndex = uint16_t(play->Tiles.size() - 1);
            word->Tiles.push_back(tile);
            word->SquareFlags.push_back(rules->BoardLayout->Squares[*tile->BoardIndex].Flags());
        }
        // The event looks for earlier turns in this list. The list also keeps the play alive, so
        // the returned reference stays valid.
        rules->Actions.push_back(play);
        return *play;
    }
    // What the play adds to the player's statistics.
    auto StatsOf(const PlayTilesAction& play) { return LexaroGameTurnTakenEvent(game, play).StatUpdates; }

    GameDetailDto game;
    Ref<ClassicLexaroDataParcel> rules = Make<ClassicLexaroDataParcel>();
};

}

TEST_F(ClassicStats, ATurnCountsItsWordsLettersAndSquares) {
    // Only this play exists when its statistics are taken, so there is no previous turn and the
    // last two checks find no key. The tough letters are q and z.
    auto first = StatsOf(Play(11, "quiz", 50, /*isBingo=*/true));
    const std::pair<const char*, int> expected[] = {
        {"PremiumTiles.WordMultiplier.2", 4},
        {"PremiumTiles.TwoWordMultipliersOneTurn.2", 1},
        {"PremiumTiles.TotalPlayed", 4},
        {"Letters.ToughCount", 2},
        {"Words.Length.4", 1},
        {"Words.Length.5", 0},
        {"Words.ScoreBuckets.Fifty", 1},
        {"Words.ScoreBuckets.SeventyFive", 0},
        {"Words.FirstTurnBingos", 1},
    };
    for (auto [name, count] : expected) EXPECT_EQ(first.At(name), count) << name;
    EXPECT_FALSE(first.Contains("Words.BingosAfterBingo"));
    EXPECT_FALSE(first.Contains("TotalTurnDelay"));

    auto second = StatsOf(Play(22, "ab", 9, /*isBingo=*/true));
    // The bingo before this one was the other player's, which counts as well.
    EXPECT_EQ(second.At("Words.BingosAfterBingo"), 1);
    EXPECT_EQ(second.At("TotalTurnDelay"), 1);

    auto third = StatsOf(Play(11, "ab", 9, /*isBingo=*/true));
    EXPECT_FALSE(third.Contains("Words.FirstTurnBingos"));
}

TEST_F(ClassicStats, AGameCountsCloseWinsAndRematches) {
    game.Status = GameStatus::Won;
    game.WinningPlayerId = 11;
    game.Players[0]->Score = 110;
    game.Players[1]->Score = 100;
    // Without the rack points the scores are 110 - 12 = 98 and 100 + 12 = 112, which reverses the
    // order of the players.
    rules->Players[0].As<LexaroPlayerStateDataParcel>()->RackTilesOffset = 12;
    rules->Players[1].As<LexaroPlayerStateDataParcel>()->RackTilesOffset = -12;

    using Stats = OrderedMap<Text, int>;
    EXPECT_EQ(LexaroGameEndEvent(game, 11).StatUpdates,
        (Stats{{"Game.CloseRackBonusWin", 1}, {"TotalScore", 12}, {"RematchesAvailable", 1}}));
    // Without the tiles left on the racks, the second player would have won.
    EXPECT_EQ(LexaroGameEndEvent(game, 22).StatUpdates,
        (Stats{{"Game.CloseRackBonusLoss", 1}, {"RematchesAvailable", 1}}));

    game.Players[1]->UserId = -2;  // a computer opponent
    // Only one real user is left, so the event stops before it adds anything, even though the game
    // is won.
    EXPECT_EQ(LexaroGameEndEvent(game, 11).StatUpdates, Stats());

    Play(11, "ab", 9);
    EXPECT_EQ(LexaroDotComGameEndEvent(game, 11).StatUpdates,
        (Stats{{"Words.PlayedCount", 1}, {"Words.TotalScore", 9}}));
}

TEST_F(ClassicStats, APlayIsStoredLetterByLetter) {
    auto& play = Play(11, "qde", 50);
    play.Tiles.pop_back();  // the last letter was on the board already

    auto statPlay = ToStatWordPlay(play, GameLocale::English_US);
    auto& letters = statPlay->PlayedWords.at(0)->Letters;
    ASSERT_EQ(letters.size(), 3u);
    EXPECT_EQ(letters[0]->Letter, "q");
    EXPECT_EQ(letters[0]->Score, 10);
    EXPECT_EQ(letters[0]->Modifier, TileModifier::DOUBLE_WORD);  // the start square doubles the word
    EXPECT_EQ(letters[1]->LetterSource, StatWordLetterSource::PLAYED);
    // The word still contains this tile, but no tile of the play has its board position any more.
    EXPECT_EQ(letters[2]->LetterSource, StatWordLetterSource::REUSED);

    for (auto [locale, letter] : {std::pair{GameLocale::English_US, "I"}, {GameLocale::Turkish, "İ"}}) {
        // A letter's id is looked up per language, so the tile is changed to the "i" of the
        // language being tested.
        play.WordsPlayed[0]->Tiles[0]->Flags = CharacterMappings::LetterId(locale, "i").value();
        EXPECT_EQ(ToStatWordPlay(play, locale)->PlayedWords[0]->Letters[0]->Letter, letter);
    }
}
