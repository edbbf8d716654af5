// Tests of game rooms, with the real game server.
#include <gtest/gtest.h>

#include "base/strings.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/player_routes.h"
#include "social/chat/chat_room_service.h"
#include "social/chat/testing.h"
#include "social/rooms/game_rooms_service.h"

using namespace Lexaro;
using Kindrel::HttpMethod;

namespace {

// The first person who joins this room becomes its leader.
const std::string owlsRoute = "game_room/night-owls/";
// The same room's chat. Chat requests name it by this id, whereas room requests use the route
// above.
const Text owlsChat = "GameRoom-night-owls";

// The results of a visitor's requests: Allowed, or the code of the server's error.
constexpr int Allowed = 0, NoMember = -49006, Banned = -49009;

// A player on another device, who does something in the room above.
struct Visitor : Talker {
    using Talker::Talker;

    // Reduces the outcome to one number, so that a whole series of requests can be put into an
    // array and checked in a loop. An empty error means that the server accepted the request.
    int Request(HttpMethod method, const std::string& route, const Bytes& body = {}) const {
        const auto error = Failure(method, route, body);
        return error ? error->ErrorCode : Allowed;
    }
    int Join() const {
        return Request(HttpMethod::Put, owlsRoute + "join", Server::Pack(GameRoomJoinRequest()));
    }
    // Does something that may concern another player, such as "promote", "kick" or "leave".
    int Do(const std::string& action, int otherId = 0) const {
        // The id stays 0 for actions that concern nobody else, such as "leave", and for those that
        // carry the id in the route, such as "invite/11".
        GameRoomMemberRequest request;
        request.UserId = otherId;
        return Request(HttpMethod::Post, owlsRoute + action, Server::Pack(request));
    }
    // Puts the same text into the name and the description, so a refusal doesn't tell which of the
    // two was at fault.
    int Rename(const Text& name) const {
        GameRoomEditRequest request;
        request.Name = request.Description = name;
        return Request(HttpMethod::Put, owlsRoute + "edit", Server::Pack(request));
    }
    // The length comes from strlen, so a test picture must not contain a zero byte. "\x89PNG" is
    // sent as four bytes.
    int ChangePicture(const char* picture) const {
        ImageUpload upload;
        upload.ImageStream = Bytes(picture, picture + std::strlen(picture));
        return Request(HttpMethod::Put, owlsRoute + "picture", Server::Pack(upload));
    }
    // A message is identified by its room and time stamp, not by its text, so the record that
    // SendMessage returned is needed here.
    int HideMessage(const ChatMessageDto& message) const {
        HideMessageRequest request;
        request.RoomId = owlsChat;
        request.TimeStamp = message.TimeStamp;
        return Request(HttpMethod::Delete, "chatroom/delete", Server::Pack(request));
    }
    // The metadata entry ties the match to the room. This is why the request can fail with
    // NoMember, although its route doesn't mention a room.
    int BeginMatch() const {
        LexaroGameCreateRequest request;
        request.GameType = GameType::LEXARO;
        request.Metadata.Set("GameRoomId", "night-owls");
        return Request(HttpMethod::Post, "hxgame", Server::Pack(request));
    }
};

struct GameRooms : testing::Test, RunningChat {
    // Looks up the game that the board shows now. It needs an open board whose game is known to
    // the service, so values needed later must be copied before the board closes.
    static GameDetailDto& Match() { return *Service<IGameDataService>()->GetGameById(Board().GameId()); }
    void JoinRoom(std::string_view card) {
        Tap(card);
        Tap("Accept");
    }
    // The greeting stays in the chat. On a later visit to the room, this wait therefore ends as
    // soon as the old messages are shown again.
    void AwaitGreeting() {
        WaitUntil([] { return Shows("Messages", "Hello!"); });
    }
    // A popup can still cover the board after the board has appeared, and would get the taps meant
    // for the board. Both conditions must hold in the same frame.
    void AwaitBoard() {
        WaitUntil([] { return IsOnBoard() && !Service<IPopupsService>()->IsPopupOpen(); });
    }
    // Works only for the night-owls room, and only if the player has been greeted there before.
    // Otherwise the last wait would not find its text.
    void ReturnFromBoardToRoom() {
        Tap("Header/Back");
        WaitUntil([] { return !IsOnBoard(); });
        Wait(2);
        Tap("RoomsButton");
        Tap("Room-night-owls");
        AwaitGreeting();
    }
    // The page's name is the start of the node path: "InboxPopupContent" becomes
    // "InboxPopupContentPopup/container/Content/Page/PageHeader/Back".
    void LeavePage(std::string_view page) {
        Tap(Concat(page, "Popup/container/Content/Page/PageHeader/Back"));
    }
};

}

