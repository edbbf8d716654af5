/*
 * Plays adventures from end to end, with a running client on one side and a server on the other.
 * The fixture drives the client by taps and service calls, and can also post finished levels
 * straight to the server without playing them on a board. The client doesn't hear of such levels
 * by itself, so a sync or an inventory refresh has to follow before a test reads their effect.
 * Each test calls StartWithAdventures() first, which unlocks the mode. After that, levels are
 * entered from the lobby or with JumpToLevel(), and hearts, coins and gems are compared with
 * amounts noted beforehand.
 */
#include "app/lobby/deep_links.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/board/match_testing.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "modes/adventures/adventures_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/modes/word_boosts.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"

using namespace Lexaro;
using enum BoardManagerStates;

namespace {

// A popup's node has a fixed suffix, so "Welcome" is looked up as "WelcomePopupContentPopup".
// Nodes that aren't popups of this kind, such as "AdventuresCard", are named directly.
std::string PopupNode(std::string_view name) {
    return Concat(name, "PopupContentPopup");
}

struct Adventuring : Match {
    static constexpr int FirstStageCoins = 150;  // see server/test_prices.json

    // These accessors look the service up on every call, so a test can use them again after Quit()
    // and Start() without holding a reference from before the restart.
    static AdventuresTreeClimbModel& Climb() { return *GetAdventuresService()->Climb.Model; }
    static int Hearts() { return GetAdventuresService()->Hearts.Model->CurrentAmount; }
    static LexaroProfileModel& Self() { return *Service<ILexaroProfileService>()->Self(); }

    // Turns the asynchronous request into a blocking call. The callback writes to a local by
    // reference, so the function has to wait here for it. A refusal is an answer too, which is why
    // callers look at IsSuccess.
    template <class T>
    Ref<ResponseOf<T>> Post(const Text& route, Ref<Record> body) {
        Ref<ResponseOf<T>> answer;
        Service<INetworkRequestService>()->SendNetworkRequest(
            TypedRequest<T>{NetworkRequestConfig::Post(route, body)}, [&](auto given) { answer = given; });
        WaitUntil([&] { return answer != nullptr; });
        return answer;
    }

    // Gives the player enough stars for adventures, but too few to reach another level soon.
    void StartWithAdventures() {
        settings["inventory-adjust-may-credit"] = "true";
        // SkipLevels() depends on this setting. Once it is switched off, the server refuses a
        // level that is reported as won without having been played.
        settings["developer-commands-enabled"] = "true";
        Start();
        // Gives the lobby a moment to build, so that the missing card below means a locked feature
        // and not just a slow one.
        Wait(0.2);
        EXPECT_FALSE(IsShown("AdventuresCard"));

        Give("Stars", 310);
        Service<ILevelUpService>()->ShowLevelup([](LevelUpResult) {});
        Tap("Collect");
        WaitUntil([] { return GetAdventuresService()->HasActiveEvent(); });

        // After the restart, the client finds the adventure already active when it starts, instead
        // of having just unlocked it.
        Quit();
        Start();
        WaitUntil([] { return GetAdventuresService()->HasActiveEvent(); });
    }

    // Begins and ends a level without the client's services. Returns whether the server has allowed it.
    bool PlayLevelOnServer(GameOverReason reason) {
        // Takes two requests: one creates a game for the current adventure, the other ends it with
        // a single action. The first one is refused when no heart is left, and then nothing is
        // sent to end a game.
        auto request = Make<LexaroGameCreateRequest>();
        request->GameMode = Lexaro::GameMode::ADVENTURE;
        request->TreeClimbKey = Climb().TreeId;
        auto game = Post<GameDetailDto>("hxgame", request);
        if (!game->IsSuccess) return false;

        auto over = Make<GameOverAction>();
        over->Id = "end";
        over->UserId = game->Data->CurrentPlayerId;
        // Every reason except USER_RESIGNED is sent as a win, so that is the one reason with which
        // a caller can report a loss.
        over->ResultingStatus =
            reason == GameOverReason::USER_RESIGNED ? GameStatus::Resigned : GameStatus::Won;
        over->Reason = reason;
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {over};
        return Post<GameDetailDto>(Concat("hxgame/", game->Data->GameId), turn)->IsSuccess;
    }
    void LoseAllHearts() {
        // Five is the full number of hearts, and each resigned level takes one. A failed
        // ASSERT_TRUE returns from this helper but not from the test that called it.
        for (int heart = 0; heart < 5; ++heart) ASSERT_TRUE(PlayLevelOnServer(GameOverReason::USER_RESIGNED));
    }
    void SkipLevels(int count) {
        // The goal is computed before the loop, from the level that the client knows. From level
        // 1, a count of 26 gives 27. A count of LevelCount leads one past the last level, which is
        // how a completed run looks.
        const int goal = Climb().CurrentLevel() + count;
        for (int i = 0; i < count; ++i) {
            ASSERT_TRUE(PlayLevelOnServer(GameOverReason::WINNING_CONDITIONS_REACHED));
        }
        // The wins went past the client, so its model still shows the old level until this sync is
        // answered.
        GetAdventuresService()->Climb.Sync();
        WaitUntil([&] { return Climb().CurrentLevel() == goal; });
    }

