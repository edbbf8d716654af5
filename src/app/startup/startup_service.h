// Implements IStartupService. The table of steps says what happens in each state of the start.
#pragma once
#include "app/startup/api/auth_service.h"
#include "app/startup/clear_cache.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/game_server.h"
#include "base/routine.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/brand_controller.h"
#include "metagame/api/profile_service.h"
#include "platform/games/api/game_data_service.h"

namespace Lexaro {

class StartupService : public BaseService, public IStartupService, public Tracked {
public:
    StartupState State() const override { return _state; }
    LocalizableString ProblemText() const override { return _problem; }
    void ChangeState(StartupState next) override;
    void Retry() override;

protected:
    void Init() override;

private:
    using Done = Answer<bool>;
    // What happens in a state. A state without `run` is left at once.
    struct Step {
        StartupState state;
        void (StartupService::*run)(Done done) = nullptr;
        LocalizableString problem = {};  // tells the player that `run` has failed
        std::optional<StartupState> retryFrom = {};  // where Retry begins; by default, in this state
        // The state that follows when this one has succeeded. COMPLETE is the last.
        StartupState Next() const { return (this + 1)->state; }
    };
    static const Step steps[];  // in the order of a start
    void Run(const Step& step);
    void Fail(const Step& step);
    void SignInAnew();

    void RegisterServices(Done done);
    void RegisterEvents(Done done);
    void StartPlatform(Done done);
    Routine ConnectToServer(Done done);
    void InitAnonymousServices(Done done);
    void BeginSignIn(Done done);
    void LoadSettings(Done done);
    Routine WaitForBrand(Done done);
    void AwaitSignIn(Done done);
    Routine WaitForSignIn(Done done);
    void LoadPlayersData(Done done);
    void LoadAssets(Done done);
    void LoadProfile(Done done);
    void Navigate(Done done);
    Routine AskEntryQuestions(Done done);
    void Complete(Done done);

    StartupState _state = StartupState::UNKNOWN;
    int _stateChangeCount = 0;  // changes of the state; answers that belong to an earlier one are ignored
    // The server's maintenance has ended since the last retry. If a step fails now, the maintenance may
    // have been the reason, so the step is repeated at once.
    bool _hasMaintenanceEnded = false;
    // False from SignInAnew until a session is open. If the server refuses all sessions, the client
    // would otherwise restart again and again.
    bool _maySignInAnew = true;
    StartupState _retryFrom = StartupState::UNKNOWN;
    LocalizableString _problem;
    bool _isFirstStartup = true, _usedAssetRetry = false;
    LoginAttemptsController _loginAttempts;

    Service<GameServer> _server;
    Connections _environmentCommands;
    Service<IAuthService> _auth;
    Service<BrandController> _brand;
    Service<ConfigSettingsService> _settings;
    Service<IGameDataService> _games;
    Service<ILexaroProfileService> _profile;
    Service<INavigationService> _navigation;
    Connection _platformStarted, _platformSettings, _loadingArchives;
    Routines _routines;
};

}
