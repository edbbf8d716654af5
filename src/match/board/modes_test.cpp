// Tests the board in arenas, gauntlets, duels, adventures, games with a coach and tutorials. The services of
// these modes are replaced by stand-ins.
#include "education/api/ftue_step.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "match/board/api/move_assessment.h"
#include "match/board/match_testing.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_actions.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "metagame/api/profile_service.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/duels_service.h"
#include "modes/api/gauntlet_service.h"
#include "modes/api/round_extension_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_state.h"
#include "sdk/ads/api/testing.h"

using namespace Lexaro;
using enum BoardManagerStates;

namespace {

// Registers a stand-in for a service, and returns it.
template <class Interface, class StandIn>
Ref<StandIn> RegisterStandIn() {
    auto standIn = Make<StandIn>();
    CommonServiceFactory::Register<Interface>(standIn);
    return standIn;
}

// The player buys every extension that is offered: ten more seconds and one more turn.
struct Extensions : IRoundExtensionService, BaseService {
    // Tests wait for this to rise, and also compare it at the end to see that no further offer was
    // made.
    int offerCount = 0;
    void OfferExtension(const Ref<GameDetailDto>&, int, Answer<Ref<BoughtExtension>> answer) override {
        ++offerCount;
        auto bought = Make<BoughtExtension>();
        bought->Metadata = Make<RoundExtension>();
        // In milliseconds, like the limit that TimeLimit() sets.
        bought->Metadata->Time = 10'000;
        bought->Metadata->Turns = 1;
        bought->Item = Make<PurchaseItemModel>();
        bought->Item->Credits = {{"Gems", 9, "Currencies"}, {"Extension", 1, "RoundExtensions"}};
        answer(bought);
    }
};

Ref<TurnLimitDataParcel> TurnLimit(int turns) {
    auto limit = Make<TurnLimitDataParcel>();
    limit->TurnLimit = turns;
    // The gauntlet test shows that this status alone doesn't count as a win there: when its turns
    // have run out, WonGame() must not have been called.
    limit->StatusOnExpire = GameStatus::Won;
    return limit;
}

Ref<TimeLimitDataParcel> TimeLimit(int seconds) {
    auto limit = Make<TimeLimitDataParcel>();
    // The parcel counts in milliseconds, so TimeLimit(20) stores 20'000. The confirmation buffer
    // is the same for short and long limits.
    limit->TimeLimit = seconds * 1000;
    limit->TimeLimitConfirmationBuffer = 2'000;
    return limit;
}

Ref<BoostsDataParcel> FreeBoost(BoostType type) {
    auto boosts = Make<BoostsDataParcel>();
    boosts->FreeBoosts = {type};
    return boosts;
}

struct BoardOfModes : Match {
    Ref<Referee> referee = StartWithReferee();

