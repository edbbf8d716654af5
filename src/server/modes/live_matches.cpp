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
static constexpr double SecondsToAnswer = 30, SecondsToComeOnline = 100;

namespace {

// An invitation, or a match that both players have joined.
struct LiveMatch {
    Text id, gameId;
    int inviterId = 0, invitedId = 0;
    Text previousGameId{};  // if this is a rematch, the id of the game before it
    DateTime expiry{};  // when the invitation expires
    bool isAccepted = false;

    bool IsOpenTo(int userId) const { return inviterId == userId || (isAccepted && invitedId == userId); }
};

}

static Guid ToGuid(const Text& id) {
    return Guid::Parse(id).value_or(Guid());
}

static std::vector<LiveMatch> SelectMatches(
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

// Like SelectMatches, but without invitations that have expired.
static std::vector<LiveMatch> FindMatches(
    Database& database, const char* where, const std::vector<Value>& arguments) {
    auto found = SelectMatches(database, where, arguments);
    std::erase_if(found, [now = Now()](auto& match) { return !match.isAccepted && match.expiry < now; });
    return found;
}

static bool HasEitherBlocked(Database& database, const LiveMatch& match) {
    return HasBlocked(database, match.invitedId, match.inviterId) ||
        HasBlocked(database, match.inviterId, match.invitedId);
}

// Leaves out the invitation if one of the two players has blocked the other.
static std::optional<LiveMatch> FindMatch(Database& database, const Text& gameId) {
    auto found = FindMatches(database, "game_id = ?", {gameId});
    std::erase_if(found, [&](auto& match) { return !match.isAccepted && HasEitherBlocked(database, match); });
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
static void CloseWithNote(Call& call, const LiveMatch& match, int informedBy, LivePVPEventChatType outcome) {
    call.database.Run("DELETE FROM live_matches WHERE id = ?", {match.id});
    if (const auto game = GameStore(call.database).Find(match.gameId, match.inviterId)) {
        PostLiveMatchInChat(call, *game, informedBy, outcome);
    }
}

static void EndLiveMatch(Call& call, const LiveMatch& match) {
    if (match.isAccepted) {
        CloseWithNote(call, match, match.inviterId, LivePVPEventChatType::SUCCESSFUL);
    } else {
        call.database.Run("DELETE FROM live_matches WHERE id = ?", {match.id});
    }
    LivePVPSessionClosedEvent closed;
    closed.SessionId = ToGuid(match.id);
    for (int player : {match.inviterId, match.invitedId}) call.push.Send(player, closed);
}

// ---- Regular checks ----

// Clients that play live send a request every ten seconds (LivePvpSendAliveFrequency). A client that was
// closed can't say that its player has left, so the server looks at each live match regularly.
static constexpr double SecondsBetweenChecks = 10, MaxSilenceSeconds = 35;
// The server sends this request to itself.
static constexpr Endpoint<> CheckRoute{HttpMethod::Post, "livepvp/look/{}"};

static void ScheduleCheck(Call& call, const LiveMatch& match, double seconds) {
    // The server sends its own requests in the name of a computer player.
    ScheduleErrand(call, Crowd()[0]->UserId, seconds, CheckRoute(match.gameId));
}

static bool IsOffline(Call& call, int userId) {
    const int64_t oldestVisit = Now().AddSeconds(-MaxSilenceSeconds).Ticks();
    return !FindOpponent(userId) &&
        call.database.Run("SELECT 1 FROM presence WHERE user = ? AND seen > ?", {userId, oldestVisit})
            .empty();
}

// Whether the invited player can be asked. If not, the invitation simply expires, as it does for a player who
// is offline.
static bool CanReceiveInvitation(Call& call, const LiveMatch& match) {
    const auto invited = FindProfile(call.database, match.invitedId);
    // Players who hide their online status can only be invited to a rematch.
    const bool hides = invited->PrivacyOnlineStatus == OnlineStatus::Offline && match.previousGameId.Empty();
    return !hides && !invited->RestrictLivePVPGames && !HasEitherBlocked(call.database, match);
}

static double SecondsLeft(const LiveMatch& match) {
    return (match.expiry - Now()).TotalSeconds();
}

static void CheckMatch(Call& call, const LiveMatch& match) {
    if (match.isAccepted && (IsOffline(call, match.invitedId) || IsOffline(call, match.inviterId))) {
        EndLiveMatch(call, match);
    } else if (match.isAccepted) {
        ScheduleCheck(call, match, SecondsBetweenChecks);
    } else if (SecondsLeft(match) >= 0) {
        ScheduleCheck(call, match, SecondsLeft(match) + 1);
    } else {
        const bool wasMissed = IsOffline(call, match.invitedId) || !CanReceiveInvitation(call, match);
        CloseWithNote(call, match, match.inviterId,
            wasMissed ? LivePVPEventChatType::PENDING_INVITE : LivePVPEventChatType::NO_RESPONSES);
    }
}

static Ref<Response> CheckLiveMatch(Call& call) {
    for (auto& match : SelectMatches(call.database, "game_id = ?", {call.pathArguments[0]})) {
        CheckMatch(call, match);
    }
    return Response::Success();
}

// ---- Invitations ----

static Ref<LivePVPInviteDto> DescribeInvitation(const LiveMatch& match) {
    auto invite = Make<LivePVPInviteDto>();
    invite->InformedBy = match.inviterId;
    invite->GameId = ToGuid(match.gameId);
    invite->RematchGameId = ToGuid(match.previousGameId);
    invite->ExpirationTime = match.expiry;
    invite->SessionId = ToGuid(match.id);
    return invite;
}

static void NotifyInviter(Call& call, const LiveMatch& match, bool isAccepted) {
    LivePVPInviteAnswerEvent answer;
    answer.InformedBy = match.invitedId;
    answer.GameId = ToGuid(match.gameId);
    answer.IsAccepted = isAccepted;
    call.push.Send(match.inviterId, answer);
}

static void DeclineInvitation(Call& call, const LiveMatch& match) {
    CloseWithNote(call, match, match.invitedId, LivePVPEventChatType::DECLINED);
    NotifyInviter(call, match, false);
}

static void SendInvitation(Call& call, const GameDetailDto& game, const LiveMatch& match) {
    if (IsResident(match.invitedId)) {
        // FindLiveMatch has chosen this computer player as the opponent.
        const bool isSearchResult = game.StartContext == StartContext::LiveMatchMe;
        const bool isWilling = isSearchResult || !match.previousGameId.Empty() ||
            !IsResidentInclined(&ResidentManners::Declines);
        auto answer = Make<LivePVPInviteAnswerRequest>();
        answer->GameId = ToGuid(match.gameId);
        answer->IsAccepted = isWilling && !IsPlayingLive(call.database, match.invitedId);
        return ScheduleErrand(call, match.invitedId,
            ResidentSeconds(isSearchResult ? &ResidentManners::Answer : &ResidentManners::BeforeAnswer),
            Api::AnswerLiveInvitation(answer));
    }
    if (!CanReceiveInvitation(call, match)) return;
    LivePVPInviteReceivedEvent received;
    received.Invite = DescribeInvitation(match);
    call.push.Send(match.invitedId, received);
}

static void AcceptInvitation(Call& call, const GameDetailDto& game, const LiveMatch& match) {
    call.database.Run("UPDATE live_matches SET accepted = 1 WHERE id = ?", {match.id});
    BeginLiveMatch(call, game);
    ScheduleCheck(call, match, SecondsBetweenChecks);
}

// Returns the id of the previous game if `game` is a rematch of it, otherwise an empty text. The client says
// which game that was (`claimedId`), so this checks that the same two players have finished it.
static Text VerifyRematch(Call& call, const GameDetailDto& game, const Text& claimedId) {
    if (GetParcelOrFail<GameHeaderDataParcel>(game.Data)->LastGameId != claimedId) return {};
    const auto previousGame = GameStore(call.database).Find(claimedId);
    const bool hasSamePlayers = previousGame && previousGame->Players.size() == 2 &&
        std::ranges::all_of(
            previousGame->Players, [&](auto& player) { return game.Player(player->UserId) != nullptr; });
    return hasSamePlayers && previousGame->IsGameOver() ? claimedId : Text();
}

// Invites the other player to the match, or renews the invitation that the caller has sent before.
static void InviteOpponent(
    Call& call, const GameDetailDto& game, const LivePVPOpenSessionRequest& request, LiveMatch& match) {
    const bool isFirst = game.Players[0]->UserId == call.userId;
    match.invitedId = game.Players[isFirst ? 1 : 0]->UserId;
    match.previousGameId = VerifyRematch(call, game, request.RematchGameId.ToString());
    match.expiry = Now().AddSeconds(request.UseExtendedTime ? SecondsToComeOnline : SecondsToAnswer);
    call.database.Run("INSERT OR REPLACE INTO live_matches VALUES (?, ?, ?, ?, ?, ?, 0)",
        {match.id, match.gameId, match.inviterId, match.invitedId, match.previousGameId,
            match.expiry.Ticks()});
    ScheduleCheck(call, match, SecondsLeft(match) + 1);
    SendInvitation(call, game, match);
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
    const bool canJoin = match && (match->isAccepted || match->invitedId == call.userId);
    if (canJoin) {
        if (!match->isAccepted) {
            AcceptInvitation(call, *game, *match);
            NotifyInviter(call, *match, true);
        }
        answer->Status = LivePVPSessionStatus::AlreadyOpen;
    } else {
        if (!match) match = {.id = Guid::New().ToString(), .gameId = gameId, .inviterId = call.userId};
        InviteOpponent(call, *game, *request, *match);
        answer->ExpirationTime = match->expiry;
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
    if (!game || match->isAccepted || match->invitedId != call.userId) return Response::Success();
    if (!request->IsAccepted) {
        DeclineInvitation(call, *match);
        return Response::Success();
    }
    NotifyInviter(call, *match, true);
    AcceptInvitation(call, *game, *match);
    return Response::Success();
}

static Ref<Response> LeaveLiveMatch(Call& call) {
    const auto id = call.Body<LivePVPLeaveSessionRequest>()->SessionId.ToString();
    for (auto& match : FindMatches(call.database, "id = ? AND ? IN (inviter, invited)", {id, call.userId})) {
        EndLiveMatch(call, match);
    }
    return Response::Success();
}

static Ref<Response> ListLiveMatches(Call& call) {
    auto answer = Make<LivePVPStateResponse>();
    for (auto& match : FindMatches(call.database, "? IN (inviter, invited)", {call.userId})) {
        // The inviter may have missed that the invitation was accepted.
        if (match.isAccepted && match.inviterId == call.userId) NotifyInviter(call, match, true);
        if (match.IsOpenTo(call.userId)) {
            answer->OpenSessions.push_back(ToGuid(match.id));
        } else if (CanReceiveInvitation(call, match)) {
            answer->Invites.push_back(DescribeInvitation(match));
        }
    }
    return Response::Success<LivePVPStateResponse>(answer);
}

// ---- Finding an opponent ----

// If no other person searches within this time, a computer player is chosen.
static constexpr double SecondsToFindPeople = 2;

static Ref<Response> CreateLiveGame(Call& call, const LivePVPMatchMeRequest& request, int otherId) {
    LexaroGameCreateRequest gameRequest;
    gameRequest.Locale = request.Locale;
    gameRequest.GameMode = GameMode::MODERN;
    gameRequest.GameType = GameType::LEXARO;
    gameRequest.StartContext = StartContext::LiveMatchMe;
    gameRequest.GameCreationFunnel = request.GameCreationFunnel;
    gameRequest.SetOpponentUserId(otherId);
    const Bytes body = Pack(gameRequest);
    Call gameCall = call;
    gameCall.body = body;
    return call.router.RunRoute(HttpMethod::Post, "hxgame", gameCall);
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
    const auto request = call.Body<LivePVPMatchMeRequest>();
    const DateTime now = Now();
    auto& database = call.database;
    database.Run(
        "DELETE FROM live_seekers WHERE since < ?", {now.AddSeconds(-2 * SecondsToFindPeople).Ticks()});
    const auto ownSearch =
        database.Run("SELECT game_id, since FROM live_seekers WHERE user = ?", {call.userId});
    // Another player's search has found this player, and has created the game.
    if (!ownSearch.empty() && !ownSearch[0][0].None()) {
        database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
        return Response::Success<GameDetailDto>(GameStore(database).Find(ownSearch[0][0].As<Text>()));
    }
    if (const int other = FindOtherSeeker(call, request->Locale)) {
        auto answer = CreateLiveGame(call, *request, other);
        if (!answer->IsSuccess) return answer;
        const Text gameId = answer.As<ResponseOf<GameDetailDto>>()->Data->GameId;
        database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
        database.Run("UPDATE live_seekers SET game_id = ? WHERE user = ?", {gameId, other});
        return answer;
    }
    // Requests in a batch and in simulated time can't wait.
    const bool canWait = !call.isBatched && !SimulatedTime::Elapsed();
    const bool goesOnSearching = canWait &&
        (ownSearch.empty() ||
            now < DateTime(ownSearch[0][1].To<int64_t>(), DateTimeKind::Utc).AddSeconds(SecondsToFindPeople));
    if (goesOnSearching) {
        if (ownSearch.empty()) {
            database.Run("INSERT INTO live_seekers VALUES (?, ?, ?, NULL)",
                {call.userId, int(request->Locale), now.Ticks()});
        }
        return nullptr;
    }
    database.Run("DELETE FROM live_seekers WHERE user = ?", {call.userId});
    const int resident = PickResident(call);
    return resident ? CreateLiveGame(call, *request, resident)
                    : Response::Failure(Errors::Games::OpponentNameNotFound);
}

Routes LiveMatchRoutes() {
    return {
        {Api::OpenLiveMatch, OpenLiveMatch},
        {Api::AnswerLiveInvitation, AnswerInvitation},
        {Api::LeaveLiveMatch, LeaveLiveMatch},
        {Api::ListLiveMatches, ListLiveMatches},
        {Api::FindLiveMatch, FindLiveMatch},
        {CheckRoute, CheckLiveMatch},
    };
}

}
