/*
 * Tests the coach on three levels. The warning tests build a context by hand with ContextKeeping
 * and call FindWarnings directly, so no game runs. The EducationGameModule tests mostly play
 * through CoachedGame, whose `education` parcel is shared with the running game: a test sets
 * suggestions there, sends an action and reads the verdict back. The Coach tests arrange the board
 * and the rack and let SuggestMoves fill in that same parcel. A move that is played, unlike one
 * that is only assessed, uses up the suggestions and leave values, so NewTurn has to supply new
 * leaves.
 */
#include <gmock/gmock.h>

#include "base/strings.h"
#include "rules/modes/api/records/coaching_settings.h"
#include "rules/modes/coach.h"
#include "rules/modes/coaching.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using testing::ElementsAre;

// Makes one letter of each byte, so it suits only plain ASCII letters. A space becomes a tile of
// its own.
static std::vector<Text> EachLetter(std::string_view letters) {
    std::vector<Text> split;
    for (char letter : letters) split.push_back(std::string(1, letter));
    return split;
}

static Ref<EducationSuggestedMove> NewSuggestion(const char* key, int score, int equity) {
    auto suggestion = Make<EducationSuggestedMove>();
    suggestion->Key = key;
    suggestion->Move = Make<EducationMoveDto>();
    suggestion->Move->Word = "best";
    suggestion->Move->X = 3;
    suggestion->Move->Y = 7;
    suggestion->Move->Score = score;
    suggestion->Move->Equity = equity;
    return suggestion;
}

// ---- Warnings ----

// A coached move that lays "tea" in the second row of an empty board without premium squares. `leave` are the
// letters that stay on the rack.
static EducationMoveContext ContextKeeping(std::string_view leave) {
    RegisterRules();
    auto education = Make<EducationDataParcel>();
    education->MoveAssessor = Make<EducationMoveAssessor>();
    education->MoveAssessor->WarningsEnabled = EducationPostAssessmentWarnings::All;
    education->MoveAssessor->HighlightTilesInRack = true;
    auto layout = ClassicBoard();
    // With all premiums gone, a warning about a premium square can come only from one that the
    // test sets itself.
    for (auto& square : layout->Squares) square.TileMultiplier = square.WordMultiplier = 1;
    const WordSquares tea{.x = 6, .y = 1, .length = 3, .isVertical = false};
    return {education, layout, Make<BoardState>(*layout), GameLocale::English_US,
        EducationRack(GameLocale::English_US, EachLetter(leave)), Make<EducationMoveDto>(), tea, {20, 5, 1}};
}

// Adds a setting for warnings with this key.
template <class Configuration>
static Ref<Configuration> Configure(EducationMoveContext& context, const char* key) {
    // `setting` refers to the same object as the list, so the changes below reach the assessor. In
    // the same way the caller can still fill in the configuration that is returned.
    auto setting =
        context.Education->MoveAssessor->WarningsSettings.emplace_back(Make<EducationMoveWarningsSetting>());
    setting->Key = key;
    auto value = Make<Configuration>();
    setting->Value = value;
    return value;
}

static std::string WarningKeys(const EducationMoveContext& context) {
    std::vector<Text> keys;
    for (auto& warning : FindWarnings(context)) keys.push_back(warning->Key);
    return Join(keys, " ");
}

TEST(CoachingWarnings, ReportRackLettersThatAreHardToUse) {
    // The space doesn't count as a vowel: "rt " still lacks one. An empty rack gives no warning,
    // although it has neither vowels nor consonants. The setting for q is there in all cases, but
    // only "qe" triggers it, as "que" has the u it needs.
    const std::pair<const char*, const char*> cases[] = {
        {"eeer", "too-many-of-same-tile-in-rack-leave"},
        {"aei", "no-consonants-in-rack-leave"},
        {"ae ", ""},
        {"rt ", "no-vowels-in-rack-leave"},
        {"", ""},
        {"qe", "q-alone"},
        {"que", ""},
    };
    for (auto [leave, expected] : cases) {
        auto context = ContextKeeping(leave);
        auto configuration = Configure<ComplementaryTileRackLeaveEvaluationConfiguration>(
            context, "tile-without-complementary");
        auto partner = configuration->Complements.emplace_back(Make<ComplementaryTileWarning>());
        partner->Key = "q-alone";
        partner->Tile = "q";
        partner->Complementaries = {"u"};
        EXPECT_EQ(WarningKeys(context), expected) << leave;
    }

    // This context has no settings, so the default limit applies, and three equal letters exceed
    // it.
    auto context = ContextKeeping("eeer");
    auto warning = FindWarnings(context).at(0);
    EXPECT_EQ(warning->Parameters.Get("<tile_amount>"), "3");
    EXPECT_EQ(warning->Parameters.Get("<tile>"), "E");  // a capital, as on the tile
    EXPECT_EQ(warning->HighlightRackTiles.size(), 3u);

    auto configuration = Configure<TooManySameTileRackLeaveEvaluationConfiguration>(
        context, "too-many-of-same-tile-in-rack-leave");
    // The limit is inclusive: three e's are allowed if the maximum is 3.
    configuration->MaxAllowed = 3;
    EXPECT_EQ(WarningKeys(context), "");
}