    void ShowInMode(Lexaro::GameMode mode) {
        // The mode is set in the server's record first, so that the record and the client agree on
        // it. The client gets a deep copy. What it does to its own game reaches the record only
        // through the actions that it sends, and a test can compare the two sides. Calling this
        // again reopens the match from the record as it is by then.
        referee->game->GameMode = mode;
        Match::ShowGame(DeepCopy(referee->game));
    }
    // Presses the button of a booster. The server's store doesn't list it, so the test provides the listing.
    void PressBooster(BoostType type, Ref<PurchaseItemModel> item = Make<PurchaseItemModel>()) {
        // The listing has to be in place before the refresh and the press, which both come after
        // it. By default it is an empty item. A test that cares how the booster is paid for passes
        // its own.
        auto& boosts = Service<ILexaroGameService>()->Boosts();
        boosts.GetBoostByType(type)->SetPurchaseItemModel(std::move(item));
        boosts.Refresh();
        boosts.GetBoostByType(type)->OnButtonPress();
    }
    std::string RackOnServer() {
        std::string letters;
        // The record holds a blank as a space, whereas Rack() shows it as an underscore. With this
        // replacement and the sorting, the result can be compared with Sorted(Rack()), whatever
        // the order of the slots: a space, "c" and "a" become "_ac".
        for (auto& letter : referee->Player(0).Rack) letters += letter == " " ? "_" : letter.Str();
        return Sorted(letters);
    }
    // Starts a gauntlet with two boards, one for each turn, and two extra ones for swaps and extensions. On
    // each of them, an S lies in the middle.
    void StartGauntlet(int targetScore) {
        // Each call builds a layout, a state, a bag and a rack of its own, so a turn on one board
        // leaves the others as they were. All of them look alike, which is why the tests can
        // expect the same rack and a single tile after each change of boards.
        const auto makeBoard = [] {
            auto board = Make<GauntletBoard>();
            board->BoardLayout = ClassicBoard();
            board->BoardState = Make<BoardState>(*board->BoardLayout);
            // Squares are counted from 0, row by row, so 112 is the middle of 15 by 15: 7 * 15 +
            // 7.
            board->BoardState->AddTiles(std::vector{Make<Tile>(TestGame::Tile('s')->Flags, 112)});
            board->TileBag = DeepCopy(board->BoardLayout->TileBagState);
            board->Rack = {"c", "a", "t", "i", "e", "r", "n"};
            return board;
        };
        auto gauntlet = Make<GauntletDataParcel>();
        // Both indices start one before the first board, because none has been used yet. The first
        // swap moves the extra index to 0, and the swapping test waits for exactly that.
        gauntlet->BoardIndex = -1;
        gauntlet->ExtraBoardIndex = -1;
        // Two turns and one extension make three boards, the number that the test of the whole
        // gauntlet plays through.
        gauntlet->ExtensionsRemaining = 1;
        gauntlet->Boards = {makeBoard(), makeBoard()};
        gauntlet->ExtraBoards = {makeBoard(), makeBoard()};
        auto target = Make<TargetScoreDataParcel>();
        target->TargetScore = targetScore;
        // The limit of two turns has to match the two regular boards above. The free booster lets
        // a test swap a board without buying anything.
        referee->Start({OwnUserId()},
            {"GauntletModule", "TargetScoreModule", "TurnLimitGameModule", "LexaroBoostModule"},
            {gauntlet, target, TurnLimit(2), FreeBoost(BoostType::SwapBoard)});
        ShowInMode(Lexaro::GameMode::GAUNTLET);
        AwaitRack();
    }
};

struct Gauntlets : IGauntletService, BaseService {
    // Kept apart from the reason of the summary, because a gauntlet that is lost opens a summary
    // too, but must not report a win.
    int winCount = 0;
    // Empty until the summary is opened, so tests can wait for a value and then check why the
    // gauntlet ended.
    std::optional<GameOverReason> summaryReason;
    bool HasActiveEvent() const override { return true; }
    Ref<GauntletModel> CurrentGauntlet() const override { return nullptr; }
    void OpenLobby(bool) override {}
    void ResetNextEntryCooldown() override {}
    // The header of the board is made from this: the test expects "Level 4 · hard".
    std::optional<GauntletLevel> CurrentLevel() const override { return GauntletLevel{4, /*IsHard=*/true}; }
    std::vector<int> AvailablePurchases() const override { return {1, 2}; }
    void WonGame() override { ++winCount; }
    void OpenMatchSummary(GameOverReason reason, int, int, Answer<bool> opened) override {
        summaryReason = reason;
        // Reports success at once, as if the summary were on the screen.
        opened(true);
    }
};

}

