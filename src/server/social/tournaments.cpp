#include "server/social/tournaments.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/games/board_games.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/modes/blitz.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/appearance.h"
#include "server/social/chat.h"
#include "server/social/game_rooms.h"
#include "server/social/residents.h"
#include "social/api/records/chat_json.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/settings.h"

namespace Lexaro::Server {

using enum LexaroTournamentStatus;
using enum LexaroTournamentType;
using MatchDto = LexaroTournamentMatchDto;
using SeatDto = LexaroTournamentPositionDto;

namespace TournamentErrors = LexaroErrors::LexaroTournaments;

namespace {

constexpr int PlayersPerMatch = 2;
// Until the clock of a match starts. The winner of one match is usually on turn in the next one at once, and
// first sees the result.
constexpr double SecondsToGetReady = 60;
// The average time until computer players have taken all free seats, while a person is waiting.
constexpr double SecondsToFillSeats = 40;
// The same, while other people are online who may still join.
constexpr double SecondsToFillWithOthersOnline = 120;
// The average time between two computer players who join, while no person is waiting.
constexpr double SecondsToNextSeat = 90;
// For matches between computer players.
constexpr int TurnsPerMatch = 18, SecondsToNextTurn = 10;
// The server sends itself this request when something is due in a tournament.
constexpr Endpoint<> ContinueRoute{HttpMethod::Post, "tournament/go-on/{}"};
// Tournaments are kept for some days after their end, because messages in chats link to them.
constexpr double DaysToKeep = 7;

// How a match is played.
struct Fixture : Record {
    Text GameId;  // the game on a board, if a person takes part
    // Only for matches between computer players.
    int TurnsLeft = 0;
    DateTime Next;  // when the next turn is due

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Fixture, GameId = 1, TurnsLeft = 2, Next = 3);

// A tournament. Its matches are listed round by round. The winners of two neighbouring matches, such as the
// first and the second, play each other in the next round.
struct RoomTournament : Record {
    Text RoomId;
    Ref<LexaroTournamentDto> Shown;      // what clients get
    std::vector<Ref<Fixture>> Fixtures;  // one for each match
    DateTime NextSeat;                   // when the next computer player joins

    // Not saved: what clients haven't been told yet.
    std::set<int> ChangedMatches;  // the indexes of matches
    bool IsNews = false;    // the tournament has opened, begun or ended

