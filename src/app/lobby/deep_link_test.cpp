/*
 * Checks how a link's text becomes a route, arguments and named parameters, and how
 * DeepLinkService queues links, remembers their source and decides which of them to follow. The
 * service tests register fakes with CommonServiceFactory, then raise links in two ways:
 * GenerateDeepLink for the client's own, OnDeepLinkRequested for those from outside. Links are
 * followed in a routine, so the tests step frames before they look at what the fake navigation has
 * recorded. Fakes held in local variables can be changed between links. The last test does so
 * throughout, and its later checks build on the state that earlier ones left.
 */
#include <gtest/gtest.h>

#include "app/lobby/deep_link_service.h"
#include "app/lobby/deep_links.h"
#include "framework/shell/api/testing.h"
#include "framework/shell/toast_service.h"
#include "match/core/testing.h"
#include "modes/api/showdown_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/limit_parcels.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

using namespace Lexaro;

namespace {

// Takes the arguments out of the link as it reads them, so a second call on the same link gives an
// empty string. A space follows each one: GAME/123 reads as "GAME 123 ".
std::string ReadArguments(DeepLinkRoute& link) {
    std::string all;
    while (link.IsProcessing()) all += link.GetNextParam().Str() + ' ';
    return all;
}

// Writes down the links that reach it and reports success, but leaves their arguments alone, as if
// no screen had opened. The service then has to clear them itself. With isBusy, a test can hold
// the service at its wait for the end of the navigation.
struct RecordingNavigation : QuietNavigation {
    std::string followedLinks;
    bool isBusy = false;
    Ref<NavigationModel> currentPlace;
    Ref<NavigationModel> Current() const override { return currentPlace; }
    bool IsBusy() const override { return isBusy; }
    bool NavigateDeepLink(DeepLinkRoute& link, bool) override {
        followedLinks += link.FullRoute.Str() + ' ';
        return true;
    }
};

struct Showdown : IShowdownService {
    bool isPlaying = false;
    bool FeatureEnabled() const override { return true; }
    bool IsLocked() const override { return false; }
    bool IsEventActive() const override { return true; }
    Ref<ShowdownEventCardModel> GetEventCardModel(int) const override { return nullptr; }
    void OpenEventLobby(ShowdownEntrance) override {}
    bool IsPlaying() const override { return isPlaying; }
    bool IsRoundRunning() const override { return isPlaying; }
};

}

// The arguments begin with the route's own name, spelt as in the link, though the route is
// recognised in lower case too. Empty parts between slashes are dropped, so a//b/ gives a and b.
// In the query, a value starts after the first equals sign, and the last of several equal names
// wins: ref=a=b&flag&ref=c=d gives c=d. A bare number such as 1 stays UNKNOWN and is not converted
// to an enum value.
TEST(DeepLinkRoute, ParsesFullPartialAndEmptyLinks) {
    struct {
        const char* text;
        TopLevelRoute route;
        const char *arguments, *ref;
    } cases[] = {
        {"lexaroqz://GAME/123?ref=push&subref=daily", TopLevelRoute::GAME, "GAME 123 ", "push"},
        {"home_lobby", TopLevelRoute::HOME_LOBBY, "home_lobby ", nullptr},
        {"lexaroqz:///account/recovery?ref=a=b&flag&ref=c=d", TopLevelRoute::ACCOUNT, "account recovery ",
            "c=d"},
        {"1", TopLevelRoute::UNKNOWN, "1 ", nullptr},
        {"a//b/", TopLevelRoute::UNKNOWN, "a b ", nullptr},
        {"lexaroqz://", TopLevelRoute::UNKNOWN, "", nullptr},
        {nullptr, TopLevelRoute::UNKNOWN, "", nullptr},
    };
    for (auto& [text, route, arguments, ref] : cases) {
        SCOPED_TRACE(text ? text : "none");
        DeepLinkRoute link(text);
        EXPECT_EQ(link.TopLevelRoute, route);
        EXPECT_EQ(ReadArguments(link), arguments);
        EXPECT_EQ(link.GetNamedParam("ref"), Text(ref));
    }
}

