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

// Each test gets a fresh server and two registered players. `now` holds the date last sent to the
// server, so tests can compute expected times from it. Several requests are made only to show that
// a player is still there, so adding or removing one can change a result.
struct LiveMatches : testing::Test {
    static constexpr int Resident = 44;
    TestServer server;
    // The clients are declared after the server because members are built in this order and
    // destroyed in reverse. They need the server for their whole life.
    Client ann{server};
    Client ben{server};
    int annId = 0, benId = 0;
    DateTime now{2027, 3, 10, 15, 0, 0, 0, DateTimeKind::Utc};

    void SetUp() override {
        // A step of zero sends the starting date as it is. This comes first so that both players
        // register under the test's clock.
        PassTime(0);
        server.Set("seed=7");
        annId = ann.Register("Anna")->Id;
        benId = ben.Register("Benno")->Id;
    }
    // A negative number sets the clock back.
    void PassTime(double seconds) {
        // The server gets the new date itself, not the step. The format has whole seconds, so a
        // fraction stays in `now` without being sent.
        now = now.AddSeconds(seconds);
        server.Set("clock=" + now.Format("yyyy-MM-ddTHH:mm:ssZ"));
    }

    // `lastGameId` is given if this match is a rematch.
    static Ref<GameDetailDto> BeginMatch(const Client& client, int opponentId, const Text& lastGameId = {}) {
        LexaroGameCreateRequest request;
        request.GameMode = ::Lexaro::GameMode::MODERN;
        request.GameIdToRematch = lastGameId;
        request.SetOpponentUserId(opponentId);
        return client.Post<GameDetailDto>("hxgame", request);
    }
    static Ref<GameDetailDto> ReadMatch(const Client& client, const Text& gameId) {
        return client.Get<GameDetailDto>("hxgame/" + gameId.Str());
    }
    // `userId` is the player who acts, or the winner if the action ends the match.
    template <class Action>
    static Ref<GameDetailDto> PostAction(const Client& client, const Text& gameId, int userId) {
        ProcessEventsRequest turn;
        turn.Actions.emplace_back(Make<Action>())->UserId = userId;
        return client.Post<GameDetailDto>(Concat("hxgame/", gameId), turn);
    }

    // Invites the opponent to play live, or accepts the opponent's invitation.
    static Ref<LivePVPOpenSessionResponse> PlayLive(const Client& client, const Text& gameId) {
        LivePVPOpenSessionRequest request;
        // The parsed id is used unchecked, so it must be a valid GUID. The tests pass on ids that
        // the server has returned.
        request.GameId = *Guid::Parse(gameId);
        return client.Post<LivePVPOpenSessionResponse>("livepvp", request);
    }
    // Returns whether the server takes the answer.
    static bool TryToAnswerInvitation(const Client& client, const Text& gameId, bool isAccepted) {
        LivePVPInviteAnswerRequest answer;
        answer.GameId = *Guid::Parse(gameId);
        answer.IsAccepted = isAccepted;
        // `Failure` returns null when the request succeeds, so null means that the answer was
        // taken.
        return client.Failure(HttpMethod::Post, "livepvp/answer", Pack(answer)) == nullptr;
    }
    // This is also a sign of life: the request shows the server that the player's client is
    // running. Some tests call it for that alone and drop the result.
    static Ref<LivePVPStateResponse> LiveStateOf(const Client& client) {
        return client.Post<LivePVPStateResponse>("livepvp/state", LivePVPStateRequest());
    }
    // Each line of the chat is parsed as a live match event, so this suits only games in which
    // nobody has written anything. The oldest event comes first.
    static std::vector<Ref<LivePVPEventChatMessage>> ReadInvitationsInChat(
        const Client& client, const Text& gameId) {
        ReadMessagesRequest request;
        request.RoomId = ReadMatch(client, gameId)->ChatRoomId();
        std::vector<Ref<LivePVPEventChatMessage>> invitations;
        const auto chat = client.Post<ReadMessagesResponse>("chatroom/readMessages", request);
        for (auto& line : chat->ChatMessages) {
            invitations.push_back(FromJson<LivePVPEventChatMessage>(line->Message));
        }
        return invitations;
    }
};

}

