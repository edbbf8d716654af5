// Tests of invitations, weekly rankings, shared pictures and profile pictures, with the real game server.
#include <gmock/gmock.h>

#include "app/startup/testing.h"
#include "base/files.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/texture.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "match/board/testing.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "match/core/player_data.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/network_service.h"
#include "rules/play/api/records/game_requests.h"
#include "sdk/analytics/api/framework_events.h"
#include "server/core/testing.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/share_service.h"
#include "social/api/social_player_service.h"
#include "social/leaderboards/circle_boards.h"

using namespace Lexaro;
using testing::HasSubstr, testing::Not;

namespace {

// A player on another device.
struct Guest : Server::Testing::Player {
    // The server's address comes from the client's own network service, so both devices play on
    // the same server. A Guest can therefore be made only once the test has started the game.
    explicit Guest(const Text& name) : Player(Service<NetworkService>()->BaseUrl, name) {
        Send(Kindrel::HttpMethod::Post, "device/open");
    }
    Text CreateInvitationLink() const {
        return Post<CreateSocialInviteLinkResponse>("social-invites/link", FriendsModuleRequest())->Url;
    }
    std::vector<Ref<GameDetailDto>> ListGames() const {
        return Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    }
};

// The code of the invitation link in this text. Empty if there is none.
std::string CodeIn(const Text& text) {
    // At most 32 characters after the prefix are taken, and a shorter rest is returned whole. A
    // code of ten characters therefore comes out right only if the link ends the text.
    constexpr std::string_view link = "lexaroqz://HOME_LOBBY/invite/";
    const size_t at = text.View().find(link);
    return at == std::string_view::npos ? "" : std::string(text.View().substr(at + link.size(), 32));
}

// Base of the tests that begin in the lobby. Each test starts the game itself, with StartAtHome,
// StartPlainGame or BeginStart, because some have to change settings or the environment before
// that.
struct Invites : testing::Test, RunningGame {
    Service<INavigationService> navigation;

    void StartAtHome() {
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        Wait(0.2);
    }
    // Opens the game by an invitation link with this code.
    static void FollowInvitation(const std::string& code) {
        // The code is passed on as it is, so a test can also follow a link that the server has
        // never issued.
        Service<IDeepLinkService>()->GenerateDeepLink("HOME_LOBBY", "invite", code);
    }
    // Switches to the game without extras.
    void StartPlainGame() {
        StartAtHome();
        Service<IStreamlineGameModeService>()->SetUserGameMode(
            StreamlineGameMode::Streamline, /*isSwap=*/true);
        // Changing the mode brings up a popup that has to be answered. The wait for its
        // disappearance keeps it from covering what the test taps next.
        AwaitPopup("WelcomeModePopup");
        Tap("Button0");
        AwaitNoPopup();
    }
    void ClosePopups() {
        Service<IPopupsService>()->DestroyAllPopups();
        Frame();
    }
};

}