// The round has two turns and 20 seconds. The player swaps the rack before it starts, plays one
// word, lets the time run out, gets one extension and plays another word. Only then may the
// summary open, with the scores of the server's record.
TEST_F(BoardOfModes, AnArenaRoundCanBeExtendedBeforeItsSummary) {
    struct Arenas : ILexaroArenaService, BaseService {
        int refreshCount = 0;
        std::optional<ArenaSummary> summary;
        // The list of rooms contains this one only after the board has loaded the list twice more.
        Ref<LexaroArenaModel> GetRoomByID(const Text& id) const override {
            // The count has to be exactly 2. After one refresh the room is still missing, and
            // after a third it would be missing again, so the board must look it up after the
            // second and then stop loading.
            return id == "r1" && refreshCount == 2 ? Make<LexaroArenaModel>() : nullptr;
        }
        void Refresh(Answer<>) override { ++refreshCount; }
        // Keeps the whole request, because the test later calls its OnClose in place of a player
        // who closes the summary.
        void OpenSummary(const ArenaSummary& opened) override { summary = opened; }
        std::vector<Ref<LexaroArenaModel>> GetRooms() const override { return {}; }
        Ref<AssetConfig> RoomLogoOf(const GameDetailDto&) const override { return nullptr; }
        void RefreshScore(const Ref<LexaroArenaModel>&, Answer<>) override {}
        void Purchase(const Ref<LexaroArenaModel>&, Answer<bool>) override {}
        void ShowResults(const InboxModel&, Answer<bool>) override {}
    };

    allowsExceptions = true;  // the arenas' own pages need more than this stand-in
    auto arenas = RegisterStandIn<ILexaroArenaService, Arenas>();
    auto extensions = RegisterStandIn<IRoundExtensionService, Extensions>();
    auto arena = Make<SitNGoDataParcel>();
    arena->RoomId = "r1";
    arena->ExtensionsRemaining = 1;
    auto boosts = Make<BoostsDataParcel>();
    // Needed for the swap below, which happens before the round has begun.
    boosts->AllowPreGameBoost = true;
    boosts->FreeBoosts = {BoostType::SwapAllTilesBoost};
    referee->Start({OwnUserId()},
        {"SitNGoModule", "TimeLimitGameModule", "TurnLimitGameModule", "LexaroBoostModule"},
        {arena, TimeLimit(20), TurnLimit(2), boosts});

    // Before the round, the player buys another rack.
    ShowInMode(Lexaro::GameMode::SIT_N_GO);
    AwaitState(TIMED_ROUND_START);
    // Taken from the record before the swap. Comparing it with the record afterwards shows that
    // the swap has reached the server, and the check after that shows that the client got the same
    // letters.
    auto dealt = RackOnServer();
    Board().PrePurchaseSwapTurn({});
    AwaitRack();
    EXPECT_NE(RackOnServer(), dealt);
    EXPECT_EQ(Sorted(Rack()), RackOnServer());

    PlayWord();
    AwaitTurn();
    // The banner may not exist yet, so its text is read only once it is shown.
    WaitUntil([] { return IsShown("Banner/Title") && TextOf("Banner/Title") == "Last turn!"; }, 2);

    // After the last turn, the player buys another one.
    WaitUntil([&] { return extensions->offerCount == 1; });
    AwaitTurn();
    // The extra second makes sure that the turn lasts, and that the board doesn't pass through
    // this state on its way to the summary.
    Wait(1);
    ASSERT_EQ(Manager().State(), READY_SELF_PLAYER);
    EXPECT_FALSE(referee->game->IsGameOver());

    PlayWord();
    WaitUntil([&] { return arenas->summary.has_value(); });
    // Still one: the only extension has been used, so the end of the extended round brings no
    // second offer.
    EXPECT_EQ(extensions->offerCount, 1);
    EXPECT_EQ(referee->game->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);
    EXPECT_EQ(arenas->summary->Game->Players[0]->Scores, referee->game->Players[0]->Scores);
    // The board stays open behind the summary and is left only when the summary reports that it
    // was closed.
    arenas->summary->OnClose();
    WaitUntil([] { return !IsOnBoard(); });
}

// With a limit of one turn, the first word is also the last. The star has to be awarded although
// the round ends with the same word.
TEST_F(BoardOfModes, TheLastWordOfARushCanStillEarnAStar) {
    auto stars = Make<ThresholdRewardsDataParcel>();
    // The lists hold their entries through Refs, so these references stay valid after the entries
    // have been added.
    auto& first = *stars->ScoreThresholds.emplace_back(Make<ScoreThreshold>());
    auto& earned = *stars->RewardThresholds.emplace_back(Make<RewardThreshold>());
    auto& bonus = *earned.Rewards.emplace_back(Make<ThresholdReward>());
    // One point is enough, so it doesn't matter which word is played. The reward belongs to this
    // threshold because both have the reward level 1.
    first.Score = 1;
    first.RewardLevel = 1;
    earned.RewardLevel = 1;
    bonus.Type = RewardType::ScoreMultiplier;
    bonus.Amount = 3;
    referee->Start({OwnUserId()},
        {"SitNGoModule", "TimeLimitGameModule", "TurnLimitGameModule", "ThresholdRewardsModule"},
        {Make<SitNGoDataParcel>(), TimeLimit(20), TurnLimit(1), stars});

    ShowInMode(Lexaro::GameMode::SIT_N_GO);
    AwaitRack();

    PlayWord();
    WaitUntil([] { return IsShown("StarMeter/Bar/Star1/Socket/Earned"); }, 5);
}

// Two boards come from the turn limit and the third from the extension. The target of 5000 is far
// out of reach at 67 points or so a word, so only the lack of turns can end the gauntlet.
TEST_F(BoardOfModes, AGauntletGoesFromBoardToBoardUntilTheTurnsRunOut) {
    auto gauntlets = RegisterStandIn<IGauntletService, Gauntlets>();
    auto extensions = RegisterStandIn<IRoundExtensionService, Extensions>();
    StartGauntlet(5000);

    EXPECT_EQ(TextOf("Mode"), "Level 4 · hard");
    for (int board = 0; board < 3; ++board) {
        SCOPED_TRACE(board);
        // Just the S in the middle. More tiles would mean that the word from the board before is
        // still there.
        EXPECT_EQ(TilesOnBoard(), 1);
        EXPECT_EQ(Sorted(Rack()), "aceinrt");
        PlayWord();
        // The second board was the last one, so the player buys another.
        const bool isExtended = board == 1;
        if (isExtended) WaitUntil([&] { return extensions->offerCount == 1; });
        AwaitRack();
        if (isExtended) {
            EXPECT_EQ(TextOf("TurnsLeft"), "Boards left | 1")
                << "The header counts the boards, not the extensions that can still be bought";
            // The word uses all seven letters of the rack and the S on the board. The text has to
            // survive the change to the bought board.
            EXPECT_EQ(TextOf("TurnInfo"), "You played <b>CERATINS</b> for 67 points");
        }
    }

    WaitUntil([&] { return gauntlets->summaryReason.has_value(); });
    EXPECT_EQ(gauntlets->summaryReason, GameOverReason::RAN_OUT_OF_TURNS);
    EXPECT_EQ(gauntlets->winCount, 0);
}

