/*
 * Tests what boosts cost, how often they can be used and which tiles or squares they yield. The
 * fixture registers one fake shop for four services, and StartWithBoosts starts a game between
 * users 11 and 22 that shares the `boosts` parcel with the test, so limits can be changed before
 * or after the start. Tests send actions through TryAction, which gives an empty text for an
 * accepted action and otherwise the refusal, or directly through the manager. Then they look at
 * the fields of the action, the racks, the purse and the ledger.
 */
#include <gmock/gmock.h>

#include "platform/foundation/api/records/inventory.h"
#include "rules/modes/lexaro_boost_modules.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

using Letters = std::vector<Text>;
const std::string NoFreeUse = RefusalCode(LexaroErrors::Boosts::FreeBoostNotAvailable);

// A shop whose customers share one purse. The name of a listing tells its price and what it contains, as in
// "3 Coins for 1 Boost.WordHint".
struct Shop : ICommonInventoryService,
              ICommonStorefrontService,
              ICommonCommodityService,
              IPlayerStatsService {
    OrderedMap<Text, int> purse{{"Coins", 10}};
    std::vector<LedgerEntry> ledger;
    int turnsTaken = 100;

    int CommodityCount(int, const Text& key) override { return purse.Get(key); }
    // Doesn't check the balance, so a refusal for lack of money has to come from the code under
    // test. The purse can become negative.
    bool DebitCommodity(int, const Text& key, int count, const LedgerEntry& entry) override {
        purse[key] -= count;
        ledger.push_back(entry);
        return true;
    }
    static LineItems ParseLine(std::string_view words) {
        auto line = Make<LineItemAdjustmentDto>();
        // Only the first character is read, so quantities must have one digit: "3 Coins" gives 3
        // and "Coins".
        line->Quantity = words[0] - '0';
        line->CommodityKey = words.substr(2);
        return {line};
    }
    LineItems GetListingDebits(const Text&, const Text& listing) override {
        // Without " for ", the whole listing is the price. That is why "6 Coins" is enough in
        // tests that don't care what is bought.
        return ParseLine(listing.View().substr(0, listing.View().find(" for ")));
    }
    LineItems GetListingCredits(const Text&, const Text& listing) override {
        // Skips the five characters of " for ": "3 Coins for 1 Boost.WordHint" leaves "1
        // Boost.WordHint".
        return ParseLine(listing.View().substr(listing.View().find(" for ") + 5));
    }
    bool CommodityKeyIsOfCategory(const Text& key, std::string_view) override {
        return key.View().starts_with("Boost.");
    }
    int64_t GetStat(int, const Text&) override { return turnsTaken; }
    // Nothing is ever added to the purse. It only changes through DebitCommodity.
    bool CreditCommodity(int /*userId*/, const Text& /*key*/, int /*count*/, const LedgerEntry&) override {
        return false;
    }
    Text GetEquippedItem(int /*userId*/, std::string_view /*category*/) override { return nullptr; }
};

struct LexaroBoosts : testing::Test, TestGame {
    // The test framework creates a new fixture for each test, so each begins with its own shop, 10
    // Coins and an empty ledger.
    LexaroBoosts() {
        CommonServiceFactory::Register<ICommonInventoryService>(shop);
        CommonServiceFactory::Register<ICommonStorefrontService>(shop);
        CommonServiceFactory::Register<ICommonCommodityService>(shop);
        CommonServiceFactory::Register<IPlayerStatsService>(shop);
    }
    void StartWithBoosts(DataParcels others = {}) {
        others.push_back(boosts);
        Start({11, 22}, {"LexaroBoostModule"}, others);
        // Replaces the random tiles after the start, so that tests know the rack. This leaves the
        // bag as it is.
        Player(0).Rack = {"c", "a", "t", "x", "x", "x", "x"};
    }
    // Creates a boost for the player whose turn it is at the time of the call. Without a listing
    // it asks for a free use, otherwise for a paid one.
    template <class A>
    Ref<A> NewBoost(const Text& listing = {}) {
        auto action = By(game->CurrentPlayerId, Make<A>());
        action->BoostListing = listing;
        return action;
    }

