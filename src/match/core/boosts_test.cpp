// Tests boosters in a match without a screen.
#include "match/core/testing.h"
#include "platform/foundation/testing.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using enum BoostType;

namespace {

// Lists boosters, but the player can't afford any of them.
struct Store : ILexaroPurchaseService {
    // Answers before it returns, so no test has to wait for the listings. The items have nothing
    // but their ListingId set.
    void GetProducts(const Text&, Answer<Products> callback) override {
        Products products;
        for (auto* key : {"Boost.Radar", "Boost.QuickWord", "Exchange.Tile.Boost", "Boost.BlankTile"}) {
            products.emplace_back(Make<PurchaseItemModel>())->ListingId = key;
        }
        callback(products);
    }
    // Because of this, a booster whose free uses are gone ends up as OOC, which the first test
    // relies on.
    bool CanAfford(const PurchaseItemModel&) override { return false; }
    bool EnsureCanAfford(const PurchaseItemModel&, const Text&, const Text&) override { return false; }
    void DisplayUpsell(const Text&, int, const Text&, const Text&) override {}
    void Buy(Ref<LexaroPurchaseModel>) override {}
};

struct Boosters : MatchTest {
    // The store has to be registered before the match is entered. Only the player called me gets
    // freebies here. A test that changes the game afterwards enters it again, so that the board
    // starts from the changed data.
    Boosters() {
        CommonServiceFactory::Register<ILexaroPurchaseService, Store>();
        auto boosts = Make<BoostsDataParcel>();
        boosts->BoostStorefrontContext = "Boosts";
        // One blank is the limit, so a rack that has got one from the booster is already full in
        // this respect.
        boosts->MaxRackBlankTiles = 1;
        boosts->BoostsAvailablePerUser[me] = {WordRadarBoost, QuickWordBoost, WordHintBoost};
        boosts->FreeBoosts = {SwapTileBoost, BlankTileBoost};
        boosts->FreebiesLeft[me] = {{WordRadarBoost, 1}, {QuickWordBoost, 1}, {WordHintBoost, 1}};
        // Two uses a turn, but only one of them free. After the first, another is still allowed
        // but has to be paid for. With a limit of 1 the booster would report that it is used up,
        // and not that currency is lacking.
        boosts->MaxUsesPerTurnPerUser[me] = {{WordRadarBoost, 2}};
        match.Start({me, other}, {"LexaroBoostModule"}, {boosts});
        match.Player(0).Rack = ownLetters;
        EnterMatch();
    }
    LexaroBoostModel& Boost(BoostType type) { return *gameService->Boosts().GetBoostByType(type); }
    // The number of squares that the radar has marked.
    auto CountMarkedSquares() {
        return std::ranges::count(
            board->Squares.Squares, GlowStates::ON, [](auto& square) { return square->WordRadar.State; });
    }
    // How many uses of boosters the server has recorded.
    auto CountUses() {
        // Reads the server's list and not the board's, so a use that the board still holds back
        // isn't counted.
        return std::ranges::count(
            server->Data().Actions, ActionType::USE_BOOST, [](auto& action) { return action->ActionType(); });
    }
};

}

TEST_F(Boosters, TheRadarIsPaidOnceAndLastsUntilTheRackChanges) {
    EXPECT_EQ(Boost(WordRadarBoost).BoostState, BoostStates::FREE);
    // The values are what each press should lead to: the first marks the squares, the second hides
    // the marks, and the third shows them again. All three leave the booster in use, and together
    // they count as one.
    for (bool isOn : {true, false, true}) {
        board->Boosts.RadarBoost(Boost(WordRadarBoost));
        EXPECT_EQ(CountMarkedSquares() > 0, isOn);
        EXPECT_EQ(Boost(WordRadarBoost).ToggleStatus, isOn);
        EXPECT_EQ(Boost(WordRadarBoost).BoostState, BoostStates::IN_USE);
    }
    EXPECT_EQ(CountUses(), 1);

    // Passing the booster makes this a swap that doesn't cost the turn, which IsMyTurn() confirms
    // below.
    auto swap = board->SwapTurn(
        {board->Tiles.GetRackTiles()[0]}, gameService->Boosts().GetBoostByType(SwapTileBoost));
    EXPECT_EQ(board->UpdateRack(swap), 1);
    EXPECT_TRUE(board->IsMyTurn());
    EXPECT_EQ(CountMarkedSquares(), 0);
    // The marks were for the old rack, so the radar is no longer in use. Its freebie is spent and
    // the store refuses, hence OOC.
    EXPECT_EQ(Boost(WordRadarBoost).BoostState, BoostStates::OOC);
}