TEST_F(BoardOfModes, AGauntletsSummaryDoesNotWaitForALostServer) {
    auto gauntlets = RegisterStandIn<IGauntletService, Gauntlets>();
    StartGauntlet(5000);
    // The resignation still takes effect in the record, but the Referee keeps the answer to
    // itself. The summary therefore can't depend on that answer.
    referee->isSilent = true;
    RefuseRequests();
    // The client notices the loss of the server by a request that fails, so the test makes one and
    // waits for the effect before it resigns.
    Service<ILexaroProfileService>()->RefreshInventory();
    WaitUntil([] { return !NetworkHealthHelper::IsServerReachable(); });

    ChooseInMenu({"Resign", "ConfirmResign"});
    WaitUntil([&] { return gauntlets->summaryReason.has_value(); }, 10);
}

TEST_F(BoardOfModes, SwappingAGauntletsBoardDoesNotCostATurn) {
    RegisterStandIn<IGauntletService, Gauntlets>();
    StartGauntlet(5000);
    // This is the parcel in the server's record, not the client's copy, so its index changes when
    // the Referee has processed the swap.
    auto gauntlet = GetParcel<GauntletDataParcel>(referee->game->Data);

    // The word is laid but not played. The swap has to cope with loose tiles on the board, and the
    // count of one tile below shows that they are gone.
    ASSERT_TRUE(LayWord());
    PressBooster(BoostType::SwapBoard);
    WaitUntil([&] { return gauntlet->ExtraBoardIndex == 0; }, 5);
    AwaitTurn();

    WaitUntilStill();
    EXPECT_EQ(Board().Tiles.GetTile(112, TileLayer::BOARD)->Content, "s");
    EXPECT_EQ(TilesOnBoard(), 1);
    EXPECT_EQ(Sorted(Rack()), "aceinrt");
    // The booster is in the record as an action, but it must not use up one of the two turns.
    EXPECT_EQ(referee->Data().TurnCount(), 0);
    PlayWord();  // the new board is ready for the turn
}

TEST_F(BoardOfModes, AGauntletWaitsAtMostEightSecondsForATransition) {
    auto gauntlets = RegisterStandIn<IGauntletService, Gauntlets>();
    auto extensions = RegisterStandIn<IRoundExtensionService, Extensions>();

    // The test takes the place of the view that animates the change of boards. After each word, a transition
    // begins, and the test decides when it ends.
    auto turnConnection = DomainEvents::RegisterDomainEventHandler<GauntletTurnEvent>(
        [](auto&) { GauntletTransitionStartEvent::Raise(); });
    // The target lies between one word and two. At 67 points a word, as in the test above, the
    // first leaves the gauntlet open, and the second makes 134 and wins.
    StartGauntlet(120);
    // With the real view inactive, the events that this test raises decide how long a transition
    // lasts.
    AwaitNode("GauntletTransition").SetActive(false);

    PlayWord();
    AwaitState(END_TURN);
    Wait(2);
    // The played word still lies there with the S. A single tile would mean that the board had
    // been replaced during the transition.
    EXPECT_GT(TilesOnBoard(), 1);

    LexaroBoardResetEvent::Raise(Board().Rules().Game);
    Wait(1);
    // About three seconds have passed since the word was played, well below the limit of eight, so
    // only the running transition can be holding the tiles.
    EXPECT_TRUE(Board().Tiles.IsBusy);
    GauntletTransitionFinishedEvent::Raise();
    Wait(1);
    EXPECT_FALSE(Board().Tiles.IsBusy);

    // This transition never ends. The board waits eight seconds for it.
    GauntletTransitionStartEvent::Raise();
    LexaroBoardResetEvent::Raise(Board().Rules().Game);
    // Checks at seven and at nine seconds enclose the limit of eight, with a second to spare on
    // either side for the frames.
    Wait(7);
    EXPECT_TRUE(Board().Tiles.IsBusy);
    Wait(2);
    EXPECT_FALSE(Board().Tiles.IsBusy);
    LexaroBoardResetEvent::Raise(Board().Rules().Game);
    Wait(0.5);
    EXPECT_FALSE(Board().Tiles.IsBusy) << "The board doesn't wait for the same transition again";

    // The transition after the winning word doesn't end, either. The summary opens all the same.
    PlayWord();
    WaitUntil([&] { return gauntlets->summaryReason.has_value(); });
    // The reason has to be the score, not the turns, although the second word also uses up the
    // last turn. Nothing is offered, since a gauntlet that is won needs no extension.
    EXPECT_EQ(gauntlets->summaryReason, GameOverReason::TARGET_SCORE_REACHED);
    EXPECT_EQ(gauntlets->winCount, 1);
    EXPECT_EQ(extensions->offerCount, 0);
}