TEST(CoachingWarnings, ReportEachHighlightedSquareOnce) {
    auto context = ContextKeeping("");
    // Index 7 is column 7 of the top row. The word covers columns 6 to 8 of the row below, so its
    // middle letter touches this square.
    context.Layout->Squares[7].WordMultiplier = 3;  // the square above the "e"
    EXPECT_EQ(WarningKeys(context), "move-exposes-vowel-to-premium move-exposes-triple-word-multiplier");

    // Both warnings are about square 7. Once squares are highlighted, only the more relevant one
    // is kept, which is the last, as FindWarnings sorts in ascending order.
    context.Education->MoveAssessor->HighlightSuggestionsInBoard = true;
    EXPECT_EQ(WarningKeys(context), "move-exposes-triple-word-multiplier");
    EXPECT_THAT(FindWarnings(context)[0]->HighlightBoardIndexes, ElementsAre(7));

    context.Education->MoveAssessor->WarningsEnabled = EducationPostAssessmentWarnings::BoardPlacement;
    EXPECT_EQ(WarningKeys(context), "");
}

TEST(CoachingWarnings, AnSIsWorthMoreWhereItExtendsWords) {
    using enum GameLocale;
    const std::pair<GameLocale, bool> cases[] = {
        {English_US, true},
        {German, true},
        {Italian, false},
        {Turkish, false},
    };
    for (auto [locale, isPrecious] : cases) {
        auto value = [&](const char* letter) {
            // The letter r is the yardstick: both letters are valued alone and with the same bag,
            // so only the letter itself makes the difference.
            return LeaveValue(locale, EachLetter(letter), /*tilesInBag=*/50);
        };
        EXPECT_EQ(value("s") > value("r"), isPrecious) << EnumName(locale);
    }
}

TEST(CoachingWarnings, SuggestMovesThatScoreNoLess) {
    // The suggestions score 16 and 20. A move of 16 is matched by both, one of 17 only by the
    // second. In the last case the s on the rack silences both, though only the first entry names
    // it.
    const std::tuple<const char*, int, const char*> cases[] = {
        {"ae ", 16, "first second"},
        {"ae ", 17, "second"},
        {"aes", 16, ""},
    };
    for (auto [leave, score, expected] : cases) {
        auto context = ContextKeeping(leave);
        context.Move->Score = score;
        context.Education->MoveAssessor->SuggestedMoves = {
            NewSuggestion("first", 16, 0), NewSuggestion("second", 20, 0)};
        auto configuration =
            Configure<SuggestedMovesAsWarningsAssessorConfiguration>(context, "suggested-moves-as-warnings");
        for (auto key : {"first", "second"}) {
            auto suggestion = configuration->SuggestedMoveConfiguration.emplace_back(
                Make<SuggestedMovesAsWarningsConfiguration>());
            suggestion->Key = key;
        }
        configuration->SuggestedMoveConfiguration[0]->WhenLeaveDoesNotContain = {"s"};
        EXPECT_EQ(WarningKeys(context), expected) << leave << score;
    }
}

// ---- In a game ----

struct CoachedGame : TestGame {
    static constexpr int ValueOfLeaves = 10;  // of each leave, so the equity of a move is its score plus 10