    Ref<Shop> shop = Make<Shop>();
    Ref<BoostsDataParcel> boosts = Make<BoostsDataParcel>();
};

// Squares are numbered row by row, as y * 15 + x. Each tile must have a BoardIndex.
std::vector<int> SquaresOf(const std::vector<Ref<TransferTile>>& tiles) {
    std::vector<int> squares;
    for (auto& tile : tiles) squares.push_back(*tile->BoardIndex);
    return squares;
}

}

TEST_F(LexaroBoosts, CostAFreeUseOrTheStorePrice) {
    StartWithBoosts();
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>()), NoFreeUse);
    // This one free use is spent by the next action, and the one after it is refused again.
    boosts->IncrementFreeBoostLeft(11, BoostType::WordHintBoost);
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>()), "");
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>()), NoFreeUse);

    // 10 - 6 leaves 4 Coins, too few for the second purchase. That one is refused before anything
    // is debited.
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("6 Coins")), "");
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("6 Coins")), "Not enough of Coins in inventory");

    EXPECT_EQ(shop->purse.Get("Coins"), 4);
    ASSERT_EQ(shop->ledger.size(), 1u);
    EXPECT_EQ(shop->ledger[0].Type->InternalValue, "WordHintBoost");
    EXPECT_EQ(shop->ledger[0].ReferenceId, "2");  // the second use in this turn
    // The free use and the paid one count, the refused attempts don't.
    EXPECT_EQ(boosts->BoostsUsed[11][BoostType::WordHintBoost], 2);

    manager->ProcessAction(By(11, Make<PassTurnAction>()));
    EXPECT_TRUE(boosts->BoostsThisTurn.Empty());
    // It is now the turn of player 22, who was never given a free use. A boost listed in
    // FreeBoosts doesn't need one.
    boosts->FreeBoosts = {BoostType::WordHintBoost};
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>()), "");
}

TEST_F(LexaroBoosts, AreRecordedUnderTheirTournament) {
    auto tournament = Make<TournamentDataParcel>();
    tournament->TournamentId = "t1";
    StartWithBoosts({tournament, Make<BlitzTimerDataParcel>()});

    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("1 Coins")), "");
    // The tournament's ID takes the place of the number of the use in this turn.
    EXPECT_EQ(shop->ledger.at(0).ReferenceId, "t1");
    EXPECT_EQ(shop->ledger[0].TransactionData.Get("item_category"), Value("DT Boost"));
    EXPECT_EQ(shop->ledger[0].TransactionData.Get("game_id"), Value());
}

TEST_F(LexaroBoosts, FailedUsesCostNothing) {
    StartWithBoosts();
    auto swap = NewBoost<SwapTilesBoostAction>("1 Coins");
    // There is no q on the rack, so the swap is refused.
    swap->Tiles = {Tile('q')};
    EXPECT_EQ(TryAction(swap), RefusalCode(LexaroErrors::LexaroGame::UnavailableTilesUsed));

    swap->Tiles = {Tile('x')};
    Data().TileBag->SetAvailableTiles({1, 6});
    // Being accepted isn't the same as being paid for: this swap passes, but the purse stays at 10
    // and no use is counted.
    EXPECT_EQ(TryAction(swap), "");
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(shop->purse.Get("Coins"), 10);
    EXPECT_TRUE(boosts->BoostsUsed.Empty());
}

