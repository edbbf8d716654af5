// A handle to one request. Its sender can see how the request has ended, or cancel it to ignore the answer:
//
//   Function<void(Ref<ResponseOf<QuestsResponse>>)> callback = …;
//   _petition = NetworkHelper::RequestCallbackWrapper(callback);
//   _requests->SendNetworkRequest(std::move(request), std::move(callback));
//   …
//   _petition->Cancel();   // the callback won't be called
#pragma once
#include "base/enum_names.h"
#include "base/function.h"
#include "base/signal.h"
#include "platform/foundation/api/records/response.h"

namespace Harbix {

enum class PetitionStatus : int32_t { PENDING = 0, COMPLETED = 1, ERROR = 2, CANCELED = 3 };
ENUM_NAMES(PetitionStatus, PENDING, COMPLETED, ERROR, CANCELED)

class SimplePetition {
public:
    PetitionStatus Status = PetitionStatus::PENDING;
    Ref<::Kindrel::Error> Error;
    Signal<> OnResolve;  // raised when the request is completed, failed or cancelled

    bool IsPending() const { return Status == PetitionStatus::PENDING; }
    bool IsSuccess() const { return Status == PetitionStatus::COMPLETED; }
    bool IsError() const { return Status == PetitionStatus::ERROR; }
    bool IsCancelled() const { return Status == PetitionStatus::CANCELED; }

    void Complete() { Resolve(IsPending() ? PetitionStatus::COMPLETED : Status); }
    void Failed(Ref<::Kindrel::Error> error) {
        Error = std::move(error);
        Resolve(PetitionStatus::ERROR);
    }
    void Cancel() { Resolve(PetitionStatus::CANCELED); }

private:
    void Resolve(PetitionStatus status) {
        Status = status;
        OnResolve.Raise();
    }
};

namespace NetworkHelper {

// Returns a petition for a request that will be sent with `callback`. Replaces `callback` by one that also
// updates the petition.
template <class R>
Ref<SimplePetition> RequestCallbackWrapper(Function<void(Ref<R>)>& callback) {
    auto petition = Make<SimplePetition>();
    callback = [petition, callback = std::move(callback)](Ref<R> answer) {
        if (petition->IsCancelled()) return;
        if (answer->IsSuccess) {
            petition->Complete();
        } else {
            petition->Failed(answer->Error);
        }
        if (callback) callback(answer);
    };
    return petition;
}

}

}