// Follows an invitation from the share panel to the collected reward. The client sends the text
// through the clipboard, Alma accepts the code twice at the server, and then the client must show
// one step of progress and let the player collect it once.
TEST_F(Invites, AnAcceptedLinkBringsBothPlayersAGiftOnce) {
    StartAtHome();
    Tap("FriendsTab");
    Tap("InviteFriends");
    WaitUntil([] { return IsShown("Milestones") && IsShown("Invite"); });
    WaitUntilStill();
    Tap("InviteFriendPopupContentPopup/Card/container/Content/Invite");
    AwaitNode("SharePanelPopupContentPopup");
    WaitUntilStill();
    // Copied into a string, because the pointer from getenv may no longer be valid after setenv.
    // The old value is put back as soon as the message has appeared.
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/", true);  // there are no programs in this folder
    Tap("Ways/Email");
    WaitUntil([] { return Shows("SharePanelPopupContentPopup", "No mail program"); });
    setenv("PATH", path.c_str(), true);
    WaitUntilStill();
    // Accept puts the whole invitation on the clipboard, and the checks below read it from there.
    Tap("SharePanelPopupContentPopup/Card/Accept");
    const std::string code = CodeIn(System::Clipboard());
    ASSERT_FALSE(code.empty()) << System::Clipboard();
    const Text ownName = Service<ILexaroProfileService>()->Self()->DisplayName();
    EXPECT_THAT(System::Clipboard().Str(), HasSubstr(ownName.Str()));
    // The measured part runs from the command to the end of the text. If the command were missing,
    // substr would throw and the test would fail, too.
    const size_t command = System::Clipboard().View().find("./play");
    EXPECT_LE(System::Clipboard().View().substr(command).size(), 72u)
        << "Mail programs would break this line";
    ClosePopups();

    // Kept in a variable because it is posted twice: as it stands, and with 22 more digits, which
    // turn a code of ten characters into one of 32.
    const std::string route = "social-invites/accept/" + code;
    Guest alma("Alma");
    const auto inviter = alma.Post<FriendsModuleUser>(route, FriendsModuleRequest());
    ASSERT_TRUE(inviter);
    EXPECT_EQ(inviter->User->UserId, OwnUserId());
    EXPECT_FALSE(inviter->Rewards.empty());

    // The second time, Alma is already a friend and gets no gift. Her link is an older one, with 32 digits.
    const auto again = alma.Post<FriendsModuleUser>(route + std::string(22, 'f'), FriendsModuleRequest());
    ASSERT_TRUE(again);
    EXPECT_TRUE(again->Rewards.empty());

    const auto invites = Service<IRewardedInvitesService>()->Model();
    WaitUntil([&] { return invites->CanCollect(); }, 5);
    // Alma has accepted twice, but one friend counts only once.
    EXPECT_EQ(invites->Progress, 1);

    // The first acceptance has also started a match, and the second must not start another. The
    // size is asserted because the next line reads the first element.
    auto games = alma.ListGames();
    ASSERT_EQ(games.size(), 1u);
    EXPECT_TRUE(games[0]->Player(OwnUserId()));

    Tap("FriendsTab");
    Tap("InviteFriends");
    Tap("Collect");
    // The condition itself taps whichever of these buttons is there, so the test doesn't depend on
    // how many screens the celebration has or on their order. It ends when the acknowledged
    // progress has caught up with the progress of 1.
    WaitUntil([&] {
        for (auto* button : {"Skip", "Anywhere", "Done"}) TryTap(button);
        return invites->AcknowledgedProgress == 1;
    });
    EXPECT_FALSE(invites->CanCollect());
}

// Taps the same card in two states. Without a finished milestone it leads to the share panel, and
// with one it leads to the popup where the gift is collected.
TEST_F(Invites, TheGiftCardOpensTheGiftInThePlainGame) {
    StartPlainGame();
    const auto invites = Service<IRewardedInvitesService>()->Model();
    // The loop below writes to the milestone, so it must have arrived from the server first.
    WaitUntil([&] { return invites->CurrentMilestone != nullptr; });
    std::vector<int> reportedSteps;
    // The handler writes to reportedSteps, which is declared earlier and so outlives the
    // subscription.
    auto reports = Service<IDataEventService>()->Subscribe<ScreenInteractionEvent>([&](auto& event) {
        if (event.FlowIdentifier == "friend_invite_flow") reportedSteps.push_back(event.FlowOrder);
    });
    for (bool hasGift : {false, true}) {
        // The state is set directly in the client's model, without any friend joining. The event
        // then tells the card that the model has changed.
        invites->CurrentMilestone->IsComplete = hasGift;
        RewardedInvitesEvent::Raise(invites);
        ScrollTo("Home/Games", "NextGift");
        Tap("NextGift");
        AwaitNode(hasGift ? "InviteFriendPopupContentPopup" : "SharePanelPopupContentPopup");
        WaitUntilStill();
        ClosePopups();
    }
    // The list isn't cleared between the rounds, so both together must report just these two
    // steps, in this order.
    EXPECT_THAT(reportedSteps, testing::ElementsAre(1, 2)) << "The click, and the popup that it opens";
}

