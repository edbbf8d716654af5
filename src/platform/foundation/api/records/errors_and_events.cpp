#include "platform/foundation/api/records/errors_and_events.h"

#include "platform/foundation/errors.h"

namespace Kindrel {

const RecordType ClientVersion::record = RecordType::Of<ClientVersion>("ClientVersion", nullptr, {
    {1, "MajorVersion", &ClientVersion::MajorVersion},
    {2, "MinorVersion", &ClientVersion::MinorVersion},
    {3, "Revision", &ClientVersion::Revision},
});

const RecordType Error::record = RecordType::Of<Error>("Error", nullptr, {
    {1, "ErrorCode", &Error::ErrorCode},
    {2, "StatusCode", &Error::StatusCode},
    {3, "Message", &Error::Message},
    {4, "StackTrace", &Error::StackTrace},
}, {
    {100, &FacebookError::record},
});

Ref<Error> Error::WithMessage(const Text& supplement) const {
    return Make<Error>(ErrorCode, supplement.Empty() ? Message : Message + " - " + supplement, StatusCode, StackTrace);
}

std::string Error::ToString() const {
    return Concat(ErrorCode, ": ", Message, StackTrace == nullptr ? "" : "\n", StackTrace);
}

const RecordType FacebookError::record = RecordType::Of<FacebookError>("FacebookError", &Error::record, {
    {101, "FacebookErrorCode", &FacebookError::FacebookErrorCode},
});

const RecordType FeatureManifestResponse::record = RecordType::Of<FeatureManifestResponse>("FeatureManifestResponse", nullptr, {
    {1, "Manifest", &FeatureManifestResponse::Manifest},
});

const RecordType ServerEvent::record = RecordType::Of<ServerEvent>("ServerEvent", nullptr, {
    {1, "UserId", &ServerEvent::UserId},
    {2, "Type", &ServerEvent::Type},
    {3, "Base64Data", &ServerEvent::Base64Data},
    {4, "UniqueId", &ServerEvent::UniqueId},
});

const RecordType ServerTestEvent::record = RecordType::Of<ServerTestEvent>("ServerTestEvent", nullptr, {
    {1, "Number", &ServerTestEvent::Number},
    {2, "String", &ServerTestEvent::String},
    {3, "Boolean", &ServerTestEvent::Boolean},
});

const RecordType StringResponse::record = RecordType::Of<StringResponse>("StringResponse", nullptr, {
    {1, "Value", &StringResponse::Value},
});

}

Base::Ref<Kindrel::Error> Base::FailedAnswer<Base::Ref<Kindrel::Error>>::Value() { return Kindrel::Errors::General::NetworkingError; }
