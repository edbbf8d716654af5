/*
 * Tests the classic rules by sending whole actions through the game's manager and reading the
 * racks, bag, board, scores and status afterwards. Each test calls Start before it touches the
 * game, and many then overwrite racks or the bag, so that the result doesn't depend on the tiles
 * drawn. TryAction gives an empty string for success, "false" for an action turned away without an
 * exception, and otherwise the code of the refusal. The last tests mostly ask WhyRefused, which
 * judges a posted action without carrying it out.
 */
#include "rules/modes/classic_game_module.h"

#include <gmock/gmock.h>

#include "platform/foundation/errors.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/posted_actions.h"

using namespace Lexaro;
using Flags = GameModuleProcessFlags;
using testing::ElementsAre;

namespace {

using Letters = std::vector<Text>;

// Module gives access to the results of the last word, which the module keeps itself and the game
// data doesn't hold.
struct ClassicRules : testing::Test, TestGame {
    ClassicLexaroGameModule& Module() { return manager->Module<ClassicLexaroGameModule>(); }
};

}

TEST_F(ClassicRules, APlayMovesTilesFromTheRackToTheBoard) {
    Start();
    // Two racks of seven have come out of the 100 tiles.
    EXPECT_EQ(Data().TileBag->TilesLeft(), 86);
    Player(0).Rack = {"c", "a", "t", " ", "x", "x", "x"};
    Player(1).Rack = {"s", "q", "e", "e", "e", "e", "e"};

    // The capital letter is a blank laid as an "a". That is why the rack still has its real "a"
    // afterwards, while the blank is gone.
    auto cat = Word("cAt", 6, 7);
    // A preview reports the words that it found, but the rack, the player's status and the board
    // stay the same.
    EXPECT_TRUE(manager->ProcessAction(cat, Flags::Simulate));
    EXPECT_EQ(Module().LastSuccessfulWords.size(), 1u);
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(Player(0).Status, LexaroPlayerStatus::Pending);
    EXPECT_TRUE(Data().BoardState->Tiles().empty());

    EXPECT_TRUE(manager->ProcessAction(cat));
    EXPECT_EQ(Player(0).Status, LexaroPlayerStatus::Play);
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    // The four tiles that weren't played move to the front in their old order, and the three new
    // ones follow. The action lists the new ones sorted, so the copy is sorted before the
    // comparison.
    EXPECT_EQ(Letters(Player(0).Rack.begin(), Player(0).Rack.begin() + 4), (Letters{"a", "x", "x", "x"}));
    Letters drawn(Player(0).Rack.begin() + 4, Player(0).Rack.end());
    std::ranges::sort(drawn);
    EXPECT_EQ(cat->TilesReceived, drawn);
    EXPECT_EQ(cat->TilesPlayed, "act");
    EXPECT_EQ(cat->WordsPlayed[0]->Word, "cat");
    EXPECT_EQ(game->Players[0]->Score, cat->Score());
    EXPECT_EQ(game->CurrentPlayerId, 22);

    // User 22 lays one tile behind the three on the board, at columns 6 to 8. The recorded word is
    // the whole "cats", not just the new letter.
    auto cats = Word("s", 9, 7);
    EXPECT_TRUE(manager->ProcessAction(cats));
    EXPECT_EQ(cats->WordsPlayed[0]->Word, "cats");
    EXPECT_EQ(Data().Actions.size(), 3u);
}