TEST_F(Boosters, AreSentWithTheNextTurnInARush) {
    auto limit = Make<TurnLimitDataParcel>();
    limit->TurnLimit = 10;
    // Fetched before Start() is called again, because the new match is to get the same offer.
    auto boosts = GetParcel<BoostsDataParcel>(match.game->Data);
    match.Start({me}, {"LexaroBoostModule"}, {boosts, limit, Make<SwapTilesV2DataParcel>()});
    match.game->GameMode = Lexaro::GameMode::SIT_N_GO;
    match.Player(0).Rack = ownLetters;
    EnterMatch();

    // The word is ended on the board before the server's answer to it has been received. The radar
    // is then pressed in this gap.
    LayLetters("house", 110);
    auto house = board->PlaceTurn(true);
    board->UpdateRack(house);
    board->EndTurn(house);

    board->Boosts.RadarBoost(Boost(WordRadarBoost));
    // The radar works on the board at once, while its use waits to be sent.
    EXPECT_EQ(CountUses(), 0);
    ReceiveRecord();  // the server's answer to the word
    // The second press hides the marks again, and isn't another use.
    board->Boosts.RadarBoost(Boost(WordRadarBoost));
    EXPECT_EQ(CountMarkedSquares(), 0);

    // The player's rack changes. What was found for the old one no longer counts.
    auto& adviceByUser = board->Boosts.PreparedParcel<SwapTilesV2DataParcel>()->UserContexts;
    // Advice planted by hand, only to see that the change of a tile clears it.
    adviceByUser[me] = Make<SwapTilesV2UserContext>();
    EXPECT_TRUE(board->Boosts.BlankTileBoost(Boost(BlankTileBoost), board->Tiles.GetRackTiles()[0]));
    EXPECT_TRUE(adviceByUser.Empty()) << "The advice was for the old rack";
    EXPECT_FALSE(board->SwapTurn({board->Tiles.GetRackTiles()[0]})->HasErrorStatus());
    // The swap takes the waiting uses with it: one of the radar and one of the blank.
    EXPECT_EQ(CountUses(), 2);
    EXPECT_FALSE(board->Boosts.FindUse(WordRadarBoost));
}

TEST_F(Boosters, DoNotHideTheOpponentsLastWordAfterReopening) {
    // Passing puts the opponent on turn.
    board->EndTurn(board->PassTurn());
    // The rack is set by hand because it must contain the letters of "seat", which the opponent
    // plays next.
    PlayerOf(server->Data(), other)->Rack = {"c", "a", "t", "s", "e", "e", "e"};
    OpponentPlays(match.Word("seat", 6, 7));
    ReceiveRecord();

    board->GetOpponentsTurn([](auto&) {});
    board->EndOpponentsTurn();

    // This makes a booster's use the newest action on the server, later than the opponent's word.
    // Whoever looks for the last turn has to look past it.
    board->Boosts.RadarBoost(Boost(WordRadarBoost));
    ASSERT_EQ(CountUses(), 1);
    // Both ways of building the board anew are tried: from the game it has, and from a fresh copy
    // of the server's.
    board->Rebuild();
    EXPECT_EQ(board->LastProcessedTurn()->TurnType, TurnType::PLAY);
    // A copy, so that the board doesn't share the server's own game object.
    EnterGame(DeepCopy(server->game));
    EXPECT_EQ(board->LastProcessedTurn()->TurnType, TurnType::PLAY);
}

TEST_F(Boosters, CostNothingOnceTheMatchIsOver) {
    // The opponent gives up. The board still shows the player's turn.
    server->Apply({TestGame::By(me, Make<ResignAction>())});
    ReceiveRecord();

    // The press must be refused although the board still looks playable, and the refusal must
    // leave both the marks and the freebie as they were.
    EXPECT_FALSE(board->Boosts.RadarBoost(Boost(WordRadarBoost)));
    EXPECT_EQ(CountMarkedSquares(), 0);
    EXPECT_TRUE(GetParcel<BoostsDataParcel>(board->Rules().Game->Data)->HasFreebieLeft(me, WordRadarBoost));
}

