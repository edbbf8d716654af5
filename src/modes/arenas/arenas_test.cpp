/*
 * Checks the arenas, from plain prize sums up to whole visits on the screen. Two tests feed
 * prepared records to the rules; the others share a fixture that runs the client against a server
 * whose database, answers and time the test can steer. A round starts either by taps, which
 * exercise the client, or by a request that goes past the arena service, so that the rooms show it
 * only after a new list has been loaded. Prizes and charges are mostly judged by the server's own
 * counts, taken before and after. The usual order is to start, open the arenas, play or enter, and
 * skip time.
 */
#include <gmock/gmock.h>

#include "base/json.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/assets/audio_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/board/testing.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/arena_routes.h"
#include "modes/api/streamline_service.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/popups.h"
#include "modes/arenas/requests.h"
#include "modes/arenas/star_meter.h"
#include "modes/arenas/testing.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/disk_based_cache.h"
#include "rules/modes/arena_prizes.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/game_progress_manager.h"

using namespace Lexaro;
using testing::HasSubstr, testing::Not, testing::Contains;

TEST(ArenaPrizes, EachRankGetsItsPrizesAndShareOfThePot) {
    // The first entry that covers a rank wins, in the order of the list. With five seats, 10
    // percent is half a seat, so nobody gets "Never", and 50 percent is 2.5 seats, which reaches
    // down to rank 2. A prize without a quantity, like the tickets here, is left out.
    auto tier = FromJson<SitAndGoTierDto>(R"({"MaxPlayers": 5, "RankPrizes": [
        {"RankType": "Percentile", "RankThreshold": 10, "Prizes": [{"CommodityKey": "Never", "Quantity": 1}]},
        {"RankThreshold": 1, "JackpotShare": 0.5, "Prizes": [{"CommodityKey": "Gems", "Quantity": 7}]},
        {"RankType": "Percentile", "RankThreshold": 50, "Prizes": [
            {"CommodityKey": "Coins", "Quantity": 20}, {"CommodityKey": "Tickets"}]},
        {"RankThreshold": 3, "JackpotShare": 0.01, "Prizes": [{"CommodityKey": "Coins", "Quantity": 5}]}]})");
    // Shares of the pot are rounded down and dropped if nothing is left: half of 101 gives 50
    // gems, and a hundredth of 99 gives none, while a hundredth of 100 gives one. Rank 9 lies
    // beyond the last threshold and still gets what the last entry offers.
    const std::tuple<int, int, const char*> cases[] = {{1, 101, "7 Gems 50 Gems "}, {1, 0, "7 Gems "},
        {2, 101, "20 Coins "}, {3, 99, "5 Coins "}, {9, 100, "5 Coins 1 Gems "}};
    for (auto [rank, pot, expected] : cases) {
        std::string prizes;
        // The prizes are joined in the order in which they are returned, so the comparison also
        // fixes that those of the entry come before the share of the pot.
        for (auto& prize : ArenaPrizesOf(*tier, rank, pot)) {
            prizes += Concat(prize->Quantity, ' ', prize->CommodityKey, ' ');
        }
        EXPECT_EQ(prizes, expected) << "rank " << rank;
    }
}

TEST(ArenaStarMeter, StarsFollowTheScoreAndHideLowerMultipliers) {
    using enum StarMeterPrizeStates;
    ArenaStarMeterModel meter;
    // The segments join without a gap, each starting at the threshold of the one before. They
    // differ in length, which shows that the fill depends on the segment and not on the total
    // score.
    for (auto [from, to] : {std::pair(0, 100), {100, 250}, {250, 400}}) {
        auto& prize = *meter.Prizes.emplace_back(Make<ArenaStarMeterPrizeModel>());
        prize.ScoreSegmentStart = from;
        prize.ScoreThreshold = to;
        // All but the middle prize multiply the score.
        if (from != 100) prize.Type = ArenaStarMeterPrizeModel::PrizeType::SCOREMULTIPLIER;
    }

    // Each star takes a third of the meter, whatever the length of its segment. A score of 234 is
    // 134 of 150 points into the second one, so the fill is 1/3 + 0.893/3 = 0.631. One point more
    // makes exactly 90 percent of the segment, and the star turns WARM. At 900 the first
    // multiplier is hidden because the third prize is a higher one, while the middle prize is no
    // multiplier and stays.
    const std::tuple<int, std::array<StarMeterPrizeStates, 3>, float> cases[] = {{0, {OFF, OFF, OFF}, 0},
        {100, {EARNED, OFF, OFF}, 0.333f}, {234, {EARNED, OFF, OFF}, 0.631f},
        {235, {EARNED, WARM, OFF}, 0.633f}, {900, {HIDE, EARNED, EARNED}, 1}};
    for (auto [score, states, fill] : cases) {
        for (size_t star = 0; star < 3; ++star) {
            EXPECT_EQ(meter.CalculateStarState(star, score), states[star]) << score;
        }
        // The expected values are rounded to three digits, so the comparison needs this tolerance.
        EXPECT_NEAR(meter.GetFillPercent(score), fill, 0.001);
    }
}

namespace {

// Writes down the sounds instead of playing them.
struct SoundLog : AudioService {
    // Kept in the order of playing, so a test can look for a sound or make sure that it is
    // missing.
    std::vector<Text> names;
    void PlayCachedSound(const Text& name, const PlayOptions&) override { names.push_back(name); }
};

// Joins the running program with shortcuts for arena tests. GoogleTest builds a new fixture for
// each test, so the settings and the counter below start afresh. The helpers that talk to the
// server turn its callbacks into plain return values by waiting for the answer.
struct Arenas : testing::Test, InTheArenas<RunningMatch> {
    // As in content/server/arenas.json and server/test_prices.json.
    static constexpr int WordTrail = 1, Rush = 3, Marathon = 4;  // ids
    static constexpr int EntryCoins = 150;  // for Word Trail or a rush, unless the player has a ticket
    static constexpr int StarScore = 80, StarCoins = 75;  // of the first star in Word Trail

    // The arenas are open at once, so the player keeps a beginner's purse, which makes the sums simple.
    Arenas() { settings["level-locks-hold"] = "false"; }
    // GoogleTest also calls this after a failed ASSERT, which only leaves the body of the test, so
    // the program is ended in that case too.
    void TearDown() override { Quit(); }

