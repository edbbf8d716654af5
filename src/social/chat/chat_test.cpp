// Talking beside the board, against the real game server.
#include <gtest/gtest.h>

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

struct Chat : testing::Test, RunningChat {
    Service<ChatRoomService> core;

    static int OwnId() { return Service<ILexaroProfileService>()->Self()->UserId; }
    static InputField& Field() { return *Hand::Find("Bar/Message").Get<InputField>(); }
    void OpenChat(std::string_view button = "Top/Chat") {
        Tap(button);
        Until([] { return Sees("Messages") && !Sees("Area/Waiting"); });
        Wait(0.4);
    }
    void LeaveChat() {
        Tap("LeaveChat");
        Until([] { return !Service<IPopupsService>()->IsPopupOpen(); });
        Wait(0.5);
    }
    // Returns the room of their chat, which the player hasn't opened yet.
    Text EnterMatchAfterHiFrom(const Talker& opponent) {
        const auto game = Create(Lexaro::GameMode::MODERN, {opponent.id});
        AwaitChannel(game->ChatRoomId());
        opponent.Say(game->ChatRoomId(), "Hi!");
        Enter(game->GameId);
        return game->ChatRoomId();
    }
    void MoveServersClock(int hours) {
        const DateTime to = Clock::Instance()->ServerTime().AddHours(hours);
        TellServer("clock=" + to.ToString());
        Service<ILexaroProfileService>()->RefreshInventory();  // any answer tells the time
        Until([&] { return (Clock::Instance()->ServerTime() - to).Duration().TotalMinutes() < 5; });
    }
};

Ref<GameDetailDto> Challenge(const Talker& challenger, int other) {
    LexaroGameCreateRequest request;
    request.GameType = GameType::LEXARO;
    request.SetOpponentUserId(other);
    return challenger.Post<GameDetailDto>("hxgame", request);
}

}

TEST(ChatTexts, MarkupIsTakenOutAndIdsAreTakenApart) {
    const std::pair<const char*, const char*> texts[] = {{"<b>bold</b> <SPRITE=3>", "bold <SPRITE=3>"},
        {" I <3 you ", "I <3 you"}, {"<size=900>", ""}, {"a > b", "a > b"}};
    for (auto [written, sent] : texts) EXPECT_EQ(ChatRoomController::RemoveRichText(written), sent);

    const std::pair<const char*, const char*> ids[] = {{"game-12-34", "game 12-34"},
        {"ChatRoomTemp-3-ab-cd", "ChatRoomTemp ab-cd"}, {"ChatRoomTemp-3", "ChatRoomTemp-3 "},
        {"odd", "odd "}};
    for (auto [id, parts] : ids) {
        const auto found = ChatRoomIdGenerator::GetDomainFromId(id);
        EXPECT_EQ(found.Domain + " " + found.Id, parts);
    }
}

