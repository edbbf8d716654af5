// Plays matches on the board's model, without a screen.
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/saved_tiles.h"
#include "match/core/testing.h"
#include "rules/modes/self_play/self_play.h"
#include "rules/play/api/records/player_actions.h"

using namespace Lexaro;

namespace {

// Adds to the match fixture what is needed to repeat recorded moves with the tiles on the player's
// rack.
struct Board : MatchTest {
    using enum TileAnimationType;

    static void WaitFiveSeconds() {
        // Takes five steps instead of a single long one, so that routines which wait get several
        // chances to go on.
        for (int i = 0; i < 5; ++i) Frame::Step(1);
    }
    // The player's tile for a letter of a recorded match.
    Ref<TileModel> FindOnRack(const TransferTile& letter) {
        for (auto& tile : board->Tiles.GetRackTiles()) {
            // A recorded blank already carries the letter chosen for it, but the one on the rack
            // doesn't, so any blank will do. Other tiles have to match exactly.
            const bool isSame =
                Tile::IsBlankTile(letter.Flags) ? tile->IsBlank : tile->Data->Flags() == letter.Flags;
            if (isSame) return tile;
        }
        throw InvalidOperation("The letter is not on the rack");
    }
    // Makes the player's recorded move on the board.
    Ref<LexaroTurnData> Repeat(const Ref<ActionBase>& action) {
        if (auto play = action.As<PlayTilesAction>()) {
            for (auto& letter : play->Tiles) {
                auto tile = FindOnRack(*letter);
                tile->Move(*letter->BoardIndex, TileLayer::BOARD, SNAP);
                // A blank needs its letter before PlaceTurn(), or the word would differ from the
                // recorded one.
                if (!tile->IsBlank) continue;
                board->Tiles.SetBlankTileLetterValue(
                    *tile, *Tile::GetLetterForFlag(GameLocale::English_US, letter->Flags));
            }
            return board->PlaceTurn(true);
        }
        if (auto swap = action.As<SwapTilesAction>()) {
            BoardTiles::TileList tiles;
            for (auto& letter : swap->Tiles) {
                tiles.push_back(FindOnRack(*letter));
                // The tile leaves the rack before the next letter is looked up, so two equal
                // letters find two different tiles.
                tiles.back()->TryMoveRack(TileLayer::TILE_SWAP_RACK, SNAP);
            }
            return board->SwapTurn(tiles);
        }
        // Whatever is neither a word nor an exchange is repeated as a pass.
        return board->PassTurn();
    }
};

}

TEST_F(Board, AWordIsPreviewedPlayedAndAnswered) {
    LayLetters("house", 110);
    auto preview = board->PlaceTurn(false);
    EXPECT_EQ(preview->PlayWordStatus, PlayWordStatus::VALID);
    EXPECT_EQ(board->CurrentScorePip.Score, preview->TurnScore);
    // A preview must not reach the server. The same check after the committed turn finds one turn.
    EXPECT_EQ(server->Data().TurnCount(), 0);

    auto turn = board->PlaceTurn(true);
    EXPECT_EQ(turn->PlayWordStatus, PlayWordStatus::PLAYED);
    EXPECT_EQ(turn->TurnScore, preview->TurnScore);
    EXPECT_EQ(server->Data().TurnCount(), 1);
    // The played word stays on the board, although the rack isn't filled yet.
    EXPECT_FALSE(board->Tiles.RackRecall(SNAP));
    // HOUSE took five tiles from the rack, so five new ones arrive.
    EXPECT_EQ(board->UpdateRack(turn), 5);
    // The client draws its letters itself, so an equal rack shows that both sides drew the same
    // ones.
    EXPECT_EQ(board->Rules().RackOf(me), server->Data().Players[0].As<LexaroPlayerStateDataParcel>()->Rack);
    EXPECT_EQ(board->PlaceTurn(true)->PlayWordStatus, PlayWordStatus::ERROR_NO_TILES);

    Ref<LexaroTurnData> opponentsTurn;
    board->EndTurn(turn);
    // The callback is registered before the opponent plays and fires when the record with the new
    // turn arrives.
    board->GetOpponentsTurn([&](auto& turn) { opponentsTurn = turn; });
    OpponentPlays(match.Word("seat", 10, 7, /*isVertical=*/true));  // its S turns HOUSE into HOUSES
    ReceiveRecord();
    ASSERT_TRUE(opponentsTurn);
    // Column 10 of row 7 is square 7 * 15 + 10 = 115, right after the E on 114. Downwards, the
    // word covers 115, 130, 145 and 160.
    EXPECT_EQ(LettersOn(115, 4, Down), "seat");
    EXPECT_TRUE(board->Tiles.IsBusy);
    // The record already gives the turn back to the player, although the board is still busy with
    // showing the word.
    EXPECT_TRUE(board->IsMyTurn());

    auto stateOf = [&](int square) { return board->Tiles.GetTile(square, TileLayer::BOARD)->VisualState; };
    // Square 114 holds the old E and 115 the new S. Both states are noted before the rebuild,
    // which has to arrive at the same ones from the record alone.
    const std::array liveStates{stateOf(114), stateOf(115)};
    board->Rebuild();
    EXPECT_EQ((std::array{stateOf(114), stateOf(115)}), liveStates)
        << "Only the S of HOUSES is marked as new";
    EXPECT_EQ(LettersOn(110, 6), "houses");
    EXPECT_EQ(board->Tiles.GetRackTiles().size(), 7u);
}