    // Starts in streamline mode, which players know as Classic.
    void StartStreamlined() {
        Start();
        // Needs the started program. The change of mode brings up a welcome popup, which has to be
        // closed before the arenas can be opened.
        Service<IStreamlineGameModeService>()->SetUserGameMode(
            StreamlineGameMode::Streamline, /*isSwap=*/true);
        AwaitPopup("WelcomeModePopup");
        Tap("Button0");
        AwaitNoPopup();
        OpenArenas();
    }
    // Gives the arena's row in the inbox the name "Result", so that Tap finds it.
    void NameResultRow() {
        // Goes through the visible rows, gives each one the name for a moment and reads its text
        // under that name. A row that doesn't mention the rush gets its old name back, so at most
        // one row keeps "Result". If no row matches, none is renamed.
        for (Node* row : AwaitNode("Entries").Children()) {
            if (!row->ActiveSelf()) continue;
            const auto before = std::exchange(row->name, "Result");
            if (TextOf("Result").find("Rush") != std::string::npos) return;
            row->name = before;
        }
    }

    // Opens another popup over the current one, and closes it again.
    void LookAtTickets() {
        popups->OpenPopup(Make<PopupConfig>("TicketsPopupContent", "popups/gamemodes.ab"));
        AwaitPopup("TicketsPopupContent");
        Wait(0.5);
        // Doesn't wait until the popup has gone. The callers do so by awaiting the popup that
        // should appear underneath.
        Hand::Press(Key::Back);
    }

    // Must not return before the answer, because the callback writes to a local variable. Room
    // models that a test fetched earlier are outdated afterwards and have to be looked up again.
    void RefreshRooms() {
        bool isDone = false;
        TheArenas()->Refresh([&] { isDone = true; });
        WaitUntil([&] { return isDone; });
    }

    // Sets the score of a finished round.
    void SetScore(const Text& gameId, int score) {
        // Goes straight to the server's database, so the client shows the new score only after it
        // has loaded the rooms again. The state is written along with the score, which lets tests
        // use this on a round in which no word was played.
        ServerDatabase().Run("UPDATE arena_games SET score = ?, state = ? WHERE game_id = ?",
            {score, int(SitAndGoStatus::WaitingForPlayers), gameId});
    }
    // Enters a rush, and lets its time run out.
    Ref<GameDetailDto> FinishRush(int score) {
        // The order matters: the first refresh makes the server end the round, then the score is
        // set on the ended round, and the second refresh brings it to the client.
        const auto game = EnterOnServer(Rush)->Data;
        Skip(TimeSpan::FromMinutes(5));
        RefreshRooms();  // the server ends the round before it answers
        SetScore(game->GameId, score);
        RefreshRooms();
        return game;
    }
    // Skips the time until a minute after the room has closed. The results come later.
    void SkipToTheEndOfTheRush() {
        // Works only while the rush is open, since the lookup finds open rooms only and the
        // closing time comes from the room itself. If it closes in 40 minutes, 41 are skipped.
        Skip(*TheArenas()->FindActiveRoom("3")->ExpiresOn - Now() + TimeSpan::FromMinutes(1));
    }

    // ---- Rounds that are played on the server only ----

    Ref<ResponseOf<GameDetailDto>> EnterOnServer(int tierId, std::vector<Text> boosts = {}) {
        // Sends the same kind of request as a purchase, but without the arena service, so there is
        // no loading screen and no change of page. A refused entry is returned as well, with
        // IsSuccess false, so check that before using Data unless the entry is sure to succeed.
        auto request = Make<LexaroGameCreateRequest>();
        request->GameMode = Lexaro::GameMode::SIT_N_GO;
        request->SitAndGoTierId = tierId;
        request->PreGameBoostListings = std::move(boosts);
        auto response = SendRequest("hxgame", request);
        profile->RefreshInventory();  // the client hasn't heard of the price
        return response;
    }
    // Fills in what the server needs to know about an action: the player, the server's time and an
    // id. The given action itself is changed.
    Ref<ResponseOf<GameDetailDto>> Post(const GameDetailDto& game, Ref<ActionBase> action) {
        action->UserId = profile->Self()->UserId;
        action->TurnDate = Clock::Instance()->ServerTime();
        // Gives "action1", "action2" and so on, so no two actions that a test posts share an id.
        action->Id = Concat("action", ++_actionCount);
        auto request = Make<ProcessEventsRequest>();
        request->Actions = {action};
        return SendRequest("hxgame/" + game.GameId, request);
    }
    // The cells are indices into the grid, in the order in which the word is traced. Nothing is
    // checked here, so tests can also build invalid words.
    static Ref<WordSubmitAction> Word(std::vector<int> cells) {
        auto word = Make<WordSubmitAction>();
        word->SelectedIndices = std::move(cells);
        return word;
    }
    // Rebuilds the state of the round from the given record with the same rules code that the game
    // uses, and takes the first word on its list. The result depends on that record alone, so a
    // loop has to pass on the newest answer, or it would find the same word again. Throws if no
    // word is left.
    static std::vector<int> BestCells(const Ref<GameDetailDto>& game) {
        HxGameProgressManager manager(game);
        manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        return manager.Module<VadiRiveGameModule>().BestWords().at(0).indices;
    }
    Ref<ResponseOf<GameDetailDto>> PlayBestWord(const Ref<GameDetailDto>& game) {
        return Post(*game, Word(BestCells(game)));
    }
    // Enters an arena, and plays one word there. Returns the game's id.
    Text PlayOneWordIn(int tierId) {
        // The round stays unfinished, and it ends only when its time runs out. The player needs a
        // ticket or the price of the entry.
        const auto game = EnterOnServer(tierId)->Data;
        EXPECT_TRUE(PlayBestWord(game)->IsSuccess);
        return game->GameId;
    }

private:
    // Waits until the callback has delivered a response. A refusal ends the waiting too, because
    // it arrives as a response whose IsSuccess is false. The callback refers to a local variable,
    // so returning earlier would leave it dangling.
    Ref<ResponseOf<GameDetailDto>> SendRequest(const Text& route, Ref<Record> request) {
        Ref<ResponseOf<GameDetailDto>> answer;
        Service<INetworkRequestService>()->SendNetworkRequest(
            TypedRequest<GameDetailDto>{NetworkRequestConfig::Post(route, request)},
            [&](auto got) { answer = got; });
        WaitUntil([&] { return bool(answer); });
        return answer;
    }
    int _actionCount = 0;
};

}

TEST_F(Arenas, ArenasAreListedFromTheirLevelOn) {
    // Takes back what the fixture's constructor has set, so a beginner's level is too low for the
    // arenas.
    settings.erase("level-locks-hold");
    Start();
    Tap("ArenasTab");
    Wait(0.5);
    EXPECT_FALSE(IsShown("Arena1"));

    // Clears away whatever the tap on the locked tab may have opened. OpenArenas then has to work
    // with the locks in force.
    popups->DestroyAllPopups();
    OpenArenas();
}

