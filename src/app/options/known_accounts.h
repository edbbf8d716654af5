// Finds the accounts that have been used on this computer, in the folders of all profiles. Players who have
// forgotten how they wrote their profile's name can then choose their account from a list.
#pragma once
#include "base/text.h"

namespace Lexaro {
using namespace Base;

// Returns the secrets with which IAccountService::PostAccountRecovery opens the accounts. They must never be
// shown or logged. ILexaroPlayerService::GetBySecret tells whose account a secret opens, and whether the
// server still accepts it.
//
// The sessions of the profiles come first, beginning with the one that was used last. The codes of recovery
// links follow. An account may be found several times.
std::vector<Text> FindAccountSecrets();

}