TEST(DeepLinkRoute, ArgumentsAreConvertedOrReplacedByADefault) {
    DeepLinkRoute link("GAME/12/inbox_lobby/x");
    // Peeking takes nothing: index 1 is the 12 here, and GAME is still the next argument
    // afterwards.
    EXPECT_EQ(link.PeekNextParamOrDefault(/*otherwise=*/5, /*index=*/1), 12);
    EXPECT_EQ(link.GetNextParamOrDefault(TopLevelRoute::UNKNOWN), TopLevelRoute::GAME);
    EXPECT_EQ(link.GetNextParamOrDefault(5), 12);
    EXPECT_EQ(link.GetNextParamOrDefault(TopLevelRoute::UNKNOWN), TopLevelRoute::INBOX_LOBBY);
    // The x is no number, so the default comes back. It is used up all the same, which leaves the
    // link without arguments.
    EXPECT_EQ(link.GetNextParamOrDefault(5), 5);
    EXPECT_FALSE(link.IsProcessing());
    EXPECT_EQ(link.GetNextParamOrDefault(6), 6);

    // A null tracking id leaves out the whole query.
    EXPECT_EQ(IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::GAME, 12, "CHAT"), "GAME/12/CHAT");
    EXPECT_EQ(IDeepLinkService::FormatDeepLink("t1", TopLevelRoute::HOME_LOBBY), "HOME_LOBBY?tps_id=t1");
}

TEST(DeepLinks, MistakesInContentFilesAreFound) {
    for (const char* link :
        {"POPUP/POPUP_FRIENDS_PAGE", "GAME/RECENT_MY_TURN", "GAME/31", "NEW_GAME/MATCH_ME"}) {
        EXPECT_TRUE(LeadsToPlace(link)) << link;
    }
    // Near misses: a misspelt route, POPUP without the name of a popup, a misspelt popup, and a
    // misspelt word in place of a game.
    for (const char* link : {"DAILY_PUZLE", "POPUP", "POPUP/POPUP_FREINDS_PAGE", "GAME/RECENT_MYTURN"}) {
        EXPECT_FALSE(LeadsToPlace(link)) << link;
    }
}

TEST(DeepLinks, TheFirstLinksSourceIsReportedOnce) {
    DeepLinkService links;
    // Initialize isn't needed here, since the constructor already listens for activated links.
    // Before any link has come, the answer is organic.
    EXPECT_EQ(links.ConsumeReferrer()["app_open_type"], Value("organic"));
    links.GenerateDeepLink("GAME", "123?ref=push&subref=daily&tps_id=abc");
    links.GenerateDeepLink("GAME", "124?ref=mail");
    const Value::Map first = links.ConsumeReferrer();
    EXPECT_EQ(first,
        (Value::Map{{"app_open_type", "push"}, {"app_open_subtype", "daily"}, {"app_open_tps_id", "abc"}}));
    // The second link's mail was not kept, because push was still held when it arrived. With push
    // handed out, nothing remains.
    EXPECT_EQ(links.ConsumeReferrer()["app_open_type"], Value("organic"));
}

TEST(DeepLinks, AreFollowedOneByOne) {
    auto navigation = Make<RecordingNavigation>();
    CommonServiceFactory::Register<INavigationService>(navigation);
    CommonServiceFactory::Register<IShowdownService, Showdown>();
    DeepLinkService links;
    // Must come before the links, because Init empties the queue and connects to
    // OnDeepLinkRequested.
    links.Initialize();
    links.GenerateDeepLink("QUEST_INFO", 7);
    Corvane::SdkService<Corvane::CoreApi>()->OnDeepLinkRequested.Raise("lexaroqz://LEAGUES");
    EXPECT_TRUE(links.HasPending());
    EXPECT_EQ(navigation->followedLinks, "");
    EXPECT_EQ(links.PeekQueue()->TopLevelRoute, TopLevelRoute::QUEST_INFO);

    // The routine takes QUEST_INFO/7, then waits while the navigation is busy and the link still
    // has arguments. LEAGUES stays in the queue however many frames pass.
    navigation->isBusy = true;
    links.SetPaused(false);
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    EXPECT_EQ(navigation->followedLinks, "QUEST_INFO/7 ");
    EXPECT_EQ(links.GetDeepLink()->PeekArgument(1), "7");

    // No screen has taken the link's argument, and none will once the navigation is over.
    navigation->isBusy = false;
    for (int i = 0; i < 3; ++i) Frame::Step(0.1);
    EXPECT_EQ(navigation->followedLinks, "QUEST_INFO/7 lexaroqz://LEAGUES ");
    EXPECT_FALSE(links.HasPending());
    // The service still holds the last link, but its arguments have been cleared, so it no longer
    // counts as being processed.
    EXPECT_EQ(links.GetDeepLink(), nullptr);
}

