// Measures what frequent requests cost the server, in milliseconds of processor time. Each row has these
// numbers:
//
//   small     on a server with 100 players and 1,000 matches
//   large     on a server with 10,000 players and 100,000 matches
//   veteran   on the large server, for a player with 3,000 matches and 1,000 friends
//
// A row is an error if `large` is more than MaxRatio times `small`, or `veteran` more than MaxRatioForVeteran
// times. Requests for lists that are long by themselves (isLongList) may cost a veteran more.
//
//   ./test --bench Growth
#include <benchmark/benchmark.h>

#include <ctime>

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/friends.h"
#include "social/api/records/players.h"
#include "social/api/records/reactions.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Pack;
namespace fs = std::filesystem;

namespace {

constexpr int ComputerPlayer = 11;
constexpr double MaxRatio = 2, MaxRatioForVeteran = 10;
// How often each request is sent. The cheapest time counts, because a busy machine can only add to it.
constexpr int Repetitions = 20;

struct Citizen : Player {
    using Player::Player;
    // The versions of the player's running and past matches, as the client knows them.
    OrderedMap<Text, int> games{}, past{};
    std::vector<Ref<GameDetailDto>> onTurn{};  // matches in which it is the player's turn
    Ref<GameDetailDto> withComputer{};
    size_t playedCount = 0;  // how many of the matches in `onTurn` have had their turn
};

// A server with many players and matches.
class Town {
public:
    Town(int players, int matches) {
        Start(0);
        Citizen other(_process->Url(), "Other");
        for (auto* name : {"Everyday", "Veteran"}) {
            auto& citizen = _citizens.emplace_back(_process->Url(), name);
            PlayMatch(citizen, other);
            for (int i = 0; i < Repetitions; ++i) PlayMatch(citizen, other, 2);
        }
        _process->Kill();
        {
            Server::Database database(_folder / "server.db");
            const int first = AddNeighbours(database, Everyday().userId, players, matches);
            AddFriends(database, Everyday().userId, first, 20);
            AddTwoYears(database, Veteran().userId, first);
        }
        Start(_process->Port());
        for (auto& citizen : _citizens) LoadKnownGames(citizen);
        AwaitIdleServer();
    }
    ~Town() {
        _process->Kill();
        fs::remove_all(_folder);
    }

    Citizen& Everyday() { return _citizens[0]; }
    Citizen& Veteran() { return _citizens[1]; }

    // Sends the request several times, and returns its lowest cost in milliseconds.
    double Cost(const std::function<Client::PreparedRequest()>& build) const {
        double least = std::numeric_limits<double>::infinity();
        for (int i = 0; i < Repetitions; ++i) {
            auto sent = build();
            sent.headers.push_back("Content-Type: application/x-protobuf");
            const double before = ProcessorTime();
            const auto reply = sent.Send();
            least = std::min(least, ProcessorTime() - before);
            if (const auto answer = Server::Unpack<Response>(reply.body); !answer->IsSuccess) {
                throw InvalidOperation(Concat(sent.url, ": ", answer->Error->Message));
            }
        }
        return least;
    }

private:
    // Starts the server, and finds its process.
    void Start(int port) {
        _process = std::make_unique<ServerProcess>(
            _folder, std::vector<std::string>{"--test", "--port", Concat(port)});
        std::ifstream children("/proc/thread-self/children");
        while (children >> _processId) continue;  // the newest process is the last
    }
    // The server's processor time in milliseconds.
    double ProcessorTime() const {
        clockid_t clock;
        timespec time;
        if (clock_getcpuclockid(_processId, &clock) != 0 || clock_gettime(clock, &time) != 0) {
            throw InvalidOperation("The server is gone");
        }
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }

    // Fills in what the player's client knows.
    static void LoadKnownGames(Citizen& citizen) {
        const LexaroGameListRequest nothing;
        const auto running = citizen.Post<HarbixGamesListResponse>("hxgame/list", nothing);
        for (auto& game : running->Games) {
            citizen.games.Set(game->GameId, game->Version);
            if (game->CurrentPlayerId == citizen.userId && !game->IsGameOver()) {
                citizen.onTurn.push_back(game);
            }
        }
        const auto past = citizen.Post<HarbixGameHistory>("hxgame/history", nothing);
        for (auto& game : past->Games) citizen.past.Set(game->GameId, game->Version);
        LexaroGameCreateRequest request;
        request.SetOpponentUserId(ComputerPlayer);
        citizen.withComputer = citizen.Post<GameDetailDto>("hxgame", request);
        // This makes the server count the places of all players.
        citizen.Build(HttpMethod::Get, Concat("profile/get/", citizen.userId)).Send();
    }
    // Waits until the server is idle. By then, it has copied the database and counted the players' places.
    void AwaitIdleServer() const {
        for (double before = -1e3; ProcessorTime() - before > 2;
            std::this_thread::sleep_for(std::chrono::milliseconds(500))) {
            before = ProcessorTime();
        }
    }