TEST_F(LexaroBoosts, PaidUsesAreLimitedPerTurn) {
    boosts->MaxUsesPerTurnPerUser[11][BoostType::WordHintBoost] = 1;
    boosts->FreebiesLeft[11][BoostType::WordHintBoost] = 1;
    StartWithBoosts();
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("1 Coins")), "");
    // The limit of one paid use is reached. This refusal is a plain "false" instead of an error
    // code.
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("1 Coins")), "false");
    // The limit doesn't stop the free use, which is still available.
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>()), "");

    // Both players pass, so it is player 11's turn again and the count of paid uses starts afresh.
    for (int user : {11, 22}) manager->ProcessAction(By(user, Make<PassTurnAction>()));
    EXPECT_EQ(TryAction(NewBoost<WordHintAction>("1 Coins")), "");
}

TEST_F(LexaroBoosts, HintsAndRadarsFindPlayableWords) {
    boosts->FreeBoosts = EnumValues<BoostType>();
    StartWithBoosts();
    Player(0).Rack = {"v", "a", "v", "v", "t", "v", "v"};

    auto hint = NewBoost<WordHintAction>();
    manager->ProcessAction(hint);
    EXPECT_EQ(hint->HintTiles.size(), 3u);  // "vat" or "vav", but not "at"

    manager->ProcessAction(Word("vat", 6, 7));
    // With a single letter, only squares next to "vat" can be found. It lies on columns 6 to 8 of
    // row 7, so an s fits at column 9, or below the a at column 7.
    Player(1).Rack = {"s"};
    auto radar = NewBoost<WordRadarAction>();
    manager->ProcessAction(radar);
    EXPECT_THAT(SquaresOf(radar->RadarTiles), ElementsAre(7 * 15 + 9, 8 * 15 + 7));  // for "vats" and "as"

    auto finder = NewBoost<VadiRiveerRadarAction>();
    manager->ProcessAction(finder);
    EXPECT_EQ(finder->Turn, 1);

    auto selection = By(22, Make<VadiRiveerSelectAction>());
    // Choosing a square that the radar found yields the tiles to lay there. Only the s is new, so
    // there is one.
    selection->SelectedTile = radar->RadarTiles[0];
    manager->ProcessAction(selection);
    ASSERT_EQ(selection->WordTiles.size(), 1u);
    EXPECT_EQ(selection->WordTiles[0]->BoardIndex, 7 * 15 + 9);

    auto emptySelection = By(22, Make<VadiRiveerSelectAction>());
    // A selection that matches no word is accepted and yields no tiles.
    emptySelection->SelectedTile = Tile('a');
    manager->ProcessAction(emptySelection);
    EXPECT_TRUE(emptySelection->WordTiles.empty());

    auto quick = NewBoost<QuickWordAction>();
    manager->ProcessAction(quick);
    EXPECT_EQ(quick->Tiles.size(), 1u);
}

TEST(QuickWord, ScoresAboutAsMuchAsThePlayerOnAverage) {
    std::vector<Move> moves(3);
    moves[0].score = 10;
    moves[1].score = 25;
    moves[2].score = 40;

    constexpr int average = 20;
    // With an average of 20, the shares 1 to 1.5 mean scores from 20 to 30, so only 25 fits.
    // Nothing fits 50 to 60 or 2 to 4, and then the nearest move is expected, 40 or 10. Both ends
    // are included: 10 to 40 keeps all three. A maximum of 0 sets no limit, while 30 drops the 40.
    struct {
        int minimum, maximum;
        float low, high;  // as shares of the average
        std::vector<float> scores;
    } cases[] = {
        {5, 0, 1, 1.5f, {25}},
        {5, 0, 2.5f, 3, {40}},
        {5, 0, 0.1f, 0.2f, {10}},
        {5, 0, 0.5f, 2, {10, 25, 40}},
        {5, 30, 0.5f, 2, {10, 25}},
    };
    for (auto& [minimum, maximum, low, high, scores] : cases) {
        BoostsDataParcel limits;
        limits.AbsMinQuickWordScore = minimum;
        limits.AbsMaxQuickWordScore = maximum;
        limits.MinPercentOfAvgScoreQuickWord = low;
        limits.MaxPercentOfAvgScoreQuickWord = high;
        std::vector<float> keptScores;
        for (auto& move : FilterBasedOnScore(moves, limits, average)) keptScores.push_back(move.score);
        EXPECT_EQ(keptScores, scores);
    }
}

