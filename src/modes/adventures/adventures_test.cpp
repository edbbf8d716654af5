#include "app/lobby/deep_links.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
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

std::string Window(std::string_view name) {
    return Concat(name, "PopupContentPopup");
}

struct Adventuring : Match {
    static constexpr int FirstStageCoins = 150;  // see content/server/adventures.json

    static AdventuresTreeClimbModel& Climb() { return *TheAdventures()->Climb.Model; }
    static int Hearts() { return TheAdventures()->Hearts.Model->CurrentAmount; }
    static LexaroProfileModel& Self() { return *Service<ILexaroProfileService>()->Self(); }

    template <class T>
    Ref<ResponseOf<T>> Post(const Text& route, Ref<Record> body) {
        Ref<ResponseOf<T>> answer;
        Service<INetworkRequestService>()->SendNetworkRequest(
            TypedRequest<T>{NetworkRequestConfig::Post(route, body)}, [&](auto given) { answer = given; });
        Until([&] { return answer != nullptr; });
        return answer;
    }

    // Gives the player enough stars for adventures, but too few to reach another level soon.
    void Arrive() {
        settings["inventory-adjust-may-credit"] = "true";
        settings["developer-commands-enabled"] = "true";
        Start();
        Wait(0.2);
        EXPECT_FALSE(Sees("AdventuresCard"));

        Give("Stars", 310);
        Service<ILevelUpService>()->ShowLevelup([](LevelUpResult) {});
        Tap("Collect");
        Until([] { return TheAdventures()->HasActiveEvent(); });

        Quit();
        Start();
        Until([] { return TheAdventures()->HasActiveEvent(); });
    }

    // Begins and ends a level without the client's services. Returns whether the server has allowed it.
    bool EndLevel(GameOverReason reason) {
        auto request = Make<LexaroGameCreateRequest>();
        request->GameMode = Lexaro::GameMode::ADVENTURE;
        request->TreeClimbKey = Climb().TreeId;
        auto game = Post<GameDetailDto>("hxgame", request);
        if (!game->IsSuccess) return false;

        auto over = Make<GameOverAction>();
        over->Id = "end";
        over->UserId = game->Data->CurrentPlayerId;
        over->ResultingStatus =
            reason == GameOverReason::USER_RESIGNED ? GameStatus::Resigned : GameStatus::Won;
        over->Reason = reason;
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {over};
        return Post<GameDetailDto>(Concat("hxgame/", game->Data->GameId), turn)->IsSuccess;
    }
    void LoseAllHearts() {
        for (int heart = 0; heart < 5; ++heart) ASSERT_TRUE(EndLevel(GameOverReason::USER_RESIGNED));
    }
    void SkipLevels(int count) {
        const int goal = Climb().CurrentLevel() + count;
        for (int i = 0; i < count; ++i) ASSERT_TRUE(EndLevel(GameOverReason::WINNING_CONDITIONS_REACHED));
        TheAdventures()->Climb.Sync();
        Until([&] { return Climb().CurrentLevel() == goal; });
    }

