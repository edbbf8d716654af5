// Shows error popups, one at a time, and reports errors to the log and to analytics.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

struct ErrorsOfPlayer {
    Ref<ErrorMessageConfig> _currentError;
    std::deque<Ref<ErrorMessageConfig>> _waitingErrors;  // waiting for their popup, the most urgent first
    // Popups are only opened after the client has started.
    bool _isReady = false;
};

class ErrorsService : public BaseService, OfPlayer<ErrorsOfPlayer>, public IErrorsService, public Tracked {
public:
    // At most MaxCount errors of one code are handled within TimeoutDuration. Further ones are ignored.
    struct ReportingLimit {
        int MaxCount;
        TimeSpan TimeoutDuration;
    };

    ErrorsService();

    void HandleError(Ref<Error> error, Action<> retry, Text featureRequested) override;
    void RegisterMessage(const Ref<Error>& error, Generator generator) override;
    void RegisterErrorLimit(const Ref<Error>& error, std::optional<ReportingLimit> limit);
    void ErrorDismissed(const ErrorMessageConfig& config) override;
    bool Ready() const override { return _isReady; }
    void SetReady(bool ready) override;

protected:
    void Init() override;
    // Whether a request that fails with this error opens a popup. If not, the error has one only when a
    // feature raises an ErrorDomainEvent.
    virtual bool ShowsFailedRequests(const Error&) const { return true; }
    // Drops the waiting popup of an error that is over.
    void DropWaitingPopup(const Ref<Error>& error);

    bool _isInit = false;
    Connections _lasting;

private:
    struct Message {
        Ref<Error> error;
        Generator generator;
    };
    struct LimitedError {
        ReportingLimit limit;
        int count = 0;
        std::optional<DateTime> firstError{};
    };

    void Handle(const ErrorDomainEvent& event, bool show = true);
    // Counts the error. Returns false if there have been too many of its code, so that it is ignored.
    bool CheckReportingThresholds(const Error& error);
    void QueueError(const ErrorDomainEvent& event);
    void ProcessErrors();
    void OnPopupFailed(const Ref<ErrorMessageConfig>& config);
    Routine ProcessErrorsLater(double seconds);
    void ShowErrorPopup(const Text& code);

    std::map<int, Message> _messages;  // by error code
    std::map<int, LimitedError> _limits;
    Ref<ErrorMessageConfig> _lastFailedError;  // the last error whose popup didn't open
    int _failedTries = 0;  // attempts to open the popup of _lastFailedError
    Text _lastGameTrigger;

    Service<IPopupsService> _popups;
    Routines _routines;
};

}