// Sends requests as a leader, an admin, a member and a stranger, and compares the results with
// their roles. The elements of a braced list are evaluated from left to right, so each array is
// also a script: its requests are sent in the order written, before the loop below it checks the
// results. Moving an entry can change the results of later ones.
TEST(GameRoomsServer, MembersCanOnlyDoWhatTheirRoleAllows) {
    const Server::Testing::TestServer server;
    const Visitor leader(server.Url(), "Anna");
    const Visitor admin(server.Url(), "Bobby");
    const Visitor member(server.Url(), "Cyril");
    const Visitor stranger(server.Url(), "Evelyn");
    int seconds = 0;
    // Gives the computer players in the room the time to greet a new member.
    auto letTenSecondsPass = [&] {
        // The number is written without padding, so it must have two digits and stay below 60.
        // Starting at 10, there is room for five calls; this test makes four.
        seconds += 10;
        server.Set(Concat("clock=2027-03-10T15:00:", seconds, "Z"));
    };
    // The order matters: Anna joins first and so becomes the leader. All later checks depend on
    // these roles, so a failure here ends the test.
    for (auto* visitor : {&leader, &admin, &member}) {
        ASSERT_EQ(visitor->Join(), Allowed);
        letTenSecondsPass();
    }
    ASSERT_EQ(leader.Do("promote", admin.userId), Allowed);
    // This message serves two checks: whether its rude word reaches other members, and who may
    // hide it.
    const auto message = leader.SendMessage(owlsChat, "oh shit");

    // Evelyn never joined, so her own requests fail. The last entry shows that the same code is
    // returned when the leader is a member but the person to be promoted isn't.
    const int needingMembership[] = {
        stranger.Do("kick", member.userId),
        stranger.Do("promote", stranger.userId),
        stranger.Do("invite/11"),
        stranger.Do("leave"),
        stranger.Rename("Mine"),
        stranger.BeginMatch(),
        stranger.Request(HttpMethod::Get, owlsRoute + "member"),
        stranger.Request(HttpMethod::Get, "socialleaderboard/game_room/night-owls/current"),
        leader.Do("promote", stranger.userId),
    };
    for (int result : needingMembership) EXPECT_EQ(result, NoMember);

    // These break rules about the sender's role, the person concerned, or the content. Their error
    // codes may differ, so it's only checked that they aren't Allowed. The leader's bad names and
    // picture are matched by good ones in the next list, which shows that the content is what was
    // refused.
    const int refused[] = {
        member.Do("kick", 14),
        member.Do("promote", member.userId),
        member.Rename("Mine"),
        member.HideMessage(*message),
        stranger.HideMessage(*message),
        admin.Do("kick", leader.userId),
        admin.Do("kick", admin.userId),
        admin.Do("promote", member.userId),
        admin.Rename("Mine"),
        leader.Do("demote", leader.userId),
        leader.Rename(" "),
        leader.Rename("shit"),
        leader.Rename(std::string(26, 'a')),
        member.ChangePicture("\x89PNG"),
        leader.ChangePicture("GIF"),
    };
    // The loop variable must be a reference, because its address gives the index that is printed
    // on failure. For example, 3 means that Cyril could hide the message.
    for (auto& result : refused) EXPECT_NE(result, Allowed) << &result - refused;
    // Nobody has managed to hide the message yet, so the word is missing because the server
    // filters it. After the next list this check would prove nothing, since Bobby hides the
    // message there.
    EXPECT_EQ(member.ReadMessages(owlsChat).find("shit"), std::string::npos);

    // Cyril has to begin his match before Bobby removes him. The last three requests also prepare
    // the checks below: Cyril is banned, and Bobby is back without his former role.
    const int allowed[] = {
        member.BeginMatch(),
        admin.HideMessage(*message),
        leader.Rename("Larks"),
        leader.ChangePicture("\x89PNG"),
        admin.Do("kick", member.userId),
        admin.Do("leave"),
        admin.Join(),
    };
    for (int result : allowed) EXPECT_EQ(result, Allowed);

    // Bobby has left and joined again. He isn't an admin any more, and isn't greeted a second time.
    EXPECT_NE(admin.Do("kick", 14), Allowed);
    // Without this pause, a wrong second greeting for Bobby might not have been written yet, and
    // the count below would miss it.
    letTenSecondsPass();
    const std::string chat = leader.ReadMessages(owlsChat);
    // Splits the chat into its entries and counts those that consist of the phrase alone. Three
    // are expected, one for each first arrival of Anna, Bobby and Cyril, and none for Bobby's
    // return.
    const auto greetings = std::ranges::count(Split(chat, " | "), Text("QuickPhrase.001"));
    EXPECT_EQ(greetings, 3) << chat;
    EXPECT_NE(chat.find("QuickPhrase.002"), chat.npos) << "Computer players also react to Anna's message";

    // Cyril has been removed from the room.
    EXPECT_EQ(member.Join(), Banned);
    // A ban outweighs an invitation, even one from the leader.
    EXPECT_EQ(leader.Do(Concat("invite/", member.userId)), Banned);
    EXPECT_EQ(member.ReadMessages(owlsChat), "refused");
    EXPECT_FALSE(member.SendMessage(owlsChat, "hi"));

    // When Anna leaves, Bobby is the only person left, so he can rename the room although he is no
    // longer an admin. When he leaves too, Evelyn finds a room without people and leads it as the
    // first to join.
    const int changesOfLeader[] = {
        leader.Do("leave"),
        admin.Rename("Owls"),
        admin.Do("leave"),
        stranger.Join(),
        stranger.Rename("Mine"),
    };
    for (int result : changesOfLeader) {
        EXPECT_EQ(result, Allowed) << "Leaders may leave, and then another person leads the room";
    }
}