TEST_F(BoardOfModes, ADuelEndsWithItsOwnSummary) {
    struct Summary : IModeSummary {
        void OnToggleViewBoardState() override {}
        void CloseFromViewBoard() override {}
    };
    struct Duels : IDuelsLeaderboardService, BaseService {
        int refreshes = 0;
        std::optional<MatchSummaryWinStates> result;
        bool IsFree() const override { return true; }
        bool IsWon() const override { return false; }
        void ResetNextEntryCooldown() override {}
        void RefreshCurrentDuels() override { ++refreshes; }
        // Records the result and returns a summary that does nothing, so the board has an object
        // to call.
        Ref<IModeSummary> ShowMatchSummary(const DuelsMatchSummaryModel& model, Engine::Node&) override {
            result = model.SummaryWinState;
            return Make<Summary>();
        }
    };

    auto duels = RegisterStandIn<IDuelsLeaderboardService, Duels>();
    referee->Start({OwnUserId(), Referee::Opponent}, {}, {TimeLimit(30), TurnLimit(10)});
    ShowInMode(Lexaro::GameMode::DUEL);
    AwaitTurn();

    ChooseInMenu({"Resign", "ConfirmResign"});
    WaitUntil([&] { return duels->result.has_value(); });
    EXPECT_EQ(duels->result, MatchSummaryWinStates::LOSE);
    // Exactly one refresh for one finished duel.
    EXPECT_EQ(duels->refreshes, 1);
}

namespace {

// While something holds the board, the player can't move any tiles.
struct HeldBoard : BoardOfModes {
    // Begins a game. `firstPlayer` is the player whose turn it is.
    void BeginGame(Lexaro::GameMode mode, int firstPlayer, DataParcels parcels = {},
        const std::vector<Text>& modules = {}) {
        const bool isOwnTurn = firstPlayer == OwnUserId();
        // The player who is listed first has the first turn, so the order of the two ids decides
        // who begins.
        referee->Start(
            {firstPlayer, isOwnTurn ? Referee::Opponent : OwnUserId()}, modules, std::move(parcels));
        // Both seats get the same letters after the deal, so it doesn't matter which of them is
        // the player's. The blank is there for OpenLetters().
        for (int seat : {0, 1}) referee->Player(seat).Rack = {" ", "c", "a", "t", "s", "e", "r"};
        ShowInMode(mode);
        AwaitState(isOwnTurn ? READY_SELF_PLAYER : READY_OPPONENT_PLAYER);
        Wait(0.6);  // until the rack has appeared
    }
    void OpponentPasses() {
        // The pass has to be in the record before the client is notified, because the notification
        // carries a copy of the record. ApplyActions() alone would leave the client unaware of it.
        referee->ApplyActions({TestGame::By(Referee::Opponent, Make<PassTurnAction>())});
        referee->NotifyClient();
    }
    // Lays the blank, which opens the letters to choose from.
    void OpenLetters() {
        // Each character of Rack() stands for one slot, so the position of the underscore is the
        // slot of the blank. The rack must still contain it.
        Drag(PositionOf(TileLayer::RACK, int(Rack().find('_'))), PositionOf(TileLayer::BOARD, 112));
        AwaitNode("Lexaro_BlankTile/Card/Letters");
        Wait(0.4);
    }
};

}

TEST_F(HeldBoard, AnOpponentsPassIsShownWhenTheBlankHasItsLetter) {
    BeginGame(Lexaro::GameMode::CLASSIC, Referee::Opponent);
    OpenLetters();
    EXPECT_TRUE(Board().Tiles.IsBusy);
    OpponentPasses();
    // Long enough for the pass to have been shown if the open letters didn't hold it back. In a
    // classic game no clock is running, so it can wait.
    Wait(4);
    EXPECT_TRUE(Board().HasTurnToShow());
    EXPECT_TRUE(Board().Tiles.IsBusy);

    Hand::Type("x");
    WaitUntil([] { return !Board().HasTurnToShow(); });
    EXPECT_TRUE(Board().Tiles.IsBusy) << "The opponent's pass is being shown";
    AwaitTurn();
    EXPECT_FALSE(Board().Tiles.IsBusy);
}

