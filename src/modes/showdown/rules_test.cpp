// Tests what a showdown decides without a screen or a server.
#include <gmock/gmock.h>

#include "modes/api/records/live_tournaments.h"
#include "modes/showdown/round_flow.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/boost_parcels.h"

using namespace Lexaro;
using testing::ElementsAre;

// Letter bonuses apply to single tiles, then the word bonuses multiply the whole sum and each
// other. For the last case, 2*2 + 5 + 1 + 3 + 20*3 = 73, and 73 * 3 * 2 = 438. Slots that no tile
// covers don't count: two tiles give 2*2 + 5 = 9.
TEST(ShowdownScores, CoveredSlotsMultiplyLettersBeforeWords) {
    using enum PremiumTileType;
    const std::vector slots{DOUBLE_LETTER, NONE, TRIPLE_WORD, DOUBLE_WORD, TRIPLE_LETTER};
    const std::pair<std::vector<int>, int> cases[] = {
        {{2, 5}, 9},
        {{2, 5, 1}, 30},
        {{2, 5, 1, 3}, 78},
        {{2, 5, 1, 3, 20}, 438},
    };
    for (auto& [tiles, score] : cases) {
        EXPECT_EQ(ShowdownScoreCalculator::CalculateScore(tiles, slots), score);
    }
}

// The window is 80 to 120 percent of the average score. For 20, 4, 10 and 6 the average is 10, so
// only 10 lies between 8 and 12. For 2, 7 and 21 nothing lies there, and 7 is the closest. For 1,
// 1 and 4 the window is 1.6 to 2.4, which is nearer to 1, but the minimum of 9 makes 4 the
// expected choice.
TEST(ShowdownQuickWords, ScoreWithinTheLimitsOrAsCloseAsPossible) {
    const struct {
        std::vector<float> scores;
        int minScore;
        float chosen;
    } cases[] = {
        {{20, 4, 10, 6}, 0, 10},
        {{4, 6, 10, 20}, 15, 10},
        {{4, 6}, 10, 6},
        {{2, 7, 21}, 0, 7},
        {{2, 15, 13}, 0, 13},
        {{1, 1, 4}, 9, 4},
    };
    // The fixed seed makes the run repeatable.
    PseudoRandom random(1);
    for (auto& [scores, minScore, chosen] : cases) {
        std::vector<Move> moves;
        for (float score : scores) moves.emplace_back().score = score;
        BoostsDataParcel limits;
        limits.MinPercentOfAvgScoreQuickWord = 0.8f;
        limits.MaxPercentOfAvgScoreQuickWord = 1.2f;
        limits.AbsMinQuickWordScore = minScore;
        // The first score and the minimum are printed on failure, to tell which case it was.
        EXPECT_EQ(ShowdownQuickWord::GetMoveFromPossibleMoves(moves, limits, random).score, chosen)
            << scores[0] << ' ' << minScore;
    }
}

