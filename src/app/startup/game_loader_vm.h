// The loading screen. It shows the progress of the start, or the reason why the start can't go on.
#pragma once
#include "app/startup/api/game_loader_service.h"
#include "engine/parts.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/startup_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_events.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class GameLoaderVM : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;

private:
    void ShowState();
    void ShowAuthGate(bool shown);
    Routine FadeAway();  // uncovers the first screen
    LocalizableString Message() const;

    Observable<Action<>> _buttonRetry, _buttonUpdate;
    Observable<bool> _isLoading;  // false at the end, after an error, or while the player is asked something
    Observable<bool> _didError, _forcedUpdate;
    Observable<bool> _isAsking;
    Observable<bool> _tileClick;  // true: the letters on the board react to taps
    Observable<float> _loadPercentage;  // 0 to 1
    Observable<Text> _loadPercentageLabel;
    Observable<LocalizableString> _message;
    Observable<Text> _playerName;  // replaces {0} in the message
    Observable<Text> _version;
    Observable<GameBrand> _gameBrand{GameBrand::UNDEFINED};

    LocalizableString _stageText;  // the message while all goes well
    bool _isOnline = true, _isSlow = false;
    MaintenanceModeEvent _maintenance;
    Service<IStartupService> _startup;
    Service<GameLoaderService> _loader;
    Weak<Node> _authGate;
    Connection _authGateLoading;
    Connections _connections;
};

}
