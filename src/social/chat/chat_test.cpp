// Tests of chats between players, with the real game server.
#include <gtest/gtest.h>

#include "app/games/start/answer_game.h"
#include "engine/input_field.h"
#include "engine/node.h"
#include "framework/binders/touch_manager.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/live_routes.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/players.h"
#include "social/chat/chat_room_controller.h"
#include "social/chat/testing.h"

using namespace Lexaro;
using Kindrel::HttpMethod;

namespace {

// Tests in this fixture play through the running client, while the ChatServer tests only post
// requests to a TestServer of their own. Each test calls Start() itself, so it can change the
// settings first, as ALongHistoryIsLoadedPageByPage does.
struct Chat : testing::Test, RunningChat {
    Service<ChatRoomService> chatRooms;

    static int OwnId() { return Service<ILexaroProfileService>()->Self()->UserId; }
    static InputField& MessageField() { return *Hand::Find("Bar/Message").Get<InputField>(); }
    // `button` is the node that opens the chat. In a running match that is the default, and in the
    // summary after a match it is "OpenChat".
    void OpenChat(std::string_view button = "Top/Chat") {
        Tap(button);
        // Both conditions are needed: the list can be there while the client still waits for its
        // messages.
        WaitUntil([] { return IsShown("Messages") && !IsShown("Area/Waiting"); });
        Wait(0.4);
    }
    void LeaveChat() {
        Tap("LeaveChat");
        AwaitNoPopup();
        Wait(0.5);
    }
    // The client must know the room already, because TryGetChatRoomModel() returns null for other
    // rooms. Matches that another player has begun take a moment to arrive, so tests wait for
    // those rooms first.
    int UnreadCount(const Text& roomId) const {
        return chatRooms->TryGetChatRoomModel(roomId)->PendingMessagesToRead;
    }
    // Creates a match in whose chat the opponent writes "Hi!", and enters it. Returns the id of the chat
    // room, which the player hasn't opened yet.
    Text EnterMatchAfterHiFrom(const Talker& opponent) {
        const auto game = CreateGame(Lexaro::GameMode::MODERN, {opponent.userId});
        // The opponent writes only after the client has its channel, so that "Hi!" arrives as a
        // push message and isn't missed.
        AwaitChannel(game->ChatRoomId());
        opponent.SendMessage(game->ChatRoomId(), "Hi!");
        // This opens the board and not the chat, so "Hi!" stays unread until the test calls
        // OpenChat().
        EnterGame(game->GameId);
        return game->ChatRoomId();
    }
    // Negative hours set the clock back. The new time is reckoned from the client's idea of the
    // server's time, so moving by 2 and then by -2 ends about where it began.
    void MoveServersClock(int hours) {
        const DateTime newTime = Clock::Instance()->ServerTime().AddHours(hours);
        ControlServer("clock=" + newTime.ToString());
        // The client learns the new time from the next answer.
        Service<ILexaroProfileService>()->RefreshInventory();
        // The clock runs on while the answer is under way, so the times never match exactly.
        // Duration() drops the sign, which makes the check work in both directions. Five minutes
        // are far less than the smallest move of one hour, so the old time can't pass for the new
        // one.
        WaitUntil([&] { return (Clock::Instance()->ServerTime() - newTime).Duration().TotalMinutes() < 5; });
    }
};

// Begins a match. Returns null if the server refuses it.
Ref<GameDetailDto> Challenge(const Talker& challenger, int opponentId) {
    LexaroGameCreateRequest request;
    request.GameType = GameType::LEXARO;
    request.SetOpponentUserId(opponentId);
    return challenger.Post<GameDetailDto>("hxgame", request);
}

}

TEST(ChatTexts, MarkupIsRemovedAndRoomIdsAreParsed) {
    // Each pair has the text as written and as sent. Only real tags are cut out: "<3" and "<y and
    // y>" stay, since they merely look similar. <SPRITE=3> has the form of a tag but stays too.
    // Spaces at both ends are dropped, and a text made of nothing but tags becomes empty.
    const std::pair<const char*, const char*> texts[] = {
        {"<b>bold</b> <SPRITE=3>", "bold <SPRITE=3>"},
        {" I <3 you ", "I <3 you"},
        {"<size=900>", ""},
        {"a > b", "a > b"},
        {"I <3 you >:)", "I <3 you >:)"},
        {"x <y and y> z", "x <y and y> z"},
        {"</b><#ff0000><font=\"Lato\" size=40>red", "red"},
    };
    for (auto [written, sent] : texts) EXPECT_EQ(ChatRoomController::RemoveRichText(written), sent);

    // The expected text is the domain, a space and the id. For ChatRoomTemp, the number after the
    // prefix is skipped, and the rest is the id with its hyphens: "ChatRoomTemp-3-ab-cd" gives
    // "ab-cd". If a part is lacking, the whole text becomes the domain and the id is empty, hence
    // the space at the end.
    const std::pair<const char*, const char*> ids[] = {
        {"game-12-34", "game 12-34"},
        {"ChatRoomTemp-3-ab-cd", "ChatRoomTemp ab-cd"},
        {"ChatRoomTemp-3", "ChatRoomTemp-3 "},
        {"odd", "odd "},
    };
    for (auto [id, parts] : ids) {
        const auto parsed = ChatRoomIdGenerator::GetDomainFromId(id);
        EXPECT_EQ(parsed.Domain + " " + parsed.Id, parts);
    }
}