TEST(ShowdownRows, TilesAreDealtMovedReplacedAndGilded) {
    using enum PremiumTileType;
    using enum ShowdownPremiumTileStatus;
    RegisterRules();
    auto round = Make<ShowdownDataParcel>();
    round->TileBag = ClassicBoard()->TileBagState;
    // Takes out every blank, so that only tiles with a letter can be dealt.
    while (round->TileBag->TryPullSpecificLetter(" ")) {}
    round->RiggedRack = Make<RiggedRackConfig>();
    round->Round = Make<ShowdownDataParcelRound>();
    round->Round->Level = Make<ShowdownLevelDto>();
    auto& level = *round->Round->Level;
    // The rack holds more tiles than a word can take, which lets the test fill the word and still
    // have tiles left over.
    level.RackSize = 6;
    level.WordSize = 4;
    level.PremiumSquares = {NONE, NONE, NONE, DOUBLE_WORD};
    auto game =
        NewGame("g", {1}, Lexaro::GameType::RARADID, Lexaro::GameMode::SHOWDOWN, GameLocale::English_US);
    game->Config->Modules = {"ShowdownModule"};
    game->Data.push_back(round);
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));
    // The same seed deals the same tiles in each run. The checks below compare tiles by identity
    // and by count, not by letter.
    ShowdownRackBoardController rackBoard(
        manager.Module<ShowdownModule>(), /*randomSeed=*/7, /*specialTiles=*/{});
    auto countSpecials = [&] {
        return std::ranges::count_if(rackBoard.RackTiles(), [](auto& tile) { return tile->IsPremiumTile(); });
    };

    rackBoard.FlushBoardAndAddTiles();
    // A copy of the first deal. It still names the tiles after they have moved or been replaced.
    const auto tiles = rackBoard.Rack();
    EXPECT_TRUE(tiles[0]->IsPremiumTile());
    EXPECT_EQ(countSpecials(), 1);

    // A word has room for four tiles, which can be laid between others.
    rackBoard.AddTileToBoard(tiles[1]);
    // A single tile doesn't make a valid word.
    EXPECT_FALSE(rackBoard.IsGeneratedWordValid());
    // The word closes its gaps, so position 3 of a word with one tile means its end. In indices of
    // `tiles`, the word goes from 1 to 1 2, then 1 3 2, then 3 2 1, and AddTileToBoard appends 4.
    rackBoard.MoveTileToBoardPosition(3, tiles[2]);
    rackBoard.MoveTileToBoardPosition(1, tiles[3]);
    rackBoard.MoveTileToBoardPosition(2, tiles[1]);
    rackBoard.AddTileToBoard(tiles[4]);
    // Four tiles already fill the word, so the fifth is refused.
    EXPECT_FALSE(rackBoard.AddTileToBoard(tiles[5]));
    EXPECT_THAT(rackBoard.Word(), ElementsAre(tiles[3], tiles[2], tiles[1], tiles[4]));
    rackBoard.MoveTileToRack(tiles[2]);
    EXPECT_THAT(rackBoard.Word(), ElementsAre(tiles[3], tiles[1], tiles[4]));
    // The tile returns to the first free slot of the rack, which tiles[1] has left, and not to its
    // old slot 2.
    EXPECT_EQ(rackBoard.Rack()[1], tiles[2]);

    // New tiles come for the three that are laid, and one of them is special.
    rackBoard.FlushBoardAndAddTiles();
    EXPECT_EQ(rackBoard.RackTiles().size(), 6u);
    // tiles[0] was never laid, so it stays special, and one of the new tiles joins it.
    EXPECT_EQ(countSpecials(), 2);
    rackBoard.ReplaceTilesKeepingPremiumStatus();
    // The first tile is another object now, but a special tile keeps its score when it is
    // replaced.
    EXPECT_NE(rackBoard.Rack()[0], tiles[0]);
    EXPECT_EQ(rackBoard.Rack()[0]->Score, tiles[0]->Score);
    EXPECT_EQ(countSpecials(), 2);

    // Two of the six tiles are special, so four gildings use up the plain ones. After that, the
    // special tiles that are not yet gold get their turn.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(rackBoard.GildTile()->Score, 20);
    EXPECT_EQ(countSpecials(), 6);  // plain tiles are gilded first
    while (rackBoard.IsGilderBoostAvailable()) EXPECT_EQ(rackBoard.GildTile()->PremiumStatus, GOLD);
    // Once the boost is no longer available, GildTile changes nothing and returns null.
    EXPECT_EQ(rackBoard.GildTile(), nullptr);
}

namespace {

// The fixture is itself the controller that the state machine drives. Its flows only write down
// their name and leave the model alone, so the machine moves only when a test raises a change.
struct ShowdownRounds : testing::Test, IShowdownTournamentLobbyController {
    std::string flow;  // the one that was started last

    void StartGoalPresentation() override { flow = "goal"; }
    void StartSpectatorState() override { flow = "spectator"; }
    void StartTopPlayersState() override { flow = "top players"; }
    void StartRoundTransitionState() override { flow = "transition"; }
    void StartBuybackFlow() override { flow = "buyback"; }
    void StartEliminationFlow() override { flow = "eliminated"; }
    void StartGetRewardsFlow() override { flow = "rewards"; }
    void StartJackpotTopPlayersState() override { flow = "jackpot's end"; }
    void StartInterstitialFlow() override { flow = "interstitial"; }

    // An event of three rounds. A player who loses the first one can stay in the event for 5 gems.
    static Ref<ShowdownEventModel> Event() {
        ShowdownEventResponse event;
        event.TotalRounds = 3;
        event.MinSecondsLeftToSkipSpectatorMode = 3;
        // Data exists for the indices 0 and 1 only, although the event has three rounds. Index 2
        // therefore tests a round without data, and index 1 a round that allows no buyback.
        event.Rounds = {Make<ShowdownRoundDto>(), Make<ShowdownRoundDto>()};
        event.Rounds[0]->AllowsBuyback = true;
        event.Rounds[0]->BuybackCost = Make<CommodityCost>();
        event.Rounds[0]->BuybackCost->Amount = 5;
        return Make<ShowdownEventModel>(event);
    }
};

Ref<ShowdownPlayerDto> Player(int id, ShowdownPlayerStatus status = ShowdownPlayerStatus::In) {
    auto player = Make<ShowdownPlayerDto>();
    player->PlayerId = id;
    player->Status = status;
    return player;
}

}

