/*
 * Assigns the members of the contact records their numbers in messages.
 */
#include "wire/api/records/contacts.h"

namespace Kindrel {

RECORD(SynchronizeRequest, PhoneNumbers = 1);
RECORD(SynchronizeResponse, PhoneNumbersToUserIds = 1);
RECORD(AuthenticateRequest, CountryCode = 1, PhoneNumber = 2);
RECORD(VerifyRequest, Code = 1);

}