    CoachedGame() {
        education->MoveAssessor = Make<EducationMoveAssessor>();
        education->MoveAssessor->PlayerMoveEquityThreshold = 5;
        // The module works on the very parcel that the fixture holds, so tests can change it after
        // the start. NewTurn has to follow Start because it needs the players.
        Start({11, 22}, {"EducationGameModule"}, {education});
        NewTurn();
    }
    // Gives player 11 a new rack.
    void NewTurn() {
        Player(0).Rack = EachLetter("cateees");
        std::vector<std::pair<std::vector<Text>, int>> leaves;
        // Each possible leave gets a value, because judging a move throws if its leave is unknown.
        for (auto& leave : CalculatedRackLeaves::GetAllPossibleLeaves(Player(0).Rack)) {
            leaves.emplace_back(leave, ValueOfLeaves);
        }
        education->RackLeaves = Make<CalculatedRackLeaves>();
        education->RackLeaves->AddLeaves(Player(0).Rack, leaves);
    }
    Ref<AssessMoveAction> NewAssessment(AssessMoveKind kind, std::string_view letters = "", int userId = 11) {
        auto assessment = By(userId, Make<AssessMoveAction>());
        assessment->MoveKind = kind;
        // The tiles start at column 6 of row 7. Without letters the action has no tiles, as passes
        // and the test of an empty play need.
        if (!letters.empty()) assessment->Tiles = Word(letters, 6, 7)->Tiles;
        return assessment;
    }
    EducationMoveAssessmentForAction& Assess(AssessMoveKind kind, std::string_view letters = "") {
        manager->ProcessAction(NewAssessment(kind, letters));
        // Use the reference only until the next verdict, which puts a new object in place of this
        // one.
        return *education->LastAssessment;
    }

    Ref<EducationDataParcel> education = Make<EducationDataParcel>();
};

TEST(EducationGameModule, PraisesMovesThatAreNearlyTheBest) {
    CoachedGame game;
    auto& assessor = *game.education->MoveAssessor;
    assessor.SuggestedMoves = {NewSuggestion("big-word", 30, 0)};
    game.education->PraiseMessagesForAssessmentKeys = {{"turn-pass", "Well kept"}};
    game.education->MistakeMessagesForTileSwap = {{"common-word", "Play instead"}};

    const int score = game.Assess(AssessMoveKind::Play, "cat").AssessedMove->Score;
    EXPECT_TRUE(game.education->LastAssessment->IsPraise);
    EXPECT_GE(score, 5);
    EXPECT_EQ(game.education->LastAssessment->AssessedMove->Word, "cat");

    // The coach praises a move if its equity is less than 5 below the best one.
    const int equity = score + CoachedGame::ValueOfLeaves;
    assessor.SuggestedMoves[0]->Move->Equity = equity + 4;
    EXPECT_TRUE(game.Assess(AssessMoveKind::Play, "cat").IsPraise);

    assessor.SuggestedMoves[0]->Move->Equity = equity + 5;
    assessor.SuggestedMoves[0]->Message =
        "<move_score>, not <move_score_difference_with_attempted> more: <move_score>";
    auto& missed = game.Assess(AssessMoveKind::Play, "cat");
    EXPECT_FALSE(missed.IsPraise);
    // The message compares scores, 30 against that of "cat", although the verdict rests on
    // equities. Both occurrences of "<move_score>" are replaced.
    EXPECT_EQ(missed.Assessment->Message, Concat(score, ", not ", 30 - score, " more: ", score));
    // A swap has only its leave, an equity of 10 against score + 15. The table has no "big-word",
    // so the message for "common-word" is used.
    EXPECT_EQ(game.Assess(AssessMoveKind::Swap, "cat").Assessment->Message, "Play instead");

    // The best equity is 14 and the pass has 10, a gap of 4, so keeping the whole rack is praised.
    assessor.SuggestedMoves[0]->Move->Equity = CoachedGame::ValueOfLeaves + 4;  // a pass scores nothing
    EXPECT_EQ(game.Assess(AssessMoveKind::Pass).Assessment->Message, "Well kept");
}

TEST(EducationGameModule, PraisesALeaveThatIsWorthKeeping) {
    // In the last case the quotient -31 / -20 = 1.55 exceeds the ratio. Only the check that the
    // equity is greater than the score keeps this bad leave from being praised.
    const std::tuple<int, int, const char*> cases[] = {
        {20, 30, "generic-good-rack-leave"},
        {20, 25, "common-word"},
        {11, -20, "common-word"},
    };
    for (auto [score, equity, key] : cases) {
        EXPECT_EQ(PraiseKey(*NewSuggestion("", score, equity)->Move, /*leaveRatio=*/0.3f), key) << equity;
    }
}