    // At the first visit, a welcome covers the lobby.
    void AwaitLobby(Where where = Where::current()) {
        auto isReady = [] {
            // The condition has a side effect: as long as the welcome is on screen, each poll
            // tries to accept it. Tests that must prove that the welcome appears wait for it
            // themselves before they call AwaitLobby().
            if (IsShown(PopupNode("Welcome"))) TryTap("Card/Accept");
            return GetAdventuresService()->Lobby->Model->LevelDisplay->Ready && IsShown("Running/Play");
        };
        WaitUntil(isReady, 30, where);
    }
    void OpenLobby() {
        GetAdventuresService()->OpenLobby(AdventuresEntrance::EventsLobby);
        AwaitLobby();
    }
    void EnterLevel() {
        Tap("PlayLevel");
        AwaitLevel();
    }
    // The goals as the latest intro showed them. They are kept because the intro is gone by the
    // time a test can compare them.
    std::string goalsInIntro;
    void AwaitLevel() {
        // The intro has to be read first. The board waits for it to close before the round begins,
        // so at READY_SELF_PLAYER its text is no longer there.
        AwaitNode(PopupNode("LevelIntro"));
        goalsInIntro = TextOf("Goals");
        AwaitState(READY_SELF_PLAYER);
        Wait(0.8);
    }
    void JumpToLevel(int level) {
        // Counts from level 1, so it fits a fresh adventure: for level 27, 26 levels are won on
        // the server. The game is then opened without a tap in the lobby.
        SkipLevels(level - 1);
        GetAdventuresService()->Lobby->OpenGame();
        AwaitLevel();
    }
    void PlayWord(double skill = 1) {
        ASSERT_TRUE(LayWord(skill));
        Tap("Play");
        // Returns while the word is still being animated. Callers follow with AwaitTurn() or a
        // wait for another state before they use the board again.
        AwaitState(TILES_ANIMATE);
    }
    void TapTile(TileLayer layer, int index) { TapAt(PositionOf(layer, index)); }
    // Plays a word with the finder. It lights up squares, and finds a word that covers the picked one. This
    // picks the last lit square of the wanted kind, or the last lit one if there is none of that kind.
    void PlayFoundWord(SquareTemplate wanted) {
        Tap("Boost_VadiRiveerBoost");
        EXPECT_EQ(TextOf("Boost_VadiRiveerBoost"), "Finder | In use");
        // Tuples compare from left to right, so being lit counts more than the kind, and the kind
        // more than the index. Of a lit plain square 40, a lit wanted square 31 and an unlit
        // wanted square 90, the maximum is 31. Squares that already hold a tile count as unlit.
        auto preference = [&](auto& square) {
            const bool isFree = !Board().Tiles.GetTile(square->Index, TileLayer::BOARD);
            const bool isLit = isFree && square->Layer == SquareLayer::HIGHLIGHT;
            return std::tuple(isLit, square->Template == wanted, square->Index);
        };
        TapTile(TileLayer::BOARD, std::ranges::max(Board().Squares.Squares, {}, preference)->Index);
        Wait(2);
        Tap("Play");
        AwaitState(TILES_ANIMATE);
    }
};

}