// The steps build on each other: Ann's first message is counted, read, hidden and finally left
// out, so their order matters. Blocking comes last because it ends all contact between Ann and
// Bobby.
TEST(ChatServer, OnlyMembersCanChatAndMutedPlayersAreHidden) {
    const Server::Testing::TestServer server;
    const Talker ann(server.Url(), "Anna");
    const Talker bob(server.Url(), "Bobby");
    const Talker eve(server.Url(), "Evelyn");
    const Text room = Challenge(ann, bob.userId)->ChatRoomId();
    auto unreadCount = [&](const Talker& reader) {
        ChatRoomCountRequest request;
        request.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = room;
        // Only one room was asked for, so its count is the first one.
        return reader.Post<ChatRoomCountResponse>("chatroom/count", request)->Unread[0]->UnreadCount;
    };
    // Whoever may listen to the room's push channel gets its messages without asking for them, so
    // the server has to check membership here as well as when messages are read.
    auto mayReceiveMessages = [&](const Talker& listener) {
        PusherAuthRequest request;
        request.ChannelName = ChatRoomIdGenerator::GetChannelName(room);
        return bool(listener.Post<PusherAuthResponse>("pusher/authenticate", request));
    };
    // Returns whether the server hides the message.
    auto tryToHide = [&](const Talker& who, const ChatMessageDto& message) {
        // A message has no id in this request. The server finds it by its room and its time stamp,
        // which is why the test keeps the answer to Ann's first message.
        HideMessageRequest request;
        request.RoomId = room;
        request.TimeStamp = message.TimeStamp;
        return !who.Failure(HttpMethod::Delete, "chatroom/delete", Server::Pack(request));
    };

    const auto first = ann.SendMessage(room, "oh shit");

    // Evelyn doesn't play in this match, and has none with Ann.
    EXPECT_FALSE(eve.SendMessage(room, "hi"));
    // The id of such a room follows from the ids of two players, so anybody can put it together.
    // Knowing it must not be enough to write there.
    EXPECT_FALSE(eve.SendMessage(ChatRoomIdGenerator::GetVersusChatRoomId({ann.userId, eve.userId}), "hi"));
    // This id has a domain but names no match.
    EXPECT_FALSE(eve.SendMessage("game-", "hi"));
    // Ann is a member, so these three are refused for their text: it is blank, has a line break,
    // or is too long with 501 characters.
    EXPECT_FALSE(ann.SendMessage(room, "  "));
    EXPECT_FALSE(ann.SendMessage(room, "a\nb"));
    EXPECT_FALSE(ann.SendMessage(room, std::string(501, 'a')));
    EXPECT_EQ(eve.ReadMessages(room), "refused");
    // A player's own messages don't count as unread, so "oh shit" counts for Bobby but not for
    // Ann.
    EXPECT_EQ(unreadCount(ann), 0);
    EXPECT_EQ(unreadCount(bob), 1);
    // For an outsider the request as a whole succeeds, and -1 stands in place of the count. Code
    // that adds up counts must not take it for a number of messages.
    EXPECT_EQ(unreadCount(eve), -1);
    EXPECT_TRUE(mayReceiveMessages(bob));
    EXPECT_FALSE(mayReceiveMessages(eve));
    SendQuickReactionRequest unknown;
    unknown.RoomId = room;
    unknown.QuickReaction = "Lock.LexaroScore";
    // Ann may write in this room, so it is the reaction that the server refuses, not the player.
    EXPECT_FALSE(ann.Post<SendQuickReactionResponse>("chatroom/sendQuickReaction", unknown));

    // Bobby sees no rude words if he doesn't want to.
    EXPECT_EQ(bob.ReadMessages(room), "oh shit");
    PrivacyRequest privacy;
    privacy.HideSensitiveWords = true;
    bob.Send(HttpMethod::Put, "me/privacy", Server::Pack(privacy));
    // Only the beginning is compared, so the test doesn't depend on what replaces the rude word.
    // The next check makes sure that it was replaced at all.
    EXPECT_TRUE(bob.ReadMessages(room).starts_with("oh "));
    EXPECT_NE(bob.ReadMessages(room), "oh shit");

    // Only Ann can delete her message.
    EXPECT_FALSE(tryToHide(bob, *first));
    // The refused attempts come before Ann's, while there is still a visible message to hide.
    EXPECT_FALSE(tryToHide(eve, *first));
    EXPECT_TRUE(tryToHide(ann, *first));
    // A hidden message keeps its line in the history, and only its text is gone.
    EXPECT_EQ(bob.ReadMessages(room), "hidden");

    MuteUserRequest mute;
    mute.MutedUserId = ann.userId;
    bob.Send(HttpMethod::Post, "chat/mutelist", Server::Pack(mute));
    // Ann's message is accepted although Bobby has muted her, so she can't tell from the answer
    // that she is muted.
    EXPECT_TRUE(ann.SendMessage(room, "hello?"));
    EXPECT_TRUE(bob.SendMessage(room, "peace"));
    // Muting also works backwards: Ann's hidden line from before is left out as well as "hello?",
    // and only Bobby's own line remains.
    EXPECT_EQ(bob.ReadMessages(room), "peace");
    EXPECT_EQ(unreadCount(bob), 0);

    BlockListRequest block;
    block.BuddyId = ann.userId;
    bob.Send(HttpMethod::Post, "me/blocklist", Server::Pack(block));
    // Blocking goes further than muting. The server now refuses both Ann's messages and a new
    // match with the same call that succeeded at the beginning.
    EXPECT_FALSE(ann.SendMessage(room, "hello!"));
    EXPECT_FALSE(Challenge(ann, bob.userId));
}