TEST_F(ClassicRules, RefusalsChangeNothing) {
    const std::string unavailable = RefusalCode(LexaroErrors::LexaroGame::UnavailableTilesUsed);
    const std::string misplaced = RefusalCode(LexaroErrors::LexaroGame::InvalidWordPlacement);
    const std::string over = RefusalCode(LexaroErrors::HarbixGame::GameOver);
    Start();
    Player(0).Rack = {"c", "a", "t", "x", "x", "x", "x"};

    EXPECT_EQ(TryAction(Word("dog", 6, 7)), unavailable);
    // The rack has one "a", so a tile can't be used twice in a word.
    EXPECT_EQ(TryAction(Word("aa", 6, 7)), unavailable);
    // The rack has both letters here, so the refusal comes from the placement: "xa" isn't in the
    // word list.
    EXPECT_EQ(TryAction(Word("xa", 6, 7)), misplaced);
    // The word and its tiles are fine, but the first word can't lie in the corner.
    EXPECT_EQ(TryAction(Word("cat", 0, 0)), misplaced);
    EXPECT_EQ(TryAction(Swap("q")), unavailable);

    auto foreign = Word("cat", 6, 7);
    // The rack check goes by the Flags of a tile, so a changed value makes it a tile that the
    // player doesn't have.
    foreign->Tiles[0]->Flags = 77;
    EXPECT_EQ(TryAction(foreign), unavailable);

    EXPECT_EQ(TryAction(By(33, Word("cat", 6, 7))), "false") << "User 33 doesn't take part in the game";

    // After the end, a play throws and a second GameOverAction gets false. ExtendGameAction opens
    // the game again.
    manager->Forfeit(22);
    EXPECT_EQ(TryAction(Word("cat", 6, 7)), over);
    EXPECT_EQ(TryAction(Make<GameOverAction>()), "false");
    EXPECT_EQ(TryAction(Make<ExtendGameAction>()), "");
    // This play needs the same c, a and t and an empty board, so it also proves that the refusals
    // above took no tiles and left none behind.
    EXPECT_EQ(TryAction(Word("cat", 6, 7)), "");
}

TEST_F(ClassicRules, RecordedWordsStayValidWhenTheWordListLosesThem) {
    Start();
    // A replay skips the word list but still takes the tiles from the rack, so the player must
    // have both letters.
    Player(0).Rack = {"x", "a"};

    EXPECT_EQ(TryAction(Word("xa", 6, 7)), RefusalCode(LexaroErrors::LexaroGame::InvalidWordPlacement));
    EXPECT_TRUE(manager->ProcessAction(Word("xa", 6, 7), Flags::Replay));
}

TEST_F(ClassicRules, ExchangesNeedSevenTilesInTheBag) {
    Start();
    Player(0).Rack = {"q", " ", "q", "a", "b", "c", "d"};

    // One of the two q's and the blank go back. The other q moves to the front of the rack, and
    // the bag keeps its size, because two tiles come out for the two that went in.
    auto swap = Swap("q ");
    EXPECT_TRUE(manager->ProcessAction(swap));
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(Player(0).Rack[0], "q");
    EXPECT_EQ(swap->TilesPlayed, " q");
    EXPECT_EQ(Data().TileBag->TilesLeft(), 86);

    // Six tiles are one too few for an exchange. The swap is still accepted and ends the turn, but
    // the rack stays the same.
    Data().TileBag->SetAvailableTiles({1, 6});
    auto rack = Player(1).Rack;
    auto lateSwap = By(22, Make<SwapTilesAction>());
    lateSwap->Tiles.push_back(Make<TransferTile>());
    // This rack was drawn at random, so the tile is built from whatever letter comes first on it.
    lateSwap->Tiles[0]->Flags = Tile::GetFlagForLetter(GameLocale::English_US, rack[0], false);

    EXPECT_TRUE(manager->ProcessAction(lateSwap));
    EXPECT_EQ(Player(1).Rack, rack);
    EXPECT_EQ(game->CurrentPlayerId, 11);
}

TEST_F(ClassicRules, PlayersCanLeaveOutOfTurn) {
    Start({11, 22, 33});
    // It is the turn of user 11, so user 22 leaves while waiting.
    EXPECT_TRUE(manager->ProcessAction(By(22, Make<PlayerLeaveByResignOutOfTurnAction>())));
    EXPECT_TRUE(Player(1).Rack.empty());
    EXPECT_EQ(Data().TileBag->TilesLeft(), 86);  // 100 without the racks of the two remaining players

    // The turn skips user 22, who has left. User 11 stays Pending, because an automatic pass isn't
    // a sign of taking part.
    EXPECT_TRUE(manager->ProcessAction(By(11, Make<AutoPassAction>())));
    EXPECT_EQ(game->CurrentPlayerId, 33);
    EXPECT_EQ(Player(0).Status, LexaroPlayerStatus::Pending);
    EXPECT_EQ(Data().GetNextPlayingUserId(11), 33);

    Start({11, 22});
    manager->ProcessAction(By(22, Make<PlayerLeaveByResignOutOfTurnAction>()));
    // With two players, the tiles aren't returned to the bag, so the rack stays full.
    EXPECT_EQ(Player(1).Rack.size(), 7u);
}

