// Tests the models of header, footer, messages and tile bag, without a screen.
#include "match/hud/blank_tile_vm.h"
#include "match/hud/footer.h"
#include "match/hud/ledger.h"
#include "match/hud/messages.h"
#include "match/hud/tile_swap.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/testing.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/testing.h"
#include "modes/api/streamline_service.h"
#include "modes/streamline/register.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_state.h"

using namespace Lexaro;

namespace {

struct HudModelTest : MatchTest {
    LexaroHeaderModel header{false};

    HudModelTest() {
        RegisterStreamlineService();
        CommonServiceFactory::Register<IDailyPointChestService, QuietChest>();
        // The tests don't call Init for this. They fill in the parts of Game that they need,
        // starting with the two players, which are shared with the game service.
        header.Game.SelfData = gameService->Self();
        header.Game.OpponentData = gameService->Opponent();
    }
    // Lays these letters, and tells the header what they would score.
    Ref<LexaroTurnData> Preview(std::initializer_list<std::pair<std::string_view, int>> pieces) {
        // Takes back what an earlier call has laid, so that each preview starts with none of the
        // player's tiles on the board.
        board->Tiles.RackRecall(TileAnimationType::SNAP);
        for (auto [letters, square] : pieces) LayLetters(letters, square);
        auto turn = board->PlaceTurn(false);
        header.SetLexaroTurnData(turn);
        return turn;
    }
    Ref<LexaroTurnData> PlayedTurn(bool bySelf, TurnType type) {
        auto turn = Make<LexaroTurnData>(0, bySelf ? gameService->Self() : gameService->Opponent(), type);
        turn->PlayWordStatus = PlayWordStatus::PLAYED;
        // More than one tile, so a swap is described in the plural.
        turn->TilesSwapped = 3;
        return turn;
    }
};

}

