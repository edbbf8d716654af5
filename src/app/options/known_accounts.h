// Finds the accounts that have been used on this computer, in the folders of all profiles. Players who have
// forgotten how they wrote their profile's name can then choose their account from a list.
#pragma once
#include "base/object.h"
#include "base/text.h"

namespace Kindrel {
struct UserLoginResponse;
}

namespace Lexaro {
using namespace Base;

struct KnownAccount {
    // Opens the account, so it must never be shown or logged. ILexaroPlayerService::GetBySecret tells whose
    // account it is, and whether the server still accepts it.
    Text Secret;
    // The session of the profile. Null if the secret is the code of a recovery link.
    Ref<Kindrel::UserLoginResponse> Session;
};

// The sessions come first, beginning with the profile that was used last. An account may be found several
// times.
std::vector<KnownAccount> FindKnownAccounts();

}