// Both of Bobby's attempts to rename the room follow the same request to open it, so only the
// clock differs between them. Anna sends nothing in the meantime. The limit for her absence must
// thus lie between 29 and 31 days.
TEST(GameRoomsServer, AMemberReplacesALeaderWhoHasStoppedPlaying) {
    const Server::Testing::TestServer server;
    server.Set("clock=2027-03-10T15:00:00Z");
    const Visitor first(server.Url(), "Anna");
    const Visitor second(server.Url(), "Bobby");
    const auto openRoom = [&] { return second.Request(HttpMethod::Get, "game_room/night-owls"); };
    ASSERT_EQ(first.Join(), Allowed);
    ASSERT_EQ(second.Join(), Allowed);

    server.Set("clock=2027-04-08T15:00:00Z");  // 29 days later
    EXPECT_EQ(openRoom(), Allowed);
    EXPECT_NE(second.Rename("Larks"), Allowed);

    server.Set("clock=2027-04-10T15:00:00Z");  // 31 days after Anna's last visit
    EXPECT_EQ(openRoom(), Allowed);
    EXPECT_EQ(second.Rename("Larks"), Allowed);

    // Anna comes back, and is an admin now.
    EXPECT_NE(first.Rename("Owls"), Allowed);
    // A plain member may not remove anyone, as the test above shows, so this success proves that
    // Anna kept the rights of an admin.
    EXPECT_EQ(first.Do("kick", 14), Allowed);
}