TEST_F(Arenas, PrizesTicketsAndRulesAreExplainedBeforeTheEntry) {
    Start();
    OpenArenas();
    Wait(1);

    Tap("Prizes/Prize");
    AwaitNode("Texts/Header");
    Wait(0.5);
    EXPECT_EQ(TextOf("Texts/Header"), "Gems")
        << "The name is translated, and not the English one from the catalogue";

    Tap("Tickets");
    AwaitPopup("TicketsPopupContent");
    Wait(1);
    AwaitNode("Tickets1/Buy");
    Hand::Press(Key::Back);
    AwaitNoPopup();

    Tap("Arena1");
    Tap("AheadVadiRiveHint");
    Wait(0.5);
    Tap("Banner/Info");
    AwaitPopup("InfoDaroRediPopupContent");
    // The rules lie over the popup of the room. Going back must close just the rules and leave the
    // room open.
    Hand::Press(Key::Back);
    AwaitPopup("Arena_Popup");
}

TEST_F(Arenas, ARushEndsWithItsSummaryAndARankInTheRoom) {
    Start();
    OpenArenas();
    // Counted before the entry, so that the price can be checked as a difference, whatever the
    // purse of a beginner holds.
    const int coins = CountOnServer("Coins");
    Wait(0.5);
    // The rush is further down the list and has to be scrolled into reach before it can be tapped.
    Hand::Drag("Arenas/List", {0, 150}, 30);
    Tap("Arena3");
    AwaitNode("Enter");
    Wait(0.5);
    // The key was meant for what was on the screen before. It doesn't buy the entry.
    Hand::Press(Key::Enter);
    Wait(0.5);
    EXPECT_FALSE(IsOnBoard());

    Tap("Enter");
    WaitUntil([] { return IsOnBoard(); });
    Wait(1.5);
    AwaitState(BoardManagerStates::READY_SELF_PLAYER);
    // The player has no ticket here, so the whole price of 150 is paid in coins.
    EXPECT_EQ(CountOnServer("Coins"), coins - EntryCoins);

    for (int turn = 0; turn < 2; ++turn) {
        PlayAWord();
        Wait(1);  // the new tiles fly in
    }
    Wait(0.5);

    while (!popups->IsPopupOpen() && Frame::Now() < 400) Frame(0.5);  // until the time is up
    AwaitPopup("ArenaRoundExtensionPopupContent");
    Wait(0.5);  // the popup requests the inventory, which includes the star's coins
    popups->DestroyAllPopups();  // as a link does; this counts as declined
    AwaitPopup("Arena_SummaryPopup");
    // Another popup covers the summary while the score is counted up.
    Wait(0.5);
    // The server has already paid the star, and the client has requested the inventory. The header
    // must still show the old sum, because the coins are added only when they fly up.
    const int shownCoins = Service<IRewardService>()->RewardHeaderModel()->Coins;
    EXPECT_EQ(shownCoins, coins - EntryCoins) << "The star's coins have not flown up yet";
    LookAtTickets();
    AwaitPopup("Arena_SummaryPopup");

    AwaitNode("End");
    Wait(0.5);
    // Read only after "End" has appeared, since the total is counted up and would show a number in
    // between before that.
    const std::string score = TextOf("Total");
    EXPECT_THAT(TextOf("BestWord/Caption"), HasSubstr("Your best word"));
    EXPECT_GE(AwaitNode("BestWord/Letters").Children().size(), 2u);
    EXPECT_THAT(TextOf("Standing"), HasSubstr("Your best here: " + score));
    Tap("Leave");

    // The player is back in the room, and closes what has opened over it.
    WaitUntil([&] { return popups->CurrentPopupName() != "Arena_SummaryPopup"; });
    // Other popups may lie over the room, and how many is not fixed. So the back key is pressed
    // until the popup of the room is on top.
    WaitUntil([&] {
        if (popups->CurrentPopupName() == "Arena_Popup") return true;
        Hand::Press(Key::Back);
        Wait(0.5);
        return false;
    });
    AwaitNode("OwnRow");
    Wait(0.5);
    // The same score must have travelled from the summary through the server into the standings of
    // the room.
    EXPECT_THAT(TextOf("OwnRow"), HasSubstr(score));
}

TEST_F(Arenas, APictureInTheStandingsOpensTheProfile) {
    Start();
    OpenArenas();
    PlayOneWordIn(WordTrail);
    Skip(TimeSpan::FromMinutes(5));  // other players enter the room
    RefreshRooms();
    Tap("Arena1");
    AwaitNode("OwnRow");
    Wait(1);
    // The player's own picture has no touch area, so it can't open a profile.
    EXPECT_FALSE(IsShown("OwnRow/Avatar/Touch"));

    // The player's row is called OwnRow instead of PlaceN. If the player leads, there is no
    // Place1, and the best rival is Place2.
    Tap(IsShown("Place1") ? "Place1/Avatar/Touch" : "Place2/Avatar/Touch");
    AwaitPopup("ScorePopupContent");
}

