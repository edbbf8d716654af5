// For tests and benchmarks: the whole client, unseen, with a real game server of its own, on a device that has never
// seen the game.
//
//   RunningGame game;
//   game.Start();
//   game.Tap("NewGame");
//   game.Until([&] { return game.Sees("Versus"); });
//   game.Shot("versus");
//
// Its time is the frames': a frame begins only when the server has answered and the workers are done. The date is
// SimulatedTime's on both sides and the draws are seeded, so every run is the same, however busy the machine.
// What does not happen throws, with the line that waited for it. At its end each run fails whose log has an error that no
// HeardLog has heard, unless it is `troubled`; each whose purse isn't the server's; and each whose server has had an error.
#pragma once
#include <source_location>

#include "base/signal.h"
#include "base/simulated_time.h"
#include "metagame/api/enums/feature_locks.h"

namespace Engine {
class Node;
}

namespace Lexaro {

class RunningGame {
public:
    using Where = std::source_location;

    RunningGame();  // in a wide window, as people have it: 1156 × 650, or what LEXARO_SIZE says ("1600x900")
    ~RunningGame();
    static void UseNarrowWindow();  // 366 × 650: one column, as on a phone

    void Begin();  // up to the loading screen
    void Start(Where where = Where::current());  // through the whole start, and the gate as a guest
    // the client ends; its files and the server's stay for the next start
    void Quit();

    // ---- Time ----
    void Frame(double seconds = 1 / 30.0);
    void Wait(double seconds);
    // hours and days, for client and server, without frames
    void Skip(Base::TimeSpan span) { _time.Advance(span); }
    void Until(
        const std::function<bool()>& condition, double limitInSeconds = 30, Where where = Where::current());

    // ---- The screen; nodes by name or path, as Hand finds them ----
    static bool Sees(std::string_view node);
    Engine::Node& Await(std::string_view node, Where where = Where::current());
    // once it is there, stands still and nothing covers it
    void Tap(std::string_view node, Where where = Where::current());
    // the labels on it and below, joined by " | "
    static std::string Reads(std::string_view node);
    static int CountNodes();
    void Settle();  // until nothing moves any more, or only what always does
    // When LEXARO_SHOTS names a folder, what the player sees is saved there as NAME.png: at once, or once it has settled.
    static void Shot(std::string_view name);
    void Look(std::string_view name);

    // ---- Popups, by the name of their content or a part of it ----
    void AwaitPopup(std::string_view name, Where where = Where::current());
    // The server holds it back ("hold=on"), and answers only once a match has begun: it waits until the player is home again.
    void AwaitPopupAfterMatch(std::string_view name, Where where = Where::current());
    // takes what is celebrated and closes what has opened, until nothing is open
    void TakePrizes(Where where = Where::current());

    // ---- The player ----
    void Give(const Base::Text& commodityKey, int quantity = 1, Where where = Where::current());
    void EarnStarsFor(FeatureLocks feature, Where where = Where::current());  // as many as open it
    // as if on an earlier day: the client starts again
    void ReachLevel(int level, Where where = Where::current());

    // ---- The server ----
    static void TellServer(const std::string& parameters);  // server/core/test_control.h says which
    // From the next start on, in place of those in content/server/settings.json.
    std::map<std::string, std::string> settings{{"tutorials-enabled", "false"},
        {"collections-enabled", "false"}, {"terms-of-service-feature-enabled", "false"},
        {"opponents-seconds-a-word", "[1, 1]"}};
    // as a new player: he is welcomed, guided and challenged
    void WalkTheRoad() { settings = {{"ads-enabled", "false"}}; }
    // the next start finds one that has never seen this device
    void ReplaceServer() { ++_server; }

    static inline bool troubled = false;  // by the test: its server fails, or its services are its own
    static inline bool purseDiffers = false;  // likewise: its purse is not the one that the server knows
    static inline bool hurtsServer = false;  // likewise: that its log has errors is what the test wants
    static inline std::vector<std::string> complaints;  // about the runs of this test

protected:
    const std::filesystem::path _serverData;  // what the first server keeps lies in 0

private:
    void CompareWithTheServer();
    void ComplainOfServer();

    Base::SimulatedTime _time;
    int _server = 0;
    std::map<int, size_t> _serverErrors;  // of each, those that the runs before have told
    Base::Connection _serverStarted;
    bool _running = false;
    int _errors = 0;  // when it began
    bool _patient = true;  // not with a server that has kept silent for long: then time goes on without it
};

}