TEST_F(LiveMatches, PlayersCanInviteJoinAndLeave) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    // Both listeners exist before the first invitation, so no event that they wait for can be sent
    // ahead of them.
    Listener annsListener(ann, annId);
    Listener bensListener(ben, benId);

    auto session = PlayLive(ann, gameId);
    EXPECT_EQ(session->Status, LivePVPSessionStatus::Open);
    EXPECT_EQ((session->ExpirationTime - now).TotalSeconds(), 30);
    EXPECT_EQ(bensListener.AwaitEvent<LivePVPInviteReceivedEvent>()->Invite->SessionId, session->SessionId);
    // An invited player has an invitation but no open session. The session appears in Ben's list
    // only after he accepts.
    EXPECT_EQ(LiveStateOf(ben)->Invites.size(), 1u);
    EXPECT_TRUE(LiveStateOf(ben)->OpenSessions.empty());

    // Ben sends the same request as Ann did. Since her invitation is waiting, it counts as
    // acceptance, and the status is `AlreadyOpen` instead of `Open`.
    EXPECT_EQ(PlayLive(ben, gameId)->Status, LivePVPSessionStatus::AlreadyOpen);
    EXPECT_TRUE(annsListener.AwaitEvent<LivePVPInviteAnswerEvent>()->IsAccepted);
    // Ben has already joined, so he can't decline any more.
    TryToAnswerInvitation(ben, gameId, /*isAccepted=*/false);
    // The result of the late refusal isn't checked. What matters is that the session is still in
    // Ben's list.
    EXPECT_EQ(LiveStateOf(ben)->OpenSessions, std::vector{session->SessionId});

    // Evelyn can't end a match of other players.
    LivePVPLeaveSessionRequest leave;
    leave.SessionId = session->SessionId;
    const Player eve(server, "Evelyn");
    eve.Send(HttpMethod::Post, "livepvp/leave", Pack(leave));
    // Evelyn knows the right session id, so only her not being a player of this match can stop
    // her.
    EXPECT_EQ(LiveStateOf(ann)->OpenSessions.size(), 1u);

    ben.Send(HttpMethod::Post, "livepvp/leave", Pack(leave));
    EXPECT_EQ(annsListener.AwaitEvent<LivePVPSessionClosedEvent>()->SessionId, session->SessionId);
    EXPECT_TRUE(LiveStateOf(ann)->OpenSessions.empty());

    // The next invitation expires.
    PlayLive(ann, gameId);
    // An invitation lasts 30 seconds, so 31 are just enough.
    PassTime(31);
    EXPECT_TRUE(LiveStateOf(ben)->Invites.empty());
}

TEST_F(LiveMatches, TheChatShowsDeclinedAndMissedInvitations) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    PlayLive(ann, gameId);
    TryToAnswerInvitation(ben, gameId, /*isAccepted=*/false);

    // The second invitation expires. Ben's last request was less than 35 seconds ago, so he still counts as
    // present.
    PlayLive(ann, gameId);
    // The step must lie between two limits: above 30 seconds, so that the invitation expires, and
    // below 35, so that Ben still counts as present.
    PassTime(32);
    EXPECT_TRUE(LiveStateOf(ben)->Invites.empty());
    EXPECT_FALSE(TryToAnswerInvitation(ben, gameId, /*isAccepted=*/true));

    const auto invitations = ReadInvitationsInChat(ben, gameId);
    ASSERT_EQ(invitations.size(), 2u);
    EXPECT_EQ(invitations[0]->Type, LivePVPEventChatType::DECLINED);
    // `NO_RESPONSES` is for an invited player who was there but didn't answer. One who seems to be
    // away gets `PENDING_INVITE`, as the next test shows.
    EXPECT_EQ(invitations[1]->Type, LivePVPEventChatType::NO_RESPONSES);
    EXPECT_EQ(invitations[1]->InformedBy, annId);
}