TEST(ChatServer, AComputerPlayerAnswersOnceAfterSomeSeconds) {
    const Server::Testing::TestServer server;
    // The test sets the clock itself, so the delay of the answer can be checked to the second
    // without waiting: nothing after 1 second, an answer after 6.
    server.Set("clock=2027-03-10T15:00:00Z");
    const Talker ann(server.Url(), "Anna");
    const int computerPlayer = 12;
    const Text room = Challenge(ann, computerPlayer)->ChatRoomId();
    for (auto* line : {"Hi!", "Are you there?", "Hello?"}) ann.SendMessage(room, line);

    server.Set("clock=2027-03-10T15:00:01Z");
    EXPECT_EQ(ann.ReadMessages(room), "Hi! | Are you there? | Hello?");

    server.Set("clock=2027-03-10T15:00:06Z");
    const std::string goodLuck = " | QuickPhrase.002";
    // Three messages get one answer, not three.
    EXPECT_EQ(ann.ReadMessages(room), "Hi! | Are you there? | Hello?" + goodLuck);

    const Text otherRoom = Challenge(ann, computerPlayer + 1)->ChatRoomId();
    ann.SendMessage(otherRoom, "My wife died in spring.");
    server.Set("clock=2027-03-10T15:00:12Z");
    // This message is 6 seconds old, too, the age at which the first room had its answer. Such a
    // line gets none, as a cheerful stock phrase would be out of place.
    EXPECT_EQ(ann.ReadMessages(otherRoom), "My wife died in spring.");
}

TEST(ChatServer, ChatsWorkAfterAComputerPlayerWasRemoved) {
    const Server::Testing::TestServer server;
    const Talker ann(server.Url(), "Anna");
    const Talker bob(server.Url(), "Bobby");
    LexaroGameCreateRequest request;
    LexaroGameCreateRequest::OpponentList others;
    // One opponent is a person and the other, 11, is a computer player. Bobby is needed to show
    // that the message still reaches somebody.
    for (int id : {bob.userId, 11}) {
        others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = id;
    }
    request.SetOpponents(others);
    const auto game = ann.Post<GameDetailDto>("hxgame", request);
    const Text room = Concat(ChatRoomIdGenerator::ChatRoomTempIdPrefix, "-3-", game->GameId);

    // There is no computer player with the id 77.
    SqliteFile(server.Folder() / "server.db").Run("UPDATE seats SET user = 77 WHERE user = 11");
    // One seat now belongs to a user who doesn't exist. Looking for a computer player who might
    // answer must not make the server refuse Ann's message.
    EXPECT_TRUE(ann.SendMessage(room, "Where is he?"));
    EXPECT_EQ(bob.ReadMessages(room), "Where is he?");
}

TEST_F(Chat, TheLobbyAnnouncesOnlyWhatPlayersHaveWritten) {
    Start();
    const Talker ann("Anna");
    const auto game = CreateGame(Lexaro::GameMode::MODERN, {ann.userId});
    const Text room = game->ChatRoomId();
    AwaitChannel(room);

    // Nobody answers the player's invitation to play live. The chat has a note of that, which isn't unread.
    auto invitation = Make<LivePVPOpenSessionRequest>();
    invitation->GameId = *Guid::Parse(game->GameId);
    Service<INetworkRequestService>()->SendNetworkRequest(Api::OpenLiveMatch(invitation), nullptr);
    Wait(1);
    Skip(TimeSpan::FromMinutes(2));
    const auto chat = chatRooms->TryGetChatRoomModel(room);
    // The note is a real message of the room, so RealMessagesCount rises to 1. The unread count
    // has to stay at 0, since no player wrote it.
    WaitUntil([&] { return chat->RealMessagesCount == 1; });
    EXPECT_EQ(UnreadCount(room), 0);

    // A message brings a badge on the card of the match, and a toast that leads to the chat.
    ann.SendMessage(room, "Hi! <size=200>Ready</size> for a game? 😀");
    WaitUntil([] { return Shows("ToastCard", "Anna has written to you."); });
    WaitUntilStill();
    EXPECT_TRUE(IsShown("Chat/Icon"));
    Tap("ToastCard");
    // Anna's message goes straight to the server and skips RemoveRichText(). The client therefore
    // has to show foreign tags as plain text. Otherwise, a player could write in huge letters on
    // somebody else's screen.
    WaitUntil([] { return Shows("Messages", "<size=200>Ready</size>"); });
    // The room has two messages by now, but the note about the invitation isn't counted.
    EXPECT_TRUE(Shows("Messages", "1 new message"));
    EXPECT_FALSE(Hand::Find("Sender").Get<TouchManager>()->IsActiveAndEnabled())
        << "In this chat, Anna's picture can't be clicked";
    // The line "1 new message" stands above Anna's message.
    const auto heading = std::ranges::find(chat->Messages, chat->PendingMessageModel);
    EXPECT_TRUE(heading + 1 < chat->Messages.end() && heading[1]->Message.View().starts_with("Hi!"));
}