    const fs::path _folder = fs::temp_directory_path() / Guid::New().Digits();
    std::unique_ptr<ServerProcess> _process;
    int _processId = 0;
    std::vector<Citizen> _citizens;
};

// A request that is measured.
struct MeasuredRequest {
    const char* name;
    Client::PreparedRequest (*build)(Citizen& citizen);
    // Whether the answer lists all that a veteran has: 3,000 matches, as many opponents, or 2,000 messages.
    bool isLongList = false;
};

Client::PreparedRequest BuildGet(const Citizen& citizen, const std::string& route) {
    return citizen.Build(HttpMethod::Get, route);
}
Client::PreparedRequest BuildPost(const Citizen& citizen, const std::string& route, const Record& body) {
    return citizen.Build(HttpMethod::Post, route, Pack(body));
}

Client::PreparedRequest ListFriends(const Citizen& citizen, FriendFilters filter) {
    FriendsModuleRequest list;
    list.Filter = filter;
    list.Take = 20;
    return BuildPost(citizen, "me/friends", list);
}

Client::PreparedRequest ListGames(
    const Citizen& citizen, const char* route, const OrderedMap<Text, int>& knownGames) {
    LexaroGameListRequest list;
    list.ExistingGames = knownGames;
    return BuildPost(citizen, route, list);
}

Client::PreparedRequest SearchByName(Citizen& citizen) {
    PlayerSearchRequest search;
    search.Query = "Neighbour 7";
    search.Take = 10;
    return BuildPost(citizen, "player/search", search);
}

Client::PreparedRequest CountUnreadChat(Citizen& citizen) {
    ChatRoomCountRequest rooms;
    for (auto& game : citizen.onTurn) {
        rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = game->ChatRoomId();
    }
    return BuildPost(citizen, "chatroom/count", rooms);
}

Client::PreparedRequest ReadChatWithComputer(Citizen& citizen) {
    ReadMessagesRequest page;
    page.RoomId = citizen.withComputer->ChatRoomId();
    return BuildPost(citizen, "chatroom/readMessages", page);
}

Client::PreparedRequest SendMessageToComputer(Citizen& citizen) {
    PeerDataRequest message;
    message.TargetPlayers = {ComputerPlayer};
    return BuildPost(citizen, "player/peer-data-update", message);
}

constexpr MeasuredRequest requests[] = {
    {"sign in", [](Citizen& me) { return BuildGet(me, "me/sessions"); }},
    {"launch", [](Citizen& me) { return BuildPost(me, "device/open", OpenRequest()); }},
    {"running games", [](Citizen& me) { return ListGames(me, "hxgame/list", me.games); }},
    {"past games, all known", [](Citizen& me) { return ListGames(me, "hxgame/history", me.past); },
        /*isLongList=*/true},
    {"past games, none known", [](Citizen& me) { return ListGames(me, "hxgame/history", {}); },
        /*isLongList=*/true},
    {"one game", [](Citizen& me) { return BuildGet(me, "hxgame/" + me.onTurn.back()->GameId.Str()); }},
    {"a turn", [](Citizen& me) { return BestTurn(me, *me.onTurn.at(me.playedCount++)); }},
    {"new game", [](Citizen& me) { return BuildPost(me, "hxgame", LexaroGameCreateRequest()); }},
    {"own profile", [](Citizen& me) { return BuildGet(me, Concat("profile/get/", me.userId)); }},
    {"another's profile", [](Citizen& me) { return BuildGet(me, Concat("profile/get/", me.userId - 1)); }},
    {"rating", [](Citizen& me) { return BuildGet(me, Concat("lexaro-score/", me.userId)); }},
    {"friends", [](Citizen& me) { return ListFriends(me, AllFriends); }},
    {"suggested opponents",
        [](Citizen& me) {
            return ListFriends(me, FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY);
        }},
    {"search by name", SearchByName},
    {"week's boards", [](Citizen& me) { return BuildGet(me, "socialleaderboard/current"); },
        /*isLongList=*/true},
    {"league", [](Citizen& me) { return BuildGet(me, "leagues/leaderboard"); }},
    {"inbox", [](Citizen& me) { return BuildGet(me, "inbox/unclaimed"); }, /*isLongList=*/true},
    {"unread chat", CountUnreadChat},
    {"chat with a computer player", ReadChatWithComputer},
    {"a word to a computer player", SendMessageToComputer},
    {"inventory", [](Citizen& me) { return BuildGet(me, "inventory/me/inventory/lexaro"); }},
    {"prize boxes", [](Citizen& me) { return BuildGet(me, "prizebox/unclaimed"); }},
    {"quests", [](Citizen& me) { return BuildGet(me, "challenges"); }},
    {"arenas", [](Citizen& me) { return BuildGet(me, "sitandgo/tiers"); }},
    {"store", [](Citizen& me) { return BuildGet(me, "store"); }},
};

void Growth(benchmark::State& state, const MeasuredRequest& request) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    CommonServiceFactory::Register<IClock, Clock>();
    static Town village(100, 1000);
    static Town city(10'000, 100'000);
    for (auto _ : state) {
        auto cost = [&](Town& town, Citizen& citizen) {
            return town.Cost([&] { return request.build(citizen); });
        };
        const double small = cost(village, village.Everyday());
        const double large = cost(city, city.Everyday());
        state.counters["small"] = small;
        state.counters["large"] = large;
        state.counters["times"] = large / small;
        const double veteran = cost(city, city.Veteran());
        state.counters["veteran"] = veteran;
        state.SetIterationTime(large / 1e3);
        const bool isDearForVeteran = veteran > MaxRatioForVeteran * small && !request.isLongList;
        if (large > MaxRatio * small || isDearForVeteran) {
            auto micros = [](double cost) { return int(1000 * cost); };
            state.SkipWithError(Concat("Too dear, in µs: small ", micros(small), ", large ", micros(large),
                ", veteran ", micros(veteran))
                    .c_str());
        }
    }
}

const bool registered = [] {
    for (auto& request : requests) {
        benchmark::RegisterBenchmark(
            Concat("Growth/", request.name).c_str(), [&](benchmark::State& state) { Growth(state, request); })
            ->Iterations(1)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond);
    }
    return true;
}();

}