TEST_F(HeldBoard, ADuelWaitsNeitherForABlanksLetterNorForTheServer) {
    struct Offline : INetworkHealthService {
        Ref<Harbix::NetworkHealthModel> NetworkHealthModel() const override {
            return Make<Harbix::NetworkHealthModel>();
        }
        bool IsReachable() const override { return false; }
        NetworkHealthStatus Status() const override { return NetworkHealthStatus::DISCONNECTED; }
    };
    // Keeps the real service, which is put back once the player's time has run out.
    const auto health = Service<INetworkHealthService>().Get();

    // A clock is running, so the opponent's pass is shown at once. The letters close, and the blank goes back
    // to the rack.
    BeginGame(Lexaro::GameMode::DUEL, Referee::Opponent, {TimeLimit(15), TurnLimit(10)});
    OpenLetters();
    EXPECT_TRUE(Board().Tiles.IsBusy);
    OpponentPasses();
    Wait(1);
    EXPECT_TRUE(Board().Tiles.IsBusy);
    AwaitTurn();
    // Rack() shows an empty slot as a dot. None is left, so the blank has returned.
    EXPECT_EQ(Rack().find('.'), std::string::npos);
    EXPECT_FALSE(Board().Tiles.IsBusy);

    // The player's word can't be sent, because there is no connection. Then the player's time runs out.
    CommonServiceFactory::Register<INetworkHealthService, Offline>();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    Wait(1);
    EXPECT_TRUE(Board().Tiles.IsBusy);
    // Nothing more is tapped. The turn passes to the opponent because the 15 seconds run out,
    // though the word never got through, and no popup may be left open.
    AwaitState(READY_OPPONENT_PLAYER);
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    CommonServiceFactory::Register<INetworkHealthService>(health);
    EXPECT_FALSE(Board().Tiles.IsBusy);
}

TEST_F(HeldBoard, AnAdvertHoldsTheBoardUntilItEndsOrTheBoardIsReset) {
    struct Advert : QuietAds {
        // The advert runs for as long as this is kept. It is empty until the board asks for a
        // video, which is how the test knows that one has started.
        Answer<bool> end;
        void ShowRewardedVideo(const Placement&, Answer<bool> watched) override { end = std::move(watched); }
    };
    const auto advert = RegisterStandIn<IAdsService, Advert>();
    // Presses a booster that the player pays for by watching an advert.
    const auto pressWithAdvert = [&] {
        auto item = Make<PurchaseItemModel>();
        item->PurchaseType = PurchaseType::IAA;
        PressBooster(BoostType::SwapAllTilesBoost, item);
        WaitUntil([&] { return bool(advert->end); });
    };
    const auto leaveAdvert = [&] {
        // Emptied before it is called, so that the next press waits for a new advert and doesn't
        // find the answer of this one.
        std::exchange(advert->end, nullptr)(/*watched=*/false);
        Wait(0.5);
    };
    auto swaps = Make<BoostsDataParcel>();
    swaps->BoostsAvailablePerUser.Set(OwnUserId(), {BoostType::SwapAllTilesBoost});
    swaps->MaxUsesPerTurnPerUser[OwnUserId()].Set(BoostType::SwapAllTilesBoost, 3);
    BeginGame(Lexaro::GameMode::CLASSIC, OwnUserId(), {swaps}, {"LexaroBoostModule"});

    pressWithAdvert();
    EXPECT_TRUE(Board().Tiles.IsBusy);
    leaveAdvert();
    EXPECT_FALSE(Board().Tiles.IsBusy);

    pressWithAdvert();
    EXPECT_TRUE(Board().Tiles.IsBusy);
    // The reset frees the board while the advert is still running. The answer that arrives
    // afterwards belongs to the time before the reset and must not hold the board again.
    LexaroBoardResetEvent::Raise(Board().Rules().Game);
    Wait(0.5);
    EXPECT_FALSE(Board().Tiles.IsBusy);
    leaveAdvert();
    EXPECT_FALSE(Board().Tiles.IsBusy);
}

TEST_F(HeldBoard, AnExchangePreventsZoomingButDoesNotHoldTheTiles) {
    // Zooms in and out again. Returns whether the board allowed it.
    const auto tryZoom = [] {
        // Zooms out in either case, so that one attempt doesn't affect the next.
        auto& board = *Manager().LexaroBoardVm();
        board.ZoomIn({});
        const bool hasZoomed = board.IsZoomedIn();
        board.ZoomOut();
        return hasZoomed;
    };
    BeginGame(Lexaro::GameMode::CLASSIC, OwnUserId());

    ChooseInMenu({"Exchange"});
    Wait(0.5);
    EXPECT_FALSE(tryZoom());
    EXPECT_FALSE(Board().Tiles.IsBusy);
    Tap("CancelSwap");
    Wait(1);
    EXPECT_TRUE(tryZoom());
    EXPECT_FALSE(Board().Tiles.IsBusy);
}