TEST_F(HudModelTest, TheHeaderSaysWhatTheTilesScoreOrWhyTheyDoNot) {
    using enum ErrorTurnInfoState;
    // Square 112 is where a first word covers the star, so HOUSE is valid here. The same word on
    // square 0 is used further down as the one that misses it.
    Preview({{"house", 112}});
    // The header shows this even before the possible words are counted.
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::CURRENT_TURN_VALID_PLURAL);
    EXPECT_EQ(header.TurnInfoArgs, (std::vector<Text>{"<b>HOUSE</b>", "18"}));

    Preview({{"xq", 112}});
    // The header works out the error at once but keeps it apart from what is visible. The visible
    // state changes only when the turn has been submitted.
    EXPECT_EQ(header.ErrorTurnInfoState, CURRENT_TURN_INVALID_SINGULAR);
    EXPECT_EQ(header.ErrorTurnInfoArgs, "<b>XQ</b>");
    EXPECT_EQ(header.VisibleTurnInfoState, VisibleTurnInfoState::DEFAULT)
        << "The error isn't shown while the player is still laying tiles";
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::NO_WORD);
    EXPECT_EQ(header.TurnInfoArgs, (std::vector<Text>{"<b>XQ</b>"}));

    // HOUSE doesn't cover the star. Once there are words on the board, it has to touch one of them.
    Preview({{"house", 0}});
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::YOUR_TURN);
    // A score is enough for the header to take the board as begun. No tile of the opponent is
    // laid.
    header.Game.OpponentData->Score = 12;
    Preview({{"house", 0}});
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::BUILD_ON);

    // After the player has tried to play the word, the error is shown.
    auto tried = board->PlaceTurn(false);
    // Stands for the player pressing the play button. The header has to be given the turn again to
    // notice.
    tried->WasSubmitted = true;
    header.SetLexaroTurnData(tried);
    EXPECT_EQ(header.VisibleTurnInfoState, VisibleTurnInfoState::ERROR);
    Preview({{"house", 0}});
    // The board itself is still empty, whatever the opponent's score says, so the error is the one
    // for a first word.
    EXPECT_EQ(header.ErrorTurnInfoState, ERROR_FIRST_WORD_TOUCH_STAR);
    // H and O stand on 112 and 113 and E on 115. The gap at 114 is what makes the turn invalid.
    Preview({{"ho", 112}, {"e", 115}});
    EXPECT_EQ(header.ErrorTurnInfoState, ERROR_STRAIGHT_LINE);

    // A typed word has errors of its own.
    auto typed = Make<LexaroTurnData>(gameService->Self(), PlayWordStatus::ERROR);
    // The fault holds the error and the letters it is about. The letters end up in bold in the
    // message.
    typed->TypingFault = {ERROR_NO_ROOM, "E"};
    header.SetLexaroTurnData(typed);
    EXPECT_EQ(header.ErrorTurnInfoState, ERROR_NO_ROOM);
    EXPECT_EQ(header.ErrorTurnInfoArgs, "<b>E</b>");
    // With the third value set, the header tells the player that there is no room even before the
    // word is submitted. The submitted word below gets the error itself.
    typed->TypingFault = {ERROR_FITS_NOWHERE, "PIXIE", true};
    header.SetLexaroTurnData(typed);
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::NO_ROOM);
    EXPECT_EQ(header.TurnInfoArgs, (std::vector<Text>{"<b>PIXIE</b>"}));
    typed->WasSubmitted = true;
    header.SetLexaroTurnData(typed);
    EXPECT_EQ(header.ErrorTurnInfoState, ERROR_FITS_NOWHERE);
    EXPECT_EQ(header.ErrorTurnInfoArgs, "<b>PIXIE</b>");

    // Having no possible word at all outweighs the fault of the typed word, which is still the
    // header's current turn.
    header.SetPossibleWordCount(0);
    EXPECT_EQ(header.ErrorTurnInfoState, ERROR_NO_VALID_MOVES);

    // The S of SUNS also makes ELKS, which scores more. The header names the word that was laid.
    auto suns = Make<PlayTilesAction>();
    // Places the letters from the square `first` on, moving by `step` after each, and returns the
    // tiles of the word. With rows of 15 squares, ELKS goes down over 70, 85, 100 and 115, and its
    // S meets the start of SUNS.
    auto addWord = [&](std::string_view letters, int first, int step, int score) {
        auto played = suns->WordsPlayed.emplace_back(Make<PlayedWord>());
        played->Word = letters;
        played->Score = score;
        for (char letter : letters) {
            played->Tiles.push_back(TestGame::Tile(letter));
            played->Tiles.back()->BoardIndex = uint16_t(first);
            first += step;
        }
        return played->Tiles;
    };
    addWord("elks", 70, Down, /*score=*/15);
    // The action's own tiles are just those of SUNS, which is what marks it as the word that was
    // laid. ELKS comes first in the list and has 15 points against 9, so neither order nor score
    // would lead to the right name.
    suns->Tiles = addWord("suns", 115, /*step=*/1, /*score=*/9);
    header.SetLexaroTurnData(Make<LexaroTurnData>(0, gameService->Self(), suns, GameLocale::English_US));
    EXPECT_EQ(header.TurnInfoArgs.at(1), "<b>SUNS</b>");

    // An opponent's turn also has to clear the errors of the player's earlier attempts from view.
    header.SetLexaroTurnData(PlayedTurn(false, TurnType::SWAP));
    EXPECT_EQ(header.TurnInfoState, TurnInfoState::PREVIOUS_TURN_SWAP_PLURAL_OPPONENT);
    EXPECT_EQ(header.VisibleTurnInfoState, VisibleTurnInfoState::DEFAULT);
}

TEST_F(HudModelTest, OneInvalidWordBesideAValidOneUsesTheSingular) {
    auto turn = Preview({{"house", 112}});
    // Kept from a valid preview, because the next one takes the tiles back.
    auto good = turn->Words.front();

    turn = Preview({{"xq", 112}});
    // The turn now has two words but one invalid one. The form of the message must follow the
    // number of invalid words, not of all words.
    turn->Words.push_back(good);
    header.SetLexaroTurnData(turn);

    EXPECT_EQ(header.ErrorTurnInfoState, ErrorTurnInfoState::CURRENT_TURN_INVALID_SINGULAR);
    EXPECT_EQ(header.ErrorTurnInfoArg, "<b>XQ</b>");
}

TEST_F(HudModelTest, TwoTilesInPlaceOfADoubleLetterAreExplained) {
    header.Game.GameLocale = GameLocale::Spanish;
    auto turn = Preview({{"xq", 112}});
    // XQ contains no double letter, so the message is just the word, without an explanation behind
    // it.
    EXPECT_EQ(header.ErrorTurnInfoArgs, "<b>XQ</b>");

    // Only the text of the word is replaced, the tiles remain X and Q. Spanish sets have RR as a
    // single tile, so the message must go on after the word.
    turn->Words.front()->Word = "barra";
    header.SetLexaroTurnData(turn);
    EXPECT_TRUE(header.ErrorTurnInfoArgs.View().starts_with("<b>BARRA</b> ")) << header.ErrorTurnInfoArgs;
}