    // At the first visit, a welcome covers the lobby.
    void AwaitLobby(Where where = Where::current()) {
        auto isReady = [] {
            if (Sees(Window("Welcome"))) TryTap("Card/Accept");
            return TheAdventures()->Lobby->Model->LevelDisplay->Ready && Sees("Running/Play");
        };
        Until(isReady, 30, where);
    }
    void OpenLobby() {
        TheAdventures()->OpenLobby(AdventuresEntrance::EventsLobby);
        AwaitLobby();
    }
    void EnterLevel() {
        Tap("PlayLevel");
        AwaitLevel();
    }
    std::string goalsInIntro;
    void AwaitLevel() {
        Await(Window("LevelIntro"));
        Look(Concat("intro-", Climb().CurrentLevel()));
        goalsInIntro = Reads("Goals");
        AwaitState(READY_SELF_PLAYER);
        Wait(0.8);
    }
    void JumpToLevel(int level) {
        SkipLevels(level - 1);
        TheAdventures()->Lobby->OpenGame();
        AwaitLevel();
    }
    void PlayWord(double skill = 1) {
        ASSERT_TRUE(LayWord(skill));
        Tap("Play");
        AwaitState(TILES_ANIMATE);
    }
    void TapTile(TileLayer layer, int index) { TapAt(At(layer, index)); }
    // Plays a word with the finder. It lights up squares, and finds a word that covers the picked one. This
    // picks the last lit square of the wanted kind, or the last lit one if there is none of that kind.
    void PlayFoundWord(SquareTemplate wanted) {
        Tap("Boost_VadiRiveerBoost");
        Look("finder");
        EXPECT_EQ(Reads("Boost_VadiRiveerBoost"), "Finder | In use");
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
    Arrive();

    Await("AdventuresCard");
    Look("card");
    Tap("AdventuresCard");
    Await(Window("Welcome"));
    Look("welcome");
    AwaitLobby();
    Look("lobby");
    EXPECT_EQ(Hearts(), 5);

    Tap("AlertSpot");
    Await("AdventuresBoostInfoPopup");
    Look("boosters");
    Hand::Press(Key::Back);
    Until([&] { return !Sees("AdventuresBoostInfoPopup"); });
    EXPECT_FALSE(Sees("AlertSpot/New"));
    for (auto [button, popup] : {std::pair{"Info", "HowToPlay"}, {"Language", "GameLanguage"}}) {
        Tap(button);
        Await(Window(popup));
        EXPECT_TRUE(Sees("Content/Logo"));
        Look(button);
        Hand::Press(Key::Back);
        Until([&] { return !Sees(Window(popup)); });
    }

    EnterLevel();
    Shot("level-1");
    while (!Board().IsGameOver()) {
        PlayWord();
        AwaitTurn();
    }
    Await(Window("AdventuresMatchSummary"));
    Look("won");
    Tap("Accept");
    Await(Window("AdventuresLobby"));
    AwaitLobby();
    EXPECT_EQ(Reads("Medal/Number"), "2");
    EXPECT_EQ(Hearts(), 5);

    // After a level, the lobby is open over an empty board. If a link closes the lobby, the player gets home.
    Service<IPopupsService>()->DestroyAllPopups();
    Tap("AdventuresCard");
    AwaitLobby();
    SkipLevels(1);
    Until([] { return Reads("Medal/Number") == "3"; });
    EnterLevel();

    // This level is won when a tile lies on the finish line.
    for (;; AwaitTurn()) {
        PlayFoundWord(SquareTemplate::FinishLine);
        Until([] { return Sees("FlyingFlag") || Manager().State() == END_TURN_ANIMATIONS; });
        if (Sees("FlyingFlag")) break;
    }
    Look("finish-line");
    Await(Window("AdventuresMatchSummary"));
    Tap("Accept");
    Await(Window("AdventuresLobby"));
    AwaitLobby();

    // The fifth level completes the first stage. A wide window lists all stages beside the lobby.
    const int coins = Self().Coins;
    Display::OpenHidden(1680, 1000);
    Until([] { return Sees("AllStages"); });
    EXPECT_FALSE(Sees("AllStages/First/Rows/Row/Claimed"));
    SkipLevels(2);
    Await(Window("AdventuresStageComplete"));
    Look("stage-complete");
    AwaitLobby();
    Look("lobby-stage-2");
    EXPECT_EQ(Reads("Medal/Number"), "6");
    EXPECT_TRUE(Sees("AllStages/First/Rows/Row/Claimed"));
    EXPECT_FALSE(Sees("AllRewards"));

    Display::OpenHidden(488, 867);
    Tap("AllRewards");
    Await(Window("AdventuresRewards"));
    Look("rewards");

    // The first stage has already been paid, and the second one isn't complete yet.
    for (int level : {5, 10}) {
        const Text route = Concat("adventure/", Climb().TreeId, "/claim/", level);
        EXPECT_FALSE(Post<TreeClimbRewardResponse>(route, Make<Response>())->IsSuccess);
    }
    Quit();
    Start();
    EXPECT_EQ(Self().Coins, coins + FirstStageCoins);
}

TEST_F(Adventuring, TheNextAdventureIsAnnouncedWithItsOwnEmblem) {
    Arrive();
    Until([] { return Climb().LogoModel->LogoSprite.IsValid(); });
    const Text emblem = Climb().LogoModel->LogoSprite.assetName;

    Service<IToastService> toasts;
    toasts->SetPaused(true);
    Skip(Climb().ExpireTime() - Clock::Instance()->ServerTime());
    Ref<ToastModel> news;
    Until([&] {
        news = toasts->TryGetToast(
            [](auto& toast) { return toast.RefId.View().starts_with("adventures-start"); });
        return news != nullptr;
    });
    ASSERT_TRUE(news->Image);
    EXPECT_NE(news->Image->assetName, emblem);
}

TEST_F(Adventuring, ANewRunBeginsAfterTheLastLevel) {
    Arrive();
    OpenLobby();
    SkipLevels(Climb().LevelCount);

    // The lobby pays all stages, one after the other.
    Until(
        [] {
            for (const char* button : {"Collect", "Skip", "Summary/Done", "Accept"}) TryTap(button);
            return Sees("RunComplete/Card");
        },
        300);

    Wait(5);
    Look("run-complete");
    Tap("GoOn");
    AwaitLobby();
    EXPECT_EQ(Climb().CurrentRun, 2);
    EXPECT_EQ(Reads("Medal/Number"), "1");
}

TEST_F(Adventuring, ThePlayerReturnsHomeIfTheServerFailsInTheLobby) {
    Arrive();
    // Takes the server away while the client waits for it, until the client notices, and lets it come back.
    auto takeServerAway = [&](const std::function<bool()>& isWaiting) {
        RefuseRequests();
        Until(isWaiting);
        AwaitPopup("NetworkDisconnect");
        EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_HOME);
        TellServer("faults=");
        Until([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 60);
    };

    TheAdventures()->OpenLobby(AdventuresEntrance::EventsLobby);
    Await(Window("Welcome"));
    AwaitLobby();
    Tap("PlayLevel");
    takeServerAway([] { return TheAdventures()->Lobby->IsAwaitingLevel(); });

    SkipLevels(5);
    const int coins = Self().Coins;
    TheAdventures()->OpenLobby(AdventuresEntrance::EventsLobby);
    takeServerAway([] { return TheAdventures()->Lobby->IsClaiming(); });
    Until([&] { return Self().Coins == coins + FirstStageCoins; });
}

TEST_F(Adventuring, ALinkOpenedDuringALevelsIntroIsFollowed) {
    Arrive();
    OpenLobby();

    const Connection hold = HoldRequests();
    Tap("PlayLevel");
    Await(Window("LevelIntro"));
    Until([] { return TheAdventures()->Lobby->IsAwaitingLevel(); });
    Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GEM_STORE);