TEST(ChatServer, OnlyMembersAreLetInAndNobodyHearsWhomHeHasSilenced) {
    const Server::Testing::TestServer server;
    const Talker ann(server.Url(), "Anna"), bob(server.Url(), "Bobby"), eve(server.Url(), "Evelyn");
    const Text room = Challenge(ann, bob.id)->ChatRoomId();
    auto count = [&](const Talker& reader) {
        ChatRoomCountRequest request;
        request.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = room;
        return reader.Post<ChatRoomCountResponse>("chatroom/count", request)->Unread[0]->UnreadCount;
    };
    auto mayListen = [&](const Talker& listener) {
        PusherAuthRequest request;
        request.ChannelName = ChatRoomIdGenerator::GetChannelName(room);
        return bool(listener.Post<PusherAuthResponse>("pusher/authenticate", request));
    };
    auto hide = [&](const Talker& who, const ChatMessageDto& message) {
        HideMessageRequest request;
        request.RoomId = room;
        request.TimeStamp = message.TimeStamp;
        return !who.Failure(HttpMethod::Delete, "chatroom/delete", Server::Pack(request));
    };

    const auto first = ann.Say(room, "oh shit");
    EXPECT_FALSE(eve.Say(room, "hi") ||
        eve.Say(ChatRoomIdGenerator::GetVersusChatRoomId({ann.id, eve.id}), "hi") || eve.Say("game-", "hi"));
    EXPECT_FALSE(ann.Say(room, "  ") || ann.Say(room, "a\nb") || ann.Say(room, std::string(501, 'a')));
    EXPECT_EQ(eve.Read(room), "refused");
    EXPECT_EQ(std::tuple(count(ann), count(bob), count(eve)), std::tuple(0, 1, -1));
    EXPECT_TRUE(mayListen(bob) && !mayListen(eve));
    SendQuickReactionRequest unknown;
    unknown.RoomId = room;
    unknown.QuickReaction = "Lock.LexaroScore";
    EXPECT_FALSE(ann.Post<SendQuickReactionResponse>("chatroom/sendQuickReaction", unknown));

    EXPECT_EQ(bob.Read(room), "oh shit");
    PrivacyRequest delicate;
    delicate.HideSensitiveWords = true;
    bob.Failure(HttpMethod::Put, "me/privacy", Server::Pack(delicate));
    EXPECT_TRUE(bob.Read(room).starts_with("oh ") && bob.Read(room) != "oh shit");
    EXPECT_TRUE(!hide(bob, *first) && !hide(eve, *first) && hide(ann, *first));
    EXPECT_EQ(bob.Read(room), "hidden");

    MuteUserRequest mute;
    mute.MutedUserId = ann.id;
    bob.Failure(HttpMethod::Post, "chat/mutelist", Server::Pack(mute));
    EXPECT_TRUE(ann.Say(room, "hello?") && bob.Say(room, "peace"));
    EXPECT_EQ(std::pair(bob.Read(room), count(bob)), std::pair(std::string("peace"), 0));

    BlockListRequest block;
    block.BuddyId = ann.id;
    bob.Failure(HttpMethod::Post, "me/blocklist", Server::Pack(block));
    EXPECT_FALSE(ann.Say(room, "hello!") || Challenge(ann, bob.id));
}

TEST(ChatServer, AComputerPlayerAnswersSeveralLinesOnceAndAfterSomeSeconds) {
    const Server::Testing::TestServer server;
    server.Set("clock=2027-03-10T15:00:00Z");
    const Talker ann(server.Url(), "Anna");
    const Text room = Challenge(ann, 12)->ChatRoomId();
    for (auto* line : {"Hi!", "Are you there?", "Hello?"}) ann.Say(room, line);
    server.Set("clock=2027-03-10T15:00:01Z");
    EXPECT_EQ(ann.Read(room), "Hi! | Are you there? | Hello?");
    server.Set("clock=2027-03-10T15:00:06Z");
    const std::string smile = " | QuickEmote.001";
    EXPECT_EQ(ann.Read(room).size(), std::strlen("Hi! | Are you there? | Hello?") + smile.size());
}

TEST(ChatServer, PeopleTalkOnWhereAComputerPlayerHasBeenTakenOutOfTheGame) {
    const Server::Testing::TestServer server;
    const Talker ann(server.Url(), "Anna"), bob(server.Url(), "Bobby");
    LexaroGameCreateRequest request;
    LexaroGameCreateRequest::OpponentList others;
    for (int id : {bob.id, 11}) others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = id;
    request.SetOpponents(others);
    const Text room = Concat(
        ChatRoomIdGenerator::ChatRoomTempIdPrefix, "-3-", ann.Post<GameDetailDto>("hxgame", request)->GameId);
    SqliteFile(server.Folder() / "server.db").Run("UPDATE seats SET user = 77 WHERE user = 11");
    EXPECT_TRUE(ann.Say(room, "Where is he?"));
    EXPECT_EQ(bob.Read(room), "Where is he?");
}