    const Text& Id() const { return Shown->Id; }
    int Size() const { return Shown->Config->MaxPlayers; }
    bool IsOver() const { return Shown->Status == FINISHED || Shown->Status == CANCELLED; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(RoomTournament, RoomId = 1, Shown = 2, Fixtures = 3, NextSeat = 4);

bool HasPerson(const MatchDto& match) {
    return std::ranges::any_of(match.Positions, [](auto& seat) { return IsPerson(seat->UserId); });
}
bool HasPerson(const RoomTournament& tournament) {
    return std::ranges::any_of(tournament.Shown->Matches, [](auto& match) { return HasPerson(*match); });
}
bool IsReady(const MatchDto& match) {
    return std::ranges::all_of(match.Positions, [](auto& seat) { return seat->UserId != 0; });
}
bool IsSeatedIn(const MatchDto& match, int userId) {
    return std::ranges::count(match.Positions, userId, [](auto& seat) { return seat->UserId; }) > 0;
}
auto FirstRoundOf(const RoomTournament& tournament) {
    return tournament.Shown->Matches | std::views::take(tournament.Size() / PlayersPerMatch);
}
bool HasEntered(const RoomTournament& tournament, int userId) {
    return std::ranges::any_of(
        FirstRoundOf(tournament), [=](auto& match) { return IsSeatedIn(*match, userId); });
}

// A random time, from half to one and a half times so many seconds later.
DateTime RandomTimeAfter(DateTime time, double seconds) {
    return time.AddSeconds(seconds * (0.5 + ThreadSafeRandom::Random().NextDouble()));
}

// ---- Storage ----

// Pictures are saved with the server's address, which may have changed since. This replaces it.
std::vector<Ref<RoomTournament>> ReadTournaments(const std::vector<Database::Row>& rows) {
    std::vector<Ref<RoomTournament>> tournaments;
    for (auto& row : rows) {
        const auto tournament = UnpackStored<RoomTournament>(row[0]);
        if (!tournament) continue;
        Text& image = tournaments.emplace_back(tournament)->Shown->Image;
        const size_t path = image.OrIfEmpty("").View().find("/uploads/");
        if (path != std::string_view::npos) image = Concat(Service<Site>()->url, image.View().substr(path));
    }
    return tournaments;
}

// Null if there is no such tournament, or if its room was removed from game_rooms.json.
Ref<RoomTournament> FindTournament(Database& database, const Text& id) {
    const auto found = ReadTournaments(database.Run("SELECT state FROM tournaments WHERE id = ?", {id}));
    return found.empty() || MembersOfGameRoom(database, found[0]->RoomId).empty() ? nullptr : found[0];
}

GameRoomDto CountOpenTournamentsOf(Database& database, const Text& roomId) {
    GameRoomDto room;
    room.Id = roomId;
    CountOpenTournaments(database, room);
    return room;
}

Text ChannelOfRoom(const Text& roomId) {
    return Concat("private-gameroom-", roomId);
}
Text ChannelOfTournament(const Text& id) {
    return Concat("private-tournament-", id);
}

// ---- News for clients ----

void SendChangedMatches(Call& call, const RoomTournament& tournament) {
    LexaroTournamentMatchDomainEvent event;
    event.TournamentId = tournament.Id();
    event.Delta = Make<LexaroTournamentMatchDeltaDto>();
    event.Delta->TimeStamp = Now();
    for (int index : tournament.ChangedMatches) {
        event.Delta->Matches.push_back(tournament.Shown->Matches[size_t(index)]);
    }
    call.push.SendAt(Now(), ChannelOfTournament(tournament.Id()), event);
}

void NotifyRoom(Call& call, const RoomTournament& tournament) {
    GameRoomTournamentDomainEvent event;
    event.GameRoomId = tournament.RoomId;
    event.Tournament = tournament.Shown;
    call.push.SendAt(Now(), ChannelOfRoom(tournament.RoomId), event);

    const GameRoomDto room = CountOpenTournamentsOf(call.database, tournament.RoomId);
    GameRoomTournamentsCountDomainEvent counts;
    counts.GameRoomId = tournament.RoomId;
    counts.OpenStandardTournamentsCount = room.OpenStandardTournamentsCount;
    counts.OpenSpecialTournamentIds = room.OpenSpecialTournamentIds;
    call.push.SendAt(Now(), ChannelOfRoom(tournament.RoomId), counts);
}

// When something is due next in the tournament: a computer player joins or takes a turn, or somebody's time
// runs out. Empty if the tournament is over.
std::optional<DateTime> NextStep(Database& database, const RoomTournament& tournament) {
    if (tournament.Shown->Status != ACTIVE) {
        return tournament.IsOver() ? std::nullopt : std::optional(tournament.NextSeat);
    }
    std::optional<DateTime> next;
    for (auto& fixture : tournament.Fixtures) {
        const auto due = fixture->TurnsLeft > 0 ? std::optional(fixture->Next)
                                                : GameStore(database).FindDeadline(fixture->GameId);
        if (due && (!next || *due < *next)) next = due;
    }
    return next;
}

// Plans the next step. Only tournaments that people play in or look at go on all the time. The others catch
// up when somebody looks at them again.
void ScheduleNextStep(Call& call, const RoomTournament& tournament, bool isSeen) {
    const bool isFollowed =
        isSeen || HasPerson(tournament) || call.push.HasSubscriber(ChannelOfTournament(tournament.Id()));
    const auto next = isFollowed ? NextStep(call.database, tournament) : std::nullopt;
    if (next) {
        ScheduleErrand(call, Crowd()[0]->UserId, std::max((*next - Now()).TotalSeconds(), 1.0),
            ContinueRoute(tournament.Id()));
    }
}

void OpenStandardTournament(Call& call, const Text& roomId);  // does nothing if there is one

// Must follow every change of a tournament. Saves it, and tells clients what has changed.
void SaveTournament(Call& call, RoomTournament& tournament) {
    const Value ended = tournament.IsOver() ? Value(tournament.Shown->EndedAt->Ticks()) : Value();
    call.database.Run("INSERT OR REPLACE INTO tournaments VALUES (?, ?, ?, ?, ?)",
        {tournament.Id(), tournament.RoomId, int(tournament.Shown->Status), ended, Pack(tournament)});
    ScheduleNextStep(call, tournament, /*isSeen=*/false);
    if (!tournament.ChangedMatches.empty()) SendChangedMatches(call, tournament);
    tournament.ChangedMatches.clear();
    if (!std::exchange(tournament.IsNews, false)) return;
    NotifyRoom(call, tournament);
    // If this was the standard tournament and has begun, the room needs a new one.
    OpenStandardTournament(call, tournament.RoomId);
}

void PostWinInChat(Call& call, const RoomTournament& tournament, const MatchDto& match, MessageType type) {
    TournamentSummaryMessageDto summary;
    summary.PlayerId = match.WinnerId;
    summary.TournamentName = tournament.Shown->Name;
    summary.TournamentId = tournament.Id();
    summary.TournamentType = tournament.Shown->Type;
    for (auto& seat : match.Positions) {
        summary.Scores.insert(
            seat->UserId == match.WinnerId ? summary.Scores.begin() : summary.Scores.end(), seat->Score);
    }
    const Text chat = ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::GameRoom, tournament.RoomId);
    PostMessage(call, chat, /*senderId=*/0, type, ToJson(summary));  // the server itself is the sender
}

// ---- Matches ----

int RoundOf(const RoomTournament& tournament, int index) {
    int round = 1;
    int matches = tournament.Size() / 2;
    while (index >= matches) {
        ++round;
        index -= matches;
        matches /= 2;
    }
    return round;
}

// The index of the match in which the winner plays next. Empty for the final.
std::optional<int> NextMatchIndex(const RoomTournament& tournament, int index) {
    int firstIndex = 0;  // the first match of the round
    for (int matches = tournament.Size() / 2; matches > 1; matches /= 2) {
        if (index < firstIndex + matches) return firstIndex + matches + (index - firstIndex) / 2;
        firstIndex += matches;
    }
    return std::nullopt;
}

void BeginMatch(Call& call, RoomTournament& tournament, int index, DateTime time) {
    const MatchDto& match = *tournament.Shown->Matches[size_t(index)];
    Fixture& fixture = *tournament.Fixtures[size_t(index)];
    if (!HasPerson(match)) {
        fixture.TurnsLeft = TurnsPerMatch;
        fixture.Next = RandomTimeAfter(time, SecondsToNextTurn);
        return;
    }
    std::vector<int> players;
    for (auto& seat : match.Positions) players.push_back(seat->UserId);
    // A person gets the first turn. Between two people, chance decides.
    players = SimpleShuffle(std::move(players));
    std::ranges::stable_partition(players, IsPerson);
    LexaroGameCreateRequest request;
    request.GameType = GameType::LEXARO;
    request.GameMode = GameMode::BLITZ;
    // In this context, the best word decides games that end with equal scores.
    request.StartContext = StartContext::LexaroTournament;
    request.Locale = LocaleOfGameRoom(call.database, tournament.RoomId);
    request.Metadata.Set(GameRoomKey, tournament.RoomId);
    request.Metadata.Set(TournamentKey, tournament.Id());
    request.Metadata.Set("TournamentRound", Concat(RoundOf(tournament, index)));
    // No player is the caller, so all of them are notified.
    Call server = call;
    server.userId = 0;
    auto game = NewBlitzGame(
        server, request, players, tournament.Shown->Config->PlayerTime.TotalSeconds(), SecondsToGetReady);
    fixture.GameId = game->GameId;
    SaveNewGame(server, game);
}

void DecideMatch(Call& call, RoomTournament& tournament, int index, int winnerId, DateTime time) {
    MatchDto& match = *tournament.Shown->Matches[size_t(index)];
    match.IsFinished = true;
    match.WinnerId = winnerId;
    tournament.ChangedMatches.insert(index);
    if (const auto next = NextMatchIndex(tournament, index)) {
        const MatchDto& following = *tournament.Shown->Matches[size_t(*next)];
        following.Positions[size_t(index % PlayersPerMatch)]->UserId = winnerId;
        tournament.ChangedMatches.insert(*next);
        if (HasPerson(match)) PostWinInChat(call, tournament, match, MessageType::TOURNAMENT_ROUND);
        if (IsReady(following)) BeginMatch(call, tournament, *next, time);
        return;
    }
    tournament.Shown->Status = FINISHED;
    tournament.Shown->EndedAt = time;
    tournament.IsNews = true;
    if (HasPerson(tournament)) PostWinInChat(call, tournament, match, MessageType::TOURNAMENT_CHAMPION);
}

// The player with the higher score. With equal scores, it is the one in the first seat.
int LeaderOf(const MatchDto& match) {
    return (*std::ranges::max_element(match.Positions, {}, [](auto& seat) { return seat->Score; }))->UserId;
}

// Plays the next turn of a match between computer players. Better players tend to score more.
void PlayNextTurn(Call& call, RoomTournament& tournament, int index) {
    // A turn scores at least so many points, and less than a limit that depends on the player's skill.
    static constexpr int MinScore = 6, LowestLimit = 20, HighestLimit = 50;
    Fixture& fixture = *tournament.Fixtures[size_t(index)];
    MatchDto& match = *tournament.Shown->Matches[size_t(index)];
    auto& seat = *match.Positions[size_t(fixture.TurnsLeft % PlayersPerMatch)];
    const double skill = SkillOf(seat.UserId).Choice;  // from 0 to 1
    const int limit = LowestLimit + int((HighestLimit - LowestLimit) * skill);
    seat.Score += ThreadSafeRandom::Random().Next(MinScore, limit);
    tournament.ChangedMatches.insert(index);
    const DateTime time = fixture.Next;
    fixture.Next = RandomTimeAfter(time, SecondsToNextTurn);
    --fixture.TurnsLeft;
    if (fixture.TurnsLeft > 0) return;
    const int winner = LeaderOf(match);
    // Only tournaments with people count for the room's ranking. The others catch up on many matches at once
    // when somebody looks at them, and would fill it.
    if (HasPerson(tournament)) {
        for (auto& player : match.Positions) {
            AddRoomScore(
                call.database, tournament.RoomId, player->UserId, player->Score, player->UserId == winner);
        }
    }
    DecideMatch(call, tournament, index, winner, time);
}

// ---- Seats ----

// Gives the user the next free seat. When all seats are taken, the matches begin.
void GiveSeat(Call& call, RoomTournament& tournament, int userId, DateTime time) {
    const int matches = tournament.Size() / PlayersPerMatch;
    for (int index = 0; index < matches; ++index) {
        auto& seats = tournament.Shown->Matches[size_t(index)]->Positions;
        auto freeSeat = std::ranges::find(seats, 0, [](auto& seat) { return seat->UserId; });
        if (freeSeat == seats.end()) continue;
        (*freeSeat)->UserId = userId;
        tournament.ChangedMatches.insert(index);
        break;
    }
    if (!std::ranges::all_of(FirstRoundOf(tournament), [](auto& match) { return IsReady(*match); })) return;
    tournament.Shown->Status = ACTIVE;
    tournament.IsNews = true;
    for (int index = 0; index < matches; ++index) BeginMatch(call, tournament, index, time);
}

// Picks a computer player to join: one of the room's members, if any of them is still free. Otherwise it is a
// resident, or a player of the crowd in place of a resident who has entered already.
int PickEntrant(Call& call, const RoomTournament& tournament) {
    std::vector<int> roomMembers, guests;
    for (auto [userId, role] : MembersOfGameRoom(call.database, tournament.RoomId)) {
        if (FindOpponent(userId) && !HasEntered(tournament, userId)) roomMembers.push_back(userId);
    }
    for (auto* opponents : {&Residents(), &Crowd()}) {
        for (auto& opponent : *opponents) {
            if (guests.size() < Residents().size() && !HasEntered(tournament, opponent->UserId)) {
                guests.push_back(opponent->UserId);
            }
        }
    }
    return PickRandom(roomMembers.empty() ? guests : roomMembers);
}

// Whether other members of the room are online and haven't entered yet.
bool MayOthersJoin(Call& call, const RoomTournament& tournament) {
    return std::ranges::any_of(MembersOfGameRoom(call.database, tournament.RoomId), [&](auto& member) {
        return IsPerson(member.first) && !HasEntered(tournament, member.first) &&
            call.push.HasSubscriber(ServerEventUtils::GetUserChannelName(member.first).View());
    });
}

DateTime NextSeatAfter(Call& call, const RoomTournament& tournament, DateTime time) {
    if (!HasPerson(tournament)) return RandomTimeAfter(time, SecondsToNextSeat);
    const double secondsToFill =
        MayOthersJoin(call, tournament) ? SecondsToFillWithOthersOnline : SecondsToFillSeats;
    return RandomTimeAfter(time, secondsToFill / tournament.Size());
}

void SeatComputerPlayer(Call& call, RoomTournament& tournament) {
    const DateTime time = tournament.NextSeat;
    tournament.NextSeat = NextSeatAfter(call, tournament, time);
    GiveSeat(call, tournament, PickEntrant(call, tournament), time);
}

Ref<RoomTournament> MakeTournament(Call& call, const Text& roomId, const Text& name,
    LexaroTournamentType type, int players, TimeSpan playerTime) {
    auto tournament = Make<RoomTournament>();
    tournament->RoomId = roomId;
    tournament->Shown = Make<LexaroTournamentDto>();
    tournament->Shown->Id = NewGameId();
    tournament->Shown->Name = name;
    tournament->Shown->Type = type;
    tournament->Shown->Config = Make<LexaroTournamentConfigDto>();
    tournament->Shown->Config->MaxPlayers = players;
    tournament->Shown->Config->PlayersPerMatch = PlayersPerMatch;
    tournament->Shown->Config->PlayerTime = playerTime;
    // Each match eliminates one player.
    for (int index = 0; index < players - 1; ++index) {
        auto& match = *tournament->Shown->Matches.emplace_back(Make<MatchDto>());
        match.MatchIndex = index;
        for (int seat = 0; seat < PlayersPerMatch; ++seat) match.Positions.push_back(Make<SeatDto>());
        tournament->Fixtures.push_back(Make<Fixture>());
    }
    tournament->NextSeat = NextSeatAfter(call, *tournament, Now());
    tournament->IsNews = true;
    return tournament;
}

// ---- Time ----

// Does the next thing that is due in the tournament. Returns false if nothing is.
bool DoNextStep(Call& call, RoomTournament& tournament) {
    if (tournament.IsOver()) return false;
    const DateTime now = Now();
    if (tournament.Shown->Status == OPEN && tournament.NextSeat <= now) {
        SeatComputerPlayer(call, tournament);
        return true;
    }
    int nextIndex = -1;  // the match whose next turn is due before all others
    for (int index = 0; index < int(tournament.Fixtures.size()); ++index) {
        auto& fixture = *tournament.Fixtures[size_t(index)];
        if (fixture.TurnsLeft > 0 && fixture.Next <= now &&
            (nextIndex < 0 || fixture.Next < tournament.Fixtures[size_t(nextIndex)]->Next)) {
            nextIndex = index;
        }
    }
    if (nextIndex >= 0) PlayNextTurn(call, tournament, nextIndex);
    return nextIndex >= 0;
}

// Seats and turns are never planned further ahead than RandomTimeAfter() allows. Those that are were planned
// while the clock was ahead, so they are due now.
void CorrectFutureDates(RoomTournament& tournament) {
    const DateTime now = Now();
    const DateTime latest = now.AddSeconds(1.5 * SecondsToNextSeat);
    if (tournament.NextSeat > latest) tournament.NextSeat = now;
    for (auto& fixture : tournament.Fixtures) {
        if (fixture->Next > latest) fixture->Next = now;
    }
}

void CatchUp(Call& call, RoomTournament& tournament) {
    CorrectFutureDates(tournament);
    bool hasChanged = false;
    while (DoNextStep(call, tournament)) hasChanged = true;
    if (hasChanged) SaveTournament(call, tournament);
}

// Some computer players have already entered a new tournament.
void OpenStandardTournament(Call& call, const Text& roomId) {
    if (CountOpenTournamentsOf(call.database, roomId).OpenStandardTournamentsCount) return;
    const int players = Settings::StandardTournamentMaxPlayers();
    const int seconds = Settings::StandardTournamentPlayerTimeS();
    auto tournament = MakeTournament(call, roomId, NameOfGameRoom(call.database, roomId), STANDARD, players,
        TimeSpan::FromSeconds(seconds));
    for (int entrantsLeft = ThreadSafeRandom::Random().Next(1, players / 2); entrantsLeft > 0;
        --entrantsLeft) {
        GiveSeat(call, *tournament, PickEntrant(call, *tournament), Now());
    }
    SaveTournament(call, *tournament);
}

// The tournaments that the room shows, after everything that was due in them has happened.
std::vector<Ref<RoomTournament>> CatchUpTournamentsOf(Call& call, const Text& roomId) {
    call.database.Run("DELETE FROM tournaments WHERE ended < ?", {Now().AddDays(-DaysToKeep).Ticks()});
    auto findShown = [&] {
        return ReadTournaments(
            call.database.Run("SELECT state FROM tournaments WHERE room = ? AND (ended IS NULL OR ended > ?)",
                {roomId, Now().AddMinutes(-Settings::GameRoomTournamentEndTimeFilterMin()).Ticks()}));
    };
    for (auto& tournament : findShown()) CatchUp(call, *tournament);
    OpenStandardTournament(call, roomId);
    const auto tournaments = findShown();
    for (auto& tournament : tournaments) ScheduleNextStep(call, *tournament, /*isSeen=*/true);
    return tournaments;
}

// ---- Answers ----

bool IsRoomMember(Call& call, const Text& roomId) {
    return MembersOfGameRoom(call.database, roomId).contains(call.userId);
}

// The id of the game that the user plays in the tournament now, or null.
Text CurrentGameIn(const RoomTournament& tournament, int userId) {
    for (size_t i = 0; i < tournament.Fixtures.size(); ++i) {
        auto& match = *tournament.Shown->Matches[i];
        if (!match.IsFinished && IsSeatedIn(match, userId)) return tournament.Fixtures[i]->GameId;
    }
    return nullptr;
}

Ref<Response> ShowTournaments(Call& call) {
    if (MembersOfGameRoom(call.database, call.pathArguments[0]).empty()) {
        return Response::Failure(LexaroErrors::GameRooms::GameRoomNotFound);
    }
    auto answer = Make<TournamentsResponse>();
    for (auto& tournament : CatchUpTournamentsOf(call, call.pathArguments[0])) {
        answer->Tournaments.push_back(tournament->Shown);
    }
    answer->TotalTournaments = int(answer->Tournaments.size());  // all of them are on one page
    return Response::Success<TournamentsResponse>(answer);
}

Ref<Response> ShowTournament(Call& call) {
    auto tournament = FindTournament(call.database, call.pathArguments[0]);
    if (!tournament) return Response::Failure(TournamentErrors::TournamentNotFound);
    CatchUp(call, *tournament);
    ScheduleNextStep(call, *tournament, /*isSeen=*/true);
    auto answer = Make<TournamentUserResponse>();
    answer->TournamentUser = Make<LexaroTournamentUserDto>();
    answer->TournamentUser->UserId = call.userId;
    answer->TournamentUser->Tournament = tournament->Shown;
    answer->TournamentUser->CurrentGameId = CurrentGameIn(*tournament, call.userId);
    return Response::Success<TournamentUserResponse>(answer);
}

// The answer to ContinueRoute. If a player's time has run out, the player loses here, without having to come
// back.
Ref<Response> ContinueTournament(Call& call) {
    auto tournament = FindTournament(call.database, call.pathArguments[0]);
    if (!tournament) return Response::Success();
    for (auto& fixture : tournament->Fixtures) {
        const auto due = GameStore(call.database).FindDeadline(fixture->GameId);
        if (due && *due <= Now()) EndOverdueGame(call, fixture->GameId);
    }
    // Games that have ended above have changed the tournament.
    tournament = FindTournament(call.database, call.pathArguments[0]);
    CatchUp(call, *tournament);
    ScheduleNextStep(call, *tournament, /*isSeen=*/false);
    return Response::Success();
}

Ref<Response> EnterTournament(Call& call) {
    auto tournament = FindTournament(call.database, call.Body<JoinTournamentRequest>()->TournamentId);
    if (!tournament) return Response::Failure(TournamentErrors::TournamentNotFound);
    if (!IsRoomMember(call, tournament->RoomId)) {
        return Response::Failure(LexaroErrors::GameRooms::NotARoomMember);
    }
    CatchUp(call, *tournament);
    if (!HasEntered(*tournament, call.userId)) {
        if (tournament->Shown->Status != OPEN) return Response::Failure(TournamentErrors::TournamentFull);
        GiveSeat(call, *tournament, call.userId, Now());
        // Computer players join faster now, because a person is waiting.
        tournament->NextSeat = NextSeatAfter(call, *tournament, Now());
        SaveTournament(call, *tournament);
    }
    auto answer = Make<TournamentJoinResponse>();
    answer->Tournament = tournament->Shown;
    answer->GameId = CurrentGameIn(*tournament, call.userId);
    return Response::Success<TournamentJoinResponse>(answer);
}

// All members of the room may use the chats of its tournaments.
Ref<Response> EnterTournamentChat(Call& call) {
    return IsRoomMember(call, RoomOfTournament(call.database, call.pathArguments[0]))
        ? Response::Success()
        : Response::Failure(LexaroErrors::GameRooms::NotARoomMember);
}

bool IsTournamentSize(int players) {
    return std::ranges::count(std::array{8, 16, 32, 64}, players) > 0;
}

Ref<Response> CreateTournament(Call& call) {
    const Text& roomId = call.pathArguments[0];
    const auto members = MembersOfGameRoom(call.database, roomId);
    if (!members.contains(call.userId)) return Response::Failure(LexaroErrors::GameRooms::NotARoomMember);
    if (members.at(call.userId) < GameRoomMembershipRoles::Admin) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    static constexpr size_t MinNameBytes = 2, MaxNameLength = 30;
    static constexpr double MinPlayerMinutes = 1, MaxPlayerMinutes = 72 * 60;
    const auto request = call.Body<CreateTournamentRequest>();
    const Text name = Trim(request->Name);
    const double minutes = request->PlayerTime.TotalMinutes();
    const bool isNameValid = IsPresentable(name, MaxNameLength) && name.Size() >= MinNameBytes;
    const bool isTimeValid = minutes >= MinPlayerMinutes && minutes <= MaxPlayerMinutes;
    if (!isNameValid || !isTimeValid || !IsTournamentSize(request->MaxPlayers)) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    if (CountOpenTournamentsOf(call.database, roomId).OpenSpecialTournamentsCount >=
        Settings::GameRoomMaxSpecialTournamentsCount()) {
        return Response::Failure(LexaroErrors::GameRooms::GameRoomTournamentsFull);
    }
    auto tournament = MakeTournament(call, roomId, name, SPECIAL, request->MaxPlayers, request->PlayerTime);
    if (request->Image) {
        const auto address =
            StorePicture(Concat("tournament-", tournament->Id()), request->Image->ImageStream);
        if (!address) return Response::Failure(Errors::General::ParameterValidationFailed);
        tournament->Shown->Image = Concat(Service<Site>()->url, *address);
    }
    SaveTournament(call, *tournament);
    auto answer = Make<TournamentsResponse>();
    answer->Tournaments = {tournament->Shown};
    return Response::Success<TournamentsResponse>(answer);
}

}

// ---- For other parts of the server ----

void UpdateTournament(Call& call, GameDetailDto& game) {
    const auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    auto tournament = FindTournament(call.database, header->Metadata.Get(TournamentKey));
    if (!tournament || tournament->IsOver()) return;
    auto fixture = std::ranges::find(
        tournament->Fixtures, game.GameId, [](auto& fixtureOfMatch) { return fixtureOfMatch->GameId; });
    if (fixture == tournament->Fixtures.end()) return;
    const int index = int(fixture - tournament->Fixtures.begin());
    auto& match = tournament->Shown->Matches[size_t(index)];
    if (match->IsFinished) return;
    for (auto& seat : match->Positions) seat->Score = game.Player(seat->UserId)->Score;
    tournament->ChangedMatches.insert(index);
    if (game.IsGameOver()) {
        const bool hasWinner = game.WinningPlayerId && IsSeatedIn(*match, game.WinningPlayerId);
        const int winner = hasWinner ? game.WinningPlayerId : LeaderOf(*match);
        DecideMatch(call, *tournament, index, winner, Now());
        // Leads the winner to the next match.
        header->NextGameId = CurrentGameIn(*tournament, match->WinnerId);
    }
    SaveTournament(call, *tournament);
}

void CountOpenTournaments(Database& database, GameRoomDto& room) {
    for (auto& tournament : ReadTournaments(database.Run(
             "SELECT state FROM tournaments WHERE room = ? AND status = ?", {room.Id, int(OPEN)}))) {
        if (tournament->Shown->Type == SPECIAL) {
            room.OpenSpecialTournamentIds.push_back(tournament->Id());
        } else {
            ++room.OpenStandardTournamentsCount;
        }
    }
    room.OpenSpecialTournamentsCount = int(room.OpenSpecialTournamentIds.size());
}

Text RoomOfTournament(Database& database, const Text& id) {
    const auto rows = database.Run("SELECT room FROM tournaments WHERE id = ?", {id});
    return rows.empty() ? Text() : rows[0][0].ToText();
}

bool MayListenToTournaments(const Call& call, const Text& channel) {
    const Text room = ChannelOfRoom("");
    const Text tournament = ChannelOfTournament("");
    const bool isRoom = channel.View().starts_with(room.View());
    if (!isRoom && !channel.View().starts_with(tournament.View())) return false;
    const Text id = channel.View().substr((isRoom ? room : tournament).Size());
    const Text roomId = isRoom ? id : RoomOfTournament(call.database, id);
    return MembersOfGameRoom(call.database, roomId).contains(call.userId);
}

// ---- For developers ----

Text OpenTestTournament(Call& call, const Text& roomId, int players) {
    if (!IsRoomMember(call, roomId) || !IsTournamentSize(players)) return nullptr;
    auto tournament = MakeTournament(call, roomId, "Test", SPECIAL, players, TimeSpan::FromMinutes(20));
    SaveTournament(call, *tournament);
    return tournament->Id();
}

Text FillTournament(Call& call, const Text& id, int players) {
    auto tournament = FindTournament(call.database, id);
    if (!tournament || tournament->Shown->Status != OPEN || players < 1) return nullptr;
    int seatedCount = 0;
    for (; seatedCount < players && tournament->Shown->Status == OPEN; ++seatedCount) {
        GiveSeat(call, *tournament, PickEntrant(call, *tournament), Now());
    }
    SaveTournament(call, *tournament);
    return Concat(seatedCount, " players have come");
}

Text CancelTournament(Call& call, const Text& id) {
    auto tournament = FindTournament(call.database, id);
    if (!tournament || tournament->IsOver()) return nullptr;
    tournament->Shown->Status = CANCELLED;
    tournament->Shown->EndedAt = Now();
    tournament->IsNews = true;
    SaveTournament(call, *tournament);
    return "The tournament is called off";
}

// Plays the running matches between computer players to the end. With `evenLaterOnes`, it also plays those
// that follow: they come later in the list, so they have begun by the time the loop gets there.
Text EndTournamentMatches(Call& call, const Text& id, bool evenLaterOnes) {
    auto tournament = FindTournament(call.database, id);
    if (!tournament || tournament->IsOver()) return nullptr;
    std::vector<int> matchIndexes;
    for (int index = 0; index < int(tournament->Fixtures.size()); ++index) {
        if (evenLaterOnes || tournament->Fixtures[size_t(index)]->TurnsLeft > 0) {
            matchIndexes.push_back(index);
        }
    }
    int endedCount = 0;
    for (int index : matchIndexes) {
        auto& fixture = *tournament->Fixtures[size_t(index)];
        endedCount += fixture.TurnsLeft > 0;
        while (fixture.TurnsLeft > 0) {
            fixture.Next = Now();
            PlayNextTurn(call, *tournament, index);
        }
    }
    if (!endedCount) return nullptr;
    SaveTournament(call, *tournament);
    return Concat(endedCount, " matches are over");
}

Routes TournamentRoutes() {
    return {
        {Api::ListRoomTournaments, ShowTournaments},
        {Api::CreateTournament, CreateTournament},
        {Api::GetTournament, ShowTournament},
        {Api::JoinTournament, EnterTournament},
        {Api::EnterTournamentChat, EnterTournamentChat},
        {ContinueRoute, ContinueTournament},
    };
}

}