TEST_F(ClassicRules, LeavingEndsTheTurnAndTheLastPlayerWins) {
    Start({11, 22, 33});

    // User 11 leaves during their own turn, which passes to 22. Two players remain, so the game
    // goes on.
    EXPECT_TRUE(manager->ProcessAction(By(11, Make<PlayerLeaveByResignAction>())));
    EXPECT_EQ(game->CurrentPlayerId, 22);
    EXPECT_FALSE(game->IsGameOver());

    // Now only user 33 is left and wins without having made a move. The reason for the end comes
    // from the way the last player left.
    EXPECT_TRUE(manager->ProcessAction(By(22, Make<PlayerLeaveByRejectAction>())));
    EXPECT_EQ(game->Status, GameStatus::Won);
    EXPECT_EQ(game->WinningPlayerId, 33);
    EXPECT_EQ(game->GameOverReason, GameOverReason::USER_REJECTED);
}

TEST_F(ClassicRules, ReshufflesKeepBlanks) {
    Start();
    Player(0).Rack = {"a", " ", "b"};

    auto reshuffle = By(11, Make<RackReshuffleAction>());
    EXPECT_TRUE(manager->ProcessAction(reshuffle));
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(Player(0).Rack[0], " ");
    // Only the "a" and the "b" are given up, but the rack had just three tiles, so filling it to
    // seven around the blank takes six new ones.
    EXPECT_EQ(reshuffle->TilesReceived.size(), 6u);
}

// ---- The end ----

TEST_F(ClassicRules, TheLastTileWinsThePointsOfOtherRacks) {
    Start();
    // The game can end with the last tile of a rack only when there is nothing left to draw.
    Data().TileBag->SetAvailableTiles({});
    auto earlier = By(22, Make<ThresholdRewardAction>());
    // The reward puts user 22 ahead by 30 to 10 after the word. Moving the 11 points of the rack
    // from one player to the other changes that to 19 to 21, so the winner depends on the
    // settlement.
    earlier->ScoreBonus = 30;
    manager->ProcessAction(earlier);
    Player(0).Rack = {"c", "a", "t"};
    Player(1).Rack = {"q", "e"};  // worth 11 points
    Player(1).Status = LexaroPlayerStatus::Play;

    auto cat = Word("cat", 6, 7);
    EXPECT_TRUE(manager->ProcessAction(cat));
    EXPECT_EQ(game->GameOverReason, GameOverReason::LAST_TILE_PLAYED);
    EXPECT_EQ(game->Players[0]->Score, cat->Score() + 11);
    EXPECT_EQ(game->Players[1]->Score, 30 - 11);
    EXPECT_EQ(game->Status, GameStatus::Won);
    EXPECT_EQ(game->WinningPlayerId, 11);  // by 21 to 19 points
}