TEST_F(Arenas, PrizesOfAClosedRushArriveInTheInbox) {
    settings.erase("level-locks-hold");  // so a new level is needed, and it brings a chest for the inbox
    GameConsole::Enable();
    Start();
    OpenArenas();
    const Text gameId = EnterOnServer(Rush)->Data->GameId;
    SetScore(gameId, 60);
    RefreshRooms();
    Hand::Drag("Arenas/List", {0, 150}, 30);
    Tap("Arena3");
    AwaitNode("OwnRow");

    // The arena closes while the player looks at another popup. The server doesn't tell the last standings.
    ControlServer("hold=on");
    // The answers are held back now, so the client has to notice by its own clock that the room
    // has closed, and has to make do with the last rank that it knows.
    Skip(TimeSpan::FromMinutes(190));
    Wait(1);
    LookAtTickets();
    AwaitPopup("LexaroArenaOverPopup");
    EXPECT_THAT(TextOf("LexaroArenaOverPopupPopup"), HasSubstr("You came in at number"));
    ControlServer("hold=off");
    Tap("Accept");
    AwaitNoPopup();

    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    Wait(0.5);
    // The inbox holds several entries here, such as the gift and the chest, so the arena's row
    // must be picked out by its text.
    NameResultRow();
    EXPECT_THAT(TextOf("Result"), HasSubstr("Rush"));

    // With this console command, developers can look at the results without collecting the prizes.
    const int trophiesBefore = CountOnServer("LexaroTrophies");
    ASSERT_TRUE(GameConsole::Parse("arena-prevent-collecting"));
    Tap("Result/Entry/Take");
    AwaitPopup("Arena_RewardPopup");
    Tap("Page/Continue");
    Tap("Page/Continue");
    WaitUntil([&] { return !IsShown("Page/Continue"); });
    // Both sides are checked: the client must not add the trophies to its own inventory, and the
    // server must not have been asked to pay them.
    EXPECT_EQ(profile->GetInventory("LexaroTrophies"), trophiesBefore);
    EXPECT_EQ(CountOnServer("LexaroTrophies"), trophiesBefore);
    // The command is a toggle. Giving it a second time allows collecting again, and the entry is
    // still in the inbox because nothing was claimed.
    ASSERT_TRUE(GameConsole::Parse("arena-prevent-collecting"));
    AwaitNode("Entry HOLDER/Entry");
    NameResultRow();

    Tap("CollectAll");  // collects the welcome gift and the chest, too
    Tap("Summary/Done");
    AwaitPopup("Arena_RewardPopup");
    Wait(1);
    Tap("Page/Continue");
    Wait(0.5);
    Tap("Page/Continue");
    WaitUntil([&] { return !IsShown("Page/Continue"); });
    Wait(1);
    const int trophies = profile->GetInventory("LexaroTrophies");
    EXPECT_GT(trophies, 5) << "The rivals are beginners, too";
    // The client has added the trophies by itself, so its sum has to agree with that of the
    // server.
    EXPECT_EQ(CountOnServer("LexaroTrophies"), trophies);
}

TEST_F(Arenas, ARoundIsChargedOnceEvenIfLoadingWasCancelled) {
    Start();
    OpenArenas();
    Give("Tickets", 3);
    const int tickets = CountOnServer("Tickets");

    Tap("Arena1");
    AwaitNode("Enter");
    Wait(0.5);
    EXPECT_EQ(TextOf("Enter"), "Play | 1");  // one ticket, and no coins
    // Kept on purpose from before the entry. This model doesn't know of the round that is bought
    // next, and serves as the outdated record further below.
    const auto roomBefore = TheArenas()->FindActiveRoom("1");

    // While the answers are held back, the loading screen stays up long enough to be cancelled.
    ControlServer("hold=on");
    // Cancelling only takes the loading screen away, and the first request keeps running. The
    // second tap must join that request instead of sending another, which would cost a second
    // ticket.
    for (int attempt = 0; attempt < 2; ++attempt) {
        Tap("Enter");
        Tap("CancelLoading");
        Wait(0.5);
    }
    ControlServer("hold=off");
    // The button changes as soon as the room knows of the paid round, even though nobody waited
    // for it behind the loading screen.
    WaitUntil([] { return IsShown("Enter") && TextOf("Enter") == "Continue"; });
    EXPECT_EQ(CountOnServer("Tickets"), tickets - 1);

    // The player can also continue the round from an outdated record of the room, and while a request about
    // another room hasn't been answered yet.
    ControlServer("hold=on");
    // Leaves a request for another room unanswered. Its ticket is charged only after the server is
    // released.
    TheArenas()->Purchase(TheArenas()->FindActiveRoom("2"), nullptr);
    Tap("CancelLoading");
    Wait(0.5);
    bool hasEntered = false;
    // Must continue the paid round instead of buying one. The server is still holding its answers
    // back, so this can't depend on the answer about the other room.
    TheArenas()->Purchase(roomBefore, [&](bool entered) { hasEntered = entered; });
    WaitUntil([] { return Service<INavigationService>()->Current()->Route == NavigationRoute::GAME; });

    EXPECT_TRUE(hasEntered);
    ControlServer("hold=off");
    WaitUntil([&] { return CountOnServer("Tickets") < tickets - 1; });
    Wait(1);  // a second charge would follow
    // Counting from three tickets, one went for the first round and one for the other room, which
    // leaves one. Continuing from the outdated record must not have cost anything.
    EXPECT_EQ(CountOnServer("Tickets"), tickets - 2);
}

TEST_F(Arenas, NobodyPaysForARoundWhileTheServerIsLost) {
    Start();
    OpenArenas();
    Give("Tickets", 1);
    const int tickets = CountOnServer("Tickets");
    const int coins = CountOnServer("Coins");
    Tap("Arena1");
    AwaitNode("Enter");

    RefuseRequests();
    // The client learns that the server is lost only when a request fails, so one is provoked here
    // before the player taps.
    profile->RefreshInventory();
    WaitUntil([] { return !NetworkHealthHelper::IsServerReachable(); });
    Tap("Enter");
    AwaitPopup("NetworkTimeoutPopupContent");

    ControlServer("faults=");
    WaitUntil(&NetworkHealthHelper::IsServerReachable);
    // Leaves time for an entry that was merely postponed. If the tap had been queued instead of
    // refused, it would be charged now.
    Wait(1);
    EXPECT_EQ(CountOnServer("Tickets"), tickets);
    EXPECT_EQ(CountOnServer("Coins"), coins);
}

TEST_F(Arenas, ARoomStaysInTheListUntilItsPrizesAreCollected) {
    Start();
    OpenArenas();
    Give("Tickets", 1);
    PlayOneWordIn(WordTrail);

    // The client can't load the inbox yet, so it will have to look there when the player taps the room.
    ControlServer("route=inbox/unclaimed&faults=400,400,400,400,400,400");
    Skip(TimeSpan::FromHours(5));
    AwaitNode("Arena1Over");

    // The player stops waiting for the inbox. So the results don't open when it arrives.
    ControlServer("faults=");
    ControlServer("hold=on");
    Tap("Arena1Over");
    Tap("CancelLoading");
    // The results must not open by themselves later, so the answers are released only after the
    // cancelling has taken effect.
    Wait(0.5);
    ControlServer("hold=off");
    Wait(15);  // until all answers have arrived

    // A second tap has to work as if the first had never been cancelled.
    Tap("Arena1Over");
    AwaitPopup("Arena_RewardPopup");
    Tap("Page/Continue");
    Tap("Page/Continue");
    // Collecting is what removes the room from the list. Until then it stays there, even though it
    // closed hours ago.
    WaitUntil([] { return !IsShown("Arena1Over"); });
}