TEST_F(Chat, TwoPeopleTalkThroughAMatch) {
    Start();
    const Talker ann("Anna");
    const auto game = Create(Lexaro::GameMode::MODERN, {ann.id});
    const Text room = game->ChatRoomId();
    AwaitChannel(room);

    // That nobody has answered his invitation to play live is noted, and no news to him.
    auto invitation = Make<LivePVPOpenSessionRequest>();
    invitation->GameId = *Guid::Parse(game->GameId);
    Service<INetworkRequestService>()->SendNetworkRequest(Api::OpenLiveMatch(invitation), nullptr);
    Wait(1);
    Skip(TimeSpan::FromMinutes(2));
    Until([&] { return core->TryGetChatRoomModel(room)->RealMessagesCount == 1; });
    EXPECT_EQ(core->TryGetChatRoomModel(room)->PendingMessagesToRead, 0);

    // In the lobby: a badge on the card, and a toast that leads into the chat.
    ann.Say(room, "Hi! <size=200>Ready</size> for a game? 😀");
    Until([] { return Shows("ToastCard", "Anna has written to you."); });
    Look("toast");
    EXPECT_TRUE(Sees("Chat/Icon"));
    Tap("ToastCard");
    Until([] { return Shows("Messages", "<size=200>Ready</size>"); });
    EXPECT_TRUE(Shows("Messages", "1 new message"));
    EXPECT_FALSE(Hand::Find("Sender").Get<TouchManager>()->IsActiveAndEnabled())
        << "her face leads nowhere here";
    const auto talk = core->TryGetChatRoomModel(room);
    const auto news = std::ranges::find(talk->Messages, talk->PendingMessageModel);
    EXPECT_TRUE(news + 1 < talk->Messages.end() && news[1]->Message.View().starts_with("Hi!"));
    Wait(0.5);

    // Enter sends, and the next line can be written at once. The same words twice are two messages.
    Write("<b>Sure</b>, and I have the best letters that I have had for a very long time");
    Write("ok");
    Write("ok");
    Write("too fast");
    Look("cooldown");
    EXPECT_TRUE(Sees("Cooldown"));
    EXPECT_TRUE(ann.Read(room).ends_with(
        "| Sure, and I have the best letters that I have had for a very long time | ok | ok"));
    EXPECT_EQ(core->TryGetChatRoomModel(room)->RealMessagesCount, 5);

    // What is written waits through the back key, which leads back at once, and the next visit.
    Hand::Press(Key::Back);
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); });
    Wait(0.5);
    EXPECT_FALSE(Sees("Badge/Pip"));
    ann.Say(room, "Your move, then. Take your time.");
    Until([] { return Shows("SpeechBubble", "Your move") && Sees("Badge/Pip"); });
    Look("bubble");
    EXPECT_EQ(Reads("Top/Chat"), "1");
    Skip(TimeSpan::FromHours(24));
    OpenChat();
    EXPECT_EQ(*Field().text, "too fast");

    TellServer("route=chatroom/sendMessage&faults=400");
    Tap("Send");
    Until([] { return Sees("Unsent"); });
    Tap("Smile");
    Tap("QuickEmote.005");
    Look("reactions");
    Hand::Type("Nice"), Wait(0.5);
    EXPECT_EQ(*Field().text, "Nice") << "whoever types writes";
    EXPECT_TRUE(ann.Read(room).ends_with("Take your time. | QuickEmote.005"));
    EXPECT_TRUE(Shows("Messages", "Today"));
    Skip(TimeSpan::FromHours(24));
    ann.Say(room, "Good morning!");
    Until([] { return Shows("Messages", "Good morning!"); });
    EXPECT_TRUE(Shows("Messages", "Yesterday"));

    Service<ILexaroPlayerService> players;
    players->FavoritePlayer(players->GetPlayer(ann.id), true);
    Await("Member/Avatar/Starred/Star");

    // Switches count when the popup closes.
    Tap("ChatSettings");
    Tap("BlockRow");
    Look("settings");
    Tap("ReportRow");
    Look("report");
    Service<IPopupsService>()->CloseTopmostPopupNoBlackout();
    Until([] { return !Sees("ChatRoomConfirmationPopupContent"); });
    EXPECT_FALSE(core->IsUserBlocked(ann.id));
    Tap("Accept");
    Await("Unblock");
    Look("blocked");
    EXPECT_FALSE(ann.Say(room, "Hello?") || Shows("Messages", "Your move"));
    Tap("Unblock");
    Until([] { return Shows("Messages", "Your move"); });
    EXPECT_FALSE(Sees("Member/Avatar/Starred/Star")) << "whoever was blocked is no friend any more";
    Tap("Mute");
    Until([] { return Shows("Messages", "Muted") && !Shows("Messages", "Your move"); });
    LeaveChat();

    // The result waits for whoever writes, and stands in the chat.
    ASSERT_TRUE(LayWord(0));
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    OpenChat();
    ProcessEventsRequest resignation;
    resignation.Actions.emplace_back(Make<PassTurnAction>())->UserId = ann.id;
    resignation.Actions.emplace_back(Make<ResignAction>())->UserId = OwnId();  // the winner
    for (auto& action : resignation.Actions) action->Id = Guid::New().ToString();
    EXPECT_FALSE(ann.Failure(HttpMethod::Post, "hxgame/" + game->GameId.Str(), Server::Pack(resignation)));
    Wait(5);
    LeaveChat();
    Until([] { return Sees("OpenChat") && Hand::Obstacle("OpenChat").empty(); });
    Look("summary");
    OpenChat("OpenChat");
    Shot("result");
    EXPECT_TRUE(Shows("MatchSummary", "Anna"));

    Quit();
    Start();
    EXPECT_TRUE(core->IsUserMuted(ann.id));
}