// The opposite direction: the player on this device follows Alma's link. The popup must name her,
// a match with her must begin, and the gift must wait in the inbox. An unknown code opens the same
// popup with another text.
TEST_F(Invites, ALinkStartsAMatchAndBringsAGift) {
    StartAtHome();
    Guest alma("Alma");
    FollowInvitation(CodeIn(alma.CreateInvitationLink()));
    AwaitNode("InvitationAcceptedPopupContentPopup");
    WaitUntil([] { return Shows("InvitationAcceptedPopupContentPopup", "Alma"); });
    EXPECT_FALSE(IsShown("OwnAccount")) << "A new player can't be in somebody else's account";
    // The match is created by the server, so the client may learn of it only after the popup has
    // appeared. The wait allows five seconds for this.
    WaitUntil([&] { return bool(Service<IGameDataService>()->GetActiveGameWithPlayer(alma.userId)); }, 5);
    WaitUntilStill();
    Tap("InvitationAcceptedPopupContentPopup/Card/Accept");
    AwaitNode("InboxPopupContentPopup");
    WaitUntil([] { return Shows("Entries", "friend’s gift"); });
    ClosePopups();

    // A link with an unknown code.
    FollowInvitation("nonsense");
    WaitUntil([] { return Shows("InvitationAcceptedPopupContentPopup", "leads nowhere"); });
}

// In the plain game the gift doesn't go through the inbox: the coins are added while the popup is
// still open, its text doesn't mention the inbox, and the inbox is empty afterwards.
TEST_F(Invites, ALinksGiftIsCollectedAtOnceInThePlainGame) {
    StartPlainGame();
    Wait(1);

    // Read before the link is followed, because the wait below compares exact amounts. With 200
    // coins now, it ends at 500, and any other change of the balance in between would keep it from
    // ending.
    const int coins = Service<ILexaroProfileService>()->GetInventory("Coins");
    Guest alma("Alma");
    FollowInvitation(CodeIn(alma.CreateInvitationLink()));
    AwaitPopup("InvitationAcceptedPopupContent");
    WaitUntilStill();
    EXPECT_THAT(TextOf("InvitationAcceptedPopupContentPopup"), Not(HasSubstr("inbox")));
    // The player gets the gift before closing the popup.
    WaitUntil([&] { return Service<ILexaroProfileService>()->GetInventory("Coins") == coins + 300; });
    Hand::Press(Key::Back);
    AwaitNoPopup();

    Tap("InboxButton");
    AwaitNode("Content/Nothing");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Content/Nothing"), "All collected")
        << "The inbox must not promise gifts for the next day";
}

// On a new computer, the player is a guest until signing in.
TEST_F(Invites, ALinkCountsForTheAccountThatSignsIn) {
    // Has to be set before BeginStart, which is used here because the test stops at the page for
    // signing in and never reaches the lobby by itself.
    settings["terms-of-service-feature-enabled"] = "true";
    BeginStart();
    AwaitNode("Known");
    Guest alma("Alma");
    Guest ann("Anna");
    UserUpdateRequest account;
    account.Email = "ann@example.org";
    account.Password = "seven tiles";
    // Anna's account gets its address and password from another device, so that the client can
    // sign in to it below. Failure must come back empty, which means that the server has accepted
    // the request.
    ASSERT_FALSE(ann.Failure(Kindrel::HttpMethod::Put, "me/profile", Server::Pack(account)));
    ASSERT_FALSE(ann.Failure(Kindrel::HttpMethod::Post, "terms-of-service"));
    // Nobody has signed in yet, so the service has to keep the code. The pause gives it time to
    // use the code too early, for the guest, which the last check would reveal.
    FollowInvitation(CodeIn(alma.CreateInvitationLink()));
    Wait(1);

    Tap("Known");
    AwaitPopup("EmailAccountPopupContent");
    Tap("Address");
    Hand::Type(account.Email.View());
    Tap("Password");
    Hand::Type(account.Password.View());
    Tap("Accept");
    AwaitText("OwnAccount", "You play as Anna, level 1.");
    // Fetched once and without waiting, so the match must exist by the time the account is shown.
    // It must be the only one and must include Anna, not the guest who opened the link.
    const auto games = alma.ListGames();
    ASSERT_EQ(games.size(), 1u);
    EXPECT_TRUE(games[0]->Player(ann.userId));
}

struct Invited : testing::Test, RunningMatch {};