TEST_F(Arenas, ClassicPlayersAlsoGetTheirResultsAndPrizes) {
    StartStreamlined();
    Give("Tickets", 1);
    PlayOneWordIn(WordTrail);

    Skip(TimeSpan::FromHours(5));
    AwaitNode("Arena1Over");
    Wait(1);
    // The prizes are not paid when the room closes. They wait until the player has gone through
    // the results.
    EXPECT_EQ(CountOnServer("LexaroTrophies"), 0);
    Tap("Arena1Over");
    AwaitPopup("Arena_RewardPopup");
    Tap("Page/Continue");
    Tap("Page/Continue");
    WaitUntil([] { return !IsShown("Arena1Over"); });
    EXPECT_GT(CountOnServer("LexaroTrophies"), 0);
}

TEST_F(Arenas, PrizesShowWhichTrophiesWentToAnEndedLeague) {
    Start();
    OpenArenas();
    Give("Tickets", 1);
    PlayOneWordIn(WordTrail);
    // Long enough for the league to end while the trophies are still waiting in the inbox.
    Skip(TimeSpan::FromDays(8));

    Tap("Accept");  // closes the notice that the trophies in the inbox still count
    for (const char* page : {"EndLeague/Table", "EndLeague/Summary"}) {
        AwaitNode(page);
        Wait(0.5);
        Tap("EndLeague/Continue");
    }
    AwaitNoPopup();

    Tap("Arena1Over");
    AwaitPopup("Arena_RewardPopup");
    Tap("Page/Continue");
    // These trophies count for the league that has ended, and the page has to say how many they
    // are.
    EXPECT_THAT(TextOf("Won/Ended"), HasSubstr("5 trophies"));
}

// In streamline mode, there are no albums for the cards.
TEST_F(Arenas, InClassicModeCardPacksWaitAndOtherPrizesArrive) {
    settings.erase("collections-enabled");
    StartStreamlined();
    Give("Gems", 8);  // for the entry
    const Text gameId = PlayOneWordIn(Marathon);

    // With this score, the player has one of the first ten places.
    SetScore(gameId, 500);
    Skip(TimeSpan::FromHours(7));

    Tap("Arena4Over");
    AwaitPopup("Arena_RewardPopup");
    Tap("Page/Continue");
    Tap("Page/Continue");
    AwaitPopup("MessagePopupContent");
    EXPECT_THAT(TextOf("MessagePopupContentPopup"), HasSubstr("Bronze packs"));
    // The player was given no tickets in this test, so both come from the prizes. The postponed
    // packs must not hold up the rest.
    EXPECT_EQ(CountOnServer("Tickets"), 2);
    EXPECT_GT(CountOnServer("CardPack.Bronze"), 0) << "The packs wait until the player leaves this mode";
}

TEST_F(Arenas, MarathonNotificationsNameAndOpenTheMarathon) {
    using enum LexaroArenaModel::ArenaGameStates;
    Start();
    OpenArenas();
    // Looks the room up anew on each call, because every refresh replaces the models. Gives null
    // while the marathon is not on the list.
    auto marathon = [] {
        const auto rooms = TheArenas()->GetRooms();
        const auto found = std::ranges::find(rooms, Marathon, [](auto& room) { return room->TierId; });
        return found == rooms.end() ? nullptr : *found;
    };
    // Waits until the marathon has this state. If need be, lets three hours go by.
    auto awaitMarathon = [&](LexaroArenaModel::ArenaGameStates state) {
        // The marathon has to be on the list at this point. Time is skipped at most once, and the
        // loop below then refreshes until the server reports the wanted state.
        if (marathon()->GameState != state) Skip(TimeSpan::FromHours(3));
        WaitUntil([&] {
            RefreshRooms();
            return marathon() && marathon()->GameState == state;
        });
        return marathon();
    };

    // The notification is stored under the id of the room. The key is built while the room is
    // still upcoming, before it can be replaced by the next one.
    const Text key = "arena-" + awaitMarathon(INACTIVE_UPCOMING)->Id;
    ScrollTo("Arenas/List", "Arena4Upcoming");
    Tap("Arena4Upcoming");
    WaitUntil([&] { return marathon()->NoticeState; });
    // Read from the disk, since the schedule has to outlast the program for the notification to be
    // of use.
    const auto schedule =
        Service<DiskBasedCache>()->Get<Ref<LocalNotificationSchedule>>(CacheKey("scheduled_local_notes", 2));
    const auto link = schedule->Schedule.Get(key)->Deeplink;

    // The link was made while the room was closed, and is followed now that it is open, as it
    // would be after a tap on the notification.
    awaitMarathon(ACTIVE);
    Tap("HomeTab");
    Wait(1);
    // The first link starts from the home page. It leaves the player among the arenas, where the
    // second one has to work as well.
    for (const char* place : {"at home", "among the arenas"}) {
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(link, true)});
        AwaitPopup("Arena_Popup");
        Wait(0.5);
        EXPECT_THAT(TextOf("Page"), HasSubstr("Marathon")) << place;
        popups->DestroyAllPopups();
    }

    // Only the tier is given, so the name in the toast has to be looked up through it.
    ArenaLostPlacementDomainEvent overtaken;
    overtaken.TierId = Marathon;
    DomainEvents::Raise(overtaken);
    WaitUntil([] { return IsShown("Toast") && TextOf("Toast").find("Marathon") != std::string::npos; });
    // The toast has to go first, or the next check could read the old text.
    WaitUntil([] { return !Service<IToastService>()->ToastVisible(); });

    LexaroSitAndGoEndEvent over;
    over.GameType = Lexaro::GameType::WORD_FIND;
    over.RoomId = "his";
    // The event refers to its room by this id, so the model gets the same one. There must be no
    // refresh between this line and the event, because a new model would lose the id.
    marathon()->RoomId = over.RoomId;
    DomainEvents::Raise(over);
    AwaitText("Toast", "Marathon | Your place and your prize are waiting in the inbox.");
}

TEST_F(Arenas, TheMarathonsStartIsAnnouncedToAPlayerWithARank) {
    Start();
    OpenArenas();
    auto start = [] {
        const auto rooms = TheArenas()->GetRooms();
        return (*std::ranges::find(rooms, Marathon, [](auto& room) { return room->TierId; }))->StartsOn;
    };
    // The listed marathon may have started already. Moves on by an hour at a time until the list
    // shows one that is still to come.
    while (start() < Now()) {
        Skip(TimeSpan::FromHours(1));
        RefreshRooms();
    }
    // The minutes are chosen to fit together: 16 are left after this, FinishRush takes 5 of them,
    // and the 12 skipped at the end pass the remaining 11. So the start falls into the gap, one
    // minute before the program wakes up.
    Skip(start() - Now() - TimeSpan::FromMinutes(16));
    RefreshRooms();
    // The announcement is for players with a rank, so a finished round is needed before the start.
    FinishRush(/*score=*/60);
    Wait(1);

    // The program stands still from shortly before the start until after it.
    Skip(TimeSpan::FromMinutes(12));
    WaitUntil(
        [] { return IsShown("Toast") && TextOf("Toast").find("has just opened") != std::string::npos; });
}