TEST(EducationGameModule, RefusesToAssessInvalidMoves) {
    CoachedGame game;
    game.education->MoveAssessor->SuggestedMoves = {NewSuggestion("big-word", 30, 0)};
    // "tca" uses tiles of the rack but is no word. "dog" is a word, so it passes the placement and
    // fails only when its tiles are taken from the rack.
    const std::pair<const char*, const char*> cases[] = {
        {"", "Attempt to assess a move without tiles."},
        {"tca", "Unable to find a valid move for given tiles."},
        {"dog", "Cannot remove tile 'd' from rack c, a, t, e, e, e, s."},
    };
    for (auto [letters, expected] : cases) {
        try {
            game.manager->ProcessAction(game.NewAssessment(AssessMoveKind::Play, letters));
            ADD_FAILURE() << letters;
        } catch (const InvalidOperation& e) {
            EXPECT_STREQ(e.what(), expected);
        }
    }

    game.manager->ProcessAction(game.NewAssessment(AssessMoveKind::Pass, "", 22));
    EXPECT_FALSE(game.education->LastAssessment) << "Only player 11 is coached";

    auto preview = game.NewAssessment(AssessMoveKind::Play, "cat");
    // A simulated action still receives its words, but the verdict isn't stored.
    game.manager->ProcessAction(preview, GameModuleProcessFlags::Simulate);
    EXPECT_EQ(preview->WordsPlayed.size(), 1u);
    EXPECT_FALSE(game.education->LastAssessment);
}

TEST(EducationGameModule, CountsMistakesAndPraisedMoves) {
    CoachedGame game;
    auto aggregation = Make<EducationStatAggregation>();
    for (auto [key, value] : {std::pair("mistake-count", 4), {"praise-count", 0}}) {
        auto stat = aggregation->AggregatedStats.emplace_back(Make<EducationAggregatedStat>());
        stat->Key = key;
        stat->Value = value;
    }
    game.education->Statistics = Make<EducationStatistics>();
    game.education->Statistics->Aggregations = {aggregation};
    game.education->MoveAssessor->SuggestedMoves = {NewSuggestion("big-word", 90, 90)};

    EXPECT_EQ(game.TryAction(game.Word("cat", 6, 7)), "");
    EXPECT_EQ(game.education->Statistics->Current->MistakeMoves, 1);
    // The move has changed the rack, so the leave values and suggestions made for it are dropped.
    EXPECT_FALSE(game.education->RackLeaves);
    EXPECT_TRUE(game.education->MoveAssessor->SuggestedMoves.empty());

    game.manager->ProcessAction(TestGame::By(22, Make<PassTurnAction>()));
    // The player passes before the coach has got suggestions.
    EXPECT_EQ(game.TryAction(TestGame::By(11, Make<PassTurnAction>())), "");
    game.manager->ProcessAction(TestGame::By(22, Make<PassTurnAction>()));

    game.NewTurn();
    // NewTurn brings leave values but no suggestions, so there is nothing better to compare with
    // and the swap is praised.
    EXPECT_EQ(game.TryAction(game.Swap("ee")), "");
    EXPECT_EQ(game.education->Statistics->Current->PraisedMoves, 1);
    EXPECT_EQ(game.education->Statistics->Current->MovesCount, 2);

    game.manager->ProcessAction(TestGame::By(22, Make<GameOverAction>()));
    // The 4 set up above gives way to this match's 1. A falling number reads as Worsens, and a
    // rising one, here from 0 to 1, as Improves.
    EXPECT_EQ(aggregation->AggregatedStats[0]->Value, 1);
    EXPECT_EQ(aggregation->AggregatedStats[0]->Progress, EducationAggregatedStatProgress::Worsens);
    EXPECT_EQ(aggregation->AggregatedStats[1]->Progress, EducationAggregatedStatProgress::Improves);
}

TEST(EducationGameModule, BoostsUseItsSuggestions) {
    CoachedGame game;
    auto spy = TestGame::By(11, Make<EducationWordSpyBoostAction>());
    EXPECT_EQ(game.TryAction(spy), RefusalCode(LexaroErrors::Education::NoSuggestedMovesAvailable));

    game.education->MoveAssessor->SuggestedMoves = {NewSuggestion("big-word", 30, 30)};
    game.manager->ProcessAction(spy);
    // The word starts at column 3 of row 7, and 7 * 15 + 3 = 108 on a board 15 squares wide.
    EXPECT_THAT(spy->ResultHighlightBoardIndexes, ElementsAre(108, 109, 110, 111));  // of the word "best"

    auto quick = TestGame::By(11, Make<EducationQuickWordBoostAction>());
    game.manager->ProcessAction(quick);
    EXPECT_EQ(quick->ResultMove->Word, "best");
}

