// Popups that are shown while the server can't be reached.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/shell/api/error_message_popup.h"

namespace Lexaro {

// Shown while the game waits for the connection, or for
// the opponent. When the time is up, it offers a button.
class NetworkTimeoutPopupContent : public PopupContent {
public:
    enum class TimeoutType : int32_t { NO_CONNECTION = 0, WAITING_FOR_OPPONENT = 1 };

    struct Config : PopupConfig {
        float Duration;  // seconds; 0: the button is there at once
        bool CloseOnReconnect;
        NetworkTimeoutPopupContent::TimeoutType TimeoutType;
        bool CloseOnTimeout = false;  // has the same effect as the button
        Action<> OnButton, OnReconnected, OnClose;  // each is called at most once

        explicit Config(float duration = 0, bool closeOnReconnect = false,
            NetworkTimeoutPopupContent::TimeoutType type = {})
            : PopupConfig("NetworkTimeoutPopupContent", "globals/prefabs.ab"),
              Duration(duration),
              CloseOnReconnect(closeOnReconnect),
              TimeoutType(type) {}
    };

    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;
    void OnTick() override;
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void TimeOut();

    Observable<std::optional<DateTime>> _endTime;
    Observable<Action<>> _onTimeout{{this, &NetworkTimeoutPopupContent::TimeOut}};
    Observable<bool> _showButton;
    Observable<TimeoutType> _timeoutType;
};

// Offers to try again. It closes by itself when the server can be reached.
class NetworkDisconnectPopupContent : public ErrorMessagePopupContent {
public:
    struct Config : ErrorMessageConfig {
        Config() : ErrorMessageConfig("NetworkDisconnectPopupContent", "globals/prefabs.ab") {
            AllowRetry = true;
        }
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    Routine Retry();

    Observable<Action<>> RetryButton;
    Observable<bool> _isTrying;
    Connection _connectivity;
};

class PoorConnectionPopupContent : public ErrorMessagePopupContent {
public:
    struct Config : ErrorMessageConfig {
        Config() : ErrorMessageConfig("PoorConnectionPopupContent", "globals/prefabs.ab") {
            ForceReload = true;
            ErrorPriority = ErrorPriority::HIGH;
        }
    };
};

}