TEST_F(Arenas, AnAbandonedRoundEndsAndPaysItsStars) {
    Start();
    Give("Tickets", 1);
    const int coins = CountOnServer("Coins");
    auto game = EnterOnServer(WordTrail)->Data;
    while (game->Players[0]->Score < StarScore) game = PlayBestWord(game)->Data;
    // The star is reached, but the round is still running. So the coins can only come from the end
    // that the server brings about itself.
    EXPECT_FALSE(game->IsGameOver());

    // When the client asks for the arenas, the server first ends the rounds whose time is up.
    Skip(TimeSpan::FromHours(5));
    Frame();
    bool isAnswered = false;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListArenas(), [&](auto) { isAnswered = true; });
    WaitUntil([&] { return isAnswered; });
    // The entry was paid with the ticket, so the 75 coins of the star are the only change.
    EXPECT_EQ(CountOnServer("Coins"), coins + StarCoins);
}

TEST_F(Arenas, AMessageSaysWhetherAnOfflineRoundCounted) {
    Start();
    Give("Tickets", 1);
    const Text gameId = EnterOnServer(WordTrail)->Data->GameId;
    RefreshRooms();
    Service<IGameDataService> games;
    // The message is about a game that the client knows, so the record has to be loaded before the
    // event is raised.
    games->GetGameFromServer(gameId, /*callback=*/nullptr, /*fromGameUpdate=*/false);
    WaitUntil([&] { return bool(games->GetGameById(gameId)); });

    for (auto [status, fate, message] :
        {std::tuple(GameStatus::Playing, MovesFate::TAKEN, ""), {GameStatus::Playing, MovesFate::REFUSED, ""},
            {GameStatus::Won, MovesFate::TAKEN, "Your score has arrived"},
            {GameStatus::Won, MovesFate::REFUSED, "Your score came too late"}}) {
        // Changes the client's own record only, which saves playing the round to its end.
        games->GetGameById(gameId)->Status = status;
        GamePostedEvent::Raise(gameId, /*DisconnectedGame=*/true, fate);
        Wait(1);
        const std::string toast = IsShown("Toast") ? TextOf("Toast") : "";
        EXPECT_EQ(toast.substr(0, strlen(message)), message);
        // Otherwise the next case could read the toast of this one.
        WaitUntil([] { return !Service<IToastService>()->ToastVisible(); });
    }
}

TEST_F(Arenas, AFailedAttemptToContinueARoundShowsAnError) {
    allowsClientErrors = true;
    Start();
    OpenArenas();
    Give("Tickets", 1);
    ASSERT_TRUE(EnterOnServer(WordTrail)->IsSuccess);
    // Tells the room of the round that was started behind the client's back, so that the button
    // continues it instead of buying another.
    RefreshRooms();

    Tap("Arena1");
    AwaitNode("Enter");
    // Spoils a single answer. The second tap below gets a proper one and opens the game.
    ControlServer("route=hxgame&faults=garbage");
    Tap("Enter");
    AwaitPopup("ArenaErrorPopupContent");
    Wait(0.5);
    Hand::Press(Key::Back);
    AwaitPopup("Arena_Popup");

    Tap("Enter");
    WaitUntil([] { return Service<INavigationService>()->Current()->Route == NavigationRoute::GAME; });
}

TEST_F(Arenas, TheSummaryShowsTheWordThatBroughtMost) {
    Start();
    OpenArenas();
    const auto game = EnterOnServer(Rush)->Data;
    // A play of two words at once.
    const auto play = Make<PlayTilesAction>();
    // Both words get the same score, so that number alone can't make the summary choose the longer
    // one.
    for (std::string_view letters : {"at", "quiz"}) {
        auto word = play->WordsPlayed.emplace_back(Make<PlayedWord>());
        word->Score = 20;
        for (char letter : letters) {
            // Letters are numbered from 1, so "a" is 1, "q" is 17 and "z" is 26. Each tile also
            // gets an entry in SquareFlags, which keeps the two lists equally long.
            word->Tiles.emplace_back(Make<TransferTile>())->Flags = uint8_t(letter - 'a' + 1);
            word->SquareFlags.push_back(0);
        }
    }
    // The play is added to the client's record and never sent, so the server doesn't have to
    // accept it.
    GetParcelOrFail<GameRulesDataParcel>(game->Data)->Actions.push_back(play);

    ArenaSummary summary;
    summary.Game = game;
    summary.Arena = TheArenas()->FindActiveRoom("3");
    summary.OnRemoved = [] {};
    popups->OpenPopup(Make<ArenaSummaryConfig>(summary));
    // Four letters mean "quiz", and two would mean "at".
    EXPECT_EQ(AwaitNode("BestWord/Letters").Children().size(), std::string_view("quiz").size());
}

TEST_F(Arenas, TheCardsShowAProvisionalRankThatIsAtMostTenMinutesOld) {
    Start();
    OpenArenas();
    const Text gameId = FinishRush(/*score=*/9999)->GameId;
    EXPECT_EQ(TextOf("Arena3/Rank"), "Rank 1 so far");

    // Rivals overtake the player, who is at home and does nothing.
    Tap("HomeTab");
    Wait(1);
    EXPECT_THAT(TextOf("Carousel"), HasSubstr("Rank 1 so far"));
    // One point puts the player behind the rivals. The client isn't told, and the test doesn't
    // refresh the rooms itself.
    SetScore(gameId, 1);
    // The client has to ask for the rank again on its own within this time, although the player
    // does nothing.
    Skip(TimeSpan::FromMinutes(10));
    WaitUntil([] { return TextOf("Carousel").find("Rank 1 so far") == std::string::npos; });
    EXPECT_THAT(TextOf("Carousel"), HasSubstr("so far"));

    // The room closes, but the client can't load the final rank yet.
    ControlServer("route=sitandgo/tiers&faults=400,400,400,400,400,400");
    SkipToTheEndOfTheRush();
    Tap("ArenasTab");
    AwaitNode("Arena3Over");
    // The list can't be loaded, so the card still has the last rank that it knew, and must not
    // present it as final.
    EXPECT_THAT(TextOf("Arena3Over/Rank"), HasSubstr("so far"));
    ControlServer("faults=");
    RefreshRooms();
    EXPECT_EQ(TextOf("Arena3Over/Rank"), "Rank 20 so far") << "Rounds that are under way still count";

    // The server settles the room, and the card waits for the player to collect the prizes.
    Skip(TimeSpan::FromMinutes(6));
    RefreshRooms();
    // Compared as a whole, because "Rank 20 so far" also contains "Rank 20". The room closed seven
    // minutes ago by now, one from the helper and six from the last skip.
    EXPECT_EQ(TextOf("Arena3Over/Rank"), "Rank 20");
}

