#include "server/social/residents.h"

#include "base/guid.h"
#include "modes/api/enums/live_pvp.h"
#include "modes/api/records/live_routes.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "rules/board/api/records/board.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/content.h"
#include "server/core/router.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/games/settings.h"
#include "server/modes/live_matches.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "social/api/records/reactions.h"

namespace Lexaro::Server {

// ---- Behaviour ----

RECORD(ResidentManners, Turn = 1, LiveTurn = 2, BetweenTiles = 3, Answer = 4, BeforeAnswer = 5,
    BeforeInvitation = 6, Declines = 7, Invites = 8);

static void CheckManners(ResidentManners& manners) {
    for (auto* range : {&manners.Turn, &manners.LiveTurn, &manners.BetweenTiles, &manners.Answer,
             &manners.BeforeAnswer, &manners.BeforeInvitation}) {
        if (range->size() != 2) throw FormatError("each time needs two numbers, such as [2, 5]");
    }
}

static const Content<ResidentManners> residentManners{"residents.json", CheckManners};

static double RandomWithin(const std::vector<double>& range) {
    return range.at(0) + ThreadSafeRandom::Random().NextDouble() * (range.at(1) - range.at(0));
}

double ResidentSeconds(ResidentManners::SecondsField field) {
    return RandomWithin((*residentManners).*field);
}

bool IsResidentInclined(ResidentManners::ProbabilityField field) {
    return ThreadSafeRandom::Random().NextDouble() < (*residentManners).*field;
}

int PickResident(Call& call) {
    static constexpr size_t MaxCandidates = 3;
    std::vector<int> candidates;
    for (auto& resident : Residents()) {
        if (!IsPlayingLive(call.database, resident->UserId) &&
            !HasBlocked(call.database, call.userId, resident->UserId)) {
            candidates.push_back(resident->UserId);
        }
    }
    return PickRandom(NearestInElo(call.database, call.userId, candidates, MaxCandidates));
}

// ---- Errands ----

void ScheduleErrand(Call& call, int residentId, double seconds, const NetworkRequestConfig& request) {
    call.database.Run(
        "INSERT INTO errands (due, user, method, route, body) VALUES (?1, ?2, ?3, ?4, ?5) "
        "ON CONFLICT DO UPDATE SET due = min(due, ?1)",
        {Clock::Instance()->ServerTime().AddSeconds(seconds).Ticks(), residentId, int(request.HttpMethod),
            request.Endpoint, request.Request ? Pack(*request.Request) : Bytes()});
}

std::optional<DateTime> NextErrand(Database& database) {
    const auto earliest = database.Run("SELECT min(due) FROM errands")[0][0];
    return earliest.None() ? std::nullopt
                           : std::optional(DateTime(earliest.To<int64_t>(), DateTimeKind::Utc));
}

void MoveErrands(Database& database, TimeSpan by) {
    database.Run("UPDATE errands SET due = due + ?", {by.Ticks()});
}

void CountErrandTries(Database& database, int tries) {
    static constexpr int MaxErrandTries = 2;
    const auto rows = database.Run(
        "UPDATE errands SET tried = tried + ? "
        "WHERE rowid = (SELECT rowid FROM errands WHERE due <= ? ORDER BY due, rowid LIMIT 1) "
        "RETURNING rowid, route, tried",
        {tries, Clock::Instance()->ServerTime().Ticks()});
    for (auto& errand : rows) {
        if (errand[2].To<int>() <= MaxErrandTries) continue;
        Log::Error(
            "An errand is given up: the server has ended each time", {{"route", errand[1].As<Text>()}});
        database.Run("DELETE FROM errands WHERE rowid = ?", {errand[0]});
    }
}

std::optional<Errand> PopNextErrand(Database& database) {
    const auto rows = database.Run(
        "SELECT rowid, user, method, route, body FROM errands WHERE due <= ? ORDER BY due, rowid LIMIT 1",
        {Clock::Instance()->ServerTime().Ticks()});
    if (rows.empty()) return std::nullopt;
    auto& row = rows[0];
    database.Run("DELETE FROM errands WHERE rowid = ?", {row[0]});
    // If the disk has damaged the body, it may be a text now. Without this check, the errand would fail here
    // each time and block all later ones.
    auto& body = row[4];
    return Errand{.userId = row[1].To<int>(),
        .method = HttpMethod(row[2].To<int>()),
        .route = row[3].As<Text>(),
        .body = body.Is<Bytes>() ? body.As<Bytes>() : Bytes()};
}

// ---- Messages to other players ----

static int OtherPlayer(const GameDetailDto& game, int userId) {
    auto other = std::ranges::find_if(game.Players, [&](auto& player) { return player->UserId != userId; });
    return other == game.Players.end() ? 0 : (*other)->UserId;
}

static void SendPeerMessage(Call& call, int residentId, int recipientId, const Text& channel,
    const Ref<PeerDataMessageDto>& message, double seconds) {
    PeerDataUpdaterEvent event;
    event.InformedBy = residentId;
    event.Channel = channel;
    event.Message = message;
    call.push.SendAt(Clock::Instance()->ServerTime().AddSeconds(seconds),
        ServerEventUtils::GetUserChannelName(recipientId), event);
}

static Ref<ValueContextMessageDto> MakeValueMessage(const Text& value, const Text& context) {
    auto message = Make<ValueContextMessageDto>();
    message->Value = value;
    message->Context = context;
    return message;
}

// The status that the resident tells another player. Unless it is in a live match, a resident has time at
// once: at the board of the game that the player asks about, or anywhere else.
static Ref<ValueContextMessageDto> StatusOf(Call& call, int residentId, const Text& gameId) {
    if (!gameId.Empty() && IsPlayedLive(call.database, gameId)) {
        return MakeValueMessage("PLAYING_LIVEPVP", gameId);
    }
    if (IsPlayingLive(call.database, residentId)) return MakeValueMessage("BUSY", "");
    return MakeValueMessage(gameId.Empty() ? "AVAILABLE" : "READY", gameId);
}

void SendToResident(Call& call, int residentId, const PeerDataRequest& message) {
    const auto received = message.Message.As<ValueContextMessageDto>();
    if (!received) return;
    if (message.RequiresFeedback) {
        // Residents don't ask for a rematch themselves, but the other player can.
        const bool isAboutRematch = message.Channel == LivePVPChannels::Rematch;
        const auto answer = isAboutRematch ? MakeValueMessage("False", received->Context)
                                           : StatusOf(call, residentId, received->Context);
        SendPeerMessage(call, residentId, call.userId, message.Channel, answer,
            ResidentSeconds(&ResidentManners::Answer));
    }
    // The other player has come to the board of a game with the resident.
    if (received->Value == "READY" && !IsPlayingLive(call.database, residentId) &&
        IsResidentInclined(&ResidentManners::Invites)) {
        auto invitation = Make<LivePVPOpenSessionRequest>();
        invitation->GameId = Guid::Parse(received->Context).value_or(Guid());
        ScheduleErrand(call, residentId, ResidentSeconds(&ResidentManners::BeforeInvitation),
            Api::OpenLiveMatch(invitation));
    }
}

// ---- Turns ----

// The server sends these requests in the name of computer players. Nothing happens if others send them.
static constexpr Endpoint<> ThinkRoute{HttpMethod::Post, "residents/turn/{}"};
static constexpr Endpoint<ProcessEventsRequest> MoveRoute{HttpMethod::Post, "residents/move/{}"};
static constexpr Endpoint<> StayRoute{HttpMethod::Post, "residents/presence/{}"};

bool NeedsTimeToThink(const GameDetailDto& game) {
    if (IsResident(game.CurrentPlayerId)) return true;
    // In a tutorial, the computer player answers at once.
    return ModeRules::OpponentsThink(game.GameMode) && FindOpponent(game.CurrentPlayerId) &&
        !Settings::OpponentsSecondsAWord().empty() &&
        !GetParcelOrFail<GameHeaderDataParcel>(game.Data)->IsFtueGame;
}

// The shortest and the longest time for a turn.
static std::vector<double> TurnSecondsRange(Call& call, const GameDetailDto& game) {
    if (!IsResident(game.CurrentPlayerId)) return Settings::OpponentsSecondsAWord();
    const bool isTimed =
        IsPlayedLive(call.database, game.GameId) || ModeRules::HasPlayerClocks(game.GameMode);
    return isTimed ? residentManners->LiveTurn : residentManners->Turn;
}

double MaxThinkingSeconds(Call& call, const GameDetailDto& game) {
    // In a live match, the resident lays the tiles one by one, for the other player to see. That takes some
    // more seconds.
    static constexpr double SecondsToShowTiles = 10;
    return TurnSecondsRange(call, game).at(1) + SecondsToShowTiles;
}

void PlanResidentTurn(Call& call, const GameDetailDto& game) {
    // In seconds. If the turn is planned for later than that, the clock has been set back since.
    static constexpr double MaxSecondsAhead = 60;
    const int residentId = game.CurrentPlayerId;
    if (game.IsGameOver() || !NeedsTimeToThink(game)) return;
    const Text thinkRoute = ThinkRoute(game.GameId).Endpoint;
    const Text moveRoute = MoveRoute(nullptr, game.GameId).Endpoint;
    call.database.Run("UPDATE errands SET due = ?1 WHERE due > ?1 AND user = ?2 AND route IN (?3, ?4)",
        {Clock::Instance()->ServerTime().AddSeconds(MaxSecondsAhead).Ticks(), residentId, thinkRoute,
            moveRoute});
    const auto plannedErrands = call.database.Run(
        "SELECT 1 FROM errands WHERE user = ? AND route IN (?, ?)", {residentId, thinkRoute, moveRoute});
    if (!plannedErrands.empty()) return;
    ScheduleErrand(call, residentId, RandomWithin(TurnSecondsRange(call, game)), ThinkRoute(game.GameId));
}

void BeginLiveMatch(Call& call, const GameDetailDto& game) {
    for (auto& player : game.Players) {
        if (!IsResident(player->UserId)) continue;
        ScheduleErrand(
            call, player->UserId, ResidentSeconds(&ResidentManners::Answer), StayRoute(game.GameId));
        if (game.CurrentPlayerId == player->UserId) {
            ScheduleErrand(
                call, player->UserId, ResidentSeconds(&ResidentManners::LiveTurn), ThinkRoute(game.GameId));
        }
    }
}

// The game that the route names. Null if it isn't the caller's turn, or if the caller isn't a computer
// player.
static Ref<GameDetailDto> FindGameOnTurn(Call& call) {
    auto game = GameStore(call.database).Find(call.pathArguments[0], call.userId);
    const bool isOnTurn =
        FindOpponent(call.userId) && game && !game->IsGameOver() && game->CurrentPlayerId == call.userId;
    return isOnTurn ? game : nullptr;
}

// Shows the other player of a live match how the resident lays one tile after the other. Returns how many
// seconds this takes.
static double ShowTiles(Call& call, const GameDetailDto& game, const ActionBase& action) {
    auto* play = dynamic_cast<const PlayTilesAction*>(&action);
    if (!play) return 0;
    double seconds = 0;
    std::vector<int> laidSquares;
    for (auto& tile : play->Tiles) {
        laidSquares.push_back(tile->BoardIndex.value_or(0));
        auto tiles = Make<LivePVPTilesDto>();
        tiles->GameId = game.GameId;
        tiles->TilesIndexes = laidSquares;
        if (laidSquares.size() == play->Tiles.size()) tiles->HighlightIndexes = laidSquares;
        tiles->UpdateTime = Clock::Instance()->ServerTime().AddSeconds(seconds);
        SendPeerMessage(
            call, call.userId, OtherPlayer(game, call.userId), LivePVPChannels::Session, tiles, seconds);
        seconds += ResidentSeconds(&ResidentManners::BetweenTiles);
    }
    return seconds;
}

static void ScheduleMove(Call& call, const Ref<ActionBase>& action, double seconds) {
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions = {action};
    ScheduleErrand(call, call.userId, seconds, MoveRoute(turn, call.pathArguments[0]));
}

static Ref<Response> ChooseResidentMove(Call& call) {
    if (auto game = FindGameOnTurn(call)) {
        const auto action = ChooseAction(*game);
        const double seconds =
            IsPlayedLive(call.database, game->GameId) ? ShowTiles(call, *game, *action) : 0;
        ScheduleMove(call, action, seconds);
    }
    return Response::Success();
}

static Ref<Response> MakeResidentMove(Call& call) {
    if (!FindGameOnTurn(call)) return Response::Success();
    const Text route = Concat("hxgame/", call.pathArguments[0]);
    if (auto answer = call.router.RunRoute(HttpMethod::Post, route, call); answer->IsSuccess) return answer;
    // The move was refused. The resident passes, so that the other player can go on.
    ProcessEventsRequest pass;
    pass.Actions.emplace_back(Make<PassTurnAction>())->UserId = call.userId;
    const Bytes body = Pack(pass);
    call.body = body;
    return call.router.RunRoute(HttpMethod::Post, route, call);
}

// ---- Live matches ----

// Like a client, the resident tells the other player every few seconds that it is still there.
static Ref<Response> SendPresence(Call& call) {
    static constexpr double SecondsBetweenMessages = 10;
    const Text& gameId = call.pathArguments[0];
    const auto game = GameStore(call.database).Find(gameId, call.userId);
    if (!IsResident(call.userId) || !game || !IsPlayedLive(call.database, gameId)) return Response::Success();
    SendPeerMessage(call, call.userId, OtherPlayer(*game, call.userId), LivePVPChannels::Session,
        StatusOf(call, call.userId, gameId), /*seconds=*/0);
    ScheduleErrand(call, call.userId, SecondsBetweenMessages, StayRoute(gameId));
    return Response::Success();
}

Routes ResidentRoutes() {
    return {
        {ThinkRoute, ChooseResidentMove},
        {MoveRoute, MakeResidentMove},
        {StayRoute, SendPresence},
    };
}

}
