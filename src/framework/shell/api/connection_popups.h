// Popups for a server that is not there.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/shell/api/error_message_popup.h"

namespace Lexaro {

// Waits so long for the connection, or for a live opponent, and then offers a button.
class NetworkTimeoutPopupContent : public PopupContent {
public:
    enum class TimeoutType : int32_t { NO_CONNECTION = 0, WAITING_FOR_OPPONENT = 1 };

    struct Config : PopupConfig {
        float Duration;  // seconds; 0: the button is there at once
        bool CloseOnReconnect;
        NetworkTimeoutPopupContent::TimeoutType TimeoutType;
        bool CloseOnTimeout = false;  // as if by the button
        Action<> OnButton, OnReconnected, OnClose;  // each once at most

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

// Goes by itself when the server is back.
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