    TellServer("hold=off");
    Wait(4);  // the server creates the level, which then waits in the lobby
    EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_STORE);
    EXPECT_FALSE(TheAdventures()->Lobby->PendingGameId().Empty());
}

TEST_F(Adventuring, ALostLevelCanBeExtendedOrCostsAHeart) {
    Arrive();
    JumpToLevel(27);
    auto useUpTurns = [&] {
        while (!Board().IsGameOver()) {
            PlayWord(0);
            AwaitTurn();
        }
        Await(Window("KeepGoing"));
        Wait(0.8);
    };

    useUpTurns();
    Shot("keep-going");
    const int gems = Self().Gems;
    Tap("Extend");
    AwaitState(READY_SELF_PLAYER);
    Wait(1);
    EXPECT_EQ(Self().Gems, gems - 8);

    useUpTurns();
    int fewest = 5;
    const Connection counted = DomainEvents::RegisterDomainEventHandler<AdventuresCurrencyUpdated>(
        [&](auto&) { fewest = std::min(fewest, Hearts()); });
    Hand::Press(Key::Back);
    Await("Warning");
    Look("keep-going-sure");
    Service<IPopupsService>()->DestroyAllPopups();  // as a link does; this counts as declined
    Await(Window("TryAgain"));
    Look("try-again");
    EXPECT_EQ(Hearts(), 4);
    EXPECT_EQ(fewest, 4);

    Tap("PlayLevel");
    AwaitLevel();
    EXPECT_EQ(Climb().CurrentLevel(), 27);
    Skip(TimeSpan::FromMinutes(21));
    Until([] { return Hearts() == 5; });

    Skip(Climb().ExpireTime() - Clock::Instance()->ServerTime());
    Await(Window("EventOver"));
    Look("over");
    // The popup opens again, because nothing else leads away from the board.
    Service<IPopupsService>()->DestroyAllPopups();
    Await(Window("EventOver"));

    const int coins = Self().Coins;
    Tap("Accept");
    // Levels that were won in time are still paid.
    Until(
        [&] {
            Wait(0.3);
            for (const char* button : {"Skip", "Done"}) TryTap(button);
            return Sees(Window("EventOverStats"));
        },
        90);
    EXPECT_GT(Self().Coins, coins);
    Look("over-stats");
    Tap("Accept");
    AwaitLobby();
    Look("next-adventure");
    EXPECT_EQ(Reads("Medal/Number"), "1");
    EXPECT_EQ(Reads("PlayLevel"), "Play");
}

