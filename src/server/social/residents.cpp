#include "server/social/residents.h"

#include "base/guid.h"
#include "modes/api/enums/live_pvp.h"
#include "modes/api/records/live_routes.h"
#include "platform/foundation/algorithms.h"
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

static const Content<ResidentManners> residentManners{"residents.json"};

static double Within(const std::vector<double>& range) {
    return range.at(0) + ThreadSafeRandom::Random().NextDouble() * (range.at(1) - range.at(0));
}

double ResidentSeconds(ResidentManners::Span what) {
    return Within((*residentManners).*what);
}

bool IsResidentInclined(ResidentManners::Share what) {
    return ThreadSafeRandom::Random().NextDouble() < (*residentManners).*what;
}

int PickResident(Call& call) {
    static constexpr size_t Nearest = 3;
    std::vector<int> free;
    for (auto& resident : Residents()) {
        if (!IsPlayingLive(call.database, resident->UserId) &&
            !HasBlocked(call.database, call.userId, resident->UserId)) {
            free.push_back(resident->UserId);
        }
    }
    return PickRandom(NearestInElo(call.database, call.userId, free, Nearest));
}

// ---- Errands ----

void AskResident(Call& call, int residentId, double seconds, const NetworkRequestConfig& request) {
    call.database.Run(
        "INSERT INTO errands (due, user, method, route, body) VALUES (?1, ?2, ?3, ?4, ?5) "
        "ON CONFLICT DO UPDATE SET due = min(due, ?1)",
        {Clock::Instance()->ServerTime().AddSeconds(seconds).Ticks(), residentId, int(request.HttpMethod),
            request.Endpoint, request.Request ? Pack(*request.Request) : Bytes()});
}

std::optional<DateTime> NextErrand(Database& database) {
    const auto due = database.Run("SELECT min(due) FROM errands")[0][0];
    return due.None() ? std::nullopt : std::optional(DateTime(due.To<int64_t>(), DateTimeKind::Utc));
}

void MoveErrands(Database& database, TimeSpan by) {
    database.Run("UPDATE errands SET due = due + ?", {by.Ticks()});
}

void NoteErrand(Database& database, int tries) {
    static constexpr int MostTries = 2;
    const auto rows = database.Run(
        "UPDATE errands SET tried = tried + ? "
        "WHERE rowid = (SELECT rowid FROM errands WHERE due <= ? ORDER BY due, rowid LIMIT 1) "
        "RETURNING rowid, route, tried",
        {tries, Clock::Instance()->ServerTime().Ticks()});
    for (auto& next : rows) {
        if (next[2].To<int>() <= MostTries) continue;
        Log::Error("An errand is given up: the server has ended each time", {{"route", next[1].As<Text>()}});
        database.Run("DELETE FROM errands WHERE rowid = ?", {next[0]});
    }
}