TEST_F(Adventuring, AWonLevelAdvancesTheLobbyAndAStagePaysOnce) {
    StartWithAdventures();

    AwaitNode("AdventuresCard");
    Tap("AdventuresCard");
    // AwaitLobby() would accept the welcome silently or do without it, so this line is what proves
    // that a first visit shows it.
    AwaitNode(PopupNode("Welcome"));
    AwaitLobby();
    EXPECT_EQ(Hearts(), 5);

    Tap("AlertSpot");
    AwaitNode("AdventuresBoostInfoPopup");
    Hand::Press(Key::Back);
    WaitUntil([&] { return !IsShown("AdventuresBoostInfoPopup"); });
    // The mark for something new has to go once the popup has been opened.
    EXPECT_FALSE(IsShown("AlertSpot/New"));
    for (auto [button, popup] : {std::pair{"Info", "HowToPlay"}, {"Language", "GameLanguage"}}) {
        Tap(button);
        AwaitNode(PopupNode(popup));
        EXPECT_TRUE(IsShown("Content/Logo"));
        Hand::Press(Key::Back);
        WaitUntil([&] { return !IsShown(PopupNode(popup)); });
    }

    Service<ILexaroProfileService> profile;
    const auto shownFlag = [] { return Hand::Find("Language/Flag").Get<Image>()->sprite->Get(); };
    const auto englishFlag = shownFlag();
    profile->SetLanguages(GameLocale::Italian, {GameLocale::Italian});
    // The flag has to follow the profile while the lobby stays open, and the way back to English
    // has to bring back the very sprite that was there at first.
    EXPECT_NE(shownFlag(), englishFlag);
    profile->SetLanguages(GameLocale::English_US, {GameLocale::English_US});
    EXPECT_EQ(shownFlag(), englishFlag);

    EnterLevel();
    // Level 1 has to end in a win here, since the medal is expected to show 2 and no heart may be
    // missing afterwards.
    while (!Board().IsGameOver()) {
        PlayWord();
        AwaitTurn();
    }
    AwaitNode(PopupNode("AdventuresMatchSummary"));
    Tap("Accept");
    AwaitNode(PopupNode("AdventuresLobby"));
    AwaitLobby();
    EXPECT_EQ(TextOf("Medal/Number"), "2");
    EXPECT_EQ(Hearts(), 5);

    // After a level, the lobby is open over an empty board. If a link closes the lobby, the player gets home.
    Service<IPopupsService>()->DestroyAllPopups();
    Tap("AdventuresCard");
    AwaitLobby();
    // The lobby is already open, so the medal has to change from 2 to 3 in place.
    SkipLevels(1);
    WaitUntil([] { return TextOf("Medal/Number") == "3"; });
    EnterLevel();

    // This level is won when a tile lies on the finish line.
    for (;; AwaitTurn()) {
        PlayFoundWord(SquareTemplate::FinishLine);
        // The flag flies before the board gets to END_TURN_ANIMATIONS, so whichever comes first
        // tells whether the word reached the finish line. The break skips AwaitTurn(), because no
        // turn follows a won level.
        WaitUntil([] { return IsShown("FlyingFlag") || Manager().State() == END_TURN_ANIMATIONS; });
        if (IsShown("FlyingFlag")) break;
    }
    AwaitNode(PopupNode("AdventuresMatchSummary"));
    Tap("Accept");
    AwaitNode(PopupNode("AdventuresLobby"));
    AwaitLobby();

    // The fifth level completes the first stage. A wide window lists all stages beside the lobby.
    const int coins = Self().Coins;
    Display::OpenHidden(1680, 1000);
    WaitUntil([] { return IsShown("AllStages"); });
    EXPECT_FALSE(IsShown("AllStages/First/Rows/Row/Claimed"));
    // Level 3 has just been won, so the player stands at level 4. Two wins complete levels 4 and
    // 5, and the medal then shows 6.
    SkipLevels(2);
    AwaitNode(PopupNode("AdventuresStageComplete"));
    AwaitLobby();
    WaitUntilStill();
    EXPECT_EQ(TextOf("Medal/Number"), "6");
    EXPECT_TRUE(IsShown("AllStages/First/Rows/Row/Claimed"));
    EXPECT_FALSE(IsShown("AllRewards"));

    // A narrow window has no room for the list of stages and offers a button to the rewards
    // instead.
    Display::OpenHidden(488, 867);
    Tap("AllRewards");
    AwaitNode(PopupNode("AdventuresRewards"));

    // The first stage has already been paid, and the second one isn't complete yet.
    for (int level : {5, 10}) {
        const Text route = Concat("adventure/", Climb().TreeId, "/claim/", level);
        EXPECT_FALSE(Post<TreeClimbRewardResponse>(route, Make<Response>())->IsSuccess);
    }
    // The coins are read after a restart, so the total doesn't rest on what the lobby added up
    // while it ran. Equality also fails if the stage was paid twice.
    Quit();
    Start();
    EXPECT_EQ(Self().Coins, coins + FirstStageCoins);
}