// Follows one player from the lobby through search, a match, the prize and the ranking until the
// room is left. Each part relies on the state that the previous one left behind.
TEST_F(GameRooms, APlayerCanFindARoomPlayThereAndLeave) {
    Start();
    WaitUntilStill();
    Tap("RoomsButton");
    AwaitNode("Featured/Room-coffee-table");
    WaitUntilStill();
    Tap("Search");
    // No room matches this text, so the disappearing card proves that the search result has
    // replaced the recommended rooms.
    Hand::Type("xyz");
    WaitUntil([] { return !IsShown("Room-coffee-table"); });
    Hand::Press(Key::Back);  // clears the search
    WaitUntil([] { return IsShown("Room-coffee-table"); });
    Tap("Search");
    WriteMessage("beginners");
    // The word isn't part of the room's name, so the search must look at more than names. The
    // missing summit room shows that the list was really narrowed down.
    WaitUntil([] { return Shows("Found", "First Words") && !IsShown("Room-summit"); });
    JoinRoom("Room-first-words");
    AwaitGreeting();
    WaitUntilStill();
    EXPECT_TRUE(Shows("Match", "Match of the day"));

    // The first attempt is called off once an opponent is shown. The offer must then return, as a
    // cancelled match doesn't use up the match of the day.
    Tap("PlayInRoom");
    WaitUntil([] { return IsShown("Opponent1/Face/Avatar"); });
    Hand::Press(Key::Back);  // calls the match off
    WaitUntil([] { return Shows("Match", "Match of the day"); });

    // The seed has to be set before the tap that starts the match, or it would come too late for
    // it.
    ControlServer("seed=7");
    Tap("PlayInRoom");
    WaitUntilStill();
    AwaitBoard();
    AwaitTurn();
    WaitUntilStill();
    auto ownScore = [] { return Match().Players[0]->Score; };
    while (ownScore() < 50) PlayAWord();
    // Keeps the number for the ranking check, because the match can't be read from the board after
    // resigning.
    const int score = ownScore();
    ChooseInMenu({"Resign", "ConfirmResign"});
    WaitUntil([] { return !IsOnBoard(); });

    // The prize is in the inbox.
    Tap("InboxButton");
    WaitUntil([] { return Shows("Entries", "Match of the day"); });
    Tap("CloseToast");  // in a narrow window, it covers the arrow that leads back
    LeavePage("InboxPopupContent");

    // The room offers no second match of the day, and its ranking counts the points of this one.
    Tap("RoomsButton");
    WaitUntilStill();
    Tap("Room-first-words");
    WaitUntil([] { return Shows("Match", "Find an opponent"); });
    Tap("Ranking");
    Tap("ByPoints");
    WaitUntil([&] { return Shows("Rows", Concat("You | ", score)); });
    EXPECT_EQ(TextOf("ByPoints"), "Points");
    WaitUntilStill();
    Tap("Shown/Week");
    // The score was at least 50, so a 0 in the player's row can't be left over from the list shown
    // before.
    WaitUntil([] { return Shows("Rows", "You | 0"); });
    LeavePage("GameRoomLeaderboard");

    Tap("RoomOptions");
    WaitUntilStill();
    Tap("LeaveRoom");
    WaitUntilStill();
    Tap("LeaveRoomConfirmationPopupPopup/Card/container/Content/Leave");
    WaitUntil([] { return Shows("More", "First Words"); });
}

// Covers two cases: the language changes while the lobby is open, and while it is closed. In the
// first the visible list must be replaced, in the second the next opening must show the new rooms.
TEST_F(GameRooms, FollowTheChosenLanguage) {
    Start();
    Tap("RoomsButton");
    AwaitNode("Featured/Room-coffee-table");
    Service<ILexaroProfileService>()->SetPrimaryLanguage(GameLocale::German);
    AwaitNode("Featured/Room-stammtisch");
    // Closes the lobby, so that the change to French happens while no list is visible.
    Service<IPopupsService>()->DestroyAllPopups();
    Service<ILexaroProfileService>()->SetPrimaryLanguage(GameLocale::French);
    Tap("RoomsButton");
    AwaitNode("Featured/Room-cafe-des-mots");
    EXPECT_FALSE(IsShown("Room-stammtisch"));
}

