#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

struct ErrorsOfPlayer {
    Ref<ErrorMessageConfig> _currentError;
    std::deque<Ref<ErrorMessageConfig>> _errorsList;  // the most urgent first
    bool _ready = false;
};

class ErrorsService : public BaseService, OfPlayer<ErrorsOfPlayer>, public IErrorsService, public Tracked {
public:
    // So many errors of one code count within that time; the others are dropped.
    struct ReportingLimit {
        int MaxCount;
        TimeSpan TimeoutDuration;
    };

    ErrorsService();

    void HandleError(Ref<Error> error, Action<> retry, Text featureRequested) override;
    void RegisterMessage(const Ref<Error>& error, Generator generator) override;
    void RegisterErrorLimit(const Ref<Error>& error, std::optional<ReportingLimit> limit);
    void ErrorDismissed(const ErrorMessageConfig& config) override;
    bool Ready() const override { return _ready; }
    void SetReady(bool ready) override;

protected:
    void Init() override;
    // else only when a feature raises it
    virtual bool ShowsFailedRequests(const Error&) const { return true; }
    void Withdraw(const Ref<Error>& error);  // it is over: its popup need not be shown any more

    bool _isInit = false;
    Connections _connections;

private:
    struct Message {
        Ref<Error> error;
        Generator generator;
    };
    struct Limited {
        ReportingLimit limit;
        int count = 0;
        std::optional<DateTime> firstError{};
    };

    void Handle(const ErrorDomainEvent& event, bool show = true);
    bool CheckReportingThresholds(const Error& error);
    void QueueError(const ErrorDomainEvent& event);
    void ProcessErrors();
    Routine ProcessLater(double seconds);
    void ShowErrorPopup(const Text& code);

    std::map<int, Message> _messages;  // by error code
    std::map<int, Limited> _limits;
    Ref<ErrorMessageConfig> _lastFailed;
    int _tries = 0;  // to open the popup of _lastFailed
    Text _lastGameTrigger;

    Service<IPopupsService> _popups;
    Routines _routines;
};

}
