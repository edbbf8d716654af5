// Handles every failed request and every ErrorDomainEvent: logs the error, and shows a popup if one is
// registered for it. The popups are shown one at a time.
//
//   DomainEvents::Raise(ErrorDomainEvent(LexaroErrors::HarbixGame::GameDataDesync));
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

struct ErrorMessageConfig;

struct ErrorDomainEvent {
    Ref<::Kindrel::Error> Error;
    Action<> Retry;
    Text FeatureRequested;  // what the client has tried to do
    int RetriesLeft = 0;

    ErrorDomainEvent() = default;
    explicit ErrorDomainEvent(
        Ref<::Kindrel::Error> error, Action<> retry = nullptr, Text featureRequested = {})
        : Error(std::move(error)), Retry(std::move(retry)), FeatureRequested(std::move(featureRequested)) {}
};

class IErrorsService : public virtual IBaseService {
public:
    using Generator = Function<Ref<ErrorMessageConfig>(const Ref<Error>&)>;

    virtual void HandleError(Ref<Error>, Action<> retry, Text featureRequested) = 0;
    // Sets the popup for the error's code. Without a generator, errors with this code have no popup.
    virtual void RegisterMessage(const Ref<Error>&, Generator) = 0;
    virtual void ErrorDismissed(const ErrorMessageConfig&) = 0;  // lets the next error's popup open

    // Popups are held back until the client has started.
    virtual bool Ready() const = 0;
    virtual void SetReady(bool) = 0;

    static bool IsBanRelatedError(int errorCode);
};

}