// All these players look to the inviter as if they were offline.
TEST_F(LiveMatches, AnInviterCannotTellWhoHidesOrBlocks) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    PrivacyRequest hidden, withoutLiveMatches;
    hidden.OnlineStatus = OnlineStatus::Offline;
    withoutLiveMatches.RestrictLivePvpGames = true;
    // The block comes last because nothing in the loop lifts it. A case after it would run with
    // Ben still blocking Ann.
    const struct {
        const char* what;
        PrivacyRequest privacy;
        bool blocksAnn = false;
    } cases[] = {
        {"hides", hidden}, {"wants no live matches", withoutLiveMatches}, {"blocks", PrivacyRequest(), true}};
    for (auto& [what, privacy, blocksAnn] : cases) {
        SCOPED_TRACE(what);
        ben.Send(HttpMethod::Put, "me/privacy", Pack(privacy));
        BlockListRequest block;
        block.BuddyId = annId;
        if (blocksAnn) ben.Send(HttpMethod::Post, "me/blocklist", Pack(block));

        // Ann's client claims that this is a rematch.
        LivePVPOpenSessionRequest invitation;
        invitation.GameId = *Guid::Parse(gameId);
        // The id is new and belongs to no game. Claiming a rematch must not get an invitation
        // through to Ben.
        invitation.RematchGameId = Guid::New();
        // Ann gets a normal response although Ben never sees the invitation. An error here would
        // give him away.
        ASSERT_TRUE(ann.Post<LivePVPOpenSessionResponse>("livepvp", invitation));
        EXPECT_TRUE(LiveStateOf(ben)->Invites.empty());
        PassTime(32);
        LiveStateOf(ben);  // Ben's client is running
        const auto invitations = ReadInvitationsInChat(ann, gameId);
        ASSERT_FALSE(invitations.empty());
        // Ben made a request 32 seconds before and another just now, so by his requests he is
        // present. The chat must still not say `NO_RESPONSES`, which would tell Ann that he was
        // there. The cases share one game, so the newest line belongs to this case.
        EXPECT_EQ(invitations.back()->Type, LivePVPEventChatType::PENDING_INVITE);
    }
}

TEST_F(LiveMatches, AnInvitationEndsWhenOnePlayerBlocksTheOther) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    // Ann invites in both rounds. In the first she blocks Ben, and in the second Ben blocks her.
    // `other` is the blocked player, and its id in a failure message tells which round failed.
    for (auto [client, other] : {std::pair{&ann, benId}, {&ben, annId}}) {
        PlayLive(ann, gameId);
        BlockListRequest block;
        block.BuddyId = other;
        client->Send(HttpMethod::Post, "me/blocklist", Pack(block));
        EXPECT_FALSE(TryToAnswerInvitation(ben, gameId, /*isAccepted=*/true)) << other;
        // `Open` shows that Ben has started an invitation of his own. `AlreadyOpen` would mean
        // that he had joined Ann's, which the block should have ended.
        EXPECT_EQ(PlayLive(ben, gameId)->Status, LivePVPSessionStatus::Open) << other;
        EXPECT_TRUE(LiveStateOf(ann)->Invites.empty()) << other;
        client->Send(HttpMethod::Delete, Concat("me/blocklist/", other));
        // Ben's own invitation must expire before the next round. Otherwise Ann's next request
        // would accept it instead of inviting him.
        PassTime(31);
    }
}

TEST_F(LiveMatches, AMatchClosesWhenAPlayerStopsResponding) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    PlayLive(ann, gameId);
    PlayLive(ben, gameId);
    // Lets time pass. Ann's client sends requests all the time, and Ben's only if he is there. Returns
    // whether the match is still open then.
    auto staysOpen = [&](int seconds, bool isBenThere) {
        // The condition does two jobs: it stops the loop once the match has closed, and its
        // request keeps Ann present. Steps of 5 seconds are far below the 35 after which a player
        // counts as absent.
        for (; seconds > 0 && !LiveStateOf(ann)->OpenSessions.empty(); seconds -= 5) {
            PassTime(5);
            if (isBenThere) LiveStateOf(ben);
        }
        // When `seconds` reaches 0, the loop ends without asking again, so the state after the
        // last step is read here.
        return !LiveStateOf(ann)->OpenSessions.empty();
    };
    // 100 seconds are much longer than the 30 of an invitation, so this also shows that its expiry
    // doesn't end a match that has been joined.
    EXPECT_TRUE(staysOpen(100, /*isBenThere=*/true));
    EXPECT_FALSE(staysOpen(60, /*isBenThere=*/false));
}

TEST_F(LiveMatches, AResidentPlaysOnAfterARestartAndAClockChange) {
    auto game = BeginMatch(ann, Resident);
    const Text gameId = game->GameId;
    // Either player may have the first turn. If it is Ann, she passes, so that the resident is to
    // move in both cases.
    if (game->CurrentPlayerId == annId) game = PostAction<PassTurnAction>(ann, gameId, annId);
    ASSERT_EQ(game->CurrentPlayerId, Resident);

    // The clock goes back by a day. The 90 seconds below are counted from there, so the resident
    // must move although the date is still earlier than at the start of the game.
    PassTime(-86400);
    EXPECT_EQ(ReadMatch(ann, gameId)->CurrentPlayerId, Resident);
    server.Restart();
    PassTime(90);

    game = ReadMatch(ann, gameId);
    EXPECT_EQ(game->CurrentPlayerId, annId);
    // A pass would also give the turn back to Ann. The score shows that the resident has laid a
    // word.
    EXPECT_GT(game->Player(Resident)->Score, 0);
    // Clients offer everything with residents that they offer with people.
    EXPECT_EQ(game->Player(Resident)->PlayerType, PlayerType::Human);
}