// While the player would lose something by leaving the present place, links from outside the client lead
// nowhere. A toast says so, except for links to games and invitations.
TEST(DeepLinks, ExternalLinksNeverLeaveAGameThatWouldBeLost) {
    struct Live : QuietLive {
        bool isConnected = false;
        bool IsConnected() const override { return isConnected; }
    };
    struct ListedGames : GameDataService {
        GameList listed{Make<GameDetailDto>()};
        const GameList& Games() const override { return listed; }
    };
    struct Popups : QuietPopups {
        Text name;
        // Gives 1 while a name is set, otherwise 0.
        int PopupCount() const override { return !name.Empty(); }
        Text GetOpenPopupNameByIndex(int) const override { return name; }
    };
    struct Toasts : ToastService {
        int shown = 0;
        void ShowToast(Ref<ToastModel>) override { ++shown; }
        bool ValidToast(const ToastModel&) override { return true; }
    };
    auto navigation = Make<RecordingNavigation>();
    CommonServiceFactory::Register<INavigationService>(navigation);
    CommonServiceFactory::Register<ITriggerService, QuietTriggers>();
    auto live = Make<Live>();
    auto showdown = Make<Showdown>();
    auto games = Make<ListedGames>();
    auto popups = Make<Popups>();
    auto toasts = Make<Toasts>();
    CommonServiceFactory::Register<ILivePVPService>(live);
    CommonServiceFactory::Register<IShowdownService>(showdown);
    CommonServiceFactory::Register<IGameDataService>(games);
    CommonServiceFactory::Register<IPopupsService>(popups);
    CommonServiceFactory::Register<IToastService>(toasts);
    GameDetailDto& game = *games->listed[0];
    // The same id that follow gives to each place, so this is the game on the screen.
    game.GameId = "1";
    game.CurrentPlayerId = OwnUserId();

    DeepLinkService links;
    links.Initialize();
    // The queue is empty, so this run of the routine ends at once. Each link raised by follow
    // starts a new one.
    links.SetPaused(false);
    // Lets the player follow a link at this place, and returns whether the link leads anywhere. Without a
    // link from outside, it is one of the client itself.
    auto follow = [&](NavigationViews place, const char* externalLink = "lexaroqz://LEAGUES") {
        navigation->currentPlace = Make<NavigationModel>(place, "1");
        navigation->followedLinks.clear();
        if (externalLink) {
            Corvane::SdkService<Corvane::CoreApi>()->OnDeepLinkRequested.Raise(externalLink);
        } else {
            links.GenerateDeepLink("LEAGUES");
        }
        // Enough frames for the routine to be done with the link, so that the next call doesn't
        // find it still waiting.
        for (int i = 0; i < 3; ++i) Frame::Step(0.1);
        return !navigation->followedLinks.empty();
    };

    using enum NavigationViews;
    EXPECT_FALSE(follow(GAME_ARENA_RARADID));
    EXPECT_EQ(toasts->shown, 1);
    // Judged by the place that the last call of follow left in currentPlace.
    EXPECT_EQ(CostOfLeaving(), "QUIT_APP_CLOCK"_text);
    EXPECT_TRUE(follow(GAME_GAUNTLET) && follow(GAME_ARENA_ADVENTURES))
        << "The player can go on with these games later";
    EXPECT_FALSE(follow(GAME_ARENA_DUELS, "lexaroqz://GAME/7"));
    EXPECT_FALSE(follow(GAME_ARENA_DUELS, "lexaroqz://HOME_LOBBY/invite/x"));
    EXPECT_EQ(toasts->shown, 1);
    // The cost of leaving is checked only for links with IsNativeDeeplink, so the client's own
    // link is followed from the very place that held back the external one.
    EXPECT_TRUE(follow(GAME_ARENA_RARADID, /*outside=*/nullptr));

    // A match can wait, unless it is played live or the player's clock is running.
    EXPECT_TRUE(follow(GAME_LEXARO));
    live->isConnected = true;
    EXPECT_FALSE(follow(GAME_LEXARO));
    live->isConnected = false;
    // CurrentPlayerId is still the player's own, so with this parcel it is the player's clock that
    // runs.
    game.Data.push_back(Make<BlitzTimerDataParcel>());
    EXPECT_FALSE(follow(GAME_LEXARO));
    EXPECT_EQ(CostOfLeaving(), "QUIT_APP_TIME"_text);
    ++game.CurrentPlayerId;  // now it is the opponent's turn
    EXPECT_TRUE(follow(GAME_LEXARO));

    // A showdown can't wait, wherever the player is.
    EXPECT_TRUE(follow(LOBBY_HOME));
    showdown->isPlaying = true;
    EXPECT_FALSE(follow(LOBBY_HOME));
    showdown->isPlaying = false;

    // The player is asked whether to go on with a round that is over, and would lose this offer.
    game.Status = GameStatus::Won;
    EXPECT_TRUE(follow(GAME_GAUNTLET));
    // Place and status are those of the check before, so the open popup alone changes the answer.
    popups->name = "GauntletRoundExtensionPopupContent";
    EXPECT_FALSE(follow(GAME_GAUNTLET));
    // The last link was refused, and a refused link must lose its arguments too, or it would still
    // count as pending.
    EXPECT_FALSE(links.HasPending());
}