// The invitation is accepted during the match, and only the popup about it waits. The test
// therefore looks for Alma's new match at the server first, and for the popup only after the
// player has left the board.
TEST_F(Invited, PlayersAreToldOnlyAfterTheirMatch) {
    StartMatch(Lexaro::GameMode::BLITZ);  // links don't interrupt a match against the clock
    Guest alma("Alma");
    // Alma plays only classic games, so her first match with the player has no boosters.
    SetDefaultGameModeRequest preference;
    preference.GameMode = Lexaro::GameMode::CLASSIC;
    // The server must know the preference before the link is activated, because the match is
    // created with it.
    alma.Send(Kindrel::HttpMethod::Put, "me/defaultgamemode", Server::Pack(preference));
    // The event carries the complete link, whereas FollowInvitation passes on only the code. So
    // this also covers finding the code in the link.
    DomainEvents::Raise(
        DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(alma.CreateInvitationLink(), /*isNative=*/true)});
    WaitUntil([&] { return !alma.ListGames().empty(); });
    EXPECT_EQ(alma.ListGames()[0]->GameMode, Lexaro::GameMode::CLASSIC);
    // A popup that ignored the running match would have time to open now, so the two checks below
    // mean something.
    Wait(1);
    EXPECT_TRUE(IsOnBoard());
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());

    GiveUp();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    AwaitNode("InvitationAcceptedPopupContentPopup");
    WaitUntil([] { return Shows("InvitationAcceptedPopupContentPopup", "Alma"); });
}

TEST_F(Invites, ALinkCanBeRequestedAgainAfterARestart) {
    allowsClientErrors = allowsOtherBalance = true;
    StartAtHome();
    Service<IRewardedInvitesService> invites;
    std::vector<Text> links;
    auto addLink = [&](const RewardedInviteData& invite) { links.push_back(invite.InviteId); };
    // The client restarts while the first link is being fetched.
    ControlServer("hold=on");
    // The server holds back its answer, so this request is certainly still open when the teardown
    // begins.
    invites->GetLink(ShareApplication::Share, addLink);
    TeardownStartEvent::Raise();
    // Drops whatever the first callback may have added during the teardown, so that it can't end
    // the wait below.
    links.clear();
    invites->GetLink(ShareApplication::Share, addLink);
    ControlServer("hold=off");
    // The callback of the first request is called, too, but without a link.
    WaitUntil([&] { return !links.empty() && !links.back().Empty(); });
}

struct WeeklyBoardsPage : testing::Test, RunningMatch {};

// Plays one word, compares the ranking with the scores from the match, and then moves the clock to
// the next week, where the player begins at 0 and the old ranking can still be opened.
TEST_F(WeeklyBoardsPage, CountsPointsAndStartsAgainEachWeek) {
    StartMatch();
    PlayAWord();
    // Taken while the match is open, because the test then leaves it. TextOf joins the labels of a
    // row with such bars, so a score of 24 is looked for as "You | 24".
    const std::string ownScore = Concat("You | ", Service<ILexaroGameService>()->Self()->Score);
    const std::string opponentsScore = Concat(" | ", Service<ILexaroGameService>()->Opponent()->Score);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([] { return IsShown("FriendsTab") && !IsShown("Loading"); });
    CollectPrizes();

    Service<CircleBoardsService> boardsService;
    // The friends' tab refreshes the rankings like this.
    Skip(TimeSpan::FromMinutes(1));
    Frame();
    boardsService->Boards()->Refresh();
    // The two rows are the player and the opponent from the match.
    WaitUntil([&] { return boardsService->Boards()->CachedBoards("current")->Main->Items.size() == 2; });
    EXPECT_EQ(boardsService->GetLobbyPipCount(), 0) << "The only other player in them is a computer player";
    Tap("FriendsTab");
    Tap("WeeklyBoards");
    WaitUntil([&] { return Shows("Rows", ownScore); });
    EXPECT_TRUE(Shows("Rows", opponentsScore)) << TextOf("Rows");
    WaitUntilStill();
    Tap("ShareBoards");
    AwaitNode("SharePanelPopupContentPopup");
    WaitUntil([] { return IsShown("Preview"); });
    WaitUntilStill();
    Tap("SharePanelPopupContentPopup/Card/Close");
    WaitUntil([] { return !IsShown("SharePanelPopupContentPopup"); });

    // A new week begins. The rankings of the last one can still be seen.
    Skip(TimeSpan::FromDays(7));
    // The row with 0 shows that the page has changed to the new week by itself, without being
    // reopened.
    WaitUntil([&] { return Shows("Rows", "You | 0"); });
    WaitUntil([] { return IsShown("Boards/Shown/Week/Final"); });
    WaitUntilStill();
    // This switches to the week before, so the old score comes back and the mark for final results
    // disappears from the button.
    Tap("Boards/Shown/Week");
    WaitUntil([&] { return Shows("Rows", ownScore); });
    EXPECT_FALSE(IsShown("Boards/Shown/Week/Final"));
    // The date is a constant, so the test depends on a clock that starts in the week ending on
    // that day.
    EXPECT_TRUE(Shows("Boards/Shown/Over", "Week ending 03/14/27")) << TextOf("Boards/Shown/Over");
}

