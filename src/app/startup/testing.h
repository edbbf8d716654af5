// For tests and benchmarks: the whole client in a hidden window, with a real game server of its own, on a
// device that has never seen the game.
//
//   RunningGame game;
//   game.Start();
//   game.Tap("NewGame");
//   game.AwaitNode("Versus");
//
// Time moves only with the frames, and a frame begins only when the server has answered and the pool is idle.
// Client and server take the date from SimulatedTime, and their random numbers are seeded. So every run is
// the same, however busy the machine is.
//
// To see what a test does, let it save pictures:
//
//   LEXARO_SHOTS=FOLDER ./test 'Options.What*'
//
// Tap saves what the player sees just before the tap, and AwaitPopup saves the open popup. The pictures are
// numbered, and named after the test and the node or popup. The test itself runs as without them.
//
// If something that a test waits for doesn't happen, an exception names the line that waited. When the client
// ends, the test also fails for each of these faults, unless the test allows it:
//
//   - the client's log has errors that no HeardLog has heard
//   - an exception was logged because no caller has caught it. This is a fault even where errors are expected
//   - the server counts other coins or gems for the player than the client
//   - the server's log has errors
#pragma once
#include <source_location>

#include "base/signal.h"
#include "base/simulated_time.h"
#include "metagame/api/enums/feature_locks.h"

namespace Engine {
class Node;
}

namespace Kindrel {
class SqliteFile;
}

namespace Lexaro {

class RunningGame {
public:
    using Where = std::source_location;  // the line of the test, which failures name

    // Opens a window in which the game shows several columns, as most players have it: 1156 × 650, or what
    // LEXARO_SIZE says ("1600x900").
    RunningGame();
    ~RunningGame();
    static void UseNarrowWindow();  // 366 × 650, with one column as on a phone

    void BeginStart();  // starts the client, up to the loading screen. The rest follows with the frames
    // Goes through the whole start, as a guest if the client asks.
    void Start(Where where = Where::current());
    // Ends the client. Its files and the server's stay for the next start.
    void Quit();

    // ---- Time ----
    void Frame(double seconds = 1 / 30.0);
    void Wait(double seconds);
    // Lets hours or days pass for client and server, without frames.
    void Skip(Base::TimeSpan span) { _time.Advance(span); }
    static constexpr double DefaultLimit = 30;  // in seconds
    void WaitUntil(const std::function<bool()>& condition, double limitInSeconds = DefaultLimit,
        Where where = Where::current());

    // ---- The screen; nodes are given by name or path, as for Hand ----
    static bool IsShown(std::string_view node);
    Engine::Node& AwaitNode(std::string_view node, Where where = Where::current());
    // Taps the node if it can be tapped right now. Returns whether it did.
    static bool TryTap(std::string_view node);
    // Taps the node as soon as it stands still and nothing covers it.
    void Tap(std::string_view node, Where where = Where::current());
    // Taps one of several nodes with the same name, such as the rows of a list.
    void TapChild(std::string_view parent, size_t index, Where where = Where::current());
    // Scrolls the list down until the node in it can be tapped.
    void ScrollTo(std::string_view list, std::string_view node, Where where = Where::current());
    // The texts of the node and of all nodes in it, joined by " | ".
    static std::string TextOf(std::string_view node);
    // Returns when the texts of the node begin like this.
    void AwaitText(std::string_view node, std::string_view beginning, double limitInSeconds = DefaultLimit,
        Where where = Where::current());
    static int CountNodes();
    // Whether the node is on the screen and has this text, or a text that contains it.
    static bool Shows(std::string_view node, std::string_view text);
    void WaitUntilStill();  // waits until nothing moves, but at most 1.5 seconds
    // Saves what the player sees as NAME.png, if LEXARO_SHOTS names a folder. This is only for programs whose
    // purpose is to make pictures. In tests, Tap and AwaitPopup save enough of them.
    static void SavePicture(std::string_view name);
    static void NamePicturesAfter(std::string test);  // called when a test begins

    // ---- Popups, given by the name of their content or a part of it ----
    // The name of the popup in front, or of the current view if no popup is open.
    static std::string PageInFront();
    void AwaitPopup(std::string_view name, Where where = Where::current());
    void AwaitNoPopup(Where where = Where::current());  // until all popups have closed
    // For a popup that comes with an answer of the server, while the server holds its answers back
    // ("hold=on"). Begins a match, and then lets the answer come. Checks that the popup doesn't open before
    // the player is home again.
    void AwaitPopupAfterMatch(std::string_view name, Where where = Where::current());
    // Collects the prizes that are shown and closes all popups, until none is open.
    void CollectPrizes(Where where = Where::current());

    // ---- The player ----
    void Give(const Base::Text& commodityKey, int quantity = 1, Where where = Where::current());
    // Gives the player the experience that unlocks the feature.
    void EarnStarsFor(FeatureLocks feature, Where where = Where::current());
    // Gives the player this level and starts the client again, as if the level had been reached the day
    // before.
    void ReachLevel(int level, Where where = Where::current());

    // ---- The server ----
    static void ControlServer(const std::string& parameters);  // see server/core/test_control.h
    // From now on, all requests wait, until `ControlServer("hold=off")` or until the Connection ends.
    static Base::Connection HoldRequests();
    // From the next start on, these replace the settings in content/server/settings.json.
    std::map<std::string, std::string> settings{{"tutorials-enabled", "false"},
        {"collections-enabled", "false"}, {"terms-of-service-feature-enabled", "false"},
        {"opponents-seconds-a-word", "[1, 1]"}};
    // Lets the player be welcomed, guided and challenged, as new players are. Call it before the start.
    void UseNewPlayerSettings() { settings = {{"ads-enabled", "false"}}; }
    // The next start finds a new server, which has never seen this device.
    void ReplaceServer() { ++_serverNumber; }
    // From now on, the server refuses requests whose path begins with `route`, as if it were overloaded.
    // `ControlServer("faults=")` ends this, and so does a restart.
    static void RefuseRequests(const std::string& route = "");
    Kindrel::SqliteFile ServerDatabase() const;  // of the first server

    // ---- Faults that the test allows ----
    // A new RunningGame clears these flags. ControlServer sets them if its parameters cause such faults.
    static inline bool allowsClientErrors = false;  // errors in the client's log, but no uncaught exceptions
    static inline bool allowsExceptions = false;  // uncaught exceptions
    static inline bool allowsOtherBalance = false;  // other coins or gems than on the server
    static inline bool allowsServerErrors = false;  // errors in the server's log

    static inline std::vector<std::string> complaints;  // the faults that the current test doesn't allow

protected:
    const std::filesystem::path _serverData;  // has a folder for each server; the first one's is "0"

private:
    static void SaveNextPicture(std::string_view nodeOrPopup);
    void CompareBalances();
    void ReportServerErrors();

    Base::SimulatedTime _time;
    int _serverNumber = 0;  // name of the current server's folder
    // For each server, the number of errors that its log had at the end of the last run.
    std::map<int, size_t> _knownServerErrors;
    Base::Connection _settingsSender;
    bool _isRunning = false;
    std::string _openingPopup;  // AwaitPopup has found it, and its picture isn't saved yet
    double _popupPictureTime = 0;  // when _openingPopup stands still
    int _earlierErrors = 0;  // in the client's log before this run
    // Whether frames wait for the server's answers. If the server has kept silent for long, time goes on
    // without them until it answers again.
    bool _waitsForServer = true;
};

}