TEST_F(Boosters, AQuickWordCanBeLaidAgainForFreeAndPlayed) {
    board->Boosts.QuickWordBoost(Boost(QuickWordBoost));
    EXPECT_EQ(Boost(QuickWordBoost).BoostErrorMessageStates, BoostErrorMessageStates::WORD_ON_BOARD);
    // With false, the laid word is only scored and not played. The score is kept to compare it
    // with what the server gives later.
    int score = board->PlaceTurn(false)->TurnScore;
    // Taking the tiles back must not end the use: the state goes from DISABLED, with the word on
    // the board, to IN_USE.
    board->Tiles.RackRecall(TileAnimationType::SNAP);
    EXPECT_EQ(Boost(QuickWordBoost).BoostState, BoostStates::IN_USE);

    // Lays the word a second time. The equal score and the single recorded use show that this was
    // neither a new search with another result nor a new charge.
    board->Boosts.QuickWordBoost(Boost(QuickWordBoost));
    EXPECT_EQ(board->PlaceTurn(true)->PlayWordStatus, PlayWordStatus::PLAYED);
    EXPECT_EQ(server->game->Player(me)->Score, score);
    EXPECT_EQ(CountUses(), 1);
}

TEST_F(Boosters, FindTheSameWordsAsTheServer) {
    // The J is a blank, which scores nothing on either side.
    Lexaro::Lay(*match.Data().BoardState, *match.Data().BoardLayout, "J", 7, 7, false);
    // Entered again, because the constructor had opened the match before the tile was laid.
    EnterMatch();
    // The moves are searched for in the background. The loop below expects a turn from each call
    // at once, so the search has to be done first.
    Testing::RunUntil([&] { return board->Boosts.Moves().HasCache(); });

    // After each use the newest action on the board's side must equal the newest on the server's.
    for (auto type : {WordRadarBoost, QuickWordBoost, WordHintBoost}) {
        auto turn = board->Boosts.UseOnce(Boost(type));
        ASSERT_TRUE(turn);
        EXPECT_TRUE(Equal(board->Rules().Classic->Actions.back(), server->Data().Actions.back()));
    }
}

TEST_F(Boosters, ATileBecomesABlankHereAndOnTheServer) {
    // Positions count from 0, so 6 is the last tile of a rack of seven, and back() finds the same
    // tile on the server.
    board->Boosts.BlankTileBoost(Boost(BlankTileBoost), board->Tiles.GetTile(6, TileLayer::RACK));
    EXPECT_TRUE(board->Tiles.GetTile(6, TileLayer::RACK)->IsBlank);
    EXPECT_EQ(PlayerOf(server->Data(), me)->Rack.back(), " ");
    // The limit of one blank is reached by this very use.
    EXPECT_EQ(Boost(BlankTileBoost).BoostErrorMessageStates, BoostErrorMessageStates::MAX_ON_RACK);
}

TEST_F(Boosters, TheRadarIsUnavailableWithoutAPossibleMove) {
    // No word can be laid with these two letters. The rack was changed behind the board's back, so
    // RefreshUI() has to be called.
    match.Player(0).Rack = {"q", "z"};
    gameService->RefreshUI();
    // The number is negative until the moves have been counted. Checking earlier would find no
    // reason to disable the booster.
    Testing::RunUntil([&] { return gameService->Boosts().PossibleWords >= 0; });
    EXPECT_EQ(Boost(WordRadarBoost).BoostErrorMessageStates, BoostErrorMessageStates::NO_VALID_MOVES);
}

