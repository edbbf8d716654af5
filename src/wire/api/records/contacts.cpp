#include "wire/api/records/contacts.h"

namespace Kindrel {

const RecordType SynchronizeRequest::record = RecordType::Of<SynchronizeRequest>("SynchronizeRequest", nullptr, {
    {1, "PhoneNumbers", &SynchronizeRequest::PhoneNumbers},
});

const RecordType SynchronizeResponse::record = RecordType::Of<SynchronizeResponse>("SynchronizeResponse", nullptr, {
    {1, "PhoneNumbersToUserIds", &SynchronizeResponse::PhoneNumbersToUserIds},
});

const RecordType AuthenticateRequest::record = RecordType::Of<AuthenticateRequest>("AuthenticateRequest", nullptr, {
    {1, "CountryCode", &AuthenticateRequest::CountryCode},
    {2, "PhoneNumber", &AuthenticateRequest::PhoneNumber},
});

const RecordType VerifyRequest::record = RecordType::Of<VerifyRequest>("VerifyRequest", nullptr, {
    {1, "Code", &VerifyRequest::Code},
});

}