TEST_F(Chat, MessagesKeepTheirOrderAndAnUnsentTextWaitsInTheField) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    OpenChat();

    // The Enter key sends the text, and the player can write on at once. The same words can be sent twice.
    // The server is busy at first, but still gets the messages in their order.
    ControlServer("route=chatroom/sendMessage&faults=429");
    // This message meets the busy server and has to be sent again. The ones after it must wait for
    // that, or they would overtake it.
    WriteMessage("<b>Sure</b>, and I have the best letters that I have had for a very long time");
    WriteMessage("ok");
    WriteMessage("ok");
    // Three messages in quick succession start the cooldown. This fourth one isn't sent, and its
    // text stays in the field.
    WriteMessage("too fast");
    WaitUntilStill();
    EXPECT_TRUE(IsShown("Cooldown"));
    WaitUntil([&] {
        return ann.ReadMessages(room) ==
            "Hi! | Sure, and I have the best letters that I have had for a very long time | ok | ok";
    });
    // "Hi!" and the three messages that were sent. "too fast" isn't a message yet.
    EXPECT_EQ(chatRooms->TryGetChatRoomModel(room)->RealMessagesCount, 4);

    // The back key leaves the chat at once. The text that wasn't sent is kept for the next visit.
    Hand::Press(Key::Back);
    AwaitNoPopup();
    Wait(0.5);
    // All messages were read in the open chat, so the badge may only come back with the next one.
    EXPECT_FALSE(IsShown("Badge/Pip"));
    ann.SendMessage(room, "Your move, then. Take your time.");
    WaitUntil([] { return Shows("SpeechBubble", "Your move") && IsShown("Badge/Pip"); });
    WaitUntilStill();
    EXPECT_EQ(TextOf("Top/Chat"), "1");
    Skip(TimeSpan::FromHours(24));
    OpenChat();
    // The text is still there a day later, when the cooldown is long over, and wasn't sent by
    // itself in the meantime.
    EXPECT_EQ(*MessageField().text, "too fast");
}

TEST_F(Chat, AMessageThatCannotBeSentKeepsItsPlaceAndStopsNothing) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    OpenChat();
    // The answer 400 is final, unlike the 429 in the test before: the client marks the message as
    // unsent instead of trying again.
    ControlServer("route=chatroom/sendMessage&faults=400");
    Hand::Type("Hello!");
    Tap("Send");
    WaitUntil([] { return IsShown("Unsent"); });

    // The player can still send quick reactions and go on writing.
    Tap("Smile");
    Tap("QuickEmote.005");
    WaitUntilStill();
    Hand::Type("Nice");
    Wait(0.5);
    EXPECT_EQ(*MessageField().text, "Nice") << "The keyboard writes although the quick reactions are open";
    // "Hello!" never reached the server, so it exists only in the client.
    EXPECT_EQ(ann.ReadMessages(room), "Hi! | QuickEmote.005");

    // When Anna is unblocked, the client loads the messages again.
    chatRooms->SetUserBlocked(ann.userId, true);
    WaitUntil([] { return !Shows("Messages", "Hi!"); });
    chatRooms->SetUserBlocked(ann.userId, false);
    WaitUntil([] { return Shows("Messages", "Hi!"); });
    const auto& messages = chatRooms->TryGetChatRoomModel(room)->Messages;
    // The messages were just loaded again, and the server can't return one that it never had. The
    // client must have kept the unsent line and put it back in its old place, right before the
    // reaction that was sent after it.
    const auto unsent = std::ranges::find(messages, true, [](auto& line) { return line->IsUnsent; });
    ASSERT_NE(unsent, messages.end());
    EXPECT_EQ(unsent[1]->Message, "QuickEmote.005");
}