TEST_F(Boosters, TheBestMoveIsForThePlayersOwnLastTurn) {
    constexpr int leaver = 33;
    // The second round adds a player who leaves midway, so that the player's last own turn can't
    // be found by simply counting back by the number of players.
    for (auto& players : {std::vector{me, other}, std::vector{me, other, leaver}}) {
        match.Start(players);
        std::vector<Move> lastOwnMoves;  // what the player could have played at the last own turn
        // If seats play in the order given, the third player lays a word at turn 2 and leaves at
        // turn 5. In both rounds the player then has turn 12 and the opponent turn 13, so the last
        // own turn isn't the newest one.
        for (int turn = 0; turn < 14; ++turn) {
            const int onTurn = match.game->CurrentPlayerId;
            // The third player plays only one word, and then leaves.
            if (onTurn == leaver && turn > 2) {
                ASSERT_TRUE(
                    match.manager->ProcessAction(TestGame::By(leaver, Make<PlayerLeaveByResignAction>())));
                continue;
            }
            auto rack =
                BotMoveHelper::CreateRack(GameLocale::English_US, PlayerOf(match.Data(), onTurn)->Rack);
            // Scans the board and rack as they are before the move, since the best move has to be
            // judged by what was possible then.
            auto possibleMoves =
                DawgBoardScanner(DawgFile{GameLocale::English_US})
                    .Scan(*match.Data().BoardLayout, *match.Data().BoardState, rack, ActualScores);
            auto play = TestGame::By(onTurn, Make<PlayTilesAction>());
            auto laidTiles = MoveToPlayedTiles(rack, possibleMoves.at(0), *match.Data().BoardLayout,
                *match.Data().BoardState, GameLocale::English_US);
            play->Tiles = BotMoveHelper::ToTransferTiles(laidTiles);
            ASSERT_TRUE(match.manager->ProcessAction(play));
            // Overwritten at each own turn, so the moves of the last one remain after the loop.
            if (onTurn == me) lastOwnMoves = possibleMoves;
        }

        EnterGame(match.game);
        // Copied after entering, so that the comparison below shows only what the search for the
        // best move changed.
        auto before = DeepCopy(match.game);

        Ref<LexaroTurnData> best;
        board->Boosts.GetPreviousTurnBestMove([&](const auto& turn) { best = turn; });
        Testing::RunUntil([&] { return best != nullptr; });
        // Only scores are compared, because several moves may share the highest one.
        EXPECT_EQ(best->TurnScore, std::ranges::max(lastOwnMoves, {}, &Move::score).score) << players.size();
        EXPECT_TRUE(Equal(before, match.game)) << "The match itself hasn't changed";

        // The tiles that show the best move are extra ones. Removing them must bring the count
        // back to exactly this number.
        int tileCount = board->Tiles.Tiles.Count();
        board->Boosts.CreateScholarTiles(*best);
        EXPECT_GT(board->Tiles.Tiles.Count(), tileCount);
        board->Boosts.RemoveGhostTiles();
        EXPECT_EQ(board->Tiles.Tiles.Count(), tileCount);
    }
}

TEST_F(Boosters, OfVersion2AreCountedTheSameOnTheServer) {
    // Uses left in the match and uses per turn are separate limits. The swap has 2 and 1, so its
    // second use in this turn must fail although one is left.
    auto offer = Make<LexaroBoostsV2DataParcel>();
    offer->BoostsAvailable[me] = {SwapTilesV2Boost, BlankTileBoost};
    offer->HintsAvailable[me] = {SwapTilesV2Boost};
    offer->BoostsUsagesLeft[me] = {{SwapTilesV2Boost, 2}, {BlankTileBoost, 1}};
    offer->MaxUsesPerTurn[me] = {{SwapTilesV2Boost, 1}, {BlankTileBoost, 1}};
    offer->BoostsUsedCurrentTurn = {{SwapTilesV2Boost, 0}, {BlankTileBoost, 0}};
    offer->MaxRackBlankTiles = 1;
    match.Start({me, other}, {"LexaroBoostsV2Module"}, {offer});
    match.Player(0).Rack = ownLetters;
    EnterMatch();

    // Fetched anew at each call, so that the checks see the server's present counts.
    auto offerOnServer = [&] { return GetParcel<LexaroBoostsV2DataParcel>(server->game->Data); };
    EXPECT_TRUE(offerOnServer()->IsBoostAvailable(me, BlankTileBoost));
    EXPECT_FALSE(offerOnServer()->IsHintAvailable(me, BlankTileBoost));
    EXPECT_FALSE(offerOnServer()->IsBoostAvailable(other, SwapTilesV2Boost));
    auto exchange = [&](char letter) {
        auto swap = Make<SwapTilesV2BoostAction>();
        swap->Tiles = {TestGame::Tile(letter)};
        return board->UseBoost(swap);
    };

    EXPECT_TRUE(exchange('q'));
    EXPECT_FALSE(exchange('x')) << "This booster can be used only once in a turn";
    auto blank = Make<BlankTileBoostAction>();
    blank->Tile = TestGame::Tile('x');
    // The limit per turn is counted for each booster, so the refused swap doesn't stop the blank.
    EXPECT_TRUE(board->UseBoost(blank));

    // One accepted swap takes 2 to 1, and the blank goes from 1 to 0. The refused swap must not be
    // counted.
    EXPECT_EQ(offerOnServer()->BoostsUsagesLeft[me][SwapTilesV2Boost], 1);
    EXPECT_EQ(offerOnServer()->BoostsUsagesLeft[me][BlankTileBoost], 0);
    // The match was given this same object, and it must have been counted down as the server's
    // was.
    EXPECT_TRUE(Equal(offerOnServer(), offer));
    EXPECT_EQ(PlayerOf(server->Data(), me)->Rack, match.Player(0).Rack);
    EXPECT_EQ(std::ranges::count(match.Player(0).Rack, Text(" ")), 1);
}