TEST_F(Adventuring, WithoutHeartsPlayingOnNeedsGemsOrACharm) {
    Arrive();
    Tap("EventsTab");
    Look("events");
    Tap("Promoted/Body/Tiles/EventCardAdventures");
    AwaitLobby();

    LoseAllHearts();
    EXPECT_FALSE(EndLevel(GameOverReason::USER_RESIGNED));
    Service<ILexaroProfileService>()->RefreshInventory();
    Await("BuyHearts");
    Look("no-hearts");

    const int gems = Self().Gems;
    Tap("BuyHearts");
    Tap("Accept");
    Until([] { return Hearts() == 5; });
    EXPECT_EQ(Self().Gems, gems - 20);
    AwaitLevel();
    Tap("Back");
    AwaitLobby();

    Service<ICharmsService> charms;
    Give("Charm.UnlimitedAdventureHearts.30m", 1);
    Until([&] { return !charms->GetInactiveCharms().empty(); });
    charms->TryActivateCharm(charms->GetInactiveCharms()[0]);
    Tap("Confirm");
    Await("Running/Hearts/Endless");
    Look("endless-hearts");
    for (int attempt = 0; attempt < 6; ++attempt) ASSERT_TRUE(EndLevel(GameOverReason::USER_RESIGNED));

    // Only developers may win a level without playing it.
    TellServer("setting=developer-commands-enabled:false");
    EXPECT_FALSE(EndLevel(GameOverReason::WINNING_CONDITIONS_REACHED));
}

TEST_F(Adventuring, AVideoGivesTheHeartForOneLevel) {
    settings["ads-enabled"] = "true";
    Arrive();
    OpenLobby();
    LoseAllHearts();
    Service<ILexaroProfileService>()->RefreshInventory();

    const int gems = Self().Gems;
    Await("WatchVideo");
    Look("heart-for-video");
    Tap("WatchVideo");
    Await("CloseAdvert");
    Wait(16);
    Tap("CloseAdvert");
    AwaitLevel();
    EXPECT_EQ(Self().Gems, gems);
}