TEST_F(HudModelTest, TheHeaderShowsTurnsTimeAndScoresSeenSoFar) {
    using enum DuelsHeaderTurnPipState;
    header.InitTurnData(/*selfTurnsRemaining=*/3, /*selfMaxTurns=*/5, /*opponentTurnsRemaining=*/3,
        /*opponentMaxTurns=*/5, /*isOvertime=*/false);
    std::vector<DuelsHeaderTurnPipState> pips;
    for (auto& pip : header.SelfTurnPips) pips.push_back(pip->State);
    // With 3 of 5 turns remaining, two are still untouched, the third is being played and two are
    // used up.
    EXPECT_EQ(pips, (std::vector{ON, ON, IN_PROGRESS, OFF, OFF}));
    // The same numbers leave the opponent's third pip plainly on, since no turn of theirs is in
    // progress.
    EXPECT_EQ(header.OpponentTurnPips[2]->State, ON);

    header.TimeLimit = 90;
    // A time above the limit is cut to it: 100 becomes 90. The 65 below lies under the limit and
    // tests the format with minutes instead.
    EXPECT_EQ(header.CalculateTimeString(100), "90");
    header.Game.LexaroRulesType = LexaroRulesType::ONE_PLAYER_TIMED;
    EXPECT_EQ(header.CalculateTimeString(65), "01:05");

    header.Game.OpponentData->Score = 50;
    // The record's 50 points include the opponent's pending 20, so 30 are shown. The player's own
    // pending turn must not be deducted, or the result would be 10.
    header.Game.PendingTurns = {PlayedTurn(false, TurnType::PLAY), PlayedTurn(true, TurnType::PLAY)};
    for (auto& turn : header.Game.PendingTurns) turn->TurnScore = 20;
    EXPECT_EQ(header.CalculateOpponentScore(header.Game.OpponentData), "30");
}

TEST_F(HudModelTest, TheFooterDisablesPlayWhenAWordBecomesInvalid) {
    LexaroFooterModel footer(LexaroRulesType::REGULAR, Lexaro::GameMode::CLASSIC, /*isTournament=*/false,
        /*isMultiplayer=*/false);
    footer.SetLexaroTurnData(Preview({{"house", 112}}), true);
    EXPECT_TRUE(footer.SubmitAvailable);
    footer.SetLexaroTurnData(Preview({{"housex", 112}}), true);
    EXPECT_FALSE(footer.SubmitAvailable);
    EXPECT_EQ(footer.ShuffleRecallState, ShuffleRecallState::RECALL);
    // A null turn means that no tiles are laid, so there is nothing to recall.
    footer.SetLexaroTurnData(nullptr, true);
    EXPECT_EQ(footer.ShuffleRecallState, ShuffleRecallState::SHUFFLE);
}

TEST_F(HudModelTest, RemainingTilesAreDeductedOnceTheResultShowsThem) {
    header.Game.SelfData->Score = 377;
    // The score is kept in two places. Both are set, so that they agree whichever one the header
    // reads.
    header.Game.SelfData->LexaroPlayerStateBase->Score = 377;
    header.Game.SelfData->LexaroPlayerStateDataParcel->RackTilesOffset = -3;
    header.Game.IsOver = true;
    // The final 377 already includes the -3 for the tiles left on the rack. Until the result has
    // shown them, they are added back: 377 + 3 = 380.
    EXPECT_EQ(header.CalculateSelfScore(), "380");
    header.AreRacksCounted = true;
    EXPECT_EQ(header.CalculateSelfScore(), "377");
}

