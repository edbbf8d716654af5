#include "server/modes/live_matches.h"

#include "base/guid.h"
#include "base/simulated_time.h"
#include "modes/api/enums/live_pvp.h"
#include "modes/api/records/live_routes.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/router.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/social/chat.h"
#include "server/players/accounts.h"
#include "server/social/blocks.h"
#include "server/social/residents.h"
#include "social/api/records/chat_json.h"

namespace Lexaro::Server {

// Seconds until an invitation expires. Opponents who are offline or busy get the longer time.
static constexpr double SecondsToAnswer = 30, SecondsToCome = 100;

namespace {

// An invitation, or a match that both players have joined.
struct LiveMatch {
    Text id, gameId;
    int inviter = 0, invited = 0;
    Text rematch{};  // if this is a rematch, the id of the game before it
    DateTime until{};  // when the invitation expires
    bool isAccepted = false;

    bool IsOpenTo(int userId) const { return inviter == userId || (isAccepted && invited == userId); }
};

}

static Guid ToGuid(const Text& id) {
    return Guid::Parse(id).value_or(Guid());
}

static std::vector<LiveMatch> Select(
    Database& database, const char* where, const std::vector<Value>& arguments) {
    std::vector<LiveMatch> found;
    for (auto& row : database.Run(
             Concat("SELECT id, game_id, inviter, invited, rematch, until, accepted FROM live_matches WHERE ",
                 where)
                 .c_str(),
             arguments)) {
        found.push_back({row[0].As<Text>(), row[1].As<Text>(), row[2].To<int>(), row[3].To<int>(),
            row[4].ToText(), DateTime(row[5].To<int64_t>(), DateTimeKind::Utc), row[6].To<int>() != 0});
    }
    return found;
}

// Like Select, but without invitations that have expired.
static std::vector<LiveMatch> FindMatches(
    Database& database, const char* where, const std::vector<Value>& arguments) {
    auto found = Select(database, where, arguments);
    std::erase_if(found, [now = Clock::Instance()->ServerTime()](auto& match) {
        return !match.isAccepted && match.until < now;
    });
    return found;
}

static bool AreAtOdds(Database& database, const LiveMatch& match) {
    return HasBlocked(database, match.invited, match.inviter) ||
        HasBlocked(database, match.inviter, match.invited);
}

// Leaves out the invitation if one of the two players has blocked the other.
static std::optional<LiveMatch> FindMatch(Database& database, const Text& gameId) {
    auto found = FindMatches(database, "game_id = ?", {gameId});
    std::erase_if(found, [&](auto& match) { return !match.isAccepted && AreAtOdds(database, match); });
    return found.empty() ? std::nullopt : std::optional(found[0]);
}

bool IsPlayedLive(Database& database, const Text& gameId) {
    return !FindMatches(database, "game_id = ? AND accepted", {gameId}).empty();
}
bool IsPlayingLive(Database& database, int userId) {
    return !FindMatches(database, "? IN (inviter, invited) AND accepted", {userId}).empty();
}

void MoveInvitations(Database& database, TimeSpan by) {
    database.Run("UPDATE live_matches SET until = until + ?", {by.Ticks()});
    database.Run("UPDATE live_seekers SET since = since + ?", {by.Ticks()});
}

// Deletes the match from the database, and writes a note into the chat of the two players.
static void Close(Call& call, const LiveMatch& match, int informedBy, LivePVPEventChatType how) {
    call.database.Run("DELETE FROM live_matches WHERE id = ?", {match.id});
    if (const auto game = GameStore(call.database).Find(match.gameId, match.inviter)) {
        NoteLiveMatchInChat(call, *game, informedBy, how);
    }
}

static void End(Call& call, const LiveMatch& match) {
    if (match.isAccepted) {
        Close(call, match, match.inviter, LivePVPEventChatType::SUCCESSFUL);
    } else {
        call.database.Run("DELETE FROM live_matches WHERE id = ?", {match.id});
    }
    LivePVPSessionClosedEvent closed;
    closed.SessionId = ToGuid(match.id);
    for (int player : {match.inviter, match.invited}) call.push.Send(player, closed);
}

// ---- Regular checks ----

// Clients that play live send a request every ten seconds (LivePvpSendAliveFrequency). A client that was
// closed can't say that its player has left, so the server looks at each live match regularly.
static constexpr double SecondsBetweenLooks = 10, LongestSilence = 35;
// The server sends this request to itself.
static constexpr Endpoint<> LookRoute{HttpMethod::Post, "livepvp/look/{}"};

static void LookLater(Call& call, const LiveMatch& match, double seconds) {
    // The server sends its own requests in the name of a computer player.
    AskResident(call, Crowd()[0]->UserId, seconds, LookRoute(match.gameId));
}

static bool HasGone(Call& call, int userId) {
    const int64_t lately = Clock::Instance()->ServerTime().AddSeconds(-LongestSilence).Ticks();
    return !FindOpponent(userId) &&
        call.database.Run("SELECT 1 FROM presence WHERE user = ? AND seen > ?", {userId, lately}).empty();
}

// Whether the invited player can be asked. If not, the invitation simply expires, as it does for a player who
// is offline. So inviters don't learn that the other player hides, or has blocked them.
static bool Reaches(Call& call, const LiveMatch& match) {
    const auto invited = FindProfile(call.database, match.invited);
    // Players who hide their online status can only be invited to a rematch.
    const bool hides = invited->PrivacyOnlineStatus == OnlineStatus::Offline && match.rematch.Empty();
    return !hides && !invited->RestrictLivePVPGames && !AreAtOdds(call.database, match);
}

static double SecondsLeft(const LiveMatch& match) {
    return (match.until - Clock::Instance()->ServerTime()).TotalSeconds();
}

static void LookAt(Call& call, const LiveMatch& match) {
    if (match.isAccepted && (HasGone(call, match.invited) || HasGone(call, match.inviter))) {
        End(call, match);
    } else if (match.isAccepted) {
        LookLater(call, match, SecondsBetweenLooks);
    } else if (SecondsLeft(match) >= 0) {
        LookLater(call, match, SecondsLeft(match) + 1);
    } else {
        const bool wasMissed = HasGone(call, match.invited) || !Reaches(call, match);
        Close(call, match, match.inviter,
            wasMissed ? LivePVPEventChatType::PENDING_INVITE : LivePVPEventChatType::NO_RESPONSES);
    }
}

static Ref<Response> LookAtLiveMatch(Call& call) {
    for (auto& match : Select(call.database, "game_id = ?", {call.names[0]})) LookAt(call, match);
    return Response::Success();
}

// ---- Invitations ----

static Ref<LivePVPInviteDto> InvitationTo(const LiveMatch& match) {
    auto invite = Make<LivePVPInviteDto>();
    invite->InformedBy = match.inviter;
    invite->GameId = ToGuid(match.gameId);
    invite->RematchGameId = ToGuid(match.rematch);
    invite->ExpirationTime = match.until;
    invite->SessionId = ToGuid(match.id);
    return invite;
}

static void TellInviter(Call& call, const LiveMatch& match, bool isAccepted) {
    LivePVPInviteAnswerEvent answer;
    answer.InformedBy = match.invited;
    answer.GameId = ToGuid(match.gameId);
    answer.IsAccepted = isAccepted;
    call.push.Send(match.inviter, answer);
}

static void Decline(Call& call, const LiveMatch& match) {
    Close(call, match, match.invited, LivePVPEventChatType::DECLINED);
    TellInviter(call, match, false);
}

static void Invite(Call& call, const GameDetailDto& game, const LiveMatch& match) {
    if (IsResident(match.invited)) {
        // FindLiveMatch has chosen this computer player as the opponent.
        const bool isSearchResult = game.StartContext == StartContext::LiveMatchMe;
        const bool isWilling =
            isSearchResult || !match.rematch.Empty() || !IsResidentInclined(&ResidentManners::Declines);
        auto answer = Make<LivePVPInviteAnswerRequest>();
        answer->GameId = ToGuid(match.gameId);
        answer->IsAccepted = isWilling && !IsPlayingLive(call.database, match.invited);
        return AskResident(call, match.invited,
            ResidentSeconds(isSearchResult ? &ResidentManners::Answer : &ResidentManners::BeforeAnswer),
            Api::AnswerLiveInvitation(answer));
    }
    if (!Reaches(call, match)) return;
    LivePVPInviteReceivedEvent received;
    received.Invite = InvitationTo(match);
    call.push.Send(match.invited, received);
}

static void Accept(Call& call, const GameDetailDto& game, const LiveMatch& match) {
    call.database.Run("UPDATE live_matches SET accepted = 1 WHERE id = ?", {match.id});
    BeginLiveMatch(call, game);
    LookLater(call, match, SecondsBetweenLooks);
}

// Returns the id of the previous game if `game` is a rematch of it, otherwise an empty text. The client says
// which game that was (`claimed`), so this checks that the same two players have finished it.
static Text Rematched(Call& call, const GameDetailDto& game, const Text& claimed) {
    if (GetParcelOrFail<GameHeaderDataParcel>(game.Data)->LastGameId != claimed) return {};
    const auto last = GameStore(call.database).Find(claimed);
    const bool isTheirs = last && last->Players.size() == 2 &&
        std::ranges::all_of(
            last->Players, [&](auto& player) { return game.Player(player->UserId) != nullptr; });
    return isTheirs && last->IsGameOver() ? claimed : Text();
}

// Invites the other player to the match, or renews the invitation that the caller has sent before.
static void InviteOpponent(
    Call& call, const GameDetailDto& game, const LivePVPOpenSessionRequest& request, LiveMatch& match) {
    const bool isFirst = game.Players[0]->UserId == call.userId;
    match.invited = game.Players[isFirst ? 1 : 0]->UserId;
    match.rematch = Rematched(call, game, request.RematchGameId.ToString());
    match.until =
        Clock::Instance()->ServerTime().AddSeconds(request.UseExtendedTime ? SecondsToCome : SecondsToAnswer);
    call.database.Run("INSERT OR REPLACE INTO live_matches VALUES (?, ?, ?, ?, ?, ?, 0)",
        {match.id, match.gameId, match.inviter, match.invited, match.rematch, match.until.Ticks()});
    LookLater(call, match, SecondsLeft(match) + 1);
    Invite(call, game, match);
}

// The first player who opens the match invites the other one. The other player accepts by opening it, too.
static Ref<Response> OpenLiveMatch(Call& call) {
    const auto request = call.Body<LivePVPOpenSessionRequest>();
    const Text gameId = request->GameId.ToString();
    const auto game = GameStore(call.database).Find(gameId, call.userId);
    if (!game) return Response::Failure(Errors::Games::DoesntHaveGame);
    if (game->IsGameOver() || game->Players.size() != 2) {
        return Response::Failure(Errors::Turns::GameNotPlayable);
    }

    auto answer = Make<LivePVPOpenSessionResponse>();
    answer->GameId = request->GameId;
    auto match = FindMatch(call.database, gameId);
    const bool canJoin = match && (match->isAccepted || match->invited == call.userId);
    if (canJoin) {
        if (!match->isAccepted) {
            Accept(call, *game, *match);
            TellInviter(call, *match, true);
        }
        answer->Status = LivePVPSessionStatus::AlreadyOpen;
    } else {
        if (!match) match = {.id = Guid::New().ToString(), .gameId = gameId, .inviter = call.userId};
        InviteOpponent(call, *game, *request, *match);
        answer->ExpirationTime = match->until;
    }
    answer->SessionId = ToGuid(match->id);
    return Response::Success<LivePVPOpenSessionResponse>(answer);
}

// Clients send their answer again when the match begins. Only the first answer counts.
static Ref<Response> AnswerInvitation(Call& call) {
    const auto request = call.Body<LivePVPInviteAnswerRequest>();
    const auto match = FindMatch(call.database, request->GameId.ToString());
    const auto game = match ? GameStore(call.database).Find(match->gameId, call.userId) : nullptr;
    // The invitation has expired, or was withdrawn.
    if (!game && request->IsAccepted) return Response::Failure(Errors::General::EntityNotFound);
    if (!game || match->isAccepted || match->invited != call.userId) return Response::Success();
    if (!request->IsAccepted) {
        Decline(call, *match);
        return Response::Success();
    }
    TellInviter(call, *match, true);
    Accept(call, *game, *match);
    return Response::Success();
}

static Ref<Response> LeaveLiveMatch(Call& call) {
    const auto id = call.Body<LivePVPLeaveSessionRequest>()->SessionId.ToString();
    for (auto& match : FindMatches(call.database, "id = ? AND ? IN (inviter, invited)", {id, call.userId})) {
        End(call, match);
    }
    return Response::Success();
}

static Ref<Response> ListLiveMatches(Call& call) {
    auto answer = Make<LivePVPStateResponse>();
    for (auto& match : FindMatches(call.database, "? IN (inviter, invited)", {call.userId})) {
        // The inviter may have missed that the invitation was accepted.
        if (match.isAccepted && match.inviter == call.userId) TellInviter(call, match, true);
        if (match.IsOpenTo(call.userId)) {
            answer->OpenSessions.push_back(ToGuid(match.id));
        } else if (Reaches(call, match)) {
            answer->Invites.push_back(InvitationTo(match));
        }
    }
    return Response::Success<LivePVPStateResponse>(answer);
}

// ---- Finding an opponent ----

// If no other person searches within this time, a computer player is chosen.
static constexpr double SecondsToFindPeople = 2;

static Ref<Response> PlayWith(Call& call, const LivePVPMatchMeRequest& wish, int otherId) {
    LexaroGameCreateRequest game;
    game.Locale = wish.Locale;
    game.GameMode = GameMode::MODERN;
    game.GameType = GameType::LEXARO;
    game.StartContext = StartContext::LiveMatchMe;
    game.GameCreationFunnel = wish.GameCreationFunnel;
    game.SetOpponentUserId(otherId);
    const Bytes body = Pack(game);
    Call creation = call;
    creation.body = body;
    return call.router.Run(HttpMethod::Post, "hxgame", creation);
}

// The person who has searched in this language for longest, or 0. Leaves out those who have blocked the
// caller, or whom the caller has blocked.
static int FindOtherSeeker(Call& call, GameLocale language) {
    auto& database = call.database;
    const auto others = database.Run(
        "SELECT user FROM live_seekers WHERE user != ? AND language = ? AND game_id IS NULL ORDER BY since",
        {call.userId, int(language)});
    for (auto& row : others) {
        const int other = row[0].To<int>();
        const bool isBlocked =
            HasBlocked(database, other, call.userId) || HasBlocked(database, call.userId, other);
        if (!isBlocked) return other;
    }
    return 0;
}

// Finds another person who is searching, or a computer player if there is none. While this waits for a
// person, it returns null: the router runs the request again later.
static Ref<Response> FindLiveMatch(Call& call) {
    const auto wish = call.Body<LivePVPMatchMeRequest>();
    const DateTime now = Clock::Instance()->ServerTime();
    auto& database = call.database;
    database.Run(
        "DELETE FROM live_seekers WHERE since < ?", {now.AddSeconds(-2 * SecondsToFindPeople).Ticks()});
    const auto mine = database.Run("SELECT game_id, since FROM live_seekers WHERE user = ?", {call.userId});
    // Another player's search has found this player, and has created the game.
    if (!mine.empty() && !mine[0][0].None()) {
        database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
        return Response::Success<GameDetailDto>(GameStore(database).Find(mine[0][0].As<Text>()));
    }
    if (const int other = FindOtherSeeker(call, wish->Locale)) {
        auto answer = PlayWith(call, *wish, other);
        if (!answer->IsSuccess) return answer;
        const Text gameId = answer.As<ResponseOf<GameDetailDto>>()->Data->GameId;
        database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
        database.Run("UPDATE live_seekers SET game_id = ? WHERE user = ?", {gameId, other});
        return answer;
    }
    // Requests in a batch and in simulated time can't wait.
    const bool canWait = !call.isBatched && !SimulatedTime::Elapsed();
    const bool goesOnSearching = canWait &&
        (mine.empty() ||
            now < DateTime(mine[0][1].To<int64_t>(), DateTimeKind::Utc).AddSeconds(SecondsToFindPeople));
    if (goesOnSearching) {
        if (mine.empty()) {
            database.Run("INSERT INTO live_seekers VALUES (?, ?, ?, NULL)",
                {call.userId, int(wish->Locale), now.Ticks()});
        }
        return nullptr;
    }
    database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
    const int resident = PickResident(call);
    return resident ? PlayWith(call, *wish, resident)
                    : Response::Failure(Errors::Games::OpponentNameNotFound);
}

Routes LiveMatchRoutes() {
    return {
        {Api::OpenLiveMatch, OpenLiveMatch},
        {Api::AnswerLiveInvitation, AnswerInvitation},
        {Api::LeaveLiveMatch, LeaveLiveMatch},
        {Api::ListLiveMatches, ListLiveMatches},
        {Api::FindLiveMatch, FindLiveMatch},
        {LookRoute, LookAtLiveMatch},
    };
}

}