TEST_F(Adventuring, TheNextAdventureIsAnnouncedWithItsOwnEmblem) {
    StartWithAdventures();
    // The logo arrives some time after the model. Its name has to be noted while this adventure is
    // still the current one.
    WaitUntil([] { return Climb().LogoModel->LogoSprite.IsValid(); });
    const Text emblem = Climb().LogoModel->LogoSprite.assetName;
    OpenLobby();

    Service<IToastService> toasts;
    // While toasts are paused, the announcement can be looked up in the service and needn't be
    // caught on screen.
    toasts->SetPaused(true);
    // Moves the clock by exactly the time that is left, measured against the server's time.
    Skip(Climb().ExpireTime() - Clock::Instance()->ServerTime());
    Ref<ToastModel> announcement;
    WaitUntil([&] {
        announcement = toasts->TryGetToast(
            [](auto& toast) { return toast.RefId.View().starts_with("adventures-start"); });
        return announcement != nullptr;
    });
    ASSERT_TRUE(announcement->Image);
    EXPECT_NE(announcement->Image->assetName, emblem);
}

TEST_F(Adventuring, ANewRunBeginsAfterTheLastLevel) {
    StartWithAdventures();
    OpenLobby();
    SkipLevels(Climb().LevelCount);

    // The lobby pays all stages, one after the other.
    WaitUntil(
        [] {
            // The popups of several stages follow each other, and each needs another button. So
            // every poll tries them all until the card for the completed run shows.
            for (const char* button : {"Collect", "Skip", "Summary/Done", "Accept"}) TryTap(button);
            return IsShown("RunComplete/Card");
        },
        300);

    Wait(5);
    Tap("GoOn");
    AwaitLobby();
    // A new run begins at level 1 of the same adventure, without any stone marked as won.
    EXPECT_EQ(Climb().CurrentRun, 2);
    EXPECT_EQ(TextOf("Medal/Number"), "1");
    EXPECT_FALSE(IsShown("Stone/Won"));
}

TEST_F(Adventuring, ThePlayerReturnsHomeIfTheServerFailsInTheLobby) {
    StartWithAdventures();
    // Takes the server away while the client waits for it, until the client notices, and lets it come back.
    auto takeServerAway = [&](const std::function<bool()>& isWaiting) {
        RefuseRequests();
        WaitUntil(isWaiting);
        AwaitPopup("NetworkDisconnect");
        // The player has to be home already while the popup about the connection is still open.
        EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_HOME);
        ControlServer("faults=");
        // Nobody taps the popup away: it has to close by itself once the server answers again.
        WaitUntil([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 60);
    };

    GetAdventuresService()->OpenLobby(AdventuresEntrance::EventsLobby);
    AwaitNode(PopupNode("Welcome"));
    AwaitLobby();
    Tap("PlayLevel");
    takeServerAway([] { return GetAdventuresService()->Lobby->IsAwaitingLevel(); });

    // Five wins complete the first stage, so the lobby has a reward to claim as soon as it opens.
    // The server then goes away in the middle of that claim.
    SkipLevels(5);
    const int coins = Self().Coins;
    GetAdventuresService()->OpenLobby(AdventuresEntrance::EventsLobby);
    takeServerAway([] { return GetAdventuresService()->Lobby->IsClaiming(); });
    // The claim was interrupted, but the stage must still be paid, and with the exact amount.
    WaitUntil([&] { return Self().Coins == coins + FirstStageCoins; });
}