TEST_F(LiveMatches, AResidentJoinsTheBoardAndShowsEachTile) {
    const auto game = BeginMatch(ann, Resident);
    const Text gameId = game->GameId;
    Listener listener(ann, annId);

    // Ann's client asks whether the resident is at the board.
    auto ready = Make<ValueContextMessageDto>();
    ready->Value = "READY";
    ready->Context = gameId;
    PeerDataRequest question;
    question.TargetPlayers = {Resident};
    question.Channel = LivePVPChannels::Session;
    question.RequiresFeedback = true;
    question.Message = ready;
    ann.Send(HttpMethod::Post, "player/peer-data-update", Pack(question));
    PassTime(2);
    EXPECT_EQ(
        listener.AwaitEvent<PeerDataUpdaterEvent>()->Message.As<ValueContextMessageDto>()->Value, "READY");

    const auto session = PlayLive(ann, gameId);
    PassTime(6);
    // The list holds the session that Ann opened, so the resident has joined it and not started
    // another.
    EXPECT_EQ(LiveStateOf(ann)->OpenSessions, std::vector{session->SessionId});
    ASSERT_TRUE(listener.AwaitEvent<LivePVPInviteAnswerEvent>()->IsAccepted);
    // `game` is from the start of the test, but it is still right if it names Ann: only she could
    // have ended her turn.
    if (game->CurrentPlayerId == annId) PostAction<PassTurnAction>(ann, gameId, annId);

    // The resident lays one tile after the other, and highlights the word at the end.
    for (int seconds = 0; seconds < 30; ++seconds) {
        PassTime(1);
        LiveStateOf(ann);
    }
    size_t shownTiles = 0;
    for (;;) {
        // The listener has kept the events of the last 30 seconds. Messages of another type, such
        // as a `READY`, become null here and are skipped.
        const auto tiles = listener.AwaitEvent<PeerDataUpdaterEvent>()->Message.As<LivePVPTilesDto>();
        if (!tiles) continue;
        ++shownTiles;
        // Each message lists the tiles laid so far, not just the new one. For a word made with
        // three tiles the sizes are 1, 2 and 3, and the third message also has the highlight.
        EXPECT_EQ(tiles->TilesIndexes.size(), shownTiles);
        if (!tiles->HighlightIndexes.empty()) break;
    }
    EXPECT_EQ(ReadMatch(ann, gameId)->CurrentPlayerId, annId);
}

TEST_F(LiveMatches, TwoRematchRequestsLeadToTheSameGame) {
    const Text gameId = BeginMatch(ann, benId)->GameId;
    // Ann resigns, so the action names Ben as the winner.
    ASSERT_TRUE(PostAction<ResignAction>(ann, gameId, benId)->IsGameOver());

    const auto rematch = BeginMatch(ann, benId, gameId);
    EXPECT_NE(rematch->GameId, gameId);
    EXPECT_EQ(GetParcelOrFail<GameHeaderDataParcel>(rematch->Data)->RematchStreak, 1);
    const auto finished = ReadMatch(ben, gameId);
    EXPECT_EQ(GetParcelOrFail<GameHeaderDataParcel>(finished->Data)->NextGameId, rematch->GameId);
    // Ben asks for a rematch of the same finished game. He must get the game that Ann's request
    // created, not a third one.
    EXPECT_EQ(BeginMatch(ben, annId, gameId)->GameId, rematch->GameId);
}

TEST_F(LiveMatches, PlayersWhoSearchAtTheSameTimeAreMatched) {
    LivePVPMatchMeRequest search;
    search.Locale = GameLocale::English_US;
    // Ann's search runs on a thread of its own, because a search is answered with a game, which
    // needs a second player. One after the other, the first call would have no opponent. `search`
    // is captured by reference and outlives the future, which is declared after it.
    auto annsMatch =
        std::async(std::launch::async, [&] { return ann.Post<GameDetailDto>("livepvp/match-me", search); });
    const auto bensMatch = ben.Post<GameDetailDto>("livepvp/match-me", search);
    EXPECT_EQ(annsMatch.get()->GameId, bensMatch->GameId);
}