TEST_F(LexaroBoosts, TurnTilesIntoBlanksUpToALimit) {
    boosts->FreeBoosts = {BoostType::BlankTileBoost};
    boosts->MaxRackBlankTiles = 1;
    StartWithBoosts();

    auto blank = NewBoost<BlankTileBoostAction>();
    // The a is taken from the middle of the rack, and the blank is added at the end.
    blank->Tile = Tile('a');
    EXPECT_EQ(TryAction(blank), "");
    EXPECT_THAT(Player(0).Rack, ElementsAre("c", "t", "x", "x", "x", "x", " "));
    EXPECT_EQ(Player(0).SpecialBlankTiles, 1);

    // The boost is free, but the one blank that MaxRackBlankTiles allows is already there.
    auto secondBlank = NewBoost<BlankTileBoostAction>();
    secondBlank->Tile = Tile('c');
    EXPECT_EQ(TryAction(secondBlank), RefusalCode(LexaroErrors::Boosts::MaxBlankTileBoostReached));
}

TEST_F(LexaroBoosts, OfferASwapBeforeTheFirstTurn) {
    boosts->AllowPreGameBoost = true;
    boosts->FreeBoosts = {BoostType::SwapTileBoost};
    StartWithBoosts();
    // Four sets of seven tiles are out of the bag: both racks and a spare one for each player. A
    // simulated pass mustn't put the spare one back.
    manager->ProcessAction(By(11, Make<PassTurnAction>()), GameModuleProcessFlags::Simulate);
    EXPECT_EQ(Data().TileBag->TilesLeft(), 100 - 28);

    auto swap = NewBoost<SwapTilesBoostAction>();
    swap->IsPreGame = true;
    EXPECT_EQ(TryAction(swap), "");
    // The test names no tiles. A swap before the game takes the whole rack, and its seven tiles
    // return to the bag.
    EXPECT_EQ(swap->TilesPlayed, "catxxxx");
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(Data().TileBag->TilesLeft(), 100 - 21);

    // Player 11 has used the offer and can't swap a second time.
    auto lateSwap = NewBoost<SwapTilesBoostAction>();
    lateSwap->IsPreGame = true;
    EXPECT_EQ(TryAction(lateSwap), "false");

    // Player 11 has no spare rack any more, so passing returns nothing. When player 22 passes, the
    // unused spare rack goes back, and only two racks remain outside the bag.
    manager->ProcessAction(By(11, Make<PassTurnAction>()));
    EXPECT_EQ(Data().TileBag->TilesLeft(), 100 - 21);
    manager->ProcessAction(By(22, Make<PassTurnAction>()));  // keeps the first rack
    EXPECT_EQ(Data().TileBag->TilesLeft(), 100 - 14);
}

TEST_F(LexaroBoosts, ANewGameGivesEachPlayerFreeUses) {
    // This game gets its boosts from AddBoosts and not from the fixture's `boosts`, so it needs
    // its own manager too.
    game = NewClassicGame("g1", {11, 22}, ClassicBoard(), GameLocale::English_US);
    AddBoosts(*game, 1);
    manager = std::make_unique<HxGameProgressManager>(game);
    manager->Init(DictionaryManager::ForLocale(GameLocale::English_US));
    manager->ProcessAction(MakeStartAction(*game));

    EXPECT_EQ(TryAction(NewBoost<WordRadarAction>()), "");
    EXPECT_EQ(TryAction(NewBoost<WordRadarAction>()), NoFreeUse);

    // Free uses are counted for each player: player 11 has none left, but player 22 still has one.
    manager->ProcessAction(By(11, Make<PassTurnAction>()));
    EXPECT_EQ(TryAction(NewBoost<WordRadarAction>()), "");
}