TEST_F(Adventuring, ALinkOpenedDuringALevelsIntroIsFollowed) {
    StartWithAdventures();
    OpenLobby();

    // With requests held back, the creation of the level stays unanswered for as long as the test
    // needs. This makes sure that the link is opened in between.
    const Connection hold = HoldRequests();
    Tap("PlayLevel");
    AwaitNode(PopupNode("LevelIntro"));
    WaitUntil([] { return GetAdventuresService()->Lobby->IsAwaitingLevel(); });
    Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GEM_STORE);

    ControlServer("hold=off");
    Wait(4);  // the server creates the level, which then waits in the lobby
    // The late answer must not pull the player out of the store, yet the created level must be
    // kept for the next visit.
    EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_STORE);
    EXPECT_FALSE(GetAdventuresService()->Lobby->PendingGameId().Empty());
}

TEST_F(Adventuring, ALostLevelCanBeExtendedOrCostsAHeart) {
    StartWithAdventures();
    JumpToLevel(27);
    auto useUpTurns = [&] {
        while (!Board().IsGameOver()) {
            PlayWord(0);
            // The game can be over while the last word is still animated, as PlayWord() returns
            // that early. The tap on the menu falls into this gap, and the menu must not turn up
            // after the level has been extended.
            if (Board().IsGameOver()) TapAt(Hand::Middle(Hand::Find("Playing/Menu")));
            AwaitTurn();
        }
        AwaitNode(PopupNode("KeepGoing"));
        Wait(0.8);
    };

    useUpTurns();
    const int gems = Self().Gems;
    Tap("Extend");
    AwaitState(READY_SELF_PLAYER);
    Wait(1);
    EXPECT_EQ(Self().Gems, gems - 8);
    EXPECT_FALSE(IsShown("Resign")) << "The menu was asked for before the level was lost";

    useUpTurns();
    // Notes the lowest number at any update, so a heart that is taken twice and then given back is
    // noticed as well. The connection is declared after the number it refers to and therefore ends
    // first.
    int minHearts = 5;
    const Connection heartsUpdated = DomainEvents::RegisterDomainEventHandler<AdventuresCurrencyUpdated>(
        [&](auto&) { minHearts = std::min(minHearts, Hearts()); });
    Hand::Press(Key::Back);
    AwaitNode("Warning");
    WaitUntilStill();
    Service<IPopupsService>()->DestroyAllPopups();  // as a link does; this counts as declined
    AwaitNode(PopupNode("TryAgain"));
    WaitUntilStill();
    EXPECT_EQ(Hearts(), 4);
    EXPECT_EQ(minHearts, 4);

    Tap("PlayLevel");
    AwaitLevel();
    EXPECT_EQ(Climb().CurrentLevel(), 27);
    // One heart is missing, and this skip is long enough to restore it.
    Skip(TimeSpan::FromMinutes(21));
    WaitUntil([] { return Hearts() == 5; });

    Skip(Climb().ExpireTime() - Clock::Instance()->ServerTime());
    AwaitNode(PopupNode("EventOver"));
    WaitUntilStill();
    // The popup opens again, because nothing else leads away from the board.
    Service<IPopupsService>()->DestroyAllPopups();
    AwaitNode(PopupNode("EventOver"));

    const int coins = Self().Coins;
    Tap("Accept");
    // Levels that were won in time are still paid.
    WaitUntil(
        [&] {
            Wait(0.3);
            for (const char* button : {"Skip", "Done"}) TryTap(button);
            return IsShown(PopupNode("EventOverStats"));
        },
        90);
    EXPECT_GT(Self().Coins, coins);
    WaitUntilStill();
    Tap("Accept");
    AwaitLobby();
    WaitUntilStill();
    // The lobby now shows the next adventure, which starts at level 1 although the last one had
    // reached level 27.
    EXPECT_EQ(TextOf("Medal/Number"), "1");
    EXPECT_EQ(TextOf("PlayLevel"), "Play");
}

