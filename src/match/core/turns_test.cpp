// Tests what the client makes of a game's record: its turns, what the player may do, and the time that is
// left.
#include <gtest/gtest.h>

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/api/board_events.h"
#include "match/core/game_data.h"
#include "match/core/game_data_service.h"
#include "match/core/game_service.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "match/core/turn_service.h"
#include "platform/foundation/testing.h"
#include "platform/services/user_service.h"
#include "rules/modes/testing.h"
#include "rules/play/tile_placement.h"
#include "metagame/api/testing.h"
#include "modes/api/express_service.h"

using namespace Lexaro;

namespace {

// User ids. The default match has the first two, with `me` in seat 0; `third` joins where a test
// needs a second opponent.
constexpr int me = 11, other = 22, third = 33;

// Sets up a device user, the services and a game whose rules run locally. A test changes the game
// through its manager and then hands the record to the client, as a server would. The game must be
// started before it is opened.
struct Turns : testing::Test {
    TestGame match;
    Ref<LexaroGameService> gameService = Make<LexaroGameService>();
    Ref<LexaroTurnService> turnService;

    Turns() {
        auto user = Make<DeviceUserDto>();
        user->Id = me;
        Service<UserService>()->User = user;
        CommonServiceFactory::Register<IGameDataService, GameDataService>();
        CommonServiceFactory::Register<ILexaroPlayerService, QuietPlayers>();
        CommonServiceFactory::Register<ILexaroProfileService, QuietProfile>();
        // Registers the object itself and not a type, so that the turn service and the tests look
        // at the same open match.
        CommonServiceFactory::Register<ILexaroGameService>(gameService);
        turnService = Make<LexaroTurnService>();
        CommonServiceFactory::Register<ILexaroTurnService>(turnService);
    }
    void Enter(std::vector<int> players = {me, other}) {
        match.Start(std::move(players));
        EnterMatch();
    }
    void EnterMatch() { gameService->Open(match.game); }
    // Applies an action of the player on turn, and gives the client the new record.
    template <class A>
    void Play(Ref<A> action) {
        // The manager changes match.game in place, and the client holds that same object. A test
        // that needs an earlier state must therefore take a DeepCopy before playing.
        match.manager->ProcessAction(action);
        ReceiveRecord(match.game);
    }
    // Passes for whoever is on turn, so repeated calls alternate between the players.
    void PassTurn() { Play(TestGame::By(match.game->CurrentPlayerId, Make<PassTurnAction>())); }
    void ReceiveRecord(const Ref<GameDetailDto>& record) { gameService->Match()->UpdateRecord(record); }
    void GiveRack(int seat, std::vector<Text> letters) { match.Player(seat).Rack = std::move(letters); }

    // The kinds of the turns with their indexes.
    std::string ListTurns() const {
        // Each entry ends with a space, and a match without turns gives an empty string. Opponent
        // turns show -1, because TurnIndex counts just the player's own.
        std::string list;
        for (auto& turn : turnService->Turns()) {
            list += Concat(EnumName(turn->TurnType), turn->TurnIndex, ' ');
        }
        return list;
    }
};

}

TEST_F(Turns, AreReadFromTheGamesRecord) {
    match.Start();
    // The rack is set before the match is opened, and holds the letters that the word below needs.
    GiveRack(0, {"h", "o", "u", "s", "e", "e", "e"});
    EnterMatch();
    Play(match.Word("house", 5, 7));
    // Swaps a letter that is really in the opponent's rack, whatever was drawn.
    Play(match.Swap(match.Player(1).Rack[0].Str()));
    PassTurn();
    ReceiveRecord(match.game);  // the same record again, which changes nothing
    EXPECT_EQ(ListTurns(), "PLAY0 SWAP-1 PASS1 ");

    auto house = turnService->GetLastWordPlayedTurn();
    // The word is the first turn but the second action: the record has one action ahead of it that
    // isn't listed as a turn.
    EXPECT_EQ(house->TurnScore, match.Data().Actions[1]->Score());
    EXPECT_EQ(house->Words.front()->Tiles.front()->Letter(), "h");
    EXPECT_EQ(house->Words.front()->WordDirection, WordDirection::HORIZONTAL);
    EXPECT_EQ(turnService->GetLastNoticableTurn()->TurnType, TurnType::PASS);

    // The copy differs in its version alone, so this shows that a lower version is enough for a
    // record to be ignored.
    auto older = DeepCopy(match.game);
    older->Version = match.game->Version - 1;
    ReceiveRecord(older);
    EXPECT_EQ(turnService->GameDetailDto(), match.game);
}