TEST_F(ClassicRules, TwoScorelessTurnsPerPlayerEndTheGame) {
    // Two players need four scoreless turns in a row, and three players need six. "psp" has three,
    // and the b in "pspb" adds none, nor does it interrupt the run in "psbpp". A word starts the
    // count again, so "pwpps" ends with a run of three. If all the turns were automatic passes,
    // the result is Resigned instead of Tied. In the last case, with user 0 in the second seat,
    // even six passes don't end the game.
    struct {
        std::vector<int> players;
        // A letter for each action: p passes, a passes automatically, s swaps a tile, w lays a word, and b is
        // an action that isn't a turn.
        std::string turns;
        // Empty if the game must still be running after the last letter.
        std::optional<GameStatus> end;
    } cases[] = {
        {{11, 22}, "psp", {}},
        {{11, 22}, "pspb", {}},
        {{11, 22}, "psbpp", GameStatus::Tied},
        {{11, 22}, "pwpps", {}},
        {{11, 22}, "aaaa", GameStatus::Resigned},
        {{11, 22, 33}, "ppppp", {}},
        {{11, 22, 33}, "pppppp", GameStatus::Tied},
        {{11, 0}, "pppppp", {}},
    };
    for (auto& [players, turns, end] : cases) {
        Start(players);
        for (char turn : turns) {
            // This runs before every action, so a game that ends too early fails as well.
            EXPECT_FALSE(game->IsGameOver()) << turns;
            for (auto& player : Data().Players) {
                // Fresh, equal racks make each swap and word possible whatever was drawn before,
                // and they give neither player an advantage in a tie.
                player.As<LexaroPlayerStateDataParcel>()->Rack = {"c", "a", "t"};
            }

            Ref<ActionBase> action;
            if (turn == 'p') action = Make<PassTurnAction>();
            if (turn == 'a') action = Make<AutoPassAction>();
            if (turn == 'w') action = Word("cat", 6, 7);
            if (turn == 'b') action = Make<GameListedAction>();
            if (turn == 's') {
                action = Swap("c");
                // With six tiles in the bag, the rack stays the same.
                Data().TileBag->SetAvailableTiles({1, 6});
            }
            EXPECT_TRUE(manager->ProcessAction(By(game->CurrentPlayerId, action))) << turns;
        }
        // A running game becomes an empty value, so one comparison covers both kinds of cases.
        EXPECT_EQ(game->IsGameOver() ? std::optional(game->Status) : std::nullopt, end) << turns;
        if (end) EXPECT_EQ(game->GameOverReason, GameOverReason::SIX_ZERO_RULE_GAME_OVER);
    }
}

TEST_F(ClassicRules, TheGameEndsWhenNobodyCanMove) {
    for (bool canMove : {false, true}) {
        Start();
        Data().TileBag->SetAvailableTiles({});
        // After "cat", the "v" stays on the rack, so the game can't end by a last tile played.
        Player(0).Rack = {"c", "a", "t", "v"};
        // An "s" can still turn "cat" into "cats". With a "v" on each rack and an empty bag, no
        // word is possible, and the game ends right after the play.
        Player(1).Rack = {Text(canMove ? "s" : "v")};
        manager->ProcessAction(Word("cat", 6, 7));
        EXPECT_EQ(game->IsGameOver(), !canMove);
        if (!canMove) EXPECT_EQ(game->GameOverReason, GameOverReason::NO_MORE_VALID_MOVES);
    }
}

TEST_F(ClassicRules, ACloseGameIsMarkedAtItsEnd) {
    // The scores below differ by 10 points. A threshold of 9 is too small for that and 10 is just
    // enough, so the limit itself counts as close.
    for (auto [threshold, isClose] : {std::pair(0, false), {9, false}, {10, true}}) {
        Start();
        Data().CloseGameScoreDeltaThreshold = threshold;
        // Rewards set the scores directly, without words whose points would have to be worked out.
        for (auto [user, score] : {std::pair(11, 120), {22, 110}}) {
            auto reward = By(user, Make<ThresholdRewardAction>());
            reward->ScoreBonus = score;
            manager->ProcessAction(reward);
        }
        EXPECT_EQ(manager->Forfeit(11)->CloseGame, isClose) << threshold;
    }
}

// ---- Which actions a server accepts from players ----