TEST_F(Adventuring, TheFinderAndSpecialSquaresWorkAsOnTheServer) {
    Arrive();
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
    bool heldGold = false;
    auto hasSeenBoth = [&] { return heldGold && premiums() > premiumsAtFirst; };
    while (!Board().IsGameOver() && !hasSeenBoth()) {
        PlayFoundWord(heldGold ? SquareTemplate::Generator : SquareTemplate::GoldenTile);
        AwaitTurn();
        heldGold |= std::ranges::any_of(Board().Tiles.GetTilesOfLayer(TileLayer::RACK),
            [](auto& tile) { return tile->GoldenTile != nullptr; });
        ++turns;
    }
    EXPECT_EQ(Self().Gems, gems - 5 * turns);
    EXPECT_TRUE(heldGold);
    EXPECT_GT(premiums(), premiumsAtFirst);
    Look("specials");

    const auto here = DeepCopy(Board().Rules().Game);
    const auto there = OnServer(here->GameId);
    EXPECT_EQ(here->Players[0]->Scores, there->Players[0]->Scores);
    auto layoutOf = [](auto& game) {
        return ToJson(*GetParcel<ClassicLexaroDataParcel>(game->Data)->BoardLayout);
    };
    EXPECT_EQ(layoutOf(here), layoutOf(there));
}

TEST_F(Adventuring, AfterMakingABlankOnlyChosenTilesAreExchanged) {
    Arrive();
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
    Carry(At(TileLayer::RACK, 0), At(TileLayer::TILE_SWAP_RACK, 0));
    Wait(0.4);
    EXPECT_EQ(Reads("ConfirmSwap/Count"), "1");
    Tap("ConfirmSwap");
    Wait(3);

    std::string letters;
    for (auto& letter : Board().Rules().RackOf(Self().UserId)) letters += letter == " " ? "_" : letter.Str();
    EXPECT_EQ(Sorted(Rack()), Sorted(letters));

    // The player gives up, which costs a heart.
    Choose({"Help"});
    Await(Window("Tutorial"));
    Look("help");
    Tap("Accept");
    Wait(1);
    Tap("Resign");
    Await("ConfirmResign");
    EXPECT_EQ(Reads("ResignQuestion/Card/Note"), "You will lose a heart.");
    Tap("ConfirmResign");
    Await(Window("TryAgain"));
    Service<IPopupsService>()->DestroyAllPopups();
    AwaitLobby();
    EXPECT_EQ(Hearts(), 4);
    Tap("Page/Back");
    Await("AdventuresCard");
}

TEST_F(Adventuring, ALevelGoesOnWhereItWasLeft) {
    Arrive();
    auto enterLobby = [&] {
        Tap("AdventuresCard");
        AwaitLobby();
    };
    enterLobby();
    EnterLevel();
    const Text level = Board().GameId();
    const int turns = Climb().CurrentWinningCondition.MovementsCount;
    const auto turnsLeft = [](int count) { return Concat("Turns left: ", count); };
    EXPECT_TRUE(goalsInIntro.ends_with(turnsLeft(turns))) << goalsInIntro;
    const std::string otherGoals = goalsInIntro.substr(0, goalsInIntro.find(turnsLeft(turns)));

    PlayWord(0);
    AwaitTurn();
    EXPECT_FALSE(LosesByLeaving());

    Quit();
    Start();
    Until([] { return TheAdventures()->HasActiveEvent(); });
    enterLobby();
    bool& finishLine = Climb().CurrentWinningCondition.FinishLine;
    finishLine = !finishLine;  // the level has been edited, which counts only for new boards
    EnterLevel();

    EXPECT_EQ(Board().GameId(), level);
    EXPECT_EQ(goalsInIntro, otherGoals + turnsLeft(turns - 1));
    EXPECT_EQ(Hearts(), 5);
}