TEST_F(LexaroBoosts, LayNoOffensiveWordAcross) {
    boosts->FreeBoosts = EnumValues<BoostType>();
    boosts->AbsMinQuickWordScore = 100;  // so that the best word is chosen
    StartWithBoosts();
    // The word covers columns 12 and 13 of the last row. One square is left before the edge, where
    // the s on the rack would fit.
    Lay(*Data().BoardState, *Data().BoardLayout, "as", /*x=*/12, /*y=*/14, /*isVertical=*/false);
    Player(0).Rack = {"s", "o"};
    const int squareBehindAs = 14 * 15 + 14;  // in the corner

    auto quick = NewBoost<QuickWordAction>();
    EXPECT_EQ(TryAction(quick), "");
    // Makes sure that a word was found elsewhere. Without tiles, the next check would pass without
    // testing anything.
    EXPECT_FALSE(quick->Tiles.empty());
    EXPECT_THAT(SquaresOf(quick->Tiles), Not(Contains(squareBehindAs)));

    auto finder = NewBoost<VadiRiveerRadarAction>();
    EXPECT_EQ(TryAction(finder), "");
    EXPECT_THAT(SquaresOf(finder->AvailableTiles), Contains(squareBehindAs)) << "People may lay such a word";
    auto selection = By(11, Make<VadiRiveerSelectAction>());
    selection->SelectedTile = Make<TransferTile>();
    selection->SelectedTile->BoardIndex = uint16_t(squareBehindAs);
    // The finder shows the square as available, but choosing it suggests no word.
    manager->ProcessAction(selection);
    EXPECT_TRUE(selection->WordTiles.empty());
}

TEST_F(LexaroBoosts, QuickWordsSkipThePoorestMoves) {
    game = NewClassicGame("g1", {11, 22}, ClassicBoard(), GameLocale::English_US);
    AddBoosts(*game, 1);
    std::vector<Move> moves(3);
    moves[0].score = 4;
    moves[1].score = 12;
    moves[2].score = 40;

    auto& limits = *GetParcel<BoostsDataParcel>(game->Data);
    // The moves are in ascending order, so the 4 would come first if the limits of a new game let
    // it through.
    EXPECT_EQ(FilterBasedOnScore(moves, limits, /*averageScore=*/20).front().score, 12);
}

TEST_F(LexaroBoosts, UseCachedMovesInsteadOfSearching) {
    // Exactly as many uses as the test needs: two radars, with and without cached moves, and one
    // quick word.
    boosts->FreebiesLeft[11] = {{BoostType::WordRadarBoost, 2}, {BoostType::QuickWordBoost, 1}};
    StartWithBoosts();
    Move cat{.word = "cat", .x = 7, .y = 7, .score = 10, .rackLettersUsed = 3};
    const auto squaresOfCat = ElementsAre(7 * 15 + 7, 7 * 15 + 8, 7 * 15 + 9);

    auto radar = NewBoost<WordRadarAction>();
    radar->CachedMoves = {cat};
    EXPECT_EQ(TryAction(radar), "");
    EXPECT_THAT(SquaresOf(radar->RadarTiles), squaresOfCat);

    auto search = NewBoost<WordRadarAction>();
    EXPECT_EQ(TryAction(search), "");
    // The same rack finds more squares when the board is really searched. This shows that the
    // first radar used only the cached move.
    EXPECT_GT(search->RadarTiles.size(), 3u);

    auto quick = NewBoost<QuickWordAction>();
    quick->CachedMoves = {cat};
    EXPECT_EQ(TryAction(quick), "");
    EXPECT_THAT(SquaresOf(quick->Tiles), squaresOfCat);
}

