#include "server/social/tournaments.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/algorithms.h"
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
#include "server/players/looks.h"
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
// The average time until computer players have taken all free seats, while a person is waiting.
constexpr double SecondsToFill = 40;
// The same, while other people are online who may still join.
constexpr double SecondsForOthers = 120;
// The average time between two computer players who join, while no person is waiting.
constexpr double SecondsToNextSeat = 90;
// For matches between computer players.
constexpr int TurnsOfAMatch = 18, SecondsToNextTurn = 10;
// The server sends itself this request when something is due in a tournament.
constexpr Endpoint<> GoOnRoute{HttpMethod::Post, "tournament/go-on/{}"};
// Tournaments are kept for some days after their end, because messages in chats link to them.
constexpr double DaysKept = 7;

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
    std::set<int> Changed;  // the indexes of matches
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
bool HasPerson(const RoomTournament& t) {
    return std::ranges::any_of(t.Shown->Matches, [](auto& match) { return HasPerson(*match); });
}
bool IsReady(const MatchDto& match) {
    return std::ranges::all_of(match.Positions, [](auto& seat) { return seat->UserId != 0; });
}
bool IsSeatedIn(const MatchDto& match, int userId) {
    return std::ranges::count(match.Positions, userId, [](auto& seat) { return seat->UserId; }) > 0;
}
auto FirstRound(const RoomTournament& t) {
    return t.Shown->Matches | std::views::take(t.Size() / PlayersPerMatch);
}
bool HasEntered(const RoomTournament& t, int userId) {
    return std::ranges::any_of(FirstRound(t), [=](auto& match) { return IsSeatedIn(*match, userId); });
}

// A random time, from half to one and a half times so many seconds later.
DateTime InAbout(DateTime time, double seconds) {
    return time.AddSeconds(seconds * (0.5 + ThreadSafeRandom::Random().NextDouble()));
}

// ---- Storage ----

// Pictures are saved with the server's address, which may have changed since. This replaces it.
std::vector<Ref<RoomTournament>> TournamentsIn(const std::vector<Database::Row>& rows) {
    std::vector<Ref<RoomTournament>> all;
    for (auto& row : rows) {
        const auto tournament = UnpackKept<RoomTournament>(row[0]);
        if (!tournament) continue;
        Text& image = all.emplace_back(tournament)->Shown->Image;
        const size_t path = image.OrIfEmpty("").View().find("/uploads/");
        if (path != std::string_view::npos) image = Concat(Service<Site>()->url, image.View().substr(path));
    }
    return all;
}

// Null if there is no such tournament, or if its room was removed from game_rooms.json.
Ref<RoomTournament> FindTournament(Database& database, const Text& id) {
    const auto found = TournamentsIn(database.Run("SELECT state FROM tournaments WHERE id = ?", {id}));
    return found.empty() || MembersOfGameRoom(database, found[0]->RoomId).empty() ? nullptr : found[0];
}