// Replaces the server's rankings with made-up ones, written as short strings, and compares two
// successive ones. After that it checks rankings with gaps, the button below the list, and the
// scrolling to the player's own row.
TEST_F(WeeklyBoardsPage, ShowsHowFarPlayersRoseOrFell) {
    Start();
    Service<CircleBoardsService> boardsService;
    // The server's first answers should be in before SendRequest is replaced, or a late one could
    // mix with the rankings of the test.
    WaitUntil([&] { return boardsService->Boards() && boardsService->Boards()->CachedBoards("previous"); });

    // From now on, the rankings come from the test and not from the server.
    auto& boards = *boardsService->Boards();
    std::string ranking;  // a letter for each player, the best first; 's' is the player on this device
    Text link = "LEAGUES";  // the player hasn't unlocked the leagues
    // Answers at once and ignores the address, so each request gets the current ranking. It
    // captures by reference, so a later change of ranking or link takes effect with the next
    // request.
    boards.SendRequest = [&](const Text&, auto take) {
        auto week = Make<SocialLeaderboardResponse>();
        // Both rankings are the same object, so the items added to Main below appear in LiveOps as
        // well.
        week->Main = week->LiveOps = Make<SocialLeaderBoard>();
        week->Main->DeepLink = link;
        // The week began a day ago and ends in six days, so it is the running one.
        week->Start = week->LastRefresh = Clock::Instance()->ServerTime().AddDays(-1);
        week->End = week->Start.AddDays(7);
        for (char who : ranking) {
            auto& item = *week->Main->Items.emplace_back(Make<SocialLeaderBoardItem>());
            // The item is already in the list when its size is read, so the first place gets 99
            // points, the second 98 and the eighth 92.
            item.Score = 100 - int(week->Main->Items.size());
            if (who == '.') continue;  // far from the player's own place, and so without a name
            item.User = Make<BasePlayer>();
            // The number depends only on the letter, so the same letter is the same player in
            // successive rankings. Without that, nobody's move could be recognized.
            item.User->UserId = who == 's' ? Service<ILexaroProfileService>()->Self()->UserId : 900 + who;
            item.User->DisplayName = std::string(3, who);
        }
        take(week, nullptr);
    };
    auto refreshBoards = [&] {
        Skip(TimeSpan::FromMinutes(1));
        Frame();
        boards.Refresh();
    };
    ranking = "abcdes";
    refreshBoards();
    // The new ranking is marked in the lobby until the player has seen it. After the page has been
    // opened below, the count is 0 again.
    EXPECT_EQ(boardsService->GetLobbyPipCount(), 1);

    // There is no refreshBoards here: opening the page has to fetch the new ranking itself, and
    // the row of 'f', who wasn't in the old one, proves that it did.
    ranking = "bafsdc";
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_LEADERBOARD);
    WaitUntil([] { return Shows("Rows", "fff"); });
    WaitUntilStill();
    EXPECT_EQ(boardsService->GetLobbyPipCount(), 0);

    // The rows show how each player has moved. For example, 's' has risen from the sixth place to the fourth.
    std::string moves;
    AwaitNode("Rows").Walk([&](Node& node) {
        for (auto [name, sign] :
            {std::pair("Up", '+'), {"FarUp", '*'}, {"Down", '-'}, {"FarDown", '_'}, {"New", 'n'}}) {
            // Only marks that are really visible count. The walk goes through the rows from top to
            // bottom, so the signs stand in the order of the ranking.
            if (node.name == name && node.ActiveInHierarchy()) moves += sign;
        }
        return true;
    });
    // From "abcdes" to "bafsdc", b rises by one place, a falls by one, f is new, s rises by two, d
    // falls by one and c falls by three. So one place is a plain move, while two and three count
    // as far.
    EXPECT_EQ(moves, "+-n*-_");
    EXPECT_FALSE(IsShown("Content/Act"));

    // Eight places, of which only the first and the last have a user. The six between them must
    // leave no text, so the rank jumps from 1 to 8.
    ranking = "b......s";
    link = "NEW_GAME";
    refreshBoards();
    WaitUntil([] { return !Shows("Rows", "fff") && Shows("Rows", "You"); });
    EXPECT_EQ(TextOf("Rows"), "1 | B | bbb | 99 | 8 | P | You | 92");
    // The button was hidden while the link led to the leagues, which the player hasn't unlocked. A
    // link to a new game can be followed, so it is shown.
    EXPECT_TRUE(IsShown("Content/Act"));

    // In a long ranking, the list scrolls to the player's own row, whichever of the two rankings is open.
    for (size_t above : {1, 9, 12, 19}) {
        // Twenty players, of whom one is replaced by the player on this device: with 19 above,
        // that is the last row. Capital letters keep the player 'S' apart from 's'.
        ranking = "ABCDEFGHIJKLMNOPQRST";
        ranking[above] = 's';
        refreshBoards();
        for (auto* tab : {"ByWins", "ByPoints"}) {
            Tap(tab);
            WaitUntilStill();
            bool isInSight = false;
            AwaitNode("Rows").Walk([&](Node& node) {
                auto* label = node.Get<Label>();
                if (label && *label->text == "You") {
                    // The centre of the label decides, so a row that is partly cut off at the edge
                    // still counts as visible.
                    const auto list = AwaitNode("Ranks").Rect()->WorldRect();
                    isInSight = list.Contains(node.Rect()->WorldRect().Center());
                }
                // Hidden nodes aren't entered, so a label in a closed part of the page can't set
                // the result.
                return node.ActiveSelf();
            });
            EXPECT_TRUE(isInSight) << above << ' ' << tab;
        }
    }
}

