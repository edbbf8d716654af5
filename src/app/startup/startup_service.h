#pragma once
#include "app/lobby/api/navigation_service.h"
#include "app/startup/api/auth_service.h"
#include "app/startup/api/startup_service.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/game_server.h"
#include "base/routine.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

class StartupService : public BaseService, public IStartupService, public Tracked {
public:
    StartupState State() const override { return _state; }
    LocalizableString Problem() const override { return _problem; }
    void ChangeState(StartupState next) override;
    void Retry() override;

protected:
    void Init() override;

private:
    // What a state does, and what it means for the player when that fails. One that does nothing is only passed.
    using Done = Answer<bool>;
    struct Step {
        StartupState state;
        void (StartupService::*run)(Done done) = nullptr;
        const char *problemKey = nullptr, *problem = nullptr;
        std::optional<StartupState> retryFrom = {};  // without one, from the state itself
    };
    static const Step steps[];  // in the order of a start
    void Run(const Step& step);
    void Fail(const Step& step);

    void RegisterServices(Done done);
    void StartPlatform(Done done);
    void BeginAnonymously(Done done);
    void BeginSignIn(Done done);
    void LoadSettings(Done done);
    void AwaitSignIn(Done done);
    Routine WaitForPlayer(Done done);
    void LoadPlayersData(Done done);
    void LoadAssets(Done done);
    void LoadProfile(Done done);
    void Navigate(Done done);
    void Complete(Done done);

    StartupState _state = StartupState::UNKNOWN;
    int _changes = 0;  // an answer that was asked for before the last one comes too late
    int _reopenedDuring = -1;  // the server's maintenance ended after that change
    StartupState _retryFrom = StartupState::UNKNOWN;
    LocalizableString _problem;

    Service<GameServer> _server;
    Service<IAuthService> _auth;
    Service<ConfigSettingsService> _settings;
    Service<IGameDataService> _games;
    Service<ILexaroProfileService> _profile;
    Service<INavigationService> _navigation;
    Connections _connections;
    Connection _platformStarted, _platformSettings;
    Routines _routines;
};

}