GameRoomDto OpenTournamentsOf(Database& database, const Text& roomId) {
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

void TellOfMatches(Call& call, const RoomTournament& t) {
    LexaroTournamentMatchDomainEvent event;
    event.TournamentId = t.Id();
    event.Delta = Make<LexaroTournamentMatchDeltaDto>();
    event.Delta->TimeStamp = Now();
    for (int index : t.Changed) event.Delta->Matches.push_back(t.Shown->Matches[size_t(index)]);
    call.push.SendAt(Now(), ChannelOfTournament(t.Id()), event);
}

void TellRoom(Call& call, const RoomTournament& t) {
    GameRoomTournamentDomainEvent event;
    event.GameRoomId = t.RoomId;
    event.Tournament = t.Shown;
    call.push.SendAt(Now(), ChannelOfRoom(t.RoomId), event);

    const GameRoomDto room = OpenTournamentsOf(call.database, t.RoomId);
    GameRoomTournamentsCountDomainEvent counts;
    counts.GameRoomId = t.RoomId;
    counts.OpenStandardTournamentsCount = room.OpenStandardTournamentsCount;
    counts.OpenSpecialTournamentIds = room.OpenSpecialTournamentIds;
    call.push.SendAt(Now(), ChannelOfRoom(t.RoomId), counts);
}

// When something is due next in the tournament: a computer player joins or takes a turn, or somebody's time
// runs out. Empty if the tournament is over.
std::optional<DateTime> NextStep(Database& database, const RoomTournament& t) {
    if (t.Shown->Status != ACTIVE) return t.IsOver() ? std::nullopt : std::optional(t.NextSeat);
    std::optional<DateTime> next;
    for (auto& fixture : t.Fixtures) {
        const auto due = fixture->TurnsLeft > 0 ? std::optional(fixture->Next)
                                                : GameStore(database).Deadline(fixture->GameId);
        if (due && (!next || *due < *next)) next = due;
    }
    return next;
}

// Plans the next step. Only tournaments that people play in or look at go on all the time. The others catch
// up when somebody looks at them again.
void GoOnLater(Call& call, const RoomTournament& t, bool isSeen) {
    const bool isFollowed = isSeen || HasPerson(t) || call.push.IsHeard(ChannelOfTournament(t.Id()));
    const auto next = isFollowed ? NextStep(call.database, t) : std::nullopt;
    if (next) {
        AskResident(
            call, Crowd()[0]->UserId, std::max((*next - Now()).TotalSeconds(), 1.0), GoOnRoute(t.Id()));
    }
}

void OpenStandardTournament(Call& call, const Text& roomId);  // does nothing if there is one

// Must follow every change of a tournament. Saves it, and tells clients what has changed.
void KeepTournament(Call& call, RoomTournament& t) {
    const Value ended = t.IsOver() ? Value(t.Shown->EndedAt->Ticks()) : Value();
    call.database.Run("INSERT OR REPLACE INTO tournaments VALUES (?, ?, ?, ?, ?)",
        {t.Id(), t.RoomId, int(t.Shown->Status), ended, Pack(t)});
    GoOnLater(call, t, /*isSeen=*/false);
    if (!t.Changed.empty()) TellOfMatches(call, t);
    t.Changed.clear();
    if (!std::exchange(t.IsNews, false)) return;
    TellRoom(call, t);
    // If this was the standard tournament and has begun, the room needs a new one.
    OpenStandardTournament(call, t.RoomId);
}

void NoteWinInChat(Call& call, const RoomTournament& t, const MatchDto& match, MessageType type) {
    TournamentSummaryMessageDto summary;
    summary.PlayerId = match.WinnerId;
    summary.TournamentName = t.Shown->Name;
    summary.TournamentId = t.Id();
    summary.TournamentType = t.Shown->Type;
    for (auto& seat : match.Positions) {
        summary.Scores.insert(
            seat->UserId == match.WinnerId ? summary.Scores.begin() : summary.Scores.end(), seat->Score);
    }
    const Text chat = ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::GameRoom, t.RoomId);
    PostMessage(call, chat, /*senderId=*/0, type, ToJson(summary));  // the server itself is the sender
}

// ---- Matches ----

int RoundOf(const RoomTournament& t, int index) {
    int round = 1;
    int matches = t.Size() / 2;
    while (index >= matches) {
        ++round;
        index -= matches;
        matches /= 2;
    }
    return round;
}

// The index of the match in which the winner plays next. Empty for the final.
std::optional<int> NextMatch(const RoomTournament& t, int index) {
    int first = 0;  // the first match of the round
    for (int matches = t.Size() / 2; matches > 1; matches /= 2) {
        if (index < first + matches) return first + matches + (index - first) / 2;
        first += matches;
    }
    return std::nullopt;
}

