// The game's root component. It starts the client in its first frame.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/application_pause_handler.h"
#include "framework/mvvm/main.h"

namespace Lexaro {

class GameServer;

class GameMain : public Main {
public:
    // Shows the loading screen and creates the root component.
    static GameMain& Begin(Ref<GameServer> server);
    static void ShowLoadingScreen();  // and unloads all other scenes
    // Called before the program ends. Removes the open popups, which saves what the player has set in
    // them, and leaves a live match.
    static void PrepareToQuit();
    // Sends what removed popups have to tell the server. Waits for the answers, but at most a second.
    static Routine SendPendingRequests();

    void OnCreated() override;
    void OnStarted() override;
    void OnTick() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    ApplicationPauseHandler _pauses;
    double _secondsAslept;  // how long the machine has been asleep since it was booted
};

}