TEST_F(Board, AGoldenTileKeepsItsScoreWhenTheMatchIsReopened) {
    LayLetters("house", 110);
    board->PlaceTurn(true);
    // The override is set on the server's record after the word was played, so the reopened board
    // can know it just from the copy. Square 112 holds the U, the third letter from 110.
    server->Data().BoardState->ScoreOverrides.Set(112, 10);
    EnterGame(DeepCopy(server->game));
    EXPECT_EQ(board->Tiles.GetTile(112, TileLayer::BOARD)->Score, 10);
}

TEST_F(Board, AnUnlistedFinishedMatchLeavesNoDataBehind) {
    const Text id = board->GameId();
    // Sorting saves a rack order, so that there is something to remove later.
    board->Tiles.SortRack(Culture::Of("en-US"));
    board->ForfeitTurn();
    // The data has to outlast the forfeit itself, and goes when the board is disposed of.
    ASSERT_TRUE(turnService->HasGame(id));

    board->Dispose();
    EXPECT_FALSE(turnService->HasGame(id));
    // Letters without a saved place go last. The saved order had a Q but no A, so it would give
    // "q", "a" if it still existed.
    EXPECT_EQ(InSavedRackOrder(id, {"a", "q"}), (std::vector<Text>{"a", "q"}))
        << "No order is saved any more";
}

TEST_F(Board, AGameWithoutBoardRulesIsRefused) {
    auto puzzle = DeepCopy(server->game);
    // The board's data stays in the copy, so it's the lack of modules that makes the constructor
    // throw.
    puzzle->Config->Modules.clear();
    EXPECT_THROW(BoardRules(puzzle, board->Rules().Dictionary), InvalidDataSupplied);
}

TEST_F(Board, ANewerRecordReplacesTheOldOneDuringATurn) {
    // The version rises without a new turn, so the board can't rely on the number of turns to
    // notice the newer record.
    ++server->game->Version;  // as after the use of a booster
    ReceiveRecord();
    EXPECT_EQ(board->Rules().Game, turnService->GameDetailDto());
    EXPECT_EQ(board->Rules().Game->Version, server->game->Version);
}

TEST_F(Board, AfterAnOpponentLeftTheNextOnesTilesAreShown) {
    // With `other` gone, player 33 is the next opponent, and the seven tiles in the UI layer stand
    // for that player's rack.
    match.Start({me, other, 33});
    match.manager->ProcessAction(TestGame::By(other, Make<PlayerLeaveByResignOutOfTurnAction>()));
    turnService->SaveTurn(
        match.game->GameId, "1");  // the board has already shown that this opponent has left
    EnterGame(match.game);
    EXPECT_TRUE(board->IsMyTurn());
    EXPECT_EQ(board->Tiles.GetTilesOfLayer(TileLayer::UI).size(), 7u);
}