void BeginMatch(Call& call, RoomTournament& t, int index, DateTime time) {
    const MatchDto& match = *t.Shown->Matches[size_t(index)];
    Fixture& fixture = *t.Fixtures[size_t(index)];
    if (!HasPerson(match)) {
        fixture.TurnsLeft = TurnsOfAMatch;
        fixture.Next = InAbout(time, SecondsToNextTurn);
        return;
    }
    std::vector<int> players;
    for (auto& seat : match.Positions) players.push_back(seat->UserId);
    // A person gets the first turn.
    std::ranges::stable_partition(players, IsPerson);
    LexaroGameCreateRequest request;
    request.GameType = GameType::LEXARO;
    request.GameMode = GameMode::BLITZ;
    // In this context, the best word decides games that end with equal scores.
    request.StartContext = StartContext::LexaroTournament;
    request.Locale = LocaleOfGameRoom(call.database, t.RoomId);
    request.Metadata.Set(GameRoomKey, t.RoomId);
    request.Metadata.Set(TournamentKey, t.Id());
    request.Metadata.Set("TournamentRound", Concat(RoundOf(t, index)));
    // No player is the caller, so all of them are notified.
    Call server = call;
    server.userId = 0;
    auto game = NewBlitzGame(server, request, players, t.Shown->Config->PlayerTime.TotalSeconds());
    fixture.GameId = game->GameId;
    KeepGame(server, game);
}

void DecideMatch(Call& call, RoomTournament& t, int index, int winnerId, DateTime time) {
    MatchDto& match = *t.Shown->Matches[size_t(index)];
    match.IsFinished = true;
    match.WinnerId = winnerId;
    t.Changed.insert(index);
    if (const auto next = NextMatch(t, index)) {
        const MatchDto& following = *t.Shown->Matches[size_t(*next)];
        following.Positions[size_t(index % PlayersPerMatch)]->UserId = winnerId;
        t.Changed.insert(*next);
        if (HasPerson(match)) NoteWinInChat(call, t, match, MessageType::TOURNAMENT_ROUND);
        if (IsReady(following)) BeginMatch(call, t, *next, time);
        return;
    }
    t.Shown->Status = FINISHED;
    t.Shown->EndedAt = time;
    t.IsNews = true;
    if (HasPerson(t)) NoteWinInChat(call, t, match, MessageType::TOURNAMENT_CHAMPION);
}

// The player with the higher score. With equal scores, it is the one in the first seat.
int LeaderOf(const MatchDto& match) {
    return (*std::ranges::max_element(match.Positions, {}, [](auto& seat) { return seat->Score; }))->UserId;
}

// Plays the next turn of a match between computer players. Better players tend to score more.
void TakeTurn(Call& call, RoomTournament& t, int index) {
    // A turn scores at least so many points, and less than a limit that depends on the player's skill.
    static constexpr int MinScore = 6, LowestLimit = 20, HighestLimit = 50;
    Fixture& fixture = *t.Fixtures[size_t(index)];
    MatchDto& match = *t.Shown->Matches[size_t(index)];
    auto& seat = *match.Positions[size_t(fixture.TurnsLeft % PlayersPerMatch)];
    const double skill = SkillOf(seat.UserId).Choice;  // from 0 to 1
    const int limit = LowestLimit + int((HighestLimit - LowestLimit) * skill);
    seat.Score += ThreadSafeRandom::Random().Next(MinScore, limit);
    t.Changed.insert(index);
    const DateTime time = fixture.Next;
    fixture.Next = InAbout(time, SecondsToNextTurn);
    --fixture.TurnsLeft;
    if (fixture.TurnsLeft > 0) return;
    const int winner = LeaderOf(match);
    // Only tournaments with people count for the room's ranking. The others catch up on many matches at once
    // when somebody looks at them, and would fill it.
    if (HasPerson(t)) {
        for (auto& player : match.Positions) {
            CountRoomScore(call.database, t.RoomId, player->UserId, player->Score, player->UserId == winner);
        }
    }
    DecideMatch(call, t, index, winner, time);
}

