#include "wire/api/records/contacts.h"

namespace Kindrel {

const RecordType SynchronizeRequest::record = RecordType::Of<SynchronizeRequest>("SynchronizeRequest", nullptr, {
    {1, "PhoneNumbers", &SynchronizeRequest::PhoneNumbers},
});

const RecordType SynchronizeResponse::record = RecordType::Of<SynchronizeResponse>("SynchronizeResponse", nullptr, {
    {1, "PhoneNumbersToUserIds", &SynchronizeResponse::PhoneNumbersToUserIds},
});

const RecordType RequestAccountRecoveryByEmail::record = RecordType::Of<RequestAccountRecoveryByEmail>("RequestAccountRecoveryByEmail", nullptr, {
    {1, "Email", &RequestAccountRecoveryByEmail::Email},
});

const RecordType AuthenticateRequest::record = RecordType::Of<AuthenticateRequest>("AuthenticateRequest", nullptr, {
    {1, "CountryCode", &AuthenticateRequest::CountryCode},
    {2, "PhoneNumber", &AuthenticateRequest::PhoneNumber},
});

const RecordType VerifyRequest::record = RecordType::Of<VerifyRequest>("VerifyRequest", nullptr, {
    {1, "Code", &VerifyRequest::Code},
});

const RecordType SignInWithFirebaseUpdateRequest::record = RecordType::Of<SignInWithFirebaseUpdateRequest>("SignInWithFirebaseUpdateRequest", nullptr, {
    {1, "FirebaseToken", &SignInWithFirebaseUpdateRequest::FirebaseToken},
});

}