TEST_F(Board, LaidTilesStayInPlaceWhenTheMatchIsReopened) {
    board->Tiles.SortRack(Culture::Of("en-US"));
    const auto order = Rack();
    LayLetters("house", 110);
    EnterGame(match.game);
    EXPECT_EQ(LettersOn(110, 5), "house");
    EXPECT_TRUE(board->Tiles.DirtyTiles);
    // The five tiles have to return to their old places in the sorted order, not to the end of the
    // rack. The second reopening checks that the saved order has survived as well.
    board->Tiles.RackRecall(SNAP);
    EXPECT_EQ(Rack(), order);
    EnterGame(match.game);
    EXPECT_EQ(Rack(), order);
}

TEST_F(Board, TilesLaidAheadStayUnlessTheOpponentNeedsTheirPlace) {
    // The opponent exchanges a tile, or plays a word that covers square 112.
    for (auto [square, stays] : {std::pair(0, true), {112, false}}) {
        // In the second round, this takes back the two tiles that stayed on squares 0 and 1.
        board->Tiles.RackRecall(SNAP);
        board->EndTurn(board->PassTurn());
        LayLetters("ho", square);
        board->GetOpponentsTurn([](auto&) {});

        if (stays) {
            OpponentPlays(match.Swap("c"));
        } else {
            // The word starts on square 7 * 15 + 6 = 111 and runs to 114, so it takes both 112 and
            // 113, where the player's "ho" lies.
            OpponentPlays(match.Word("seat", 6, 7));
        }
        ReceiveRecord();

        // Two of seven tiles are still laid if they could stay. Otherwise, they are back on the
        // rack.
        EXPECT_EQ(Rack().size(), stays ? 5u : 7u);
        EXPECT_EQ(LettersOn(square, 2) == "ho", stays);
        // Both calls prepare the next round, which starts with the player's own pass on an idle
        // board.
        board->EndOpponentsTurn();
        board->Tiles.IsBusy.Set(false);
    }
}

TEST_F(Board, LettersDealtDuringTheOpponentsTurnReachTheRack) {
    // As if the bag had been empty until a player left, whose tiles came back into it.
    match.Player(0).Rack = {"h", "o"};
    EnterMatch();
    LayLetters("ho", 0);

    board->EndTurn(board->PassTurn());
    board->GetOpponentsTurn([](auto&) {});
    OpponentPlays(match.Word("seat", 6, 7));
    ReceiveRecord();
    // The other five letters don't arrive while the opponent's word is being shown, but with
    // EndOpponentsTurn().
    EXPECT_EQ(Rack().size(), 2u);

    board->EndOpponentsTurn();
    EXPECT_EQ(Rack().size(), 7u);
}

TEST_F(Board, ARefusedWordChangesNothing) {
    LayLetters("xq", 112);
    auto turn = board->PlaceTurn(true);

    EXPECT_TRUE(turn->HasErrorStatus());
    EXPECT_EQ(server->Data().TurnCount(), 0);
    // UpdateRack() can be called with a refused turn, too, and then adds nothing.
    EXPECT_EQ(board->UpdateRack(turn), 0);
    // Unlike a played word, refused tiles can still be taken back, which brings the rack to seven
    // again.
    EXPECT_TRUE(board->Tiles.RackRecall(SNAP));
    EXPECT_EQ(board->Tiles.GetRackTiles().size(), 7u);
}

TEST_F(Board, ExchangedTilesAreReplaced) {
    auto rack = board->Tiles.GetRackTiles();
    auto turn = board->SwapTurn({rack[5], rack[6]});
    EXPECT_EQ(turn->TilesSwapped, 2);
    EXPECT_EQ(board->UpdateRack(turn), 2);
    // An exchange without a booster ends the turn, so a pass right after it is refused.
    EXPECT_EQ(board->PassTurn()->PlayWordStatus, PlayWordStatus::ERROR_NOT_YOUR_TURN);
}

