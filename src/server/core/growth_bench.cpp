// Measures what frequent requests cost the server, in milliseconds of processor time. Each row has these
// numbers:
//
//   small     on a server with 100 players and 1,000 matches
//   large     on a server with 10,000 players and 100,000 matches
//   veteran   on the large server, for a player with 3,000 matches and 1,000 friends
//
// A row is an error if `large` is more than MostTimes `small`, or `veteran` more than MostTimesForVeteran
// `small`. Requests for lists that are long by themselves (isLongList) may cost a veteran more.
//
//   ./test --bench Growth
#include <benchmark/benchmark.h>

#include <ctime>

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/town_testing.h"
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
constexpr double MostTimes = 2, MostTimesForVeteran = 10;
// How often each request is sent. The cheapest time counts, because a busy machine can only add to it.
constexpr int Times = 20;

struct Citizen : Player {
    using Player::Player;
    // The versions of the player's running and past matches, as the client knows them.
    OrderedMap<Text, int> games{}, past{};
    std::vector<Ref<GameDetailDto>> onTurn{};  // matches in which it is the player's turn
    Ref<GameDetailDto> withComputer{};
    size_t played = 0;  // how many of the matches in `onTurn` have had their turn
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
            for (int i = 0; i < Times; ++i) PlayMatch(citizen, other, 2);
        }
        _process->Kill();
        {
            Server::Database database(_folder / "server.db");
            const int first = AddNeighbours(database, Everyday().userId, players, matches);
            AddFriends(database, Everyday().userId, first, 20);
            AddYears(database, Veteran().userId, first);
        }
        Start(_process->Port());
        for (auto& citizen : _citizens) Meet(citizen);
        AwaitRest();
    }
    ~Town() {
        _process->Kill();
        fs::remove_all(_folder);
    }

    Citizen& Everyday() { return _citizens[0]; }
    Citizen& Veteran() { return _citizens[1]; }

    // Sends the request several times, and returns its lowest cost in milliseconds.
    double Cost(const std::function<Client::Sent()>& build) const {
        double least = std::numeric_limits<double>::infinity();
        for (int i = 0; i < Times; ++i) {
            auto sent = build();
            sent.headers.push_back("Content-Type: application/x-protobuf");
            const double before = Spent();
            const auto reply = sent.Send();
            least = std::min(least, Spent() - before);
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
    double Spent() const {
        clockid_t clock;
        timespec time;
        if (clock_getcpuclockid(_processId, &clock) != 0 || clock_gettime(clock, &time) != 0) {
            throw InvalidOperation("The server is gone");
        }
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }

    // Fills in what the player's client knows.
    static void Meet(Citizen& citizen) {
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
    void AwaitRest() const {
        for (double before = -1e3; Spent() - before > 2;
            std::this_thread::sleep_for(std::chrono::milliseconds(500))) {
            before = Spent();
        }
    }

    const fs::path _folder = fs::temp_directory_path() / Guid::New().Digits();
    std::unique_ptr<ServerProcess> _process;
    int _processId = 0;
    std::vector<Citizen> _citizens;
};

// A request that is measured.
struct Question {
    const char* name;
    Client::Sent (*build)(Citizen& of);
    // Whether the answer lists all that a veteran has: 3,000 matches, as many opponents, or 2,000 messages.
    bool isLongList = false;
};

Client::Sent Get(const Citizen& of, const std::string& route) {
    return of.Build(HttpMethod::Get, route);
}
Client::Sent Post(const Citizen& of, const std::string& route, const Record& body) {
    return of.Build(HttpMethod::Post, route, Pack(body));
}

Client::Sent Friends(const Citizen& of, FriendFilters filter) {
    FriendsModuleRequest list;
    list.Filter = filter;
    list.Take = 20;
    return Post(of, "me/friends", list);
}

Client::Sent Games(const Citizen& of, const char* route, const OrderedMap<Text, int>& known) {
    LexaroGameListRequest list;
    list.ExistingGames = known;
    return Post(of, route, list);
}

Client::Sent SearchByName(Citizen& of) {
    PlayerSearchRequest search;
    search.Query = "Neighbour 7";
    search.Take = 10;
    return Post(of, "player/search", search);
}

Client::Sent CountUnreadChat(Citizen& of) {
    ChatRoomCountRequest rooms;
    for (auto& game : of.onTurn) {
        rooms.LastSeenMessages.emplace_back(Make<LastReadDto>())->RoomId = game->ChatRoomId();
    }
    return Post(of, "chatroom/count", rooms);
}

Client::Sent ReadChatWithComputer(Citizen& of) {
    ReadMessagesRequest page;
    page.RoomId = of.withComputer->ChatRoomId();
    return Post(of, "chatroom/readMessages", page);
}

Client::Sent TellComputer(Citizen& of) {
    PeerDataRequest word;
    word.TargetPlayers = {ComputerPlayer};
    return Post(of, "player/peer-data-update", word);
}

constexpr Question questions[] = {
    {"sign in", [](Citizen& of) { return Get(of, "me/sessions"); }},
    {"launch", [](Citizen& of) { return Post(of, "device/open", OpenRequest()); }},
    {"running games", [](Citizen& of) { return Games(of, "hxgame/list", of.games); }},
    {"past games, all known", [](Citizen& of) { return Games(of, "hxgame/history", of.past); }, true},
    {"past games, none known", [](Citizen& of) { return Games(of, "hxgame/history", {}); }, true},
    {"one game", [](Citizen& of) { return Get(of, "hxgame/" + of.onTurn.back()->GameId.Str()); }},
    {"a turn", [](Citizen& of) { return BestTurn(of, *of.onTurn.at(of.played++)); }},
    {"new game", [](Citizen& of) { return Post(of, "hxgame", LexaroGameCreateRequest()); }},
    {"own profile", [](Citizen& of) { return Get(of, Concat("profile/get/", of.userId)); }},
    {"another's profile", [](Citizen& of) { return Get(of, Concat("profile/get/", of.userId - 1)); }},
    {"rating", [](Citizen& of) { return Get(of, Concat("lexaro-score/", of.userId)); }},
    {"friends", [](Citizen& of) { return Friends(of, AllFriends); }},
    {"suggested opponents",
        [](Citizen& of) { return Friends(of, FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY); }},
    {"search by name", SearchByName},
    {"week's boards", [](Citizen& of) { return Get(of, "socialleaderboard/current"); }, true},
    {"league", [](Citizen& of) { return Get(of, "leagues/leaderboard"); }},
    {"inbox", [](Citizen& of) { return Get(of, "inbox/unclaimed"); }, true},
    {"unread chat", CountUnreadChat},
    {"chat with a computer player", ReadChatWithComputer},
    {"a word to a computer player", TellComputer},
    {"inventory", [](Citizen& of) { return Get(of, "inventory/me/inventory/lexaro"); }},
    {"prize boxes", [](Citizen& of) { return Get(of, "prizebox/unclaimed"); }},
    {"quests", [](Citizen& of) { return Get(of, "challenges"); }},
    {"arenas", [](Citizen& of) { return Get(of, "sitandgo/tiers"); }},
    {"store", [](Citizen& of) { return Get(of, "store"); }},
};

void Growth(benchmark::State& state, const Question& question) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    CommonServiceFactory::Register<IClock, Clock>();
    static Town village(100, 1000);
    static Town city(10'000, 100'000);
    for (auto _ : state) {
        auto cost = [&](Town& town, Citizen& citizen) {
            return town.Cost([&] { return question.build(citizen); });
        };
        const double small = cost(village, village.Everyday());
        const double large = cost(city, city.Everyday());
        state.counters["small"] = small;
        state.counters["large"] = large;
        state.counters["times"] = large / small;
        const double veteran = cost(city, city.Veteran());
        state.counters["veteran"] = veteran;
        state.SetIterationTime(large / 1e3);
        const bool isDearForVeteran = veteran > MostTimesForVeteran * small && !question.isLongList;
        if (large > MostTimes * small || isDearForVeteran) {
            auto micros = [](double cost) { return int(1000 * cost); };
            state.SkipWithError(Concat("Too dear, in µs: small ", micros(small), ", large ", micros(large),
                ", veteran ", micros(veteran))
                    .c_str());
        }
    }
}

const bool registered = [] {
    for (auto& question : questions) {
        benchmark::RegisterBenchmark(Concat("Growth/", question.name).c_str(),
            [&](benchmark::State& state) { Growth(state, question); })
            ->Iterations(1)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond);
    }
    return true;
}();

}