// ---- Seats ----

// Gives the user the next free seat. When all seats are taken, the matches begin.
void TakeSeat(Call& call, RoomTournament& t, int userId, DateTime time) {
    const int matches = t.Size() / PlayersPerMatch;
    for (int index = 0; index < matches; ++index) {
        auto& seats = t.Shown->Matches[size_t(index)]->Positions;
        auto free = std::ranges::find(seats, 0, [](auto& seat) { return seat->UserId; });
        if (free == seats.end()) continue;
        (*free)->UserId = userId;
        t.Changed.insert(index);
        break;
    }
    if (!std::ranges::all_of(FirstRound(t), [](auto& match) { return IsReady(*match); })) return;
    t.Shown->Status = ACTIVE;
    t.IsNews = true;
    for (int index = 0; index < matches; ++index) BeginMatch(call, t, index, time);
}

// Picks a computer player to join: one of the room's members, if any of them is still free. Otherwise it is a
// resident, or a player of the crowd in place of a resident who has entered already.
int PickEntrant(Call& call, const RoomTournament& t) {
    std::vector<int> members, guests;
    for (auto [userId, role] : MembersOfGameRoom(call.database, t.RoomId)) {
        if (FindOpponent(userId) && !HasEntered(t, userId)) members.push_back(userId);
    }
    for (auto* some : {&Residents(), &Crowd()}) {
        for (auto& one : *some) {
            if (guests.size() < Residents().size() && !HasEntered(t, one->UserId)) {
                guests.push_back(one->UserId);
            }
        }
    }
    return PickRandom(members.empty() ? guests : members);
}

// Whether other members of the room are online and haven't entered yet.
bool MayOthersJoin(Call& call, const RoomTournament& t) {
    return std::ranges::any_of(MembersOfGameRoom(call.database, t.RoomId), [&](auto& member) {
        return IsPerson(member.first) && !HasEntered(t, member.first) &&
            call.push.IsHeard(ServerEventUtils::GetUserChannelName(member.first).View());
    });
}

DateTime NextSeatAfter(Call& call, const RoomTournament& t, DateTime time) {
    if (!HasPerson(t)) return InAbout(time, SecondsToNextSeat);
    const double secondsToFill = MayOthersJoin(call, t) ? SecondsForOthers : SecondsToFill;
    return InAbout(time, secondsToFill / t.Size());
}

void SeatComputerPlayer(Call& call, RoomTournament& t) {
    const DateTime time = t.NextSeat;
    t.NextSeat = NextSeatAfter(call, t, time);
    TakeSeat(call, t, PickEntrant(call, t), time);
}

Ref<RoomTournament> NewTournament(Call& call, const Text& roomId, const Text& name, LexaroTournamentType type,
    int players, TimeSpan playerTime) {
    auto t = Make<RoomTournament>();
    t->RoomId = roomId;
    t->Shown = Make<LexaroTournamentDto>();
    t->Shown->Id = NewGameId();
    t->Shown->Name = name;
    t->Shown->Type = type;
    t->Shown->Config = Make<LexaroTournamentConfigDto>();
    t->Shown->Config->MaxPlayers = players;
    t->Shown->Config->PlayersPerMatch = PlayersPerMatch;
    t->Shown->Config->PlayerTime = playerTime;
    // Each match eliminates one player.
    for (int index = 0; index < players - 1; ++index) {
        auto& match = *t->Shown->Matches.emplace_back(Make<MatchDto>());
        match.MatchIndex = index;
        for (int seat = 0; seat < PlayersPerMatch; ++seat) match.Positions.push_back(Make<SeatDto>());
        t->Fixtures.push_back(Make<Fixture>());
    }
    t->NextSeat = NextSeatAfter(call, *t, Now());
    t->IsNews = true;
    return t;
}

// ---- Time ----