TEST_F(HudModelTest, MessagesDescribeTheEndOfTheGameOrTheLastTurn) {
    using enum LexaroMessageTurnTypes;
    using Rules = LexaroRulesType;
    using Reason = GameOverReason;
    // The loop below unpacks the fields by position, so their order here, in the rows and in the
    // loop must stay the same.
    const struct {
        Rules rules;
        Reason reason;
        bool roundOver, hasToReshuffle;
        Ref<LexaroTurnData> turn;
        LexaroMessageTurnTypes title;
    } cases[] = {
        // rules, reason, whether the round is over, whether the player has to reshuffle, turn, title
        {Rules::ONE_PLAYER_TURNBASED, Reason::RAN_OUT_OF_TURNS, false, false, nullptr, LASTTURN},
        {Rules::ONE_PLAYER_TURNBASED, Reason::RAN_OUT_OF_TURNS, true, false, nullptr, OUTOFTURNS},
        {Rules::REGULAR, Reason::USER_RESIGNED, true, false, nullptr, FORFEIT},
        {Rules::REGULAR, Reason::NO_MORE_VALID_MOVES, false, true, PlayedTurn(true, TurnType::RESHUFFLE),
            NO_AVAILABLE_MOVES},
        {Rules::REGULAR, Reason::NO_MORE_VALID_MOVES, false, false, nullptr, NO_VALID_PLAYS_LEFT},
        {Rules::TWO_PLAYER_TURNBASED, Reason::UNKNOWN, false, false, nullptr, TURNS_LEFT},
        {Rules::REGULAR, Reason::UNKNOWN, false, false, PlayedTurn(false, TurnType::PASS), PASS_OPPONENT},
        {Rules::REGULAR, Reason::UNKNOWN, false, false, PlayedTurn(false, TurnType::SWAP), SWAP_PLURAL},
        {Rules::MULTIPLAYER_TURNBASED, Reason::UNKNOWN, false, false, PlayedTurn(false, TurnType::AUTOPASS),
            UNKNOWN},
        {Rules::MULTIPLAYER_TURNBASED, Reason::UNKNOWN, false, false,
            PlayedTurn(true, TurnType::MULTIPLAYER_LEAVE), FORFEIT},
        {Rules::MULTIPLAYER_TURNBASED, Reason::UNKNOWN, false, false,
            PlayedTurn(false, TurnType::MULTIPLAYER_LEAVE), FORFEIT_OPPONENT},
    };
    for (auto& [rules, reason, roundOver, hasToReshuffle, turn, title] : cases) {
        // A new model for each row, so that no title can be left over from the row before.
        LexaroMessageModel message(rules);
        message.GameOverReason = reason;
        // Without game data, the title has to follow from the rules, the reason, the flags and the
        // turn. The first two rows differ just in whether the round is over: the last turn is
        // announced before, and being out of turns after.
        message.Refresh(nullptr, turn, roundOver, hasToReshuffle);
        EXPECT_EQ(message.MessageTitleType, title) << EnumName(title);
    }

    LexaroMessageModel gauntlet(Rules::ONE_PLAYER_TURNBASED);
    // The rules are those of the first rows, so it is the mode alone that makes the message speak
    // of boards. Without data, it describes the first board.
    gauntlet.GameMode = Lexaro::GameMode::GAUNTLET;
    gauntlet.Refresh(/*data=*/nullptr, /*turn=*/nullptr, /*roundOver=*/false, /*hasToReshuffle=*/false);
    EXPECT_EQ(gauntlet.MessageTitleType, BOARDS_LEFT);
    EXPECT_EQ(gauntlet.MessageTurnType, FIRST_BOARD);

    auto data = gameService->Game();
    data->SelfTurn = 3;
    data->SelfTurnCount = 6;
    for (auto [isDue, title] : {std::pair(false, PASS_OPPONENT), {true, TURNS_LEFT}}) {
        LexaroMessageModel express(Rules::TWO_PLAYER_TURNBASED);
        // The opponent's pass is the same in both rounds. When the message about the turns is due,
        // it takes precedence over the pass.
        data->ShowTurnMessage = isDue;
        express.Refresh(
            data, PlayedTurn(false, TurnType::PASS), /*roundOver=*/false, /*hasToReshuffle=*/false);
        EXPECT_EQ(express.MessageTitleType, title);
    }
}

TEST_F(HudModelTest, TheTileBagCountsAllTilesNotYetSeen) {
    LayLetters("ho", 112);
    TileBagModel bag;
    const auto letters = GetMenuLetterArray(*board, /*includeBlanks=*/true, /*includeBoard=*/true);
    bag.Refresh(letters, 86, Lexaro::GameMode::CLASSIC);
    // Each unseen tile has to fall into exactly one of the three groups, or the sum would not
    // match the layout's count. The 86 passed above plays no part in it.
    EXPECT_EQ(bag.Vowels + bag.Consonants + bag.Blanks,
        board->Rules().Classic->BoardLayout->TileBagState->TilesLeft() - 7);
    EXPECT_TRUE(bag.Tiles.back()->IsBlank());
    // Letters are found by their place in the alphabet, here 16 for Q. A letter with none left
    // keeps its entry with a count of 0, or all letters after it would move up.
    EXPECT_EQ(bag.Tiles['q' - 'a']->count, 0);
    const auto withoutBlanks = GetMenuLetterArray(*board, /*includeBlanks=*/false, /*includeBoard=*/false);
    EXPECT_EQ(withoutBlanks.size(), 26u);
}