TEST_F(Adventuring, WithoutHeartsPlayingOnNeedsGemsOrACharm) {
    StartWithAdventures();
    Tap("EventsTab");
    Tap("Promoted/Body/Tiles/EventCardAdventures");
    AwaitLobby();

    LoseAllHearts();
    EXPECT_FALSE(PlayLevelOnServer(GameOverReason::USER_RESIGNED));
    // The hearts were lost on the server alone, so the client offers new ones only after it has
    // fetched the inventory.
    Service<ILexaroProfileService>()->RefreshInventory();
    AwaitNode("BuyHearts");

    const int gems = Self().Gems;
    Tap("BuyHearts");
    Tap("Accept");
    WaitUntil([] { return Hearts() == 5; });
    EXPECT_EQ(Self().Gems, gems - 20);
    // The purchase leads straight into the level, without another tap on the play button.
    AwaitLevel();
    Tap("Back");
    AwaitLobby();

    Service<ICharmsService> charms;
    Give("Charm.UnlimitedAdventureHearts.30m", 1);
    WaitUntil([&] { return !charms->GetInactiveCharms().empty(); });
    charms->TryActivateCharm(charms->GetInactiveCharms()[0]);
    Tap("Confirm");
    AwaitNode("Running/Hearts/Endless");
    // Six attempts are one more than five hearts allow, so the last one succeeds only if the charm
    // is in force on the server.
    for (int attempt = 0; attempt < 6; ++attempt) {
        ASSERT_TRUE(PlayLevelOnServer(GameOverReason::USER_RESIGNED));
    }

    // Only developers may win a level without playing it.
    ControlServer("setting=developer-commands-enabled:false");
    // Hearts are still endless, so the refusal comes from the setting and not from a lack of
    // hearts.
    EXPECT_FALSE(PlayLevelOnServer(GameOverReason::WINNING_CONDITIONS_REACHED));
}

TEST_F(Adventuring, AVideoGivesTheHeartForOneLevel) {
    settings["ads-enabled"] = "true";
    StartWithAdventures();
    OpenLobby();
    LoseAllHearts();
    Service<ILexaroProfileService>()->RefreshInventory();

    const int gems = Self().Gems;
    AwaitNode("WatchVideo");
    Tap("WatchVideo");
    AwaitNode("CloseAdvert");
    Wait(16);
    Tap("CloseAdvert");
    AwaitLevel();
    // The video must open the level without costing gems.
    EXPECT_EQ(Self().Gems, gems);
}

TEST_F(Adventuring, TheFinderAndSpecialSquaresWorkAsOnTheServer) {
    StartWithAdventures();
    JumpToLevel(29);  // its board has squares that turn tiles to gold, and others that create premium squares
    auto& squares = Board().Squares.Squares;
    auto premiums = [&] {
        return std::ranges::count_if(
            squares, [](auto& square) { return square->Modifier != SquareModifier::DEFAULT; });
    };
    const auto premiumsAtFirst = premiums();
    const int gems = Self().Gems;

    // The finder prefers a good word to a poor one, here for a player with 20 points a turn.
    std::vector<Move> poorAndGood(2);
    poorAndGood[0].score = 4;
    poorAndGood[1].score = 12;
    const auto limits = GetParcel<BoostsDataParcel>(Board().Rules().Game->Data);
    EXPECT_EQ(FilterBasedOnScore(poorAndGood, *limits, /*average=*/20).front().score, 12);

    int turns = 0;
    bool hasHeldGoldenTile = false;
    auto hasSeenBoth = [&] { return hasHeldGoldenTile && premiums() > premiumsAtFirst; };
    while (!Board().IsGameOver() && !hasSeenBoth()) {
        // First aims at a square that makes golden tiles, and after one has been held, at a
        // generator. Each round uses the finder once, which costs 5 gems: 3 turns cost 15.
        PlayFoundWord(hasHeldGoldenTile ? SquareTemplate::Generator : SquareTemplate::GoldenTile);
        AwaitTurn();
        // Remembers the golden tile, because a later word may use it up.
        hasHeldGoldenTile |= std::ranges::any_of(Board().Tiles.GetTilesOfLayer(TileLayer::RACK),
            [](auto& tile) { return tile->GoldenTile != nullptr; });
        ++turns;
    }
    EXPECT_EQ(Self().Gems, gems - 5 * turns);
    EXPECT_TRUE(hasHeldGoldenTile);
    EXPECT_GT(premiums(), premiumsAtFirst);

    const auto ownRecord = DeepCopy(Board().Rules().Game);
    const auto serverRecord = GameOnServer(ownRecord->GameId);
    EXPECT_EQ(ownRecord->Players[0]->Scores, serverRecord->Players[0]->Scores);
    auto layoutOf = [](auto& game) {
        // Comparing the layouts as JSON compares their contents. The premium squares that were
        // created during play have to be the same on both sides.
        return ToJson(*GetParcel<ClassicLexaroDataParcel>(game->Data)->BoardLayout);
    };
    EXPECT_EQ(layoutOf(ownRecord), layoutOf(serverRecord));
}