TEST_F(Chat, EachDayHasAHeadingAndAnswersStandBelowWhatTheyAnswer) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    // "Hi!" is now a day old, so "Hello!" is the first message of its day and gets a heading.
    Skip(TimeSpan::FromHours(24));
    OpenChat();
    WriteMessage("Hello!");
    WaitUntilStill();
    EXPECT_TRUE(Shows("Messages", "Today"));

    Skip(TimeSpan::FromHours(24));
    Hand::Type("Nice");
    ann.SendMessage(room, "Good morning!");
    // The player answers before the message is shown.
    const auto chat = chatRooms->TryGetChatRoomModel(room);
    // A new message waits in a batch before it is shown. At this moment the client has "Good
    // morning!", but the list doesn't show it yet.
    WaitUntil([&] { return Service<ChatRoomLexaroService>()->FirstDateInBatch(*chat).has_value(); });
    Hand::Press(Key::Enter);
    WaitUntil([] { return Shows("Messages", "Good morning!") && Shows("Messages", "Nice"); });
    // Adding the player's line at once would put it above the message that it answers, so the
    // batch has to go into the list first.
    EXPECT_EQ(chat->Messages.back()->Message, "Nice");
    // Since the second skip, "Hello!" belongs to yesterday, and the heading that said "Today" has
    // to change with it.
    EXPECT_TRUE(Shows("Messages", "Yesterday") && Shows("Messages", "Today"));
}

TEST_F(Chat, ItsSettingsBlockAndMuteTheOtherPlayer) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    OpenChat();
    Service<ILexaroPlayerService> players;
    // Anna becomes a friend only so that the test can see later that blocking her ends this.
    players->FavoritePlayer(players->GetPlayer(ann.userId), true);
    AwaitNode("Member/Avatar/Starred/Star");

    // The switches in the chat's settings take effect when the popup closes.
    Tap("ChatSettings");
    Tap("BlockRow");
    WaitUntilStill();
    Tap("ReportRow");
    WaitUntilStill();
    Service<IPopupsService>()->CloseTopmostPopupNoBlackout();
    WaitUntil([] { return !IsShown("ChatRoomConfirmationPopupContent"); });
    // The switch for blocking was tapped before the report, but the settings are still open, so
    // nothing has changed yet.
    EXPECT_FALSE(chatRooms->IsUserBlocked(ann.userId));
    Tap("Accept");
    AwaitNode("Unblock");
    WaitUntilStill();
    // The server knows of the block as well, since it refuses Anna's message, which doesn't pass
    // through this client.
    EXPECT_FALSE(ann.SendMessage(room, "Hello?"));
    EXPECT_FALSE(Shows("Messages", "Hi!"));
    Tap("Unblock");
    WaitUntil([] { return Shows("Messages", "Hi!"); });
    EXPECT_FALSE(IsShown("Member/Avatar/Starred/Star")) << "Blocking Anna has also ended the friendship";

    Tap("Mute");
    WaitUntil([] { return Shows("Messages", "Muted") && !Shows("Messages", "Hi!"); });
    LeaveChat();
    // The client starts anew, so the mute can't come from the memory of the first run.
    Quit();
    Start();
    EXPECT_TRUE(chatRooms->IsUserMuted(ann.userId));
}

TEST_F(Chat, TheSummaryOfAMatchWaitsUntilThePlayerLeavesTheChat) {
    Start();
    const Talker ann("Anna");
    DeclineGame(CreateGame(Lexaro::GameMode::MODERN, {ann.userId}), nullptr);  // calls it off
    const auto game = CreateGame(Lexaro::GameMode::MODERN, {ann.userId});
    EnterGame(game->GameId);
    ASSERT_TRUE(LayWord(0));
    Tap("Play");
    // Anna's actions begin with passing her turn, so it has to be her turn first.
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);

    OpenChat();
    ProcessEventsRequest resignation;
    resignation.Actions.emplace_back(Make<PassTurnAction>())->UserId = ann.userId;
    resignation.Actions.emplace_back(Make<ResignAction>())->UserId = OwnId();  // the winner
    // Each action gets an id of its own.
    for (auto& action : resignation.Actions) action->Id = Guid::New().ToString();
    EXPECT_FALSE(ann.Failure(HttpMethod::Post, "hxgame/" + game->GameId.Str(), Server::Pack(resignation)));
    // The end of the match reaches the client during these seconds, while the chat is open. The
    // summary has to hold back until the player has left.
    Wait(5);
    LeaveChat();
    // Being shown isn't enough, because something may still cover the button. Obstacle() has to be
    // empty before it can be tapped.
    WaitUntil([] { return IsShown("OpenChat") && Hand::Obstacle("OpenChat").empty(); });
    WaitUntilStill();

    // The chat shows the result, too.
    OpenChat("OpenChat");
    EXPECT_TRUE(Shows("MatchSummary", "Anna"));
    EXPECT_FALSE(Shows("Messages", "Game over")) << "Both matches were canceled";
}