TEST_F(ClassicRules, TheServerAcceptsOnlyAPlayersOwnTurns) {
    Start();
    // The userId is the user who posts the action, which may differ from the user named in it. A
    // result of 0 means that the action is accepted.
    auto refusalCode = [&](int userId, const Ref<ActionBase>& action) {
        auto refusal = WhyRefused(*game, *action, userId, Posted::OnBoards);
        return refusal ? refusal->ErrorCode : 0;
    };
    const int notYourTurn = Errors::Turns::NotYourTurn.ErrorCode;
    const int over = Errors::Turns::GameNotPlayable.ErrorCode;
    const int invalid = Errors::Turns::InvalidStateTransition.ErrorCode;

    EXPECT_EQ(refusalCode(11, Word("cat", 6, 7)), 0);
    EXPECT_EQ(refusalCode(22, By(22, Make<PassTurnAction>())), notYourTurn);
    // User 22 can't pass for user 11, although it is the turn of 11.
    EXPECT_EQ(refusalCode(22, By(11, Make<PassTurnAction>())), notYourTurn);
    // Accepting a game isn't a turn, so it doesn't have to wait for one.
    EXPECT_EQ(refusalCode(22, By(22, Make<AcceptGameAction>())), 0);
    // The module can carry out a reshuffle, but a player can't post one here, even in their own
    // turn.
    EXPECT_EQ(refusalCode(11, By(11, Make<RackReshuffleAction>())), invalid);
    // The UserId of a ResignAction is the winner.
    EXPECT_EQ(refusalCode(22, By(11, Make<ResignAction>())), 0);
    // Here user 22 names themselves as the winner.
    EXPECT_EQ(refusalCode(22, By(22, Make<ResignAction>())), notYourTurn);

    // Rewards and starts change scores or the whole game, so they are refused even from the player
    // whose turn it is.
    auto gift = By(11, Make<ThresholdRewardAction>());
    gift->ScoreBonus = 100;
    EXPECT_EQ(refusalCode(11, gift), invalid);
    EXPECT_EQ(refusalCode(11, MakeStartAction(*game)), invalid);

    auto future = By(11, Make<PassTurnAction>());
    // The date is an hour ahead of the test's clock. The same pass without it would be in turn.
    future->TurnDate = clock->Now.AddHours(1);
    EXPECT_EQ(refusalCode(11, future), invalid);

    manager->Forfeit(22);
    EXPECT_EQ(refusalCode(11, By(11, Make<PassTurnAction>())), over);
}

TEST_F(ClassicRules, OneTimeActionsAreAcceptedOnlyOnce) {
    Start({11, 22, 33});
    // The action is posted by the user it names, so a refusal can't come from acting for somebody
    // else.
    auto isAccepted = [&](const Ref<ActionBase>& action) {
        return !WhyRefused(*game, *action, action->UserId, Posted::InDuels);
    };
    // Asking doesn't change the game, so the action must also be processed before the second
    // question. The factory makes a new one each time, because processing may fill in an action.
    auto expectAcceptedOnce = [&](auto make) {
        EXPECT_TRUE(isAccepted(By(22, make())));
        manager->ProcessAction(By(22, make()));
        EXPECT_FALSE(isAccepted(By(22, make())));
    };
    expectAcceptedOnce([] { return Make<AcceptGameAction>(); });
    expectAcceptedOnce([] { return Make<AnteUpAction>(); });

    // The ante counts per player: that of user 22 doesn't use up that of user 33.
    EXPECT_TRUE(isAccepted(By(33, Make<AnteUpAction>())));
    manager->ProcessAction(By(11, Make<ResolveAntesAction>()));
    EXPECT_FALSE(isAccepted(By(33, Make<AnteUpAction>()))) << "The antes are settled, and the clock runs";
    manager->ProcessAction(By(33, Make<PlayerLeaveByRejectAction>()));
    EXPECT_FALSE(isAccepted(By(33, Make<AcceptGameAction>()))) << "A player who has left can't come back";

    auto pick = [] { return By(11, Make<VadiRiveerSelectAction>()); };
    EXPECT_FALSE(isAccepted(pick())) << "Nothing has been found yet";
    manager->ProcessAction(By(11, Make<VadiRiveerRadarAction>()));
    int picks = 0;
    // The cap keeps the loop from running forever if picks are never refused. It would then stop
    // at 100 and fail the last check.
    while (picks < 100 && isAccepted(pick())) {
        manager->ProcessAction(pick());
        ++picks;
    }
    EXPECT_GT(picks, 1);
    EXPECT_LT(picks, 20);
}