// ---- Pictures ----

struct Sharing : testing::Test, RunningMatch {
    // Expects the popup that shows the picture, and then the panel from which the player sends it.
    void ShareFrom(const char* popup, Where where = Where::current()) {
        AwaitPopup(popup, where);
        WaitUntilStill();
        // The tests pass the short name, so "ShareBigWord" becomes
        // "ShareBigWordPopupContentPopup/Card/Accept" here. It is also added to the messages,
        // because one test calls this three times.
        Tap(Concat(popup, "PopupContentPopup/Card/Accept"), where);
        AwaitPopup("SharePanel", where);
        WaitUntilStill();
        EXPECT_THAT(TextOf("SharePanelPopupContentPopup"),
            testing::AllOf(HasSubstr("Lexaro!"), testing::Not(HasSubstr("://"))))
            << popup;
        EXPECT_TRUE(IsShown("Preview")) << popup;
        EXPECT_FALSE(IsShown("Ways/Email")) << popup << ": a mail address can't carry the picture";
        Tap("SharePanelPopupContentPopup/Card/Close", where);
        WaitUntil([] { return !IsShown("SharePanelPopupContentPopup"); }, DefaultLimit, where);
        WaitUntilStill();  // the board moves when the panel has closed
    }
};

// Shares three pictures in turn: the board during the match, a word that has been played, and the
// result after resigning.
TEST_F(Sharing, APictureOfAMatchCanBeSharedDuringAndAfterIt) {
    StartMatch();
    ControlServer("hold=on");  // making a picture takes no connection
    Tap("Share");
    ShareFrom("ShareMyBoard");
    ControlServer("hold=off");
    for (int turn = 0; turn < 4; ++turn) PlayAWord();
    // Needs a turn with a word, which is why words are played first.
    Service<IShareService>()->ShareBigWord(nullptr, Service<ILexaroTurnService>()->GetLastWordPlayedTurn());
    ShareFrom("ShareBigWord");
    ChooseInMenu({"Resign", "ConfirmResign"});
    Tap("Skip");
    AwaitNode("Rematch");
    Tap("ShareResult");
    ShareFrom("ShareSummary");
}