TEST_F(Board, ATurnMadeWhileTheBoardWasClosedIsShownFirst) {
    LayLetters("house", 110);
    board->PlaceTurn(true);
    // The board is closed before the opponent plays, so the turn first reaches it with the record
    // it's opened with.
    gameService->ExitGame();

    OpponentPlays(match.Word("seat", 10, 7, /*isVertical=*/true));
    EnterGame(DeepCopy(server->game));

    ASSERT_TRUE(board->OpponentTurnPending());
    EXPECT_EQ(LettersOn(110, 5), "house");
    // The word is in the record already, but its squares stay empty until the turn is asked for.
    EXPECT_EQ(LettersOn(115, 4, Down), "....");
    // No new record is needed here: the turn is waiting, so its tiles are laid during this call.
    board->GetOpponentsTurn([](auto&) {});
    EXPECT_EQ(LettersOn(115, 4, Down), "seat");
    EnterGame(DeepCopy(server->game));
    // Showing the turn was enough to mark it as seen, even without EndOpponentsTurn().
    EXPECT_FALSE(board->OpponentTurnPending());
}

TEST_F(Board, TheRackKeepsThePlayersOrder) {
    SaveRackOrder("saved", {"e", "a", "t", "s"});
    EXPECT_EQ(
        InSavedRackOrder("saved", {"s", "a", "t", "e", "r"}), (std::vector<Text>{"e", "a", "t", "s", "r"}));
    // The saved order is E, A, T, S. A and T aren't on this rack and are skipped, and X, which has
    // no saved place, follows at the end.
    EXPECT_EQ(InSavedRackOrder("saved", {"s", "x", "e"}), (std::vector<Text>{"e", "s", "x"}));

    board->Tiles.SortRack(Culture::Invariant());
    EXPECT_EQ(Rack(), "ehoqsux");
    // No order is saved by hand here, so SortRack() itself has to have stored it.
    EnterGame(match.game);
    EXPECT_EQ(Rack(), "ehoqsux");
}

TEST_F(Board, TheEndIsReportedOnceTheBoardIsIdle) {
    int reportCount = 0;
    auto gameOverConnection = board->OnGameOver.Connect([&] { ++reportCount; });
    board->Tiles.IsBusy.Set(true);

    board->EndTurn(board->ForfeitTurn());
    EXPECT_TRUE(board->IsGameOver());
    // Gives the report enough time to come too early, so the zero below isn't just a matter of
    // timing.
    WaitFiveSeconds();
    EXPECT_EQ(reportCount, 0);

    board->Tiles.IsBusy.Set(false);
    WaitFiveSeconds();
    EXPECT_EQ(reportCount, 1);
}

// Repeats a match between two computer players. The client and the server have to draw the same letters.
TEST_F(Board, AWholeMatchIsTheSameHereAndOnTheServer) {
    auto recording =
        SelfPlay::Play("classic", GameLocale::English_US, 42, std::array{MakeMind("phased-easy")});
    // The seed 42 is the same as in the recording, so the bag gives out the same letters in the
    // same order.
    server->game =
        NewClassicGame(recording.game->GameId, {me, other}, ClassicBoard(), GameLocale::English_US, 42);
    // The first action is already in the record when the board opens, which is why the loop starts
    // with the second one.
    server->Apply({recording.postedActions[0]});
    EnterGame(DeepCopy(server->game));
    int endCount = 0;
    auto gameOverConnection = board->OnGameOver.Connect([&] { ++endCount; });

    for (auto& action : std::span(recording.postedActions).subspan(1)) {
        if (action->UserId == other) {
            server->Apply({action});
            // This also triggers the callback that was registered after the player's last move.
            ReceiveRecord();
            continue;
        }
        const auto turn = Repeat(action);
        ASSERT_EQ(turn->PlayWordStatus, PlayWordStatus::PLAYED);

        // The order is that of a real turn: new letters first, then the exchanged tiles go, the
        // turn ends, and the wait for the answer begins.
        board->UpdateRack(turn);
        board->ClearPendingTiles();
        board->EndTurn(turn);
        board->GetOpponentsTurn([&](auto&) {
            board->EndOpponentsTurn();
            // Without this, the board would stay busy and the end of the game wouldn't be
            // reported.
            board->Tiles.IsBusy.Set(false);
        });
    }
    WaitFiveSeconds();

    EXPECT_EQ(endCount, 1);
    for (int seat : {0, 1}) {
        // The scores come from the board's own record, so they show whether each repeated move
        // counted as it did in the recording.
        EXPECT_EQ(board->Rules().Game->Players[seat]->Score, recording.game->Players[seat]->Score);
    }
    EXPECT_EQ(
        board->Tiles.GetTilesOfLayer(TileLayer::BOARD).size(), server->Data().BoardState->Tiles().size());
}