TEST_F(ClassicRules, OnlyTheCurrentPlayerCanChallengeAWord) {
    Start();
    auto isAccepted = [&](int userId) {
        // Both users post in their own name, so only the turn can make the difference.
        return !WhyRefused(*game, *By(userId, Make<ChallengeWordAction>()), userId, Posted::WithChallenges);
    };
    EXPECT_TRUE(isAccepted(11));
    EXPECT_FALSE(isAccepted(22));
}

// Players can give up a game or decline it. They can't claim a score, a draw or another reason for its end.
TEST_F(ClassicRules, PlayersCannotClaimAResult) {
    struct Case {
        const char* description;
        bool isAccepted;
        Ref<ActionBase> action;
    };
    auto word = By(11, Make<WordSubmitAction>());
    word->PlayedWord = Make<WordSubmissionResult>();
    // The action brings its own score, which a player could set to anything.
    word->PlayedWord->Score = 1000;
    auto draw = By(22, Make<GameOverAction>());
    draw->ResultingStatus = GameStatus::Tied;
    auto decline = By(22, Make<RejectGameAction>());
    // Starts from a resignation that would be accepted and changes one field, so the refusal can
    // come only from that field.
    auto resign = [](auto change) {
        auto action = By(22, Make<ResignAction>());
        change(*action);
        return action;
    };
    const std::vector<Case> attempts{
        {"gives up", true, By(22, Make<ResignAction>())},
        {"gives up out of turn", true, By(22, Make<OutOfTurnResignAction>())},
        {"declines", true, decline},
        {"a made-up score", false, word},
        {"a draw", false, draw},
        {"a draw by resigning", false, resign([](auto& over) { over.ResultingStatus = GameStatus::Tied; })},
        {"another reason", false,
            resign([](auto& over) { over.Reason = GameOverReason::NO_MORE_VALID_MOVES; })},
        {"a bonus", false, resign([](auto& over) { over.BonusScore = -5; })},
        {"running out of time in a game without a clock", false,
            resign([](auto& over) { over.Reason = GameOverReason::RAN_OUT_OF_TIME; })},
        {"the opponent's lost connection", false, By(22, Make<OpponentDisconnectAction>())},
        {"leaving a game of two players", false, By(11, Make<PlayerLeaveByResignAction>())},
    };
    auto isAccepted = [&](const Ref<ActionBase>& action) {
        // User 11 posts all of these attempts. The resignations name 22 because they carry the
        // winner's id.
        return !WhyRefused(*game, *action, 11, Posted::OnBoards);
    };

    Start();
    // No attempt is processed, so they are all judged against the same fresh game.
    for (auto& attempt : attempts) {
        EXPECT_EQ(isAccepted(attempt.action), attempt.isAccepted) << attempt.description;
    }
    // The same action was accepted in the loop above, so only the turn taken in between can cause
    // the refusal.
    manager->ProcessAction(By(11, Make<PassTurnAction>()));
    EXPECT_FALSE(isAccepted(decline)) << "A player who has taken a turn can't decline the game";

    Start({11, 22, 33});
    EXPECT_FALSE(isAccepted(By(22, Make<ResignAction>()))) << "A player can't end the game of the others";
    EXPECT_FALSE(isAccepted(By(22, Make<PlayerLeaveByResignAction>())))
        << "A player can't remove another one";
    // With three players, leaving is the way to give up, while the list above shows that it is
    // refused with two.
    EXPECT_TRUE(isAccepted(By(11, Make<PlayerLeaveByResignAction>())));
}

TEST_F(ClassicRules, PlayersCannotSetTheValueOfATile) {
    Start();
    Player(0).Rack = {"c", "a", "t"};
    auto cat = Word("cat", 6, 7);
    // The made-up value isn't refused but dropped: the play goes through and scores its normal 10
    // points.
    cat->Tiles[0]->ScoreOverride = 1000;
    EXPECT_EQ(TryAction(cat), "");
    EXPECT_EQ(cat->Score(), 10);
}
