// Tests of live matches, in which both players are at the board at the same time. The opponent is a person or
// a resident: a computer player who behaves like a person.
#include <gtest/gtest.h>

#include <future>

#include "modes/api/records/live_pvp.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/testing.h"
#include "social/api/records/chat_json.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/players.h"
#include "social/api/records/reactions.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;

namespace {

struct LiveMatches : testing::Test {
    static constexpr int Resident = 44;
    TestServer server;
    Client ann{server};
    Client ben{server};
    int annId = 0, benId = 0;
    DateTime now{2027, 3, 10, 15, 0, 0, 0, DateTimeKind::Utc};

    void SetUp() override {
        Pass(0);
        server.Set("seed=7");
        annId = ann.Register("Anna")->Id;
        benId = ben.Register("Benno")->Id;
    }
    // Lets time go by. A negative number sets the clock back.
    void Pass(double seconds) {
        now = now.AddSeconds(seconds);
        server.Set("clock=" + now.Format("yyyy-MM-ddTHH:mm:ssZ"));
    }
    // `last` is the id of the game before, if this one is a rematch.
    Ref<GameDetailDto> Begin(const Client& client, int opponentId, const Text& last = {}) {
        LexaroGameCreateRequest request;
        request.GameMode = ::Lexaro::GameMode::MODERN;
        request.GameIdToRematch = last;
        request.SetOpponentUserId(opponentId);
        return client.Post<GameDetailDto>("hxgame", request);
    }
    // `userId` is the player who acts, or the winner if the action ends the game.
    template <class Action>
    static Ref<GameDetailDto> Do(const Client& client, const Text& gameId, int userId) {
        ProcessEventsRequest turn;
        turn.Actions.emplace_back(Make<Action>())->UserId = userId;
        return client.Post<GameDetailDto>(Concat("hxgame/", gameId), turn);
    }
    // Invites the opponent to play live, or accepts the opponent's invitation.
    static Ref<LivePVPOpenSessionResponse> Open(const Client& client, const Text& gameId) {
        LivePVPOpenSessionRequest request;
        request.GameId = *Guid::Parse(gameId);
        return client.Post<LivePVPOpenSessionResponse>("livepvp", request);
    }
    static Ref<LivePVPStateResponse> State(const Client& client) {
        return client.Post<LivePVPStateResponse>("livepvp/state", LivePVPStateRequest());
    }
};

}

TEST_F(LiveMatches, PlayersCanInviteJoinAndLeave) {
    auto game = Begin(ann, benId);
    Listener hearAnn(ann, annId);
    Listener hearBen(ben, benId);

    auto opened = Open(ann, game->GameId);
    EXPECT_EQ(opened->Status, LivePVPSessionStatus::Open);
    EXPECT_EQ((opened->ExpirationTime - now).TotalSeconds(), 30);
    EXPECT_EQ(hearBen.Await<LivePVPInviteReceivedEvent>()->Invite->SessionId, opened->SessionId);
    EXPECT_EQ(State(ben)->Invites.size(), 1u);
    EXPECT_TRUE(State(ben)->OpenSessions.empty());

    EXPECT_EQ(Open(ben, game->GameId)->Status, LivePVPSessionStatus::AlreadyOpen);
    EXPECT_TRUE(hearAnn.Await<LivePVPInviteAnswerEvent>()->IsAccepted);
    // Ben has already joined, so he can't decline any more.
    LivePVPInviteAnswerRequest again;
    again.GameId = *Guid::Parse(game->GameId);
    ben.Failure(HttpMethod::Post, "livepvp/answer", Pack(again));
    EXPECT_EQ(State(ben)->OpenSessions, std::vector{opened->SessionId});

    // Evelyn can't end a match of other players.
    LivePVPLeaveSessionRequest leave;
    leave.SessionId = opened->SessionId;
    Client eve(server);
    eve.Register("Evelyn");
    eve.Failure(HttpMethod::Post, "livepvp/leave", Pack(leave));
    EXPECT_EQ(State(ann)->OpenSessions.size(), 1u);

    ben.Failure(HttpMethod::Post, "livepvp/leave", Pack(leave));
    EXPECT_EQ(hearAnn.Await<LivePVPSessionClosedEvent>()->SessionId, opened->SessionId);
    EXPECT_TRUE(State(ann)->OpenSessions.empty());

    // The next invitation expires.
    Open(ann, game->GameId);
    Pass(31);
    EXPECT_TRUE(State(ben)->Invites.empty());
}