TEST_F(GameRooms, ANewLeaderLearnsWhatLeadersCanDoAfterTheTutorial) {
    // Must come before Start, so that the client begins with the tutorial.
    settings.erase("tutorials-enabled");
    Start();
    // Joins through the service, because the tutorial is still running and the lobby isn't used.
    // The explanation for leaders has to wait until the tutorial's last tap, whereas in the next
    // test it appears right after joining.
    Service<GameRoomsService>()->Join("night-owls", GameRoomRegistrationContext::SEARCH);
    AwaitNode("Floating/Words");
    Tap("Floating");
    AwaitPopup("GameRooms_HowToPlay_Leader");
}

// The player joins the empty room first and therefore leads it. Anna joins later as a plain
// member, on whom the leader's rights are tried out.
TEST_F(GameRooms, ALeaderCanHideMessagesAndRemoveMembers) {
    Start();
    const Visitor ann("Anna Smith");
    Tap("RoomsButton");
    JoinRoom("Room-night-owls");
    AwaitPopup("GameRooms_HowToPlay_Leader");
    Tap("Card/Accept");
    AwaitGreeting();
    // The channel must be ready before Anna writes, because her messages are expected to appear in
    // the open chat by themselves.
    AwaitChannel(owlsChat);

    // The player hides a message of another member.
    ann.Join();
    // The tags must be shown as plain characters. If the chat treated them as markup, the wait
    // below would never find them.
    ann.SendMessage(owlsChat, "Buy <b>my</b> dictionary, it has all the words and then some");
    WaitUntil([] { return Shows("Messages", "<b>my</b>"); });
    Tap("Bar/Message");
    WriteMessage("No adverts, please");
    WaitUntil([&] { return ann.ReadMessages(owlsChat).ends_with("No adverts, please"); });
    WaitUntilStill();  // in a narrow window, the chat is still growing
    Tap("Hide");
    Tap("ConfirmHide");
    WaitUntil([] { return !Shows("Messages", "<b>my</b>"); });
    // For other members the hidden message keeps its place before the answer, but its text is
    // replaced.
    EXPECT_TRUE(ann.ReadMessages(owlsChat).ends_with("hidden | No adverts, please"));

    // A message that its writer hides disappears, too.
    const auto slip = ann.SendMessage(owlsChat, "You are a nuisance");
    WaitUntil([] { return Shows("Messages", "nuisance"); });
    ann.HideMessage(*slip);
    WaitUntil([] { return !Shows("Messages", "nuisance"); });
    // In a narrow window, the chat covers the page, so it has to be closed.
    if (IsShown("Expand")) Tap("Expand");

    // The player makes Anna an admin, and then removes her from the room.
    Tap("Members");
    const std::string row = Concat("Member-", ann.userId);
    WaitUntil([&] { return IsShown(row); });
    Tap("Search");
    Hand::Type("smith");
    Wait(0.3);
    EXPECT_TRUE(IsShown(row))
        << "Anna is found by her last name, although the list shows only its first letter";
    // Deletes the five letters of "smith", so that the list is no longer filtered.
    for (int letter = 0; letter < 5; ++letter) Hand::Press(Key::Backspace);
    Tap(row);
    Tap("PromoteRow");
    Tap("Card/Close");
    // The new role must have reached the list before the row is opened again.
    WaitUntil([&] { return Shows(row, "Admin"); });
    Tap(row);
    Tap("KickRow");
    Tap("GameRooms_KickOutPopupPopup/Card/container/Content/Remove");
    WaitUntil([&] { return !IsShown(row); });
    EXPECT_EQ(ann.Join(), Banned);
    LeavePage("GameRoomMemberList");

    CreateGame(Lexaro::GameMode::MODERN, {12});
    Tap("Invite");
    // The client also does this when a new match appears. The list must remain usable.
    for (int frame = 0; frame < 40; ++frame) {
        ClearSocialPlayerCacheEvent::Raise();
        Frame();
    }
    Tap("Member-12/Ask");

    // A player who is blocked on the profile disappears from the list.
    Tap("Member-12");
    AwaitPopup("ScorePopupContent");
    // The block happens while the player's profile covers the invite list. After going back, the
    // list must still be open and have lost only that row.
    Service<ChatRoomService>()->SetUserBlocked(12, true);
    Wait(1);
    Hand::Press(Key::Back);
    WaitUntil([] { return IsShown("GameRoomInviteListPopup") && !IsShown("Member-12"); });
    LeavePage("GameRoomInviteList");
    WaitUntil([] { return Shows("Facts", "| 7 |"); });  // the number of members
    EXPECT_FALSE(Shows("Messages", "new messages")) << "The player has seen all messages";

    Tap("RoomOptions");
    Tap("NewName");
    // The field already holds the old name and the text is appended, which gives "Night Owls
    // Club".
    Hand::Type(" Club");
    Tap("Accept");
    WaitUntil([] { return Shows("GameRoomMainLobby_PopupPopup", "Night Owls Club"); });
    Tap("RoomOptions");
    Tap("LeaveRoom");
    WaitUntil([] { return Shows("LeaveRoomConfirmationPopupPopup", "you no longer lead it"); });
    Tap("LeaveRoomConfirmationPopupPopup/Card/container/Content/Leave");
    WaitUntil([] { return Shows("More", "Night Owls Club"); });
}