TEST_F(Arenas, TheSummaryShowsAProvisionalRankWithoutTheWinnersSound) {
    Start();
    OpenArenas();
    ArenaSummary summary;
    summary.Game = FinishRush(/*score=*/9999);
    summary.Arena = TheArenas()->FindActiveRoom("3");
    summary.InternetAvailable = true;
    summary.OnRemoved = [] {};
    const auto sounds = Make<SoundLog>();
    // Registered before the summary opens, so that its sounds end up in the log.
    CommonServiceFactory::Register<IAudioService>(sounds);
    popups->OpenPopup(Make<ArenaSummaryConfig>(summary));
    AwaitNode("End");
    Wait(1);
    EXPECT_THAT(TextOf("Standing"), HasSubstr("Rank 1 so far"));
    // The rank is the first one, but it may still be lost while the room is open, so the sound of
    // a victory would come too early.
    EXPECT_THAT(sounds->names, Not(Contains("match_won")));

    // The room closes while the player looks at the summary. Some minutes later, the server settles it.
    SkipToTheEndOfTheRush();
    RefreshRooms();
    Wait(1);
    // The room has closed, but it isn't settled yet, so the summary must not call the rank final.
    EXPECT_THAT(TextOf("Standing"), HasSubstr("Rank 1 so far"));
    Skip(TimeSpan::FromMinutes(6));
    // The separator after the number tells the final rank from "Rank 1 so far", which starts the
    // same way. The open summary has to pick up the change by itself.
    WaitUntil([] { return TextOf("Standing").starts_with("Rank 1 |"); });
}

TEST_F(Arenas, ALinkDuringTheLevelUpPopupCancelsPlayAgain) {
    Start();
    OpenArenas();
    Give("Tickets", 1);
    // Collects the callbacks in the order of their calls, so one comparison shows both what was
    // called and what was not.
    std::string calls;
    const ArenaSummary summary{.Game = EnterOnServer(WordTrail)->Data,
        .Arena = TheArenas()->FindActiveRoom("1"),
        .InternetAvailable = true,
        .OnClose = [&] { calls += "left "; },
        .OnBuy = [&](auto) { calls += "bought "; },
        .OnRemoved = [&] { calls += "taken away "; }};
    popups->OpenPopup(Make<ArenaSummaryConfig>(summary));
    AwaitPopup("Arena_SummaryPopup");

    Give("Stars", 3000);
    // The level has to be due before the tap, or playing again would go ahead without the popup
    // that this test is about.
    WaitUntil([] { return Service<ILevelUpService>()->CheckLevelup(); });
    Tap("PlayAgain");
    AwaitPopup("LevelUpPopupContent");

    // A link removes all popups.
    MainThread::Post([this] { popups->DestroyAllPopups(); });
    Wait(1);
    // The summary only reports that it was taken away. A purchase here would charge the player for
    // a round after the link has led elsewhere.
    EXPECT_EQ(calls, "taken away ");
}

TEST_F(Arenas, TheServerChargesEntriesAndRefusesInvalidMoves) {
    Start();
    Give("Tickets", 1);
    const int coins = CountOnServer("Coins");

    EXPECT_FALSE(EnterOnServer(99)->IsSuccess);  // no such arena
    // Twenty hints at 90 coins make 1800, more than a beginner has.
    EXPECT_FALSE(
        EnterOnServer(WordTrail, std::vector<Text>(20, "GridHintAhead"))->IsSuccess);  // too expensive
    auto game = EnterOnServer(WordTrail, {"GridHintAhead"})->Data;
    // The two refused entries must have left the ticket alone. Had one of them used it, the valid
    // entry would have cost 150 coins, and the next check would fail as well.
    EXPECT_EQ(CountOnServer("Tickets"), 0);
    // From 1000 coins, for example, the hint leaves 910, and the star later makes 985. That sum
    // has to hold until the end of the test.
    const int coinsLeft = coins - 90;  // for the hint
    EXPECT_EQ(CountOnServer("Coins"), coinsLeft);

    EXPECT_FALSE(Post(*game, Word({15, 17}))->IsSuccess);  // cells that don't touch
    EXPECT_FALSE(Post(*game, Word({15, 16, 15}))->IsSuccess);  // a cell that is used twice
    EXPECT_FALSE(Post(*game, Make<ThresholdRewardAction>())->IsSuccess);
    // Every round has a free hint, and the player has bought another.
    for (bool isPaid : {true, true, false}) {
        // The first two hints are the free one and the bought one. The third has nothing to pay
        // for it and is refused.
        EXPECT_EQ(Post(*game, BoostActionFactory::FromBoostType(BoostType::VadiRiveHint))->IsSuccess, isPaid);
    }

    // A star pays only once, even if overtime lets the round end a second time. A word that comes after the
    // end isn't played.
    while (game->Players[0]->Score < StarScore) game = PlayBestWord(game)->Data;
    // Counted before the time runs out, to show later that the late word was not added.
    const int words = GetParcel<GameRulesDataParcel>(game->Data)->TurnCount();
    Skip(TimeSpan::FromMinutes(2));
    Frame();
    // The late word is answered with the state of the round, which is over by then. The turn count
    // shows that the word was ignored.
    game = PlayBestWord(game)->Data;
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_EQ(GetParcel<GameRulesDataParcel>(game->Data)->TurnCount(), words);
    EXPECT_FALSE(Post(*game, Make<GameOverAction>())->IsSuccess);
    EXPECT_EQ(CountOnServer("Coins"), coinsLeft + StarCoins);

    Give("RoundExtension.Time", 1);
    auto overtime = Make<ExtendGameAction>();
    overtime->CommodityKey = "RoundExtension.Time";
    overtime->PurchasedStorefrontContext = "OvertimeUpsell_WORD_FIND_SIT_N_GO";
    overtime->PurchasedListing = "ArenaOvertime";
    // Overtime reopens a round that has already ended and paid its star.
    game = Post(*game, overtime)->Data;
    EXPECT_FALSE(game->IsGameOver());
    Skip(TimeSpan::FromMinutes(1));
    Frame();
    EXPECT_TRUE(PlayBestWord(game)->Data->IsGameOver());
    // The round has ended twice now, yet the sum is the same as after the first end.
    EXPECT_EQ(CountOnServer("Coins"), coinsLeft + StarCoins);
}