TEST_F(Turns, ALateAnswerDoesNotOpenAFinishedMatchAgain) {
    Enter();
    // Stands for an answer that was sent before the player resigned. It keeps the lower version,
    // as the number is raised on the live record afterwards.
    const auto late = DeepCopy(match.game);
    ++match.game->Version;
    Play(TestGame::By(me, Make<ResignAction>()));
    ASSERT_TRUE(turnService->GameDetailDto()->IsGameOver());

    ReceiveRecord(late);
    EXPECT_TRUE(turnService->GameDetailDto()->IsGameOver());
}

TEST_F(Turns, EachOpponentTurnIsReportedOnce) {
    Enter();
    std::string reportedTurns;
    // Waits for the next turn of the opponent, and for another one as soon as that has come.
    std::function<void(const Text&)> waitAfter = [&](const Text& lastAction) {
        // Asks for the next turn from inside the callback for the last one, so the match has to
        // accept a new request while it is still answering the old one.
        gameService->Match()->GetOpponentTurn(lastAction, [&](const TurnUpdateModel& update) {
            reportedTurns += EnumName(update.turn->TurnType);
            waitAfter(update.turn->ActionId);
        });
    };

    // No turn has been seen yet, so there is no action to wait after.
    waitAfter("");
    PassTurn();
    EXPECT_EQ(reportedTurns, "") << "That was the player's own turn";
    // Together with the first pass the order is me, other, me, other, which makes two opponent
    // turns. A turn reported twice would lengthen the string.
    for (int i = 0; i < 3; ++i) PassTurn();
    EXPECT_EQ(reportedTurns, "PASSPASS");
}

TEST_F(Turns, APendingTurnIsConfirmedByItsAction) {
    Enter();
    auto pass = TestGame::By(me, Make<PassTurnAction>());
    // The same id on the action and on the pending turn is what links them when the record
    // arrives.
    pass->Id = "mine";
    auto pending = Make<LexaroTurnData>(0, gameService->Self(), TurnType::PASS);
    pending->ActionId = "mine";
    gameService->Match()->UnconfirmedTurn = pending;
    EXPECT_TRUE(turnService->GetPendingLocalTurn());

    Play(pass);
    EXPECT_FALSE(turnService->GetPendingLocalTurn());
    // The pass counts once, although it was known first as a pending turn and then as an action.
    EXPECT_EQ(gameService->Match()->GetSelfCompleteTurnIndex(), 1);
}

TEST_F(Turns, ADifferentServerHistoryResetsTheBoard) {
    match.Start();
    GiveRack(0, {"h", "o", "u", "s", "e", "e", "e"});
    EnterMatch();
    // Taken before the word is played, so its history lacks the word.
    auto before = DeepCopy(match.game);
    Play(match.Word("house", 5, 7));

    // The server sends a newer record in which the word was never played.
    int resets = 0;
    // Adds up the flag and not the events, so a reset that doesn't ask for a replay wouldn't
    // count.
    auto resetConnection = DomainEvents::RegisterDomainEventHandler<LexaroBoardResetEvent>(
        [&](auto& event) { resets += event.ReplayTurns; });
    // The higher version makes the client accept the record even though it contains less than its
    // own.
    before->Version = match.game->Version + 1;
    ReceiveRecord(before);
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(ListTurns(), "");
    EXPECT_EQ(gameService->Match()->GetSelfCompleteTurnIndex(), 0);
}

TEST_F(Turns, AMatchGoesOnIfTheServerRefusesItsEnd) {
    Enter();
    // Its version isn't changed here, unlike in the test of a late answer, so the client takes
    // this record although its own match is already over.
    auto before = DeepCopy(match.game);
    Play(TestGame::By(other, Make<ResignAction>()));
    ASSERT_TRUE(turnService->GetGameOverTurn());

    int resets = 0;
    // Counts each reset, whether or not the turns are to be replayed.
    auto resetConnection =
        DomainEvents::RegisterDomainEventHandler<LexaroBoardResetEvent>([&](auto&) { ++resets; });
    ReceiveRecord(before);
    EXPECT_EQ(resets, 1);
    EXPECT_FALSE(turnService->GetGameOverTurn());
}