TEST_F(Chat, AToastOpensTheChatBeforeAndAfterAMatch) {
    Start();
    const Talker ann("Anna");
    const auto match = Challenge(ann, OwnId());
    const Text room = match->ChatRoomId();
    // Anna began this match, so the client has to hear of it from the server before it has a room.
    WaitUntil([&] { return chatRooms->TryGetChatRoomModel(room) != nullptr; });
    AwaitChannel(room);
    Service<IGameDataService> games;
    // Each round meets the match in another state: it is running in the first, over in the second,
    // and no longer in the player's list in the third. The toast must lead to the chat in all
    // three.
    for (auto* line : {"Shall we?", "Well played!", "Another one?"}) {
        ann.SendMessage(room, line);
        WaitUntil([] { return Shows("ToastCard", "Anna has written to you."); });
        Tap("ToastCard");
        WaitUntil([&] { return Shows("Messages", line); });

        ann.SendMessage(room, "And?");
        // The second message arrives while the chat is open and joins the first one under the same
        // heading, which now counts both.
        WaitUntil([] { return Shows("Messages", "And?") && Shows("Messages", "2 new messages"); });
        // A toast would need a moment to appear, so checking at once would prove nothing.
        Wait(1);
        EXPECT_FALSE(IsShown("ToastCard")) << "The player is reading this chat already";
        LeaveChat();
        EXPECT_TRUE(IsShown("NewGame"));

        // The match ends after the first round, and leaves the player's list after the second one.
        const auto listed = games->GetGameById(match->GameId);
        if (listed && !listed->IsGameOver()) {
            // The match ends only in the client's copy. The server still regards it as running and
            // goes on taking messages.
            listed->Status = GameStatus::Won;
        } else {
            games->ClearGamesByGameMode(Lexaro::GameMode::MODERN);
        }
    }
}

TEST_F(Chat, AToastLeadsFromOneChatToAnother) {
    Start();
    // The toasts arrive in three places: Anna's in the lobby, Bobby's in Anna's open chat, and
    // Evelyn's while the inbox lies over Bobby's chat.
    for (auto* name : {"Anna", "Bobby", "Evelyn"}) {
        const Talker talker(name);
        const Text room = Challenge(talker, OwnId())->ChatRoomId();
        WaitUntil([&] { return chatRooms->TryGetChatRoomModel(room) != nullptr; });
        AwaitChannel(room);
        talker.SendMessage(room, Concat("I am ", name));

        WaitUntil([&] { return Shows("ToastCard", name); });
        Tap("ToastCard");
        WaitUntil([&] { return Shows("Messages", Concat("I am ", name)); }, 5);
        Wait(0.5);
        WriteMessage("Hello!");
        // Each room has just its own two lines, so "Hello!" went to the chat that the toast opened
        // and not to the one before.
        EXPECT_EQ(talker.ReadMessages(room), Concat("I am ", name, " | Hello!"));
        // The next toast comes while the inbox covers the chat.
        if (name == std::string_view("Bobby")) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
        }
    }
}

TEST_F(Chat, MessagesStayReadAfterARestartWithAnOpenChat) {
    Start();
    const Talker ann("Anna");
    const Talker bob("Bobby");
    const Text annsRoom = CreateGame(Lexaro::GameMode::MODERN, {ann.userId})->ChatRoomId();
    const auto game = CreateGame(Lexaro::GameMode::MODERN, {bob.userId});
    const Text bobsRoom = game->ChatRoomId();
    AwaitChannel(annsRoom);
    ann.SendMessage(annsRoom, "An old line");
    WaitUntil([&] { return UnreadCount(annsRoom) == 1; });
    auto markAsRead = [&] {
        const auto chat = chatRooms->TryGetChatRoomModel(annsRoom);
        // The extra second makes sure that a message written just now lies before the date, too.
        chatRooms->MarkAsRead(*chat, Clock::Instance()->ServerTime().AddSeconds(1));
    };
    markAsRead();

    // Messages that were written while the client got no push messages are loaded afterwards.
    EnterGame(game->GameId);
    OpenChat();
    for (auto& room : {annsRoom, bobsRoom}) {
        // Without their channels, both rooms miss the next messages, as after a lost connection.
        // One room is open and the other isn't, so the client has to load messages for one and a
        // count for the other.
        Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(room));
    }
    ann.SendMessage(annsRoom, "Hello?");
    bob.SendMessage(bobsRoom, "Are you there?");
    ControlServer("route=pusher&faults=429");  // the channels come back late
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    // Only "Hello?" is unread in Anna's room. A count of 2 would mean that the client had
    // forgotten that "An old line" was read.
    WaitUntil([&] { return Shows("Messages", "Are you there?") && UnreadCount(annsRoom) == 1; });
    bob.SendMessage(bobsRoom, "There you are");  // comes as a push message again
    WaitUntil([] { return Shows("Messages", "There you are"); });

    // The open chat loads them even if the server refuses its channel.
    Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(bobsRoom));
    bob.SendMessage(bobsRoom, "Still there?");
    ControlServer("route=pusher&faults=400,400");
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    WaitUntil([] { return Shows("Messages", "Still there?"); });
    // Clears the faults, so that the channels work again after the restart.
    ControlServer("faults=");

    // The client starts again, with an empty cache.
    markAsRead();
    Service<ITeardownService>()->Teardown("test", /*clearDiskCache=*/true);
    // Gives the teardown time to begin. Otherwise, IsComplete() could still speak of the first
    // start.
    Wait(1);
    WaitUntil([] { return Service<IStartupService>()->IsComplete(); });
    AwaitChannel(annsRoom);
    Wait(1);
    // The date of the last reading must outlive the emptied cache. Without it, both of Anna's old
    // lines would count as unread again.
    EXPECT_EQ(UnreadCount(annsRoom), 0);
    ann.SendMessage(annsRoom, "A new one");
    WaitUntil([&] { return UnreadCount(annsRoom) == 1; });
}