// Does the next thing that is due in the tournament. Returns false if nothing is.
bool TakeStep(Call& call, RoomTournament& t) {
    if (t.IsOver()) return false;
    const DateTime now = Now();
    if (t.Shown->Status == OPEN && t.NextSeat <= now) {
        SeatComputerPlayer(call, t);
        return true;
    }
    int first = -1;  // the match whose next turn is due before all others
    for (int index = 0; index < int(t.Fixtures.size()); ++index) {
        auto& fixture = *t.Fixtures[size_t(index)];
        if (fixture.TurnsLeft > 0 && fixture.Next <= now &&
            (first < 0 || fixture.Next < t.Fixtures[size_t(first)]->Next)) {
            first = index;
        }
    }
    if (first >= 0) TakeTurn(call, t, first);
    return first >= 0;
}

// Seats and turns are never planned further ahead than InAbout() allows. Those that are were planned while
// the clock was ahead, so they are due now.
void BringForward(RoomTournament& t) {
    const DateTime now = Now();
    const DateTime latest = now.AddSeconds(1.5 * SecondsToNextSeat);
    if (t.NextSeat > latest) t.NextSeat = now;
    for (auto& fixture : t.Fixtures) {
        if (fixture->Next > latest) fixture->Next = now;
    }
}

void GoOnWith(Call& call, RoomTournament& t) {
    BringForward(t);
    bool changed = false;
    while (TakeStep(call, t)) changed = true;
    if (changed) KeepTournament(call, t);
}

// Some computer players have already entered a new tournament.
void OpenStandardTournament(Call& call, const Text& roomId) {
    if (OpenTournamentsOf(call.database, roomId).OpenStandardTournamentsCount) return;
    const int players = Settings::StandardTournamentMaxPlayers();
    const int seconds = Settings::StandardTournamentPlayerTimeS();
    auto t = NewTournament(call, roomId, NameOfGameRoom(call.database, roomId), STANDARD, players,
        TimeSpan::FromSeconds(seconds));
    for (int early = ThreadSafeRandom::Random().Next(1, players / 2); early > 0; --early) {
        TakeSeat(call, *t, PickEntrant(call, *t), Now());
    }
    KeepTournament(call, *t);
}

// The tournaments that the room shows, after everything that was due in them has happened.
std::vector<Ref<RoomTournament>> TournamentsOfRoom(Call& call, const Text& roomId) {
    call.database.Run("DELETE FROM tournaments WHERE ended < ?", {Now().AddDays(-DaysKept).Ticks()});
    auto shown = [&] {
        return TournamentsIn(
            call.database.Run("SELECT state FROM tournaments WHERE room = ? AND (ended IS NULL OR ended > ?)",
                {roomId, Now().AddMinutes(-Settings::GameRoomTournamentEndTimeFilterMin()).Ticks()}));
    };
    for (auto& t : shown()) GoOnWith(call, *t);
    OpenStandardTournament(call, roomId);
    const auto all = shown();
    for (auto& t : all) GoOnLater(call, *t, /*isSeen=*/true);
    return all;
}

// ---- Answers ----

bool IsRoomMember(Call& call, const Text& roomId) {
    return MembersOfGameRoom(call.database, roomId).contains(call.userId);
}

// The id of the game that the user plays in the tournament now, or null.
Text CurrentGameIn(const RoomTournament& t, int userId) {
    for (size_t i = 0; i < t.Fixtures.size(); ++i) {
        auto& match = *t.Shown->Matches[i];
        if (!match.IsFinished && IsSeatedIn(match, userId)) return t.Fixtures[i]->GameId;
    }
    return nullptr;
}

Ref<Response> ShowTournaments(Call& call) {
    if (MembersOfGameRoom(call.database, call.names[0]).empty()) {
        return Response::Failure(LexaroErrors::GameRooms::GameRoomNotFound);
    }
    auto answer = Make<TournamentsResponse>();
    for (auto& t : TournamentsOfRoom(call, call.names[0])) answer->Tournaments.push_back(t->Shown);
    answer->TotalTournaments = int(answer->Tournaments.size());  // all of them are on one page
    return Response::Success<TournamentsResponse>(answer);
}