TEST_F(LiveMatches, TheChatShowsDeclinedAndMissedInvitations) {
    const Text id = Begin(ann, benId)->GameId;
    LivePVPInviteAnswerRequest no;
    no.GameId = *Guid::Parse(id);
    Open(ann, id);
    ben.Failure(HttpMethod::Post, "livepvp/answer", Pack(no));

    // The second invitation expires. Ben's last request was less than 35 seconds ago, so he still counts as
    // present.
    Open(ann, id);
    Pass(32);
    EXPECT_TRUE(State(ben)->Invites.empty());
    LivePVPInviteAnswerRequest late = no;
    late.IsAccepted = true;
    EXPECT_TRUE(ben.Failure(HttpMethod::Post, "livepvp/answer", Pack(late)));

    ReadMessagesRequest read;
    read.RoomId = ben.Get<GameDetailDto>("hxgame/" + id.Str())->ChatRoomId();
    const auto lines = ben.Post<ReadMessagesResponse>("chatroom/readMessages", read)->ChatMessages;
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(FromJson<LivePVPEventChatMessage>(lines[0]->Message)->Type, LivePVPEventChatType::DECLINED);
    const auto missed = FromJson<LivePVPEventChatMessage>(lines[1]->Message);
    EXPECT_EQ(missed->Type, LivePVPEventChatType::NO_RESPONSES);
    EXPECT_EQ(missed->InformedBy, annId);
}

// All these players look to the inviter as if they were offline.
TEST_F(LiveMatches, AnInviterCannotTellWhoHidesOrBlocks) {
    const Text id = Begin(ann, benId)->GameId;
    for (auto how : {"hides", "wants none", "blocks"}) {
        PrivacyRequest privacy;
        if (how == std::string_view("hides")) privacy.OnlineStatus = OnlineStatus::Offline;
        privacy.RestrictLivePvpGames = how == std::string_view("wants none");
        ben.Failure(HttpMethod::Put, "me/privacy", Pack(privacy));
        BlockListRequest block;
        block.BuddyId = annId;
        if (how == std::string_view("blocks")) ben.Failure(HttpMethod::Post, "me/blocklist", Pack(block));

        LivePVPOpenSessionRequest claimed;
        claimed.GameId = *Guid::Parse(id);
        claimed.RematchGameId = Guid::New();
        ASSERT_TRUE(ann.Post<LivePVPOpenSessionResponse>("livepvp", claimed)) << how;
        EXPECT_TRUE(State(ben)->Invites.empty()) << how;
        Pass(32);
        State(ben);
        ReadMessagesRequest read;
        read.RoomId = ann.Get<GameDetailDto>("hxgame/" + id.Str())->ChatRoomId();
        const auto lines = ann.Post<ReadMessagesResponse>("chatroom/readMessages", read)->ChatMessages;
        ASSERT_FALSE(lines.empty()) << how;
        EXPECT_EQ(FromJson<LivePVPEventChatMessage>(lines.back()->Message)->Type,
            LivePVPEventChatType::PENDING_INVITE)
            << how;
    }
}

TEST_F(LiveMatches, AnInvitationEndsWhenOnePlayerBlocksTheOther) {
    const Text id = Begin(ann, benId)->GameId;
    LivePVPInviteAnswerRequest yes;
    yes.GameId = *Guid::Parse(id);
    yes.IsAccepted = true;
    for (auto [client, other] : {std::pair{&ann, benId}, {&ben, annId}}) {
        Open(ann, id);
        BlockListRequest block;
        block.BuddyId = other;
        client->Failure(HttpMethod::Post, "me/blocklist", Pack(block));
        EXPECT_TRUE(ben.Failure(HttpMethod::Post, "livepvp/answer", Pack(yes))) << other;
        EXPECT_EQ(Open(ben, id)->Status, LivePVPSessionStatus::Open) << other;
        EXPECT_TRUE(State(ann)->Invites.empty()) << other;
        client->Failure(HttpMethod::Delete, Concat("me/blocklist/", other));
        Pass(31);
    }
}