TEST_F(Chat, NewMessagesCountAsUnreadAfterTheClockWasAhead) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    MoveServersClock(2);
    // The chat is read while the clock is two hours ahead, so the date of this reading lies in the
    // future once the clock is set back.
    OpenChat();
    LeaveChat();
    MoveServersClock(-2);
    Skip(TimeSpan::FromMinutes(1));

    // Without the channel, the count has to come from the server, which compares the messages with
    // the date of the last reading. If the client sent the date from the future, the new message
    // would seem older than that and count as read.
    Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(room));
    ann.SendMessage(room, "Are you there?");
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    WaitUntil([&] { return UnreadCount(room) == 1; });
}

TEST_F(Chat, MessagesStayReadAfterTheirAuthorIsUnblocked) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    OpenChat();
    WaitUntil([] { return Shows("Messages", "Hi!"); });
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});  // makes the client load the messages again
    Wait(1);
    ann.SendMessage(room, "There?");
    WaitUntil([] { return Shows("Messages", "There?"); });
    LeaveChat();

    OpenChat();
    chatRooms->SetUserBlocked(ann.userId, true);
    WaitUntil([] { return !Shows("Messages", "Hi!"); });
    // The player leaves a chat that shows none of Anna's messages. This must not replace the date
    // of the last reading with an earlier one or none.
    LeaveChat();

    chatRooms->SetUserBlocked(ann.userId, false);
    // The client asks for the counts with a delay, so a wrong count needs some time to show up.
    Wait(4);
    // It would be 2, for "Hi!" and "There?", if the date had been lost.
    EXPECT_EQ(UnreadCount(room), 0);
}

TEST_F(Chat, AClockThatWasAheadDoesNotProlongTheCooldown) {
    Start();
    const Talker ann("Anna");
    const auto game = CreateGame(Lexaro::GameMode::MODERN, {ann.userId});
    EnterGame(game->GameId);
    MoveServersClock(2);
    OpenChat();
    // Three messages start the cooldown while the clock is two hours ahead.
    for (auto* line : {"One", "Two", "Three"}) WriteMessage(line);

    MoveServersClock(-2);
    // Half a minute is enough for the cooldown to end. Measured from times that lie two hours
    // ahead, it would go on for two hours more, and "Four" would stay in the field.
    Skip(TimeSpan::FromSeconds(30));
    for (auto* line : {"Four", "Five"}) WriteMessage(line);
    WaitUntil([&] { return ann.ReadMessages(game->ChatRoomId()) == "One | Two | Three | Four | Five"; });
}

// Otherwise, the client would ask for the number of unread messages after each line in a lively room.
TEST_F(Chat, UnreadMessagesAreCountedInFewRequests) {
    Start();
    const Talker ann("Anna");
    const Text roomId = CreateGame(Lexaro::GameMode::MODERN, {ann.userId})->ChatRoomId();
    AwaitChannel(roomId);
    const auto room = chatRooms->TryGetChatRoomModel(roomId);
    // Lets the requests that follow the start and the new match finish, so that they aren't
    // counted.
    Wait(4);
    int requestCount = 0;
    Connection counting =
        Service<HarbixNetworkRequestFactory>()->OnRequestSuccess.Connect([&] { ++requestCount; });

    chatRooms->MarkAsRead(*room, Clock::Instance()->ServerTime());
    // The eight messages come over almost five seconds. One request for each would make 8, so the
    // limit of 4 shows that several messages share a request.
    for (int line = 0; line < 8; ++line) {
        ann.SendMessage(roomId, "And another thing");
        Wait(0.6);
    }
    WaitUntil([&] { return room->PendingMessagesToRead == 8; });
    EXPECT_LE(requestCount, 4);

    // It also works after the clock was set back.
    MoveServersClock(-1);
    Wait(4);
    ann.SendMessage(roomId, "Is it that early?");
    // The pause between two requests is measured by _lastCountTime, which follows the device's
    // time. By the server's time, the last request would now lie an hour ahead, and the next one
    // would be put off until then.
    WaitUntil([&] { return room->PendingMessagesToRead == 9; });

    // Messages from the server itself don't count as unread.
    Wait(4);
    ChatRoomMessageDomainEvent result;
    result.RoomId = roomId;
    result.Message = Make<ChatMessageDto>();
    result.Message->MessageType = "TOURNAMENT_ROUND";
    result.Message->Message = R"({"PlayerId": 1})";
    result.Message->TimeStamp = Clock::Instance()->ServerTime();
    DomainEvents::Raise(result);
    // The count is checked only after the line is in the list, since before that it would be 9 in
    // any case.
    WaitUntil(
        [&] { return room->Messages.back()->MessageViewTemplate == MessageViewTemplate::TOURNAMENT_ROUND; });
    EXPECT_EQ(room->PendingMessagesToRead, 9);
}

