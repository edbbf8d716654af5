// Hears of every failed request and every ErrorDomainEvent. It logs them, and shows those for which a popup is registered,
// one at a time.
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
    Action<> Retry;  // tries again
    Text FeatureRequested;  // what was attempted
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
    // for its code; without a generator it has no popup any more
    virtual void RegisterMessage(const Ref<Error>&, Generator) = 0;
    virtual void ErrorDismissed(const ErrorMessageConfig&) = 0;  // the next one may come

    // Popups wait until the client has started.
    virtual bool Ready() const = 0;
    virtual void SetReady(bool) = 0;

    static bool IsBanRelatedError(int errorCode);
};

}