Ref<Response> ShowTournament(Call& call) {
    auto t = FindTournament(call.database, call.names[0]);
    if (!t) return Response::Failure(TournamentErrors::TournamentNotFound);
    GoOnWith(call, *t);
    GoOnLater(call, *t, /*isSeen=*/true);
    auto answer = Make<TournamentUserResponse>();
    answer->TournamentUser = Make<LexaroTournamentUserDto>();
    answer->TournamentUser->UserId = call.userId;
    answer->TournamentUser->Tournament = t->Shown;
    answer->TournamentUser->CurrentGameId = CurrentGameIn(*t, call.userId);
    return Response::Success<TournamentUserResponse>(answer);
}

// The answer to GoOnRoute. If a player's time has run out, the player loses here, without having to come
// back.
Ref<Response> GoOn(Call& call) {
    auto t = FindTournament(call.database, call.names[0]);
    if (!t) return Response::Success();
    for (auto& fixture : t->Fixtures) {
        const auto due = GameStore(call.database).Deadline(fixture->GameId);
        if (due && *due <= Now()) EndOverdueGame(call, fixture->GameId);
    }
    // Games that have ended above have changed the tournament.
    t = FindTournament(call.database, call.names[0]);
    GoOnWith(call, *t);
    GoOnLater(call, *t, /*isSeen=*/false);
    return Response::Success();
}

Ref<Response> EnterTournament(Call& call) {
    auto t = FindTournament(call.database, call.Body<JoinTournamentRequest>()->TournamentId);
    if (!t) return Response::Failure(TournamentErrors::TournamentNotFound);
    if (!IsRoomMember(call, t->RoomId)) return Response::Failure(LexaroErrors::GameRooms::NotARoomMember);
    GoOnWith(call, *t);
    if (!HasEntered(*t, call.userId)) {
        if (t->Shown->Status != OPEN) return Response::Failure(TournamentErrors::TournamentFull);
        TakeSeat(call, *t, call.userId, Now());
        // Computer players join faster now, because a person is waiting.
        t->NextSeat = NextSeatAfter(call, *t, Now());
        KeepTournament(call, *t);
    }
    auto answer = Make<TournamentJoinResponse>();
    answer->Tournament = t->Shown;
    answer->GameId = CurrentGameIn(*t, call.userId);
    return Response::Success<TournamentJoinResponse>(answer);
}

// All members of the room may use the chats of its tournaments.
Ref<Response> EnterTournamentChat(Call& call) {
    return IsRoomMember(call, RoomOfTournament(call.database, call.names[0]))
        ? Response::Success()
        : Response::Failure(LexaroErrors::GameRooms::NotARoomMember);
}

bool IsTournamentSize(int players) {
    return std::ranges::count(std::array{8, 16, 32, 64}, players) > 0;
}

Ref<Response> CreateTournament(Call& call) {
    const Text& roomId = call.names[0];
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
    if (OpenTournamentsOf(call.database, roomId).OpenSpecialTournamentsCount >=
        Settings::GameRoomMaxSpecialTournamentsCount()) {
        return Response::Failure(LexaroErrors::GameRooms::GameRoomTournamentsFull);
    }
    auto t = NewTournament(call, roomId, name, SPECIAL, request->MaxPlayers, request->PlayerTime);
    if (request->Image) {
        const auto address = KeepPicture(Concat("tournament-", t->Id()), request->Image->ImageStream);
        if (!address) return Response::Failure(Errors::General::ParameterValidationFailed);
        t->Shown->Image = Concat(Service<Site>()->url, *address);
    }
    KeepTournament(call, *t);
    auto answer = Make<TournamentsResponse>();
    answer->Tournaments = {t->Shown};
    return Response::Success<TournamentsResponse>(answer);
}

}