// The two wins lie on either side of the limit of 3 seconds. The losses change one thing at a
// time: enough gems, one gem too few, no buyback left, and then a later round in which gems don't
// help.
TEST_F(ShowdownRounds, TheResultTimeAndGemsDecideWhatFollows) {
    RegisterRules();
    const struct {
        GameStatus result;
        int round, secondsLeft, buybacks, gems;
        const char* flow;
    } cases[] = {
        {GameStatus::Won, 0, 3, 0, 0, "spectator"},
        {GameStatus::Won, 0, 2, 0, 0, "top players"},
        {GameStatus::Lost, 0, 0, 1, 5, "buyback"},
        {GameStatus::Lost, 0, 0, 1, 4, "eliminated"},
        {GameStatus::Lost, 0, 0, 0, 9, "eliminated"},
        {GameStatus::Lost, 1, 0, 1, 9, "eliminated"},
        {GameStatus::Lost, 2, 0, 1, 9, "eliminated"},
    };
    for (auto& given : cases) {
        ShowdownTournamentLobbyModel model(Event());
        // The machine must exist before the result is set, because it begins in a round and sets
        // the status to Playing. It also overwrites `flow`, so the name from the previous case
        // can't satisfy the check.
        ShowdownStateMachine machine(model, *this);
        model.AvailableBuybacks = given.buybacks;
        model.PlayerGems = given.gems;
        auto& round = *model.GameplayModel;
        round.CurrentRound = given.round;
        round.GameStatus = given.result;
        round.Timer = ShowdownNow().AddSeconds(given.secondsLeft);
        // The fields above are set silently, and the machine sees them together here. A change
        // raised before the gems were set would be judged by incomplete data.
        round.RaiseChange();
        EXPECT_EQ(flow, given.flow) << &given - cases;
    }
}

TEST(ShowdownField, TheLastSixteenPlayersGetTheProfileView) {
    ShowdownAvatarMatrixController matrix;
    matrix.Init("t", Make<LexaroPlayerModel>(1, "Me"));
    // Of the 110 players, those from number 2 to `firstIn` - 1 have been eliminated.
    auto update = [&](int firstIn) {
        // Player 1 is the user's own and stays in throughout.
        std::vector players{Player(1)};
        for (int id = 2; id <= 110; ++id) {
            players.push_back(
                Player(id, id < firstIn ? ShowdownPlayerStatus::Out : ShowdownPlayerStatus::In));
        }
        matrix.PlayerMatrixUpdate(players);
    };
    update(0);
    EXPECT_EQ(matrix.NumPlayers(), 110);
    // With the whole field still in, player 110 has no avatar of their own.
    EXPECT_EQ(matrix.FindAvatar(110), nullptr);
    // Players 1 and 95 to 110 are left, which makes 17, one too many for the profile view.
    update(95);
    EXPECT_FALSE(matrix.CanSwitchToProfileView());

    ShowdownPlayerEliminatedEvent out;
    out.UserId = 95;
    // An elimination in another tournament must not change this one. The same event with the right
    // id then brings the field down to 16.
    out.TournamentId = "another";
    DomainEvents::Raise(out);
    EXPECT_FALSE(matrix.CanSwitchToProfileView());
    out.TournamentId = "t";
    DomainEvents::Raise(out);
    ASSERT_TRUE(matrix.CanSwitchToProfileView());
    matrix.SwitchToProfileView();
    EXPECT_EQ(matrix.NumPlayers(), 16);
    EXPECT_NE(matrix.FindAvatar(110), nullptr);
    // The user's own avatar takes the last of the 16 places.
    EXPECT_EQ(matrix.FindAvatar(1), &matrix.AvatarModels[15]);
}

// The scores fall from 160 for player 11 to 100 for player 17, so the fifth place needs 120. A tie
// at 120 doesn't displace player 15, while 145 goes between 150 and 140 into third place.
TEST(ShowdownBoard, ThePlayerIsListedOnlyAmongTheBestFive) {
    ShowdownEventStatusResponse status;
    status.CurrentRoundIndex = 2;
    for (int id = 11; id <= 17; ++id) {
        status.CurrentPlayers.push_back(Player(id));
        auto& entry = *status.CurrentRoundWordHighScores.emplace_back(Make<LiveTournamentPlayerScoreData>());
        entry.UserId = id;
        entry.Score = 270 - 10 * id;
    }
    // Returns the place and the user id of each row.
    auto describeRows = [&](int round, int ownId, int ownScore) {
        ShowdownTopPlayersModel board;
        board.InitRound(round, /*isJackpot=*/false);
        // The status arrives both before and after the display starts, as the second one must not
        // add rows twice or drop the user's own row.
        board.Hydrate(status);
        board.StartTopPlayersDisplay(Make<LexaroPlayerModel>(ownId, "Me"), ownScore);
        board.Hydrate(status);
        std::string rows;
        for (auto& row : board.Rows) rows += Concat(row->Index, ':', row->PlayerModel->UserId, ' ');
        return rows;
    };
    EXPECT_EQ(describeRows(2, 1, 120), "1:11 2:12 3:13 4:14 5:15 ");
    EXPECT_EQ(describeRows(2, 1, 145), "1:11 2:12 3:1 4:13 5:14 ");
    // Here the user is player 12, who is in the status already and must appear only once.
    EXPECT_EQ(describeRows(2, 12, 150), "1:11 2:12 3:13 4:14 5:15 ");
    // The status belongs to round 2, so a board for round 1 ignores its scores and lists just the
    // user.
    EXPECT_EQ(describeRows(1, 1, 0), "1:1 ");
}