TEST_F(Adventuring, AfterMakingABlankOnlyChosenTilesAreExchanged) {
    StartWithAdventures();
    JumpToLevel(6);

    Tap("Boost_BlankTileBoost");
    Wait(0.8);
    TapTile(TileLayer::RACK, 1);
    Wait(0.6);
    Tap("Convert");
    Wait(2);
    PlayWord();
    AwaitTurn();
    Wait(1);

    Tap("Boost_SwapTileBoost");
    Wait(1);
    // Just one tile is moved to the swap rack, so the blank made before must not be counted along
    // with it.
    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::TILE_SWAP_RACK, 0));
    Wait(0.4);
    EXPECT_EQ(TextOf("ConfirmSwap/Count"), "1");
    Tap("ConfirmSwap");
    Wait(3);

    std::string letters;
    // The record writes a blank as a space, which becomes an underscore to match Rack(). Both are
    // sorted because the order on the rack doesn't matter.
    for (auto& letter : Board().Rules().RackOf(Self().UserId)) letters += letter == " " ? "_" : letter.Str();
    EXPECT_EQ(Sorted(Rack()), Sorted(letters));

    // The player gives up, which costs a heart.
    ChooseInMenu({"Help"});
    AwaitNode(PopupNode("Tutorial"));
    Tap("Accept");
    Wait(1);
    Tap("Resign");
    AwaitNode("ConfirmResign");
    EXPECT_EQ(TextOf("ResignQuestion/Card/Note"), "You will lose a heart.");
    Tap("ConfirmResign");
    AwaitNode(PopupNode("TryAgain"));
    // Removes the popup without choosing a button. The board then has to lead to the lobby by
    // itself.
    Service<IPopupsService>()->DestroyAllPopups();
    AwaitLobby();
    EXPECT_EQ(Hearts(), 4);
    Tap("Page/Back");
    AwaitNode("AdventuresCard");
}

TEST_F(Adventuring, ALevelGoesOnWhereItWasLeft) {
    StartWithAdventures();
    auto enterLobby = [&] {
        Tap("AdventuresCard");
        AwaitLobby();
    };
    enterLobby();
    EnterLevel();
    const Text gameId = Board().GameId();
    const int turns = Climb().CurrentWinningCondition.MovementsCount;
    const auto turnsLeft = [](int count) { return Concat("Turns left: ", count); };
    EXPECT_TRUE(goalsInIntro.ends_with(turnsLeft(turns))) << goalsInIntro;
    // Splits the text before the number of turns. If it ended with "Turns left: 10", the same text
    // with "Turns left: 9" is expected after one word.
    const std::string otherGoals = goalsInIntro.substr(0, goalsInIntro.find(turnsLeft(turns)));

    PlayWord(0);
    AwaitTurn();
    EXPECT_FALSE(IsLeavingCostly());

    Quit();
    Start();
    WaitUntil([] { return GetAdventuresService()->HasActiveEvent(); });
    enterLobby();
    // Changes the client's model of the level and not the running game. The intro must still show
    // the goals with which the board was created.
    bool& finishLine = Climb().CurrentWinningCondition.FinishLine;
    finishLine = !finishLine;  // the level has been edited, which counts only for new boards
    EnterLevel();

    EXPECT_EQ(Board().GameId(), gameId);
    EXPECT_EQ(goalsInIntro, otherGoals + turnsLeft(turns - 1));
    EXPECT_EQ(Hearts(), 5);
}