TEST_F(Turns, ATiedMatchEndsNormally) {
    Enter();
    // Starts listening after the match is opened, so that just messages about its end are checked.
    Testing::HeardLog log;

    auto tie = Make<GameOverAction>();
    tie->ResultingStatus = GameStatus::Tied;
    Play(tie);
    EXPECT_TRUE(turnService->GetGameOverTurn());
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(Turns, PlayersWhoLeftAreSkipped) {
    Enter({me, other, third});
    // The opponents come in the order of their seats, without the player.
    EXPECT_EQ(gameService->OpponentsIds(), (std::vector{other, third}));
    gameService->Players()[1]->LexaroPlayerStateDataParcel->Status = LexaroPlayerStatus::Left;
    // The seat after `me` belongs to a player who has left, so the search goes on to `third`. From
    // there it wraps around to `me`, and an id that isn't in the match gives null.
    EXPECT_EQ(turnService->GetNextActivePlayerData(me)->UserId, third);
    EXPECT_EQ(turnService->GetNextActivePlayerData(third)->UserId, me);
    EXPECT_EQ(turnService->GetNextActivePlayerData(99), nullptr);
}

TEST_F(Turns, TheLastShownTurnIsRemembered) {
    Enter();
    // Clears what opening the match or other tests may have saved, so that -1 below really means
    // no entry.
    PlayerPrefsProxy::DeleteAll();
    EXPECT_EQ(turnService->GetTurnIndex("g1"), -1);
    turnService->SaveTurn("g1", "0");

    // The passes are by me, other and me. The opponent has one turn and the saved count is 0,
    // which alone is within the tolerance of one; the count rises to 1 because the last action is
    // the player's own.
    for (int i = 0; i < 3; ++i) PassTurn();
    turnService->ValidateSavedTurn("g1", other);
    EXPECT_EQ(turnService->GetTurnIndex("g1"), 1);
    EXPECT_EQ(turnService->GetLastSeenTurnIndex(match.game), 2);  // the player's second turn

    // Nobody calls the turn service here: the handler from its constructor must react to the
    // event.
    GameRemovedEvent::Raise(Text("g1"));
    EXPECT_FALSE(turnService->HasGame("g1"));
}

// ---- One turn ----

TEST(TurnData, APreviewSplitsTheScoreOfAllWordsAmongTheTiles) {
    RegisterRules();
    auto board = ClassicBoard();
    auto tile = [](int index) { return Make<Tile>(uint8_t(1), index); };

    // A valid and an invalid word, which share the tile on square 3.
    TilePlacement placement;
    // Three neighbouring squares in a row. The word below shares square 3 and goes down in steps
    // of 15, the width of the board.
    placement.ValidWords = {{.ActivatedTiles = {tile(1), tile(2), tile(3)},
        .ActivatedSquares = {},
        .Word = "aaa",
        .WordScore = 12}};
    placement.InvalidWords = {{.ActivatedTiles = {tile(3), tile(18), tile(33)},
        .ActivatedSquares = {},
        .Word = "aaa",
        .WordScore = 11}};
    LexaroTurnData turn(0, nullptr, placement, *board, GameLocale::English_US);

    // Both words count, the invalid one too: 12 + 11.
    EXPECT_EQ(turn.TurnScore, 23);
    // The expected values fit an even split over the five different squares: 23 / 5 gives 4 for
    // each, and the remaining 3 go to square 33, so 4 * 4 + 7 = 23. The shared tile isn't paid
    // twice.
    EXPECT_EQ(turn.GetTileData(3)->TileScore, 4);
    EXPECT_EQ(turn.GetTileData(33)->TileScore, 7);
    // Asking for the words with errors leaves out the valid one, so the first is the word that
    // goes down.
    EXPECT_EQ(turn.CalculateWords(WordRequestType::ERROR).front()->WordDirection, WordDirection::VERTICAL);
    EXPECT_EQ(turn.CalculateMainWord(WordRequestType::ALL)->Score, 12);
}

TEST(TurnData, CelebrationDependsOnScoreAndDelayOnTurnType) {
    using enum CELEBRATION_STATES;
    // The pairs sit on both sides of the limits at 20, 30 and 50, and each limit belongs to the
    // higher tier. Tier three begins somewhere from 31 to 49.
    std::vector<std::pair<int, CELEBRATION_STATES>> tiers = {
        {50, TIER_FOUR}, {49, TIER_THREE}, {30, TIER_TWO}, {29, TIER_ONE}, {20, TIER_ONE}, {19, TIER_ZERO}};
    for (auto& [score, tier] : tiers) EXPECT_EQ(LexaroTurnData::GetCelebrationState(score), tier) << score;

    LexaroTurnData swap(0, nullptr, TurnType::SWAP);
    LexaroTurnData pass(0, nullptr, TurnType::PASS);
    // A turn made from its type alone has no tiles, so the number is set by hand.
    swap.TilesSwapped = 3;
    EXPECT_FLOAT_EQ(swap.CalculateTimeDelay(), 3.8f);
    EXPECT_FLOAT_EQ(pass.CalculateTimeDelay(), 3.2f);
}

// ---- The game ----

namespace {

// Stands in for the express service with the feature turned off, so that the cases below depend on
// nothing but the record.
struct NoExpress : ILexaroExpressService {
    bool FeatureEnabled() const override { return false; }
    Lexaro::GameMode DefaultGameMode() const override { return Lexaro::GameMode::MODERN; }
    // Never answers, so no event reaches the code under test.
    void GetCurrentEvent(Answer<Ref<LexaroExpressEventDto>> /*callback*/, bool /*forceRefresh*/) override {}
    Text CurrentKey() const override { return ""; }
    int CurrentTurns() const override { return 0; }
    int CurrentBoardSize() const override { return 0; }
    std::vector<int> ShowTurnsPercentages() const override { return {}; }
    bool GetShouldShowBurst() const override { return false; }
    void SetLastEventSeen(int /*eventId*/) override {}
};

}

TEST(OpenGame, TheModeDecidesHowTheTurnLimitApplies) {
    CommonServiceFactory::Register<ILexaroExpressService, NoExpress>();
    using enum LexaroRulesType;
    // The shared limit is 20 turns. Where two players divide it, each gets 10; the round for one
    // player and the classic game keep 20 for the player. Without a limit the count is 0, and
    // express falls back to the regular rules.
    struct {
        Lexaro::GameMode mode;
        bool hasTurnLimit;
        LexaroRulesType rules;
        int ownTurns;
    } cases[] = {
        {Lexaro::GameMode::EXPRESS, true, TWO_PLAYER_TURNBASED, 10},
        {Lexaro::GameMode::SIT_N_GO, true, ONE_PLAYER_TIMED, 20},
        {Lexaro::GameMode::DUEL, true, TWO_PLAYER_TIMED, 10},
        {Lexaro::GameMode::CLASSIC, true, REGULAR, 20},
        {Lexaro::GameMode::EXPRESS, false, REGULAR, 0},
        {Lexaro::GameMode::BLITZ, false, TWO_PLAYER_TIMED_BLITZ, 0},
    };
    for (auto& expected : cases) {
        // A new game for each case, so that no limit or mode carries over from the one before.
        TestGame match;
        auto limit = Make<TurnLimitDataParcel>();
        limit->TurnLimit = 20;
        match.Start();
        if (expected.hasTurnLimit) match.game->Data.push_back(limit);
        match.game->GameMode = expected.mode;

        // Made directly with the player's id, without the services that the Turns tests set up.
        LexaroGameData game(me);
        game.Refresh(match.game);
        EXPECT_EQ(game.LexaroRulesType, expected.rules) << EnumName(expected.mode);
        EXPECT_EQ(game.SelfTurnCount, expected.ownTurns) << EnumName(expected.mode);
    }
}

TEST(OpenGame, AReopenedRoundShowsItsTimeLimit) {
    TestGame match;
    match.Start();
    match.game->Data.push_back(Make<TurnLimitDataParcel>());
    match.game->Data.push_back(Make<TimeLimitDataParcel>());
    // The record has milliseconds, while StartingTimeLimit is in seconds: 180'000 becomes 180.
    GetParcel<TimeLimitDataParcel>(match.game->Data)->TimeLimit = 180'000;
    match.game->GameMode = Lexaro::GameMode::SIT_N_GO;
    // The pass happens before the client sees the record for the first time, as when a player
    // comes back to a round that is under way.
    match.manager->ProcessAction(TestGame::By(match.game->CurrentPlayerId, Make<PassTurnAction>()));

    LexaroGameData game(me);
    game.Refresh(match.game);
    EXPECT_FALSE(game.FirstTurn);
    EXPECT_FLOAT_EQ(game.StartingTimeLimit, 180);
}

TEST(OpenGame, ARoundsClockRunsOnFromTurnToTurn) {
    TestGame match;
    match.Start();
    match.game->Data.push_back(Make<TurnLimitDataParcel>());
    auto limit = Make<TimeLimitDataParcel>();
    limit->TimeLimitConfirmationBuffer = 20'000;
    // The record shares this object, so changing `limit` in the loop changes the record as well.
    match.game->Data.push_back(limit);
    match.game->GameMode = Lexaro::GameMode::SIT_N_GO;
    LexaroGameData game(me);
    // Fixed before the clock moves, so the due and shown times of all cases count from the same
    // moment.
    const DateTime begin = match.clock->Now;
    // The clock starts five seconds after the record has come. The player gets these seconds in addition,
    // until the round is over. The round is extended twice: while it is still running, and after its end.
    struct {
        int passing, due, shown;  // seconds: that pass, until the round ends, until the player's clock ends
    } cases[] = {{5, 180, 185}, {0, 180, 185}, {0, 240, 245}, {300, 240, 245}, {0, 350, 350}};
    // The cases build on each other through one game and one clock, so their order matters. The
    // clock stands at 5 seconds for the first three and at 305 from the fourth on. That is past
    // 245, so the round is over, and the extension to 350 comes without the extra 5 seconds.
    for (auto& [passing, due, shown] : cases) {
        limit->Expiration = begin.AddSeconds(due);
        game.Refresh(match.game);
        match.clock->Now = match.clock->Now.AddSeconds(passing);
        game.CalculateEndTurnTime(nullptr);
        EXPECT_EQ(game.EndTurnTime, begin.AddSeconds(shown));
    }
}

TEST(OpenGame, CancellingAndSwappingDependOnTheGamesState) {
    TestGame match;
    match.Start();
    LexaroGameData game(me);
    game.Refresh(match.game);
    // No turn has been played yet, so the match can still be canceled.
    EXPECT_TRUE(game.CanCancel() && game.CanZoom() && game.CanTileSwap());

    const auto mode = match.game->GameMode;
    // The game isn't refreshed after this or the next change: it reads the record that it was
    // given, so changes there show at once.
    match.game->GameMode = Lexaro::GameMode::GAUNTLET;
    EXPECT_TRUE(game.IsForfeitLoss() && !game.CanCancel()) << "Giving up a gauntlet always counts as a loss";
    match.game->GameMode = mode;

    // Listing the last player twice is enough to make three players.
    match.game->Players.push_back(match.game->Players.back());
    EXPECT_FALSE(game.CanCancel()) << "The match can't be canceled, because two other players go on with it";
    match.game->Players.pop_back();

    auto turn = Make<LexaroTurnData>(0, Make<LexaroPlayerData>(true), TurnType::PASS);
    // Three own turns are too many for canceling but too few for a loss; the fourth makes giving
    // up count as one. The same turn can be repeated, as the number is what matters here.
    game.CalculateTurnCounts({turn, turn, turn}, false);
    EXPECT_FALSE(game.CanCancel() || game.IsForfeitLoss());
    game.CalculateTurnCounts({turn, turn, turn, turn}, false);
    EXPECT_TRUE(game.IsForfeitLoss());

    // Draws letters until six are left, which is too few for a swap. Which letters are drawn makes
    // no difference.
    while (match.Data().TileBag->TilesLeft() > 6) {
        match.Data().TileBag->TryPullLetter(*Make<GeneralRandom>(1));
    }
    EXPECT_FALSE(game.CanTileSwap());
}