TEST_F(Chat, ANoteOpensTheChatOfAMatchThatHasNotBegunOrIsOver) {
    Start();
    const Talker ann("Anna");
    const auto match = Challenge(ann, OwnId());
    const Text room = match->ChatRoomId();
    Until([&] { return core->TryGetChatRoomModel(room) != nullptr; });
    AwaitChannel(room);
    Service<IGameDataService> games;
    for (auto* line : {"Shall we?", "Well played!", "Another one?"}) {
        ann.Say(room, line);
        Until([] { return Shows("ToastCard", "Anna has written to you."); });
        Tap("ToastCard");
        Until([&] { return Shows("Messages", line); });
        ann.Say(room, "And?");
        Until([] { return Shows("Messages", "And?") && Shows("Messages", "2 new messages"); });
        Wait(1);
        EXPECT_FALSE(Sees("ToastCard")) << "he is reading it";
        LeaveChat();
        EXPECT_TRUE(Sees("NewGame"));
        const auto listed = games->GetGameById(match->GameId);
        if (listed && !listed->IsGameOver()) {
            listed->Status = GameStatus::Won;
        } else {
            games->ClearGamesByGameMode(Lexaro::GameMode::MODERN);  // he has seen the result
        }
    }
}

TEST_F(Chat, ANoteLeadsFromOneChatToAnother) {
    Start();
    for (auto* name : {"Anna", "Bobby", "Evelyn"}) {
        const Talker talker(name);
        const Text room = Challenge(talker, OwnId())->ChatRoomId();
        Until([&] { return core->TryGetChatRoomModel(room) != nullptr; });
        AwaitChannel(room);
        talker.Say(room, Concat("I am ", name));
        Until([&] { return Shows("ToastCard", name); });
        Tap("ToastCard");
        Until([&] { return Shows("Messages", Concat("I am ", name)); }, 5);
        Wait(0.5);
        Write("Hello!");
        EXPECT_EQ(talker.Read(room), Concat("I am ", name, " | Hello!"));
        // the next note comes over that
        if (name == std::string_view("Bobby")) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
        }
    }
}

TEST_F(Chat, WhatWasReadStaysReadWhenTheClientStartsAnewOverAnOpenChat) {
    Start();
    const Talker ann("Anna"), bob("Bobby");
    const Text read = Create(Lexaro::GameMode::MODERN, {ann.id})->ChatRoomId();
    const auto game = Create(Lexaro::GameMode::MODERN, {bob.id});
    AwaitChannel(read);
    ann.Say(read, "An old line");
    Until([&] { return core->TryGetChatRoomModel(read)->PendingMessagesToRead == 1; });
    auto markAsRead = [&] {
        core->MarkAsRead(*core->TryGetChatRoomModel(read), Clock::Instance()->ServerTime().AddSeconds(1));
    };
    markAsRead();

    // What is said while nothing is pushed comes afterwards.
    Enter(game->GameId);
    OpenChat();
    for (auto& room : {read, game->ChatRoomId()}) {
        Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(room));
    }
    ann.Say(read, "Hello?");
    bob.Say(game->ChatRoomId(), "Are you there?");
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    Until([&] {
        return Shows("Messages", "Are you there?") &&
            core->TryGetChatRoomModel(read)->PendingMessagesToRead == 1;
    });
    Wait(1);
    bob.Say(game->ChatRoomId(), "There you are");  // pushed again
    Until([] { return Shows("Messages", "There you are"); });

    markAsRead();
    Service<ITeardownService>()->Teardown("test", true);  // and the cache is empty
    Wait(1);
    Until([] { return Service<IStartupService>()->IsComplete(); });
    AwaitChannel(read);
    Wait(1);
    EXPECT_EQ(core->TryGetChatRoomModel(read)->PendingMessagesToRead, 0);
    ann.Say(read, "A new one");
    Until([&] { return core->TryGetChatRoomModel(read)->PendingMessagesToRead == 1; });
}