TEST_F(LexaroBoosts, HintsCountBlanksOnTheBoardAsZero) {
    boosts->FreebiesLeft[11][BoostType::WordHintBoost] = 1;
    StartWithBoosts();
    // The capital letter lays a blank, which is worth nothing. A search that gave this q its usual
    // points would rate "qi" much higher and suggest other squares.
    Lay(*Data().BoardState, *Data().BoardLayout, "Q", /*x=*/7, /*y=*/7, /*isVertical=*/false);
    Lay(*Data().BoardState, *Data().BoardLayout, "h", /*x=*/2, /*y=*/6, /*isVertical=*/false);
    Player(0).Rack = {"i", "d"};

    auto hint = NewBoost<WordHintAction>();
    EXPECT_EQ(TryAction(hint), "");
    // "id" downwards, which also forms "hi". "qi" would score only 1 point.
    EXPECT_THAT(SquaresOf(hint->HintTiles), ElementsAre(6 * 15 + 3, 7 * 15 + 3));
}

TEST_F(LexaroBoosts, PurchasesIncludeFreeUses) {
    // Must be set before the start, when the listing is bought for player 11: 10 - 2 leaves 8
    // Coins, and three free uses are added.
    boosts->PreGameBoostListings = {"2 Coins for 3 Boost.QuickWord"};
    StartWithBoosts();
    EXPECT_EQ(boosts->FreebiesLeft[11][BoostType::QuickWordBoost], 3);
    EXPECT_EQ(shop->purse.Get("Coins"), 8);

    auto extension = By(22, Make<ExtendGameAction>());
    extension->PurchasedListing = "1 Coins for 2 Boost.QuickWord";
    extension->PurchasedStorefrontContext = "Extensions";
    manager->ProcessAction(extension);
    EXPECT_EQ(boosts->FreebiesLeft[22][BoostType::QuickWordBoost], 1);
    // The shop doesn't add what was bought to the purse, so the debit of one boost shows up as -1.
    EXPECT_EQ(shop->purse.Get("Boost.QuickWord"), -1);
}

TEST_F(LexaroBoosts, VersionTwoHasLimitsPerTurnAndGame) {
    const std::string noneThisTurn = RefusalCode(LexaroErrors::Boosts::BoostNotAvailableThisTurn);
    const std::string noneInThisGame = "-12007";
    auto limits = Make<LexaroBoostsV2DataParcel>();
    limits->BoostsUsagesLeft[11][BoostType::SwapTilesV2Boost] = 2;
    limits->MaxUsesPerTurn[11][BoostType::SwapTilesV2Boost] = 1;
    Start({11, 22}, {"LexaroBoostsV2Module"}, {limits});
    auto swap = [&] {
        // Each attempt gets two fresh q's, so the tiles to swap are always there and a refusal can
        // only come from the limits.
        Player(0).Rack = {"q", "q"};
        auto action = NewBoost<SwapTilesV2BoostAction>();
        action->Tiles = {Tile('q'), Tile('q')};
        return action;
    };

    EXPECT_EQ(TryAction(swap()), noneThisTurn);
    // Without an entry for this boost the first attempt was refused. An entry of 0 lets the next
    // one through.
    limits->BoostsUsedCurrentTurn.Set(BoostType::SwapTilesV2Boost, 0);
    EXPECT_EQ(TryAction(swap()), "");
    EXPECT_EQ(std::ranges::count(Player(0).Rack, Text("q")), 0);
    EXPECT_EQ(TryAction(swap()), noneThisTurn);

    for (int user : {11, 22}) manager->ProcessAction(By(user, Make<PassTurnAction>()));
    EXPECT_EQ(TryAction(swap()), "");
    // Two uses were allowed in this game, and both are spent. The higher limit per turn makes sure
    // that the refusal comes from the limit per game.
    limits->MaxUsesPerTurn[11][BoostType::SwapTilesV2Boost] = 5;
    EXPECT_EQ(TryAction(swap()), noneInThisGame);
}