TEST_F(HeldBoard, TheWordThatEndsTheMatchHoldsTheBoardForGood) {
    BeginGame(Lexaro::GameMode::CLASSIC, OwnUserId(), {TurnLimit(1)}, {"TurnLimitGameModule"});
    {
        // Covers the time in which the board synchronizes with the server: no event may free the
        // tiles then, not even briefly. The connection exists only inside this block, and the
        // check after it looks at the final state.
        const auto busyConnection = DomainEvents::RegisterDomainEventHandler<BoardBusyEvent>([](auto& event) {
            if (Manager().State() == SYNC) EXPECT_TRUE(event.IsBusy);
        });
        PlayWord();
        AwaitState(ROUND_OVER);
    }
    EXPECT_TRUE(Board().Tiles.IsBusy);
}

TEST_F(HeldBoard, LeavingTheBoardReleasesItOnce) {
    BeginGame(Lexaro::GameMode::CLASSIC, Referee::Opponent);
    OpenLetters();
    // A plus for each time the board is held and a minus for each release. Recording starts when
    // the letters are already open, so that first hold isn't in it. A result such as "-+-" would
    // mean that something took hold of the board again.
    std::string busyChanges;
    const auto busyConnection = DomainEvents::RegisterDomainEventHandler<BoardBusyEvent>(
        [&](auto& event) { busyChanges += event.IsBusy ? '+' : '-'; });
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([] { return !IsOnBoard(); });
    Wait(1);
    EXPECT_EQ(busyChanges, "-")
        << "The board is released when the player leaves it, and nothing holds it after that";
}

TEST_F(BoardOfModes, AnAdventureReplacesAStuckRackAndUsesGoldenTiles) {
    GameConsole::Enable();
    referee->Start({OwnUserId()}, {}, {TurnLimit(10)});
    // Three consonants that make no word, which is a stuck rack. Once it has been replaced, the
    // rack must be full and equal to the one in the record.
    referee->Player(0).Rack = {"v", "v", "q"};
    ShowInMode(Lexaro::GameMode::ADVENTURE);

    WaitUntil([] { return IsShown("Banner/Title"); });
    // Disabled during one state, to see that the next state enables them again.
    Manager().SetUIButtonsDisabled(true);
    AwaitTurn();
    EXPECT_EQ(Hand::Obstacle("ShuffleRecall"), "") << "Each state decides anew whether the buttons work";
    EXPECT_EQ(Sorted(Rack()), RackOnServer());
    EXPECT_EQ(Rack().find('.'), std::string::npos);

    // One slot of the rack is free, so only one of the golden tiles flies there. It arrives at once, because
    // the test takes the place of the view that animates its flight.
    auto& tiles = Board().Tiles;
    // Empties slot 2. The golden tile lands there, and slot 3 keeps an ordinary letter for
    // comparison.
    Board().FlyTilesAway({tiles.GetTile(2, TileLayer::RACK)});
    auto golden = Make<GoldenTile>();
    golden->Letter = "e";
    golden->Score = 10;
    golden->SourceBoardIndex = 40;
    auto flightConnection =
        tiles.OnFlyingTiles.Connect([](auto& flights) { flights[0].Callback(flights[0].GoldenTile); });
    const auto addToRack = [](Ref<GoldenTile> arrived) { Board().AddLetterToRack(arrived); };
    EXPECT_EQ(tiles.AddGoldenTilesFlying({golden, golden}, addToRack), 1);

    // The golden tile comes first, so its 10 points must appear as the override of the first tile.
    // The ordinary tile must add no sub-action, which leaves one, naming square 40 as the source.
    auto play = GameActionsController::CreatePlayTilesAction(
        {tiles.GetTile(2, TileLayer::RACK), tiles.GetTile(3, TileLayer::RACK)});
    EXPECT_EQ(play->Tiles[0]->ScoreOverride, 10);
    ASSERT_EQ(play->SubActions.Count(), 1u);
    auto cleared = play->SubActions.begin()->As<ClearGoldenTileSubAction>();
    EXPECT_EQ(cleared->GoldenTileSourceBoardIds, std::vector{40});

    // The console has to be enabled for this, and is disabled again at the end so that later tests
    // start without it.
    EXPECT_TRUE(GameConsole::Parse("adventures-win-game"));
    AwaitState(GAME_OVER);
    EXPECT_EQ(referee->game->Status, GameStatus::Won);
    GameConsole::Disable();
}