TEST_F(Chat, WhatFriendsWriteIsNewsThoughTheClockWasAheadAtTheLastVisit) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    MoveServersClock(2);
    OpenChat();
    LeaveChat();
    MoveServersClock(-2);
    Skip(TimeSpan::FromMinutes(1));
    Service<IPusherService>()->Unsubscribe(ChatRoomIdGenerator::GetChannelName(room));
    ann.Say(room, "Are you there?");
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    Until([&] { return core->TryGetChatRoomModel(room)->PendingMessagesToRead == 1; });
}

TEST_F(Chat, WhatWasReadBeforeItsWriterWasBlockedIsNoNewsAfterwards) {
    Start();
    const Talker ann("Anna");
    const Text room = EnterMatchAfterHiFrom(ann);
    OpenChat();
    Until([] { return Shows("Messages", "Hi!"); });
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});  // it is read anew
    Wait(1);
    ann.Say(room, "There?");
    Until([] { return Shows("Messages", "There?"); });
    LeaveChat();
    OpenChat();
    core->SetUserBlocked(ann.id, true);
    Until([] { return !Shows("Messages", "Hi!"); });
    LeaveChat();
    core->SetUserBlocked(ann.id, false);
    Wait(4);
    EXPECT_EQ(core->TryGetChatRoomModel(room)->PendingMessagesToRead, 0);
}

TEST_F(Chat, WhoWasQuickWhileTheClockWasAheadMayWriteAgainAfterTheUsualPause) {
    Start();
    const Talker ann("Anna");
    const auto game = Create(Lexaro::GameMode::MODERN, {ann.id});
    Enter(game->GameId);
    MoveServersClock(2);
    OpenChat();
    for (auto* line : {"One", "Two", "Three"}) Write(line);
    MoveServersClock(-2);
    Skip(TimeSpan::FromSeconds(30));
    for (auto* line : {"Four", "Five"}) Write(line);
    Until([&] { return ann.Read(game->ChatRoomId()) == "One | Two | Three | Four | Five"; });
}

// In a lively room a count would follow the other.
TEST_F(Chat, LinesThatComeAfterACountAreCountedTogether) {
    Start();
    const Talker ann("Anna");
    const Text roomId = Create(Lexaro::GameMode::MODERN, {ann.id})->ChatRoomId();
    AwaitChannel(roomId);
    const auto room = core->TryGetChatRoomModel(roomId);
    Wait(4);
    int answers = 0;
    Connection counting =
        Service<HarbixNetworkRequestFactory>()->OnRequestSuccess.Connect([&] { ++answers; });
    core->MarkAsRead(*room, Clock::Instance()->ServerTime());
    for (int line = 0; line < 8; ++line) {
        ann.Say(roomId, "And another thing");
        Wait(0.6);
    }
    Until([&] { return room->PendingMessagesToRead == 8; });
    EXPECT_LE(answers, 4);

    MoveServersClock(-1);
    Wait(4);
    ann.Say(roomId, "Is it that early?");
    Until([&] { return room->PendingMessagesToRead == 9; });

    // What the server says itself is no news, either here or there.
    Wait(4);
    ChatRoomMessageDomainEvent result;
    result.RoomId = roomId;
    result.Message = Make<ChatMessageDto>();
    result.Message->MessageType = "TOURNAMENT_ROUND", result.Message->Message = R"({"PlayerId": 1})";
    result.Message->TimeStamp = Clock::Instance()->ServerTime();
    DomainEvents::Raise(result);
    Until(
        [&] { return room->Messages.back()->MessageViewTemplate == MessageViewTemplate::TOURNAMENT_ROUND; });
    EXPECT_EQ(room->PendingMessagesToRead, 9);
}