// ---- For other parts of the server ----

void FollowTournamentGame(Call& call, GameDetailDto& game) {
    const auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    auto t = FindTournament(call.database, header->Metadata.Get(TournamentKey));
    if (!t || t->IsOver()) return;
    auto fixture = std::ranges::find(t->Fixtures, game.GameId, [](auto& one) { return one->GameId; });
    if (fixture == t->Fixtures.end()) return;
    const int index = int(fixture - t->Fixtures.begin());
    auto& match = t->Shown->Matches[size_t(index)];
    if (match->IsFinished) return;
    for (auto& seat : match->Positions) seat->Score = game.Player(seat->UserId)->Score;
    t->Changed.insert(index);
    if (game.IsGameOver()) {
        const bool hasWinner = game.WinningPlayerId && IsSeatedIn(*match, game.WinningPlayerId);
        const int winner = hasWinner ? game.WinningPlayerId : LeaderOf(*match);
        DecideMatch(call, *t, index, winner, Now());
        // Leads the winner to the next match.
        header->NextGameId = CurrentGameIn(*t, match->WinnerId);
    }
    KeepTournament(call, *t);
}

void CountOpenTournaments(Database& database, GameRoomDto& room) {
    for (auto& t : TournamentsIn(database.Run(
             "SELECT state FROM tournaments WHERE room = ? AND status = ?", {room.Id, int(OPEN)}))) {
        if (t->Shown->Type == SPECIAL) {
            room.OpenSpecialTournamentIds.push_back(t->Id());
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
    auto t = NewTournament(call, roomId, "Test", SPECIAL, players, TimeSpan::FromMinutes(20));
    KeepTournament(call, *t);
    return t->Id();
}

Text FillTournament(Call& call, const Text& id, int players) {
    auto t = FindTournament(call.database, id);
    if (!t || t->Shown->Status != OPEN || players < 1) return nullptr;
    int seated = 0;
    for (; seated < players && t->Shown->Status == OPEN; ++seated) {
        TakeSeat(call, *t, PickEntrant(call, *t), Now());
    }
    KeepTournament(call, *t);
    return Concat(seated, " players have come");
}

Text CancelTournament(Call& call, const Text& id) {
    auto t = FindTournament(call.database, id);
    if (!t || t->IsOver()) return nullptr;
    t->Shown->Status = CANCELLED;
    t->Shown->EndedAt = Now();
    t->IsNews = true;
    KeepTournament(call, *t);
    return "The tournament is called off";
}

// Plays the running matches between computer players to the end. With `evenLaterOnes`, it also plays those
// that follow: they come later in the list, so they have begun by the time the loop gets there.
Text EndTournamentMatches(Call& call, const Text& id, bool evenLaterOnes) {
    auto t = FindTournament(call.database, id);
    if (!t || t->IsOver()) return nullptr;
    std::vector<int> running;
    for (int index = 0; index < int(t->Fixtures.size()); ++index) {
        if (evenLaterOnes || t->Fixtures[size_t(index)]->TurnsLeft > 0) running.push_back(index);
    }
    int ended = 0;
    for (int index : running) {
        auto& fixture = *t->Fixtures[size_t(index)];
        ended += fixture.TurnsLeft > 0;
        while (fixture.TurnsLeft > 0) {
            fixture.Next = Now();
            TakeTurn(call, *t, index);
        }
    }
    if (!ended) return nullptr;
    KeepTournament(call, *t);
    return Concat(ended, " matches are over");
}

Routes TournamentRoutes() {
    return {
        {Api::ListRoomTournaments, ShowTournaments},
        {Api::CreateTournament, CreateTournament},
        {Api::GetTournament, ShowTournament},
        {Api::JoinTournament, EnterTournament},
        {Api::EnterTournamentChat, EnterTournamentChat},
        {GoOnRoute, GoOn},
    };
}

}