TEST_F(BoardOfModes, TheCoachObjectsAgainWhenTheMatchIsReopened) {
    // Objects to every move.
    struct Coach : IBoardMoveAssessmentController {
        Harbix::Action<> submitAnyway;  // plays the move in spite of the objection
        bool ShowObjection(AssessMoveKind kind, Harbix::Action<> submit) override {
            auto& board = Board();
            // The letters of an exchange lie on the swap rack and those of a word on the board, so
            // the assessment has to look in a different layer for each.
            const auto layer = kind == AssessMoveKind::Swap ? TileLayer::TILE_SWAP_RACK : TileLayer::BOARD;
            board.AssessMove(kind, board.Tiles.GetTilesOfLayer(layer));
            return ShowLastAssessment(kind, submit);
        }
        bool ShowLastAssessment(AssessMoveKind, Harbix::Action<> submit) override {
            // Keeping the action without calling it leaves the move unplayed. The test uses it
            // both as a sign that the coach has objected and as a way to play the move later.
            submitAnyway = submit;
            return true;
        }
    };
    auto coach = RegisterStandIn<IBoardMoveAssessmentController, Coach>();
    referee->Start(
        {OwnUserId(), Referee::Opponent}, {"LexaroBoostModule"}, {FreeBoost(BoostType::EducationUndoBoost)});
    // Opens the match again after the coach has objected. The coach has to object again.
    auto reopenMatch = [&] {
        WaitUntil([&] { return bool(coach->submitAnyway); });
        // Must be cleared before the match is reopened. Otherwise the second wait would end at
        // once with the objection from before.
        coach->submitAnyway = nullptr;
        // The record doesn't contain the move, which hasn't been played. The tiles that are back
        // on the board afterwards were thus restored by the client.
        ShowInMode(Lexaro::GameMode::EDUCATION);
        WaitUntil([&] { return bool(coach->submitAnyway); });
        Wait(0.6);  // until the rack has appeared
    };

    ShowInMode(Lexaro::GameMode::EDUCATION);
    AwaitRack();

    ASSERT_TRUE(LayWord());
    // Counted before the word is submitted. The board was empty, so these are just the tiles of
    // the word.
    int laidCount = TilesOnBoard();
    Tap("Play");
    reopenMatch();
    EXPECT_EQ(TilesOnBoard(), laidCount);

    coach->submitAnyway = nullptr;
    PressBooster(BoostType::EducationUndoBoost);
    WaitUntil([] { return TilesOnBoard() == 0; }, 2);
    EXPECT_EQ(referee->Data().Actions.back()->ActionType(), ActionType::USE_BOOST);

    Wait(0.6);
    ChooseInMenu({"Exchange"});
    Wait(0.4);
    // Two letters go to the swap rack, and the turn at the end must report two swapped tiles.
    for (int slot : {0, 1}) {
        Drag(PositionOf(TileLayer::RACK, slot), PositionOf(TileLayer::TILE_SWAP_RACK, slot));
    }
    Wait(0.3);
    Tap("ConfirmSwap");
    reopenMatch();
    EXPECT_EQ(Turns(), "BOOST") << "The exchange hasn't been played yet";

    // This is the action from the second objection, so the exchange is played on the reopened
    // board.
    coach->submitAnyway();
    AwaitState(READY_OPPONENT_PLAYER);
    EXPECT_EQ(Service<ILexaroTurnService>()->Turns().back()->TilesSwapped, 2);
    EXPECT_EQ(Sorted(Rack()), RackOnServer());
}

TEST_F(BoardOfModes, ATutorialFollowsItsStepsWithoutTheServer) {
    struct Tutorial : QuietTriggers, BaseService {
        int finishedSteps = 0;  // that the player has finished
        // With a tutorial running, the word counts as a finished step and isn't sent as a turn, so
        // the record must still have none.
        bool FtueGameRunning() const override { return true; }
        void FtueNextStep() override { ++finishedSteps; }
    };
    auto tutorial = RegisterStandIn<ITriggerService, Tutorial>();

    referee->Start({OwnUserId(), Referee::Opponent});
    ShowInMode(Lexaro::GameMode::CLASSIC);
    AwaitRack();

    auto step = Make<FtueStep>(FtueStepType::LEXARO_DISABLE);
    step->GameStepType = FtueGameStepType::PLAY;
    step->GameStepPlayer = CurrentPlayer::SELF;
    // Has to come before the word, so that playing it completes this step.
    FtueStepEvent::Raise(step, FtueSequences::GAME_FIRST);
    PlayWord();
    AwaitState(READY_OPPONENT_PLAYER);
    EXPECT_EQ(tutorial->finishedSteps, 1);
    EXPECT_EQ(referee->Data().TurnCount(), 0);

    // During this step, the player can't move any tiles.
    step->DisableTiles = true;
    FtueStepEvent::Raise(step, FtueSequences::GAME_FIRST);
    auto rack = Rack();
    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::BOARD, 0));
    EXPECT_EQ(Rack(), rack);
}