std::optional<Errand> TakeErrand(Database& database) {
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

static void Say(Call& call, int residentId, int toId, const Text& channel,
    const Ref<PeerDataMessageDto>& message, double seconds) {
    PeerDataUpdaterEvent event;
    event.InformedBy = residentId;
    event.Channel = channel;
    event.Message = message;
    call.push.SendAt(Clock::Instance()->ServerTime().AddSeconds(seconds),
        ServerEventUtils::GetUserChannelName(toId), event);
}

static Ref<ValueContextMessageDto> ValueMessage(const Text& value, const Text& context) {
    auto message = Make<ValueContextMessageDto>();
    message->Value = value;
    message->Context = context;
    return message;
}

// The status that the resident tells another player. Unless it is in a live match, a resident has time at
// once: at the board of the game that the player asks about, or anywhere else.
static Ref<ValueContextMessageDto> StatusOf(Call& call, int residentId, const Text& gameId) {
    if (!gameId.Empty() && IsPlayedLive(call.database, gameId)) {
        return ValueMessage("PLAYING_LIVEPVP", gameId);
    }
    if (IsPlayingLive(call.database, residentId)) return ValueMessage("BUSY", "");
    return ValueMessage(gameId.Empty() ? "AVAILABLE" : "READY", gameId);
}

void TellResident(Call& call, int residentId, const PeerDataRequest& message) {
    const auto said = message.Message.As<ValueContextMessageDto>();
    if (!said) return;
    if (message.RequiresFeedback) {
        // Residents don't ask for a rematch themselves, but the other player can.
        const bool isAboutRematch = message.Channel == LivePVPChannels::Rematch;
        const auto answer =
            isAboutRematch ? ValueMessage("False", said->Context) : StatusOf(call, residentId, said->Context);
        Say(call, residentId, call.userId, message.Channel, answer,
            ResidentSeconds(&ResidentManners::Answer));
    }
    // The other player has come to the board of a game with the resident.
    if (said->Value == "READY" && !IsPlayingLive(call.database, residentId) &&
        IsResidentInclined(&ResidentManners::Invites)) {
        auto invitation = Make<LivePVPOpenSessionRequest>();
        invitation->GameId = Guid::Parse(said->Context).value_or(Guid());
        AskResident(call, residentId, ResidentSeconds(&ResidentManners::BeforeInvitation),
            Api::OpenLiveMatch(invitation));
    }
}

// ---- Turns ----

// The server sends these requests in the name of computer players. Nothing happens if others send them.
static constexpr Endpoint<> Think{HttpMethod::Post, "residents/turn/{}"};
static constexpr Endpoint<ProcessEventsRequest> Move{HttpMethod::Post, "residents/move/{}"};
static constexpr Endpoint<> Stay{HttpMethod::Post, "residents/presence/{}"};

bool TakesHisTime(const GameDetailDto& game) {
    if (IsResident(game.CurrentPlayerId)) return true;
    // In a tutorial, the computer player answers at once.
    return ModeRules::OpponentsThink(game.GameMode) && FindOpponent(game.CurrentPlayerId) &&
        !Settings::OpponentsSecondsAWord().empty() &&
        !GetParcelOrFail<GameHeaderDataParcel>(game.Data)->IsFtueGame;
}

// The shortest and the longest time for a turn.
static std::vector<double> SecondsForTurn(Call& call, const GameDetailDto& game) {
    if (!IsResident(game.CurrentPlayerId)) return Settings::OpponentsSecondsAWord();
    const bool isTimed =
        IsPlayedLive(call.database, game.GameId) || ModeRules::HasPlayerClocks(game.GameMode);
    return isTimed ? residentManners->LiveTurn : residentManners->Turn;
}

double LongestThought(Call& call, const GameDetailDto& game) {
    // In a live match, the resident lays the tiles one by one, for the other player to see. That takes some
    // more seconds.
    static constexpr double ToShowTiles = 10;
    return SecondsForTurn(call, game).at(1) + ToShowTiles;
}

void LetResidentThink(Call& call, const GameDetailDto& game) {
    // In seconds. If the turn is planned for later than that, the clock has been set back since.
    static constexpr double Longest = 60;
    const int residentId = game.CurrentPlayerId;
    if (game.IsGameOver() || !TakesHisTime(game)) return;
    const Text think = Think(game.GameId).Endpoint;
    const Text move = Move(nullptr, game.GameId).Endpoint;
    call.database.Run("UPDATE errands SET due = ?1 WHERE due > ?1 AND user = ?2 AND route IN (?3, ?4)",
        {Clock::Instance()->ServerTime().AddSeconds(Longest).Ticks(), residentId, think, move});
    const auto planned = call.database.Run(
        "SELECT 1 FROM errands WHERE user = ? AND route IN (?, ?)", {residentId, think, move});
    if (!planned.empty()) return;
    AskResident(call, residentId, Within(SecondsForTurn(call, game)), Think(game.GameId));
}

void BeginLiveMatch(Call& call, const GameDetailDto& game) {
    for (auto& player : game.Players) {
        if (!IsResident(player->UserId)) continue;
        AskResident(call, player->UserId, ResidentSeconds(&ResidentManners::Answer), Stay(game.GameId));
        if (game.CurrentPlayerId == player->UserId) {
            AskResident(
                call, player->UserId, ResidentSeconds(&ResidentManners::LiveTurn), Think(game.GameId));
        }
    }
}

// The game that the route names. Null if it isn't the caller's turn, or if the caller isn't a computer
// player.
static Ref<GameDetailDto> GameOnTurn(Call& call) {
    auto game = GameStore(call.database).Find(call.names[0], call.userId);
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
    std::vector<int> laid;
    for (auto& tile : play->Tiles) {
        laid.push_back(tile->BoardIndex.value_or(0));
        auto tiles = Make<LivePVPTilesDto>();
        tiles->GameId = game.GameId;
        tiles->TilesIndexes = laid;
        if (laid.size() == play->Tiles.size()) tiles->HighlightIndexes = laid;
        tiles->UpdateTime = Clock::Instance()->ServerTime().AddSeconds(seconds);
        Say(call, call.userId, OtherPlayer(game, call.userId), LivePVPChannels::Session, tiles, seconds);
        seconds += ResidentSeconds(&ResidentManners::BetweenTiles);
    }
    return seconds;
}

static void Post(Call& call, const Ref<ActionBase>& action, double seconds) {
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions = {action};
    AskResident(call, call.userId, seconds, Move(turn, call.names[0]));
}

static Ref<Response> TakeResidentTurn(Call& call) {
    if (auto game = GameOnTurn(call)) {
        const auto action = ChooseAction(*game);
        const double seconds =
            IsPlayedLive(call.database, game->GameId) ? ShowTiles(call, *game, *action) : 0;
        Post(call, action, seconds);
    }
    return Response::Success();
}

static Ref<Response> MakeResidentMove(Call& call) {
    if (!GameOnTurn(call)) return Response::Success();
    const Text route = Concat("hxgame/", call.names[0]);
    if (auto answer = call.router.Run(HttpMethod::Post, route, call); answer->IsSuccess) return answer;
    // The move was refused. The resident passes, so that the other player can go on.
    ProcessEventsRequest pass;
    pass.Actions.emplace_back(Make<PassTurnAction>())->UserId = call.userId;
    const Bytes body = Pack(pass);
    call.body = body;
    return call.router.Run(HttpMethod::Post, route, call);
}

// ---- Live matches ----

// Like a client, the resident tells the other player every few seconds that it is still there.
static Ref<Response> StayInLiveMatch(Call& call) {
    static constexpr double BetweenMessages = 10;
    const Text& gameId = call.names[0];
    const auto game = GameStore(call.database).Find(gameId, call.userId);
    if (!IsResident(call.userId) || !game || !IsPlayedLive(call.database, gameId)) return Response::Success();
    Say(call, call.userId, OtherPlayer(*game, call.userId), LivePVPChannels::Session,
        StatusOf(call, call.userId, gameId), /*seconds=*/0);
    AskResident(call, call.userId, BetweenMessages, Stay(gameId));
    return Response::Success();
}

Routes ResidentRoutes() {
    return {
        {Think, TakeResidentTurn},
        {Move, MakeResidentMove},
        {Stay, StayInLiveMatch},
    };
}

}