TEST_F(GameRooms, ThePlainGameDoesNotReceiveTheirMessages) {
    Start();
    const Visitor ann("Anna");
    ann.Join();
    Service<GameRoomsService>()->Join("night-owls", GameRoomRegistrationContext::SEARCH);
    AwaitGreeting();
    AwaitChannel(owlsChat);
    // The mode changes while the room's channel is connected, so Anna's next message arrives when
    // the client is no longer in the mode that has game rooms.
    Service<IStreamlineGameModeService>()->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    AwaitPopup("WelcomeModePopup");
    ann.SendMessage(owlsChat, "Anybody here?");
    Wait(1);  // an error in the log would fail the test
}

// Anna joins first and leads the room, which lets her invite the player at the beginning and
// remove the player at the end.
TEST_F(GameRooms, InvitedPlayersCanJoinAndBannedPlayersMustLeave) {
    Start();
    const Visitor ann("Anna");
    ann.Join();
    ann.SendMessage(owlsChat, "Anybody here?");
    ann.Do(Concat("invite/", OwnUserId()));
    Tap("InboxButton");
    WaitUntil([] { return Shows("Invitations", "Invitation: Night Owls"); });
    WaitUntilStill();
    Tap("Invitation/Take");
    WaitUntil([] { return Shows("Messages", "Welcome to Night Owls!"); });
    EXPECT_TRUE(Shows("Messages", "Anybody here?"));
    EXPECT_FALSE(Service<ChatRoomService>()->TryGetChatRoomModel(owlsChat)->PendingMessageModel)
        << "What was written before the player joined isn't new";

    // Anna plays only classic games.
    SetDefaultGameModeRequest preference;
    preference.GameMode = Lexaro::GameMode::CLASSIC;
    // The preference is stored on the server before the challenge, since the client has to offer a
    // classic match because of it.
    ann.Send(HttpMethod::Put, "me/defaultgamemode", Server::Pack(preference));
    Tap("Members");
    Tap(Concat("Member-", ann.userId, "/Challenge"));
    Tap("Button0");  // "Play classic"
    AwaitBoard();
    EXPECT_EQ(Match().GameMode, Lexaro::GameMode::CLASSIC);
    ReturnFromBoardToRoom();

    // All members can be challenged, even a computer player who isn't found by searches.
    Tap("Members");
    Tap("Member-111/Challenge");
    // The challenge may lead to a dialog or straight to the board, so both outcomes are accepted
    // and the button is tapped only if needed.
    WaitUntil([] { return IsShown("Buttons/Play") || IsOnBoard(); });
    if (!IsOnBoard()) Tap("Buttons/Play");
    AwaitBoard();
    EXPECT_EQ(Match().Players[1]->UserId, 111);
    ReturnFromBoardToRoom();

    ann.Do("kick", OwnUserId());
    // Both must be true: the reason is shown, and the page of the room has closed without the
    // player's help.
    WaitUntil([] { return IsShown("ErrorPopupContentPopup") && !IsShown("GameRoomMainLobby_PopupPopup"); });
    WaitUntilStill();
    EXPECT_TRUE(Shows("ErrorPopupContentPopup", "You have been removed"));
}