TEST_F(HudModelTest, TheTileBagCountsBlanksMadeByABooster) {
    auto offer = Make<LexaroBoostsV2DataParcel>();
    offer->BoostsAvailable[me] = {BoostType::BlankTileBoost};
    // The booster can be used once in all and once per turn, and it hasn't been used in this turn
    // yet. That is just enough for the one use below.
    offer->BoostsUsagesLeft[me] = {{BoostType::BlankTileBoost, 1}};
    offer->MaxUsesPerTurn[me] = {{BoostType::BlankTileBoost, 1}};
    offer->BoostsUsedCurrentTurn = {{BoostType::BlankTileBoost, 0}};
    offer->MaxRackBlankTiles = 3;
    match.Start({me, other}, {"LexaroBoostsV2Module"}, {offer});
    EnterMatch();

    // The letters that the player hasn't seen yet, as the tile bag counts them.
    auto countUnseen = [&] {
        int count = 0;
        for (auto& letter : GetMenuLetterArray(*board, /*includeBlanks=*/true, /*includeBoard=*/true)) {
            count += letter->count;
        }
        return count;
    };
    // The letters in the bag and on the opponent's rack.
    auto countHidden = [&] { return match.Data().TileBag->TilesLeft() + int(match.Player(1).Rack.size()); };
    EXPECT_EQ(countUnseen(), countHidden());

    auto blank = Make<BlankTileBoostAction>();
    // Blanks are written as a space on the rack. The booster is to be used on a letter, so they
    // are passed over.
    const auto letter =
        std::ranges::find_if(match.Player(0).Rack, [](auto& letter) { return letter != " "; });
    blank->Tile = TestGame::Tile(letter->Str()[0]);
    ASSERT_TRUE(board->UseBoost(blank));
    // Enters the game again, so that the board is set up from the state after the boost. The blank
    // on the rack was made from a letter and not drawn, and the count must allow for that.
    EnterGame(match.game);
    EXPECT_EQ(countUnseen(), countHidden());
}

TEST_F(HudModelTest, TheDailyChestIsHiddenInBlitz) {
    for (auto [rules, hasChest] :
        {std::pair(LexaroRulesType::REGULAR, true), {LexaroRulesType::TWO_PLAYER_TIMED_BLITZ, false}}) {
        // A copy of the header's own state with other rules, so that the players set by the
        // fixture are kept. It hides the fixture's match within the loop.
        auto match = header.Game;
        match.LexaroRulesType = rules;
        header.Init(match);
        EXPECT_EQ(!header.ShowDailyPointChest, hasChest);
    }
}

TEST_F(HudModelTest, AdviceToExchangeNamesEachTileOnce) {
    auto rack = board->Tiles.GetRackTiles();
    auto advice = Make<SwapTilesV2UserContext>();
    // Slot 6 is recommended twice, and the higher slot comes first. The result must name it once
    // and keep the order of the advice: 6, 2.
    for (int slot : {6, 6, 2}) {
        advice->RecommendedTiles.push_back(
            TransferTile::FromTile(*board->Tiles.GetTile(slot, TileLayer::RACK)->Data));
    }
    advice->Message = "Rather these: {0}";

    TileSwapModel swap(LexaroRulesType::REGULAR);
    swap.SetUpDataParcelDependencies(advice, rack);
    EXPECT_EQ(swap.RecommendedTileModelsPositions, (std::vector{6, 2}));
    // The rack's letters are read from the board, so the expected message holds for whatever tiles
    // the player was dealt.
    const auto letterOn = [&](int slot) {
        return ReadableWord(
            GameLocale::English_US, board->Tiles.GetTile(slot, TileLayer::RACK)->Content.View());
    };
    EXPECT_EQ(swap.RackContextMessage, Concat("Rather these: ", letterOn(6), ", ", letterOn(2)));

    // Once a tile has been chosen, it is no longer recommended.
    auto chosen = board->Tiles.GetTile(6, TileLayer::RACK);
    // The model takes the chosen tiles and the rest of the rack separately, so the tile has to
    // leave the one list when it enters the other.
    std::erase(rack, chosen);
    swap.Refresh({chosen}, rack);
    EXPECT_EQ(swap.RecommendedTileModelsPositions, std::vector{2});
}

TEST(Definitions, AreCapitalisedAndCutAfter400Characters) {
    WordDefinition word;
    // 400 characters but 401 bytes, as é takes two in UTF-8. Counting bytes would cut this text
    // too early, and capitalising byte by byte would leave the é small.
    word.Definition = "é" + std::string(399, 'a');
    EXPECT_EQ(WordDefinitionItemVM::ShortDefinitionOf(word), "É" + std::string(399, 'a'));
    // Now there are 401 characters. The last one is dropped and three dots are added, so the
    // result is a little longer than the limit.
    word.Definition += "b";
    EXPECT_EQ(WordDefinitionItemVM::ShortDefinitionOf(word), "É" + std::string(399, 'a') + "...");
}
