// Measures the processor time of a lobby in which the player does nothing: for a new player, for one who has
// played for an evening, and for one who has played for years. The results are in milliseconds:
//
//   start   from the start of the client until the lobby has been open for some seconds
//   rest    for each second after that; 10 are 1 % of a core
//
//   ./test --bench Lobby
#include <benchmark/benchmark.h>

#include "app/startup/testing.h"
#include "engine/app.h"
#include "engine/display.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_service.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

class Home : public RunningGame {
public:
    Home() {
        settings = {
            {"ftue-flow-config-abtest", R"({"Weights": [100], "Configs": [{"ShowAuthGate": false}]})"},
            {"terms-of-service-feature-enabled", "false"}, {"tutorials-enabled", "false"},
            {"ads-enabled", "false"}};
    }

    void PlayAnEvening() {
        Start();
        CollectPrizes();
        ReachLevel(6);
        const std::string url = CommonServiceFactory::GetService<NetworkService>()->BaseUrl;
        const Player other(url, "Other");
        const auto session =
            SqliteFile(Data()).Run("SELECT user, token FROM sessions ORDER BY user LIMIT 1").at(0);
        const Player self(url, session[0].To<int>(), session[1].ToText());
        PlayMatch(self, other);
        for (int i = 0; i < 6; ++i) PlayMatch(self, other, 2 + i % 2);
        CollectPrizes();
        Quit();
    }
    void PlayForYears() {
        PlayAnEvening();
        CommonServiceFactory::Register<IClock, Clock>();
        Server::Database database(Data());
        const int userId = database.Run("SELECT min(id) FROM accounts")[0][0].To<int>();
        const int firstNeighbour = AddNeighbours(database, userId, /*players=*/1000, /*matches=*/0);
        AddTwoYears(database, userId, firstNeighbour);
    }

private:
    std::filesystem::path Data() const { return _serverData / "0/server.db"; }
};

// The processor time of this process so far, in milliseconds.
double ProcessorTime() {
    return double(std::clock()) * 1e3 / CLOCKS_PER_SEC;
}

void Lobby(benchmark::State& state, const char* name, void (Home::*prepare)()) {
    static constexpr int Seconds = 600;
    Home home;
    if (prepare) (home.*prepare)();
    for (auto _ : state) {
        const double before = ProcessorTime();
        home.Start();
        home.Wait(10);
        const double inLobby = ProcessorTime();

        home.CollectPrizes();
        home.Wait(20);
        Display::Picture();
        home.SavePicture(name);
        const double resting = ProcessorTime();

        const int pictures = Display::DrawnPictureCount();
        int frames = 0;
        for (const double end = Time::Unscaled() + Seconds; Time::Unscaled() < end; ++frames) {
            home.Frame(1.0 / Time::targetFrameRate);
            Display::Picture();
        }

        state.counters["start"] = inLobby - before;
        state.counters["rest"] = (ProcessorTime() - resting) / Seconds;
        state.counters["frames"] = double(frames) / Seconds;
        state.counters["pictures"] = double(Display::DrawnPictureCount() - pictures) / Seconds;
        state.counters["nodes"] = RunningGame::CountNodes();
    }
}
BENCHMARK_CAPTURE(Lobby, new, "lobby-new", nullptr)->Iterations(1);
BENCHMARK_CAPTURE(Lobby, everyday, "lobby-everyday", &Home::PlayAnEvening)->Iterations(1);
BENCHMARK_CAPTURE(Lobby, veteran, "lobby-veteran", &Home::PlayForYears)->Iterations(1);

}