TEST_F(Chat, AnOldOneStaysReadAfterManyOthers) {
    Start();
    auto read = [&](const Text& id) {
        ChatRoomModel room(id, {}, {});
        room.Messages = {Make<ChatRoomMessageModel>(
            "", MessageViewTemplate::TEXT_OPPONENT, 12, "Hi!", Clock::Instance()->ServerTime())};
        core->MarkAsRead(room);
        return room.LastReadDateTime;
    };
    Skip(TimeSpan::FromDays(1));
    const DateTime date = read("the oldest");
    for (int others = 0; others < 300; ++others) read(Concat("another ", others));
    EXPECT_EQ(core->GetOrCreateChatRoomModel("the oldest", {}, {EMessageChannelSubscriptionMethod::Manual})
                  ->LastReadDateTime,
        date);

    MoveServersClock(100);
    read("with a clock ahead");
    MoveServersClock(-100);
    for (int others = 0; others < 300; ++others) read(Concat("one more ", others));
    EXPECT_LE(core->GetOrCreateChatRoomModel("a new one", {}, {EMessageChannelSubscriptionMethod::Manual})
                  ->LastReadDateTime,
        Clock::Instance()->ServerTime());

    MoveServersClock(100);
    for (int others = 0; others < 301; ++others) read(Concat("with a clock ahead ", others));
    MoveServersClock(-100);
    EXPECT_LE(core->GetOrCreateChatRoomModel("a newer one", {}, {EMessageChannelSubscriptionMethod::Manual})
                  ->LastReadDateTime,
        Clock::Instance()->ServerTime());
}

TEST_F(Chat, ALongHistoryComesPageByPageAndReactionsAreAnswered) {
    settings["chatroom-page-size"] = "16";
    Start();
    const Talker ann("Anna");
    const auto game = Create(Lexaro::GameMode::MODERN, {ann.id, 12});
    const Text roomId = game->ChatRoomId();
    Enter(game->GameId);
    AwaitChannel(roomId);
    for (int i = 1; i <= 66; ++i) ann.Say(roomId, Concat("Line ", i));  // and the computer player smiles once
    const auto room = core->TryGetChatRoomModel(roomId);
    Until([&] { return room->RealMessagesCount == 67; });
    Until([] { return Reads("Top/Chat") == "5+"; });

    OpenChat();
    Shot("group");
    EXPECT_TRUE(Shows("Messages", "Line 66") && Sees("ToUnread") && !Sees("ToNewest"));
    // who says so much in a row is named once, above
    EXPECT_EQ(Reads("Messages").find("Anna"), std::string::npos);
    Until([] { return Hand::Drag("Messages", {0, -200}), Sees("NoMore"); });
    Look("oldest");
    std::string order;
    for (auto& line : room->Messages) {
        if (line->MessageViewTemplate == MessageViewTemplate::TEXT_OPPONENT) {
            order += line->Message.Str().substr(4);
        }
    }
    std::string expected;
    for (int i = 1; i <= 66; ++i) expected += Concat(' ', i);
    EXPECT_EQ(order, expected);

    // Who reads old lines is not torn away by a new one.
    ann.Say(roomId, "The newest");
    Until([] { return Sees("ToNewest/Pip"); });
    EXPECT_FALSE(Shows("Messages", "The newest"));
    Tap("ToNewest");
    Until([] { return Shows("Messages", "The newest") && !Sees("ToNewest"); });
    LeaveChat();

    // The board's own panel.
    Skip(TimeSpan::FromMinutes(1));
    int closed = 0;
    Service<IChatRoomLexaroService>()->ToggleQuickReactions(
        *Hand::Find("Header").Parent(), [&] { ++closed; });
    Look("panel");
    Tap("QuickPhrase.001");
    EXPECT_EQ(closed, 1);
    Until([] { return Shows("SpeechBubble/Line/Speech", "Hello!"); });
}