TEST_F(LiveMatches, AMatchClosesWhenAPlayerStopsResponding) {
    const Text id = Begin(ann, benId)->GameId;
    Open(ann, id);
    Open(ben, id);
    // Whether the match is still open after so many seconds. Ann's client sends requests all the time, and
    // Ben's only if he is there.
    auto staysOpen = [&](int seconds, bool isBenThere) {
        for (; seconds > 0 && !State(ann)->OpenSessions.empty(); seconds -= 5) {
            Pass(5);
            if (isBenThere) State(ben);
        }
        return !State(ann)->OpenSessions.empty();
    };
    EXPECT_TRUE(staysOpen(100, /*isBenThere=*/true));
    EXPECT_FALSE(staysOpen(60, /*isBenThere=*/false));
}

TEST_F(LiveMatches, AResidentPlaysOnAfterARestartAndAClockChange) {
    auto game = Begin(ann, Resident);
    const Text id = game->GameId;
    if (game->CurrentPlayerId == annId) game = Do<PassTurnAction>(ann, id, annId);
    ASSERT_EQ(game->CurrentPlayerId, Resident);

    Pass(-86400);
    EXPECT_EQ(ann.Get<GameDetailDto>("hxgame/" + id.Str())->CurrentPlayerId, Resident);
    server.Restart();
    Pass(90);

    game = ann.Get<GameDetailDto>("hxgame/" + id.Str());
    EXPECT_EQ(game->CurrentPlayerId, annId);
    EXPECT_GT(game->Player(Resident)->Score, 0);
    // Clients offer everything with residents that they offer with people.
    EXPECT_EQ(game->Player(Resident)->PlayerType, PlayerType::Human);
}

TEST_F(LiveMatches, AResidentJoinsTheBoardAndShowsEachTile) {
    auto game = Begin(ann, Resident);
    const Text id = game->GameId;
    Listener hear(ann, annId);

    // Ann's client asks whether the resident is at the board.
    PeerDataRequest question;
    question.TargetPlayers = {Resident};
    question.Channel = LivePVPChannels::Session;
    question.RequiresFeedback = true;
    auto ready = Make<ValueContextMessageDto>();
    ready->Value = "READY";
    ready->Context = id;
    question.Message = ready;
    ann.Failure(HttpMethod::Post, "player/peer-data-update", Pack(question));
    Pass(2);
    EXPECT_EQ(hear.Await<PeerDataUpdaterEvent>()->Message.As<ValueContextMessageDto>()->Value, "READY");

    auto opened = Open(ann, id);
    Pass(6);
    EXPECT_EQ(State(ann)->OpenSessions, std::vector{opened->SessionId});
    ASSERT_TRUE(hear.Await<LivePVPInviteAnswerEvent>()->IsAccepted);
    if (game->CurrentPlayerId == annId) Do<PassTurnAction>(ann, id, annId);

    // The resident lays one tile after the other, and highlights the word at the end.
    for (int seconds = 0; seconds < 30; ++seconds) {
        Pass(1);
        State(ann);
    }
    size_t shown = 0;
    for (;;) {
        auto tiles = hear.Await<PeerDataUpdaterEvent>()->Message.As<LivePVPTilesDto>();
        if (!tiles) continue;
        ++shown;
        EXPECT_EQ(tiles->TilesIndexes.size(), shown);
        if (!tiles->HighlightIndexes.empty()) break;
    }
    EXPECT_EQ(ann.Get<GameDetailDto>("hxgame/" + id.Str())->CurrentPlayerId, annId);
}

TEST_F(LiveMatches, TwoRematchRequestsLeadToTheSameGame) {
    auto game = Begin(ann, benId);
    ASSERT_TRUE(Do<ResignAction>(ann, game->GameId, benId)->IsGameOver());
    Listener hear(ben, benId);

    auto next = Begin(ann, benId, game->GameId);
    EXPECT_NE(next->GameId, game->GameId);
    const auto finished = ben.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_EQ(GetParcelOrFail<GameHeaderDataParcel>(finished->Data)->NextGameId, next->GameId);
    EXPECT_EQ(Begin(ben, annId, game->GameId)->GameId, next->GameId);
}

TEST_F(LiveMatches, PlayersWhoSearchAtTheSameTimeAreMatched) {
    LivePVPMatchMeRequest wish;
    wish.Locale = GameLocale::English_US;
    auto first =
        std::async(std::launch::async, [&] { return ann.Post<GameDetailDto>("livepvp/match-me", wish); });
    Ref<GameDetailDto> second = ben.Post<GameDetailDto>("livepvp/match-me", wish);
    EXPECT_EQ(first.get()->GameId, second->GameId);
}