TEST(Coach, CountsAllWordsFormedWithBlanks) {
    CoachedGame game;
    Lay(*game.Data().BoardState, *game.Data().BoardLayout, "O", /*x=*/7, /*y=*/7, /*isVertical=*/false);
    Lay(*game.Data().BoardState, *game.Data().BoardLayout, "p", /*x=*/2, /*y=*/6, /*isVertical=*/false);
    game.Player(0).Rack = EachLetter("ax");

    SuggestMoves(*game.game, {});
    // The best move is "ax", which also forms "ox". "pa" would add less.
    EXPECT_EQ(game.education->MoveAssessor->SuggestedMoves.at(0)->Move->Score, 17);
}

TEST(Coach, AdvisesToFinishTheMatch) {
    CoachedGame game;
    Lay(*game.Data().BoardState, *game.Data().BoardLayout, "horse", /*x=*/6, /*y=*/7, /*isVertical=*/false);
    game.Player(0).Rack = EachLetter("axes");
    game.Player(1).Rack = EachLetter("qi");
    CoachTexts texts;
    texts.Missed = {{"finish", "Play them all!"}};

    // While the bag has tiles, the best word keeps the S.
    SuggestMoves(*game.game, texts);
    // This is a reference to the list itself, so it shows the new suggestions after the second
    // call. The score is copied, since the second call replaces the moves.
    auto& suggestions = game.education->MoveAssessor->SuggestedMoves;
    const int scoreWithoutS = suggestions.at(0)->Move->Score;
    EXPECT_EQ(suggestions.at(0)->Move->Word, "axe");

    // With an empty bag, laying all four tiles ends the match, and that outweighs the higher score
    // of "axe".
    game.Data().TileBag->SetAvailableTiles({});
    SuggestMoves(*game.game, texts);
    EXPECT_EQ(suggestions.at(0)->Move->Word, "axes");
    EXPECT_LT(suggestions.at(0)->Move->Score, scoreWithoutS);
    EXPECT_EQ(suggestions.at(0)->Message, "Play them all!");
    const auto keepsS = [](auto& suggestion) { return suggestion->Key == "spare-the-s"; };
    EXPECT_TRUE(std::ranges::none_of(suggestions, keepsS));
}

TEST(Coach, SaysIfTheBestWordIsBestForTheTilesItLeaves) {
    // Only "joker" with a spare s is suggested for its leave. With the bag empty, "zed" gets rid
    // of two tiles, z and d, where "squeezed" lays only the d.
    const std::tuple<const char*, bool, const char*, const char*> cases[] = {
        {"jokers", false, "joker", "generic-good-rack-leave"},  // "jokers" scores more
        {"joker", false, "joker", "hook"},  // no word scores more
        {"squeaky", false, "squeaky", "common-bingo"},  // "squeak" scores more
        {"drz", true, "zed", "scoring-spot"},  // "squeezed" scores more
    };
    for (auto [rack, isBagEmpty, word, key] : cases) {
        CoachedGame game;
        Lay(*game.Data().BoardState, *game.Data().BoardLayout, "squeeze", /*x=*/7, /*y=*/9,
            /*isVertical=*/false);
        game.Player(0).Rack = EachLetter(rack);
        if (isBagEmpty) game.Data().TileBag->SetAvailableTiles({});

        SuggestMoves(*game.game, {});
        auto& best = *game.education->MoveAssessor->SuggestedMoves.at(0);
        EXPECT_EQ(best.Move->Word, word);
        EXPECT_EQ(best.Key, key) << rack;
    }
}

TEST(Coach, PraisesItsOwnQuickWord) {
    for (auto rack : {"serta n", "gulpi s"}) {
        CoachedGame game;
        game.Player(0).Rack = EachLetter(rack);
        SuggestMoves(*game.game, {});

        // The quick word comes from the suggestions and goes back as the player's own play. So
        // SuggestMoves and the verdict must agree on which moves still deserve praise.
        auto quick = TestGame::By(11, Make<EducationQuickWordBoostAction>());
        game.manager->ProcessAction(quick);

        auto assessment = game.NewAssessment(AssessMoveKind::Play);
        assessment->Tiles = quick->ResultMove->Tiles;
        game.manager->ProcessAction(assessment);
        EXPECT_TRUE(assessment->WasPraised) << rack << ": " << quick->ResultMove->Word;
    }
}