// The client knows when the player has read each of the last 300 rooms. All others share one date.
TEST_F(Chat, AnOldChatStaysReadAfterManyOthers) {
    Start();
    // Reads a message in the room. Returns when that was.
    auto readRoom = [&](const Text& id) {
        // The service doesn't know this model. MarkAsRead() still saves the date under the room's
        // id, so hundreds of rooms can be read without matches or channels.
        ChatRoomModel room(id, {}, {});
        room.Messages = {Make<ChatRoomMessageModel>(
            "", MessageViewTemplate::TEXT_OPPONENT, 12, "Hi!", Clock::Instance()->ServerTime())};
        chatRooms->MarkAsRead(room);
        return room.LastReadDateTime;
    };
    auto lastReadOf = [&](const Text& id) {
        return chatRooms->GetOrCreateChatRoomModel(id, {}, {EMessageChannelSubscriptionMethod::Manual})
            ->LastReadDateTime;
    };
    Skip(TimeSpan::FromDays(1));
    const DateTime date = readRoom("the oldest");
    // With these, 301 rooms have been read, one more than the client remembers. "the oldest" loses
    // its own entry, and its date becomes the common one, which is why exactly that date comes
    // back.
    for (int others = 0; others < 300; ++others) readRoom(Concat("another ", others));
    EXPECT_EQ(lastReadOf("the oldest"), date);

    // Dates that were saved while the clock was ahead don't become the common date.
    MoveServersClock(100);
    readRoom("with a clock ahead");
    MoveServersClock(-100);
    // These push out the room that was read with the clock ahead. If its date became the common
    // one, messages in all forgotten rooms would count as read for the next 100 hours.
    for (int others = 0; others < 300; ++others) readRoom(Concat("one more ", others));
    EXPECT_LE(lastReadOf("a new one"), Clock::Instance()->ServerTime());

    MoveServersClock(100);
    // Here the 301st room pushes out the first while the clock is still ahead, so that date isn't
    // in the future yet when it is dropped. The common date still has to be right after the clock
    // is set back.
    for (int others = 0; others < 301; ++others) readRoom(Concat("with a clock ahead ", others));
    MoveServersClock(-100);
    EXPECT_LE(lastReadOf("a newer one"), Clock::Instance()->ServerTime());
}

TEST_F(Chat, ALongHistoryIsLoadedPageByPage) {
    // Has to be set before Start(). With 16 messages on a page, the 67 of this chat need five
    // pages.
    settings["chatroom-page-size"] = "16";
    Start();
    const Talker ann("Anna");
    const auto game = CreateGame(Lexaro::GameMode::MODERN, {ann.userId, 12});
    const Text roomId = game->ChatRoomId();
    EnterGame(game->GameId);
    AwaitChannel(roomId);
    // The computer player answers all these messages with a single quick reaction.
    for (int i = 1; i <= 66; ++i) ann.SendMessage(roomId, Concat("Line ", i));
    const auto room = chatRooms->TryGetChatRoomModel(roomId);
    // 66 lines and the one reaction of the computer player.
    WaitUntil([&] { return room->RealMessagesCount == 67; });
    WaitUntil([] { return TextOf("Top/Chat") == "5+"; });

    OpenChat();
    // The chat opens at the newest message although the unread ones begin further up, so there is
    // a way to them but none to the end.
    EXPECT_TRUE(Shows("Messages", "Line 66") && IsShown("ToUnread") && !IsShown("ToNewest"));
    // The first of several messages in a row has the name of its author. Here, that one is further up.
    EXPECT_EQ(TextOf("Messages").find("Anna"), std::string::npos);

    // The player scrolls up to the oldest message.
    WaitUntil([] {
        // WaitUntil() repeats this, so the list is dragged again until the first page has been
        // loaded.
        Hand::Drag("Messages", {0, -200});
        return IsShown("NoMore");
    });
    std::string order;
    for (auto& line : room->Messages) {
        // Leaves out the headings and the quick reaction, which stand between the lines.
        if (line->MessageViewTemplate == MessageViewTemplate::TEXT_OPPONENT) {
            order += line->Message.Str().substr(4);
        }
    }
    std::string expected;
    for (int i = 1; i <= 66; ++i) expected += Concat(' ', i);
    EXPECT_EQ(order, expected);

    // While the player reads old messages, a new one doesn't scroll the list.
    ann.SendMessage(roomId, "The newest");
    WaitUntil([] { return IsShown("ToNewest/Pip"); });
    EXPECT_FALSE(Shows("Messages", "The newest"));
    Tap("ToNewest");
    WaitUntil([] { return Shows("Messages", "The newest") && !IsShown("ToNewest"); });
    LeaveChat();

    // On the board, the quick reactions can be opened without the chat.
    Skip(TimeSpan::FromMinutes(1));
    int closedCount = 0;
    Service<IChatRoomLexaroService>()->ToggleQuickReactions(
        *Hand::Find("Header").Parent(), [&] { ++closedCount; });
    Tap("QuickPhrase.001");
    // The callback has run by the time the tap returns, and only once, so the owner of the panel
    // can rely on it to clean up.
    EXPECT_EQ(closedCount, 1);
    WaitUntil([] { return Shows("SpeechBubble/Line/Speech", "Hello!"); });
}
