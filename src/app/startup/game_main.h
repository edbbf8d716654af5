// The game's root component. It starts the client at its first frame.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/application_pause_handler.h"
#include "framework/mvvm/main.h"

namespace Lexaro {

class GameServer;

class GameMain : public Main {
public:
    static GameMain& Begin(Ref<GameServer> server);
    static void ShowLoadingScreen();  // alone: all other scenes go
    // before the program ends: what is set in an open popup holds, and a live match is left
    static void TakeLeave();
    static Routine TellServer();      // what the popups owed that have just been taken away

    void OnCreated() override;
    void OnStarted() override;
    void OnTick() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    ApplicationPauseHandler _pauses;
    double _secondsAslept;  // of this machine, since it was started
};

}
