/*
 * Defines the field tables for versions, errors and server events, and the methods that extend an
 * error's message or print it.
 */
#include "platform/foundation/api/records/errors_and_events.h"

#include "platform/foundation/errors.h"

namespace Kindrel {

RECORD(ClientVersion, MajorVersion = 1, MinorVersion = 2, Revision = 3);

const RecordType Error::record = RecordType::Of<Error>("Error", {
    RECORD_FIELDS(Error, ErrorCode = 1, StatusCode = 2, Message = 3, StackTrace = 4)
}, {
    {100, &FacebookError::record},
});

// Leaves this error unchanged, which matters when it is shared. An empty supplement keeps the
// message as it is, without a trailing dash. The result is a plain Error.
Ref<Error> Error::WithMessage(const Text& supplement) const {
    return Make<Error>(ErrorCode, supplement.Empty() ? Message : Message + " - " + supplement, StatusCode, StackTrace);
}

std::string Error::ToString() const {
    return Concat(ErrorCode, ": ", Message, StackTrace == nullptr ? "" : "\n", StackTrace);
}

RECORD(FacebookError, FacebookErrorCode = 101);
RECORD(FeatureManifestResponse, Manifest = 1);
RECORD(ServerEvent, UserId = 1, Type = 2, Base64Data = 3, UniqueId = 4);
RECORD(ServerTestEvent, Number = 1, String = 2, Boolean = 3);
RECORD(StringResponse, Value = 1);

}

// Defined here so that the header needn't include errors.h.
Base::Ref<Kindrel::Error> Base::FailedAnswer<Base::Ref<Kindrel::Error>>::Value() { return Kindrel::Errors::General::NetworkingError; }