TEST_F(Arenas, ARoomsEntriesAndLeaderboardCanBeRequested) {
    Start();
    Give("Tickets", 1);
    const auto game = EnterOnServer(WordTrail)->Data;
    const Text room = GetParcelOrFail<SitNGoDataParcel>(game->Data)->RoomId;
    Skip(TimeSpan::FromMinutes(5));  // other players enter the room
    // Returns a reference into the answer, so the answer has to outlive its use. The requests
    // above can run at the same time, and each is awaited only when its data is needed.
    auto awaitData = [&]<class M>(Ref<ResponseOf<M>>& answer) -> M& {
        WaitUntil([&] { return bool(answer); });
        return *answer->Data;
    };

    Ref<ResponseOf<SitAndGoEntriesResponse>> allEntries, roomEntry;
    ArenaRequests::ListMyEntries([&](auto answer) { allEntries = answer; });
    ArenaRequests::MyRoomEntry(room, [&](auto answer) { roomEntry = answer; });
    for (auto* entries : {&awaitData(allEntries).Entries, &awaitData(roomEntry).Entries}) {
        ASSERT_EQ(entries->size(), 1u);
        auto& entry = *entries->at(0);
        EXPECT_EQ(entry.RoomId, room);
        EXPECT_EQ(entry.GameId, game->GameId);
        EXPECT_EQ(entry.Tier->TierId, WordTrail);
    }

    // Ranks count from 1, while the returned list counts from 0. A size of 0 asks for the whole
    // board.
    auto loadPage = [&](int size, int64_t startRank, LeaderboardLoadType type) {
        auto request = Make<LeaderboardRequest>();
        request->PageSize = size;
        request->StartRank = startRank;
        request->LoadType = type;
        Ref<ResponseOf<LeaderboardResponse>> answer;
        ArenaRequests::GetLeaderboard(room, request, [&](auto got) { answer = got; });
        // Returned by value, so the entries are copied before the local answer goes away.
        return awaitData(answer).Entries;
    };

    const auto wholeBoard = loadPage(0, 0, LeaderboardLoadType::Standard);
    ASSERT_GT(wholeBoard.size(), 3u);
    const auto second = loadPage(2, 2, LeaderboardLoadType::Standard);
    ASSERT_EQ(second.size(), 2u);
    EXPECT_EQ(second[0]->Rank, 2);
    // The page starts at rank 2, so its second entry has rank 3, which is at index 2 of the whole
    // board.
    EXPECT_EQ(second[1]->UserId, wholeBoard[2]->UserId);
    // A page beyond the last rank is an empty list and not an error.
    EXPECT_TRUE(loadPage(2, 1000, LeaderboardLoadType::Standard).empty());
    // A page of one around the player holds just the player, whatever the rank is.
    const auto own = loadPage(1, 0, LeaderboardLoadType::AroundMe);
    ASSERT_EQ(own.size(), 1u);
    EXPECT_EQ(own[0]->UserId, profile->Self()->UserId);

    Ref<ResponseOf<LeaderboardResponse>> top, friends;
    ArenaRequests::GetLeaderboard(room, 3, LeaderboardLoadType::Standard, [&](auto answer) { top = answer; });
    ArenaRequests::GetFacebookFriendLeaderboard(GameType::RARADID, [&](auto answer) { friends = answer; });
    EXPECT_EQ(awaitData(top).Entries.size(), 3u);
    EXPECT_TRUE(awaitData(friends).Entries.empty());

    bool isNoted = false;
    ArenaRequests::EnableNotification(room, [&](const auto& answer) { isNoted = answer->IsSuccess; });
    WaitUntil([&] { return isNoted; });
}

TEST_F(Arenas, TheEntryFeeIsRefundedOnceIfNobodyPlayed) {
    Start();
    const int coins = CountOnServer("Coins");
    ASSERT_TRUE(EnterOnServer(Rush)->IsSuccess);
    // Null is a valid answer and means that there is nothing to refund. So a separate flag tells
    // when the answer has arrived.
    auto requestRefund = [&] {
        bool isAnswered = false;
        Ref<RefundDTO> refund;
        Service<IGameDataService>()->ProcessRefunds([&](const Ref<RefundDTO>& given) {
            refund = given;
            isAnswered = true;
        });
        WaitUntil([&] { return isAnswered; });
        return refund;
    };

    // The room is still open, and somebody could yet play in it.
    EXPECT_FALSE(requestRefund());

    Skip(TimeSpan::FromDays(2));
    Frame();
    auto refund = requestRefund();
    ASSERT_TRUE(refund);
    EXPECT_EQ(refund->RefundedItems->Quantity, EntryCoins);
    // The refund makes up for the price exactly, so the player is back at the sum from before the
    // entry.
    EXPECT_EQ(CountOnServer("Coins"), coins);
    // Asking again must not pay a second time.
    EXPECT_FALSE(requestRefund());

    profile->RefreshInventory();
    Wait(1);
}

TEST_F(Arenas, NewTilesCanBeBoughtOnceBeforeARush) {
    Start();
    OpenArenas();
    Wait(0.5);
    Hand::Drag("Arenas/List", {0, 150}, 30);
    Tap("Arena3");
    AwaitNode("Enter");
    Wait(1);
    Tap("Enter");
    WaitUntil([] { return IsOnBoard(); });

    AwaitNode("Offer/Buy");
    Wait(0.5);
    // Counted after the entry, so that the difference below contains nothing but the offer.
    const int gems = CountOnServer("Gems");
    const std::string dealt = Rack();
    Tap("Offer/Buy");
    // The second tap on the same place doesn't buy once more.
    TapAt(Hand::Middle(Hand::Find("Offer/Buy")));
    AwaitState(BoardManagerStates::READY_SELF_PLAYER);
    EXPECT_NE(Rack(), dealt);
    // One purchase costs 3 gems. A difference of 6 would mean that the second tap was charged,
    // too.
    EXPECT_EQ(CountOnServer("Gems"), gems - 3);
}