TEST_F(Invites, AProfilePictureCanBeChosenAndIsSeenByOthers) {
    // The test gets a home folder of its own, so the list of files is known exactly. HOME must
    // point to it before the game starts, and is set back at the end for the tests that follow.
    const auto home = Device::DataFolder() / "home";
    const auto pictures = home / "Pictures";
    std::filesystem::create_directories(pictures / "Holidays");
    // A black cloud without a background. The client refuses pictures with a single colour.
    Bitmap sky(300, 600, {0, 0, 0, 0});
    // Starts in row 270 and fills 66 whole rows of 300 pixels and 200 pixels of the next one,
    // which relies on the rows lying one after another in memory.
    std::fill_n(sky.Row(270), 20'000, Color32{0, 0, 0, 255});
    WriteFile(pictures / "sky.png", Texture(sky).EncodePng());
    WriteFile(pictures / "Holidays/sea.png", Texture(sky).EncodePng());
    WriteFile(pictures / "broken.jpg", AsBytes("\xff\xd8 nothing"));
    WriteFile(pictures / "phone.HEIC", AsBytes("a format that the game can't read"));
    const std::string realHome = std::getenv("HOME");
    setenv("HOME", home.c_str(), true);
    StartAtHome();
    Guest alma("Alma");
    navigation->Navigate(NavigationViews::POPUP_PROFILE);
    Tap("MyPhoto");
    // The folder comes first, then the files by name. Files that can't be read are listed, too,
    // and are refused only when chosen.
    WaitUntil(
        [] { return IsShown("Rows") && TextOf("Rows") == "Holidays | broken.jpg | phone.HEIC | sky.png"; });
    Wait(0.5);
    WaitUntilStill();
    Tap("Holidays");
    // The preview must really have loaded, because the check after going up is about a row that
    // has just shown one.
    WaitUntil(
        [] { return IsShown("sea.png") && *Hand::Find("sea.png/Tile/Preview").Get<RawImage>()->enabled; });
    Tap("Up");
    AwaitNode("broken.jpg");
    EXPECT_FALSE(*Hand::Find("Holidays/Tile/Preview").Get<RawImage>()->enabled)
        << "A folder has no preview, although this row has just shown one";
    Tap("broken.jpg");
    AwaitNode("ErrorPopupContentPopup");
    WaitUntil([] { return Shows("ErrorPopupContentPopup", "isn’t a picture"); });
    ClosePopups();
    navigation->Navigate(NavigationViews::POPUP_PROFILE);
    Tap("MyPhoto");
    Tap("sky.png");
    AwaitNode("UploadPhotoConfirmationPopupContentPopup");
    WaitUntilStill();
    Tap("UploadPhotoConfirmationPopupContentPopup/Card/Accept");
    // The address is set only when the upload has succeeded, so this waits for the server as well.
    WaitUntil([] { return !Service<ILexaroProfileService>()->Self()->PictureUrl.Empty(); });

    // Alma can see the picture.
    auto pictureForAlma = [&] {
        // Asks the server as another player instead of reading the client's own model, which could
        // already have changed when the server hasn't.
        PlayerListRequest request;
        request.UserIds = {OwnUserId()};
        return alma.Post<PlayerListResponse>("player/list", request)->Players.at(0)->PictureUrl;
    };
    const Text url = pictureForAlma();
    // The address may be complete or relative to the server. For example, "pictures/7.png" gets
    // the server's address and a slash in front, while one with "://" is used unchanged.
    const bool isRelative = url.View().find("://") == std::string_view::npos;
    const auto picture =
        Server::Testing::SendHttp("GET", isRelative ? Concat(alma.url, '/', url) : url.Str());
    // Decoding shows that the address leads to a real picture. The original was 300 pixels wide,
    // so it has been scaled down on the way.
    EXPECT_EQ(Bitmap::Decode(AsBytes(picture.body)).width, 256);

    Tap("MyPhoto");
    Tap("Content/Other");  // removes the picture
    WaitUntil([&] { return pictureForAlma().Empty(); });
    setenv("HOME", realHome.c_str(), true);
}
