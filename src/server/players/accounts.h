// Who plays here: people with an account, and the computer opponents.
#pragma once
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/error_row.h"
#include "server/core/database.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

struct Call;

bool IsPerson(int userId);  // no computer opponent, nor one who has been taken out of opponents.json
int FindSession(Database& database, const Text& token);  // the user's id, or 0
// Of the caller: whoever else plays for him has to sign in anew. The link that he has copied before his first password stays.
void EndOtherSessions(const Call& call, bool withRecoveryLink);
int FindByRecoveryCode(Database& database, const Text& code);  // likewise
// his account and its token
std::optional<std::pair<int, Text>> FindGuest(Database& database, const Text& guest);
int AccountOfGuest(const Call& call, const Text& guest);  // also a new one
// one that is another's stays his
void AttachIdentity(Database& database, int userId, SsoType provider, const Text& secret);

Ref<ProfileDTO> FindProfile(Database& database, int userId);  // or null, also when it can't be read
// for lists: it holds the averages of his statistics, and no others
Ref<ProfileDTO> FindBrief(Database& database, int userId);
void SaveProfile(Database& database, const ProfileDTO& profile);  // a person's
enum Hides { HidesFromSearches = 1, HidesFromSocial = 2, HidesPresence = 4 };  // together in accounts.hides
void CompleteAccounts(Database& database);  // with what older programs haven't noted

// Whose name that is, or holds it, in whatever letters. People first, and of those who hold it so many at most.
std::vector<int> FindCalled(Database& database, const Text& name);
std::vector<int> FindByPart(Database& database, const Text& part, int most);

// Null when others can read the name and tell him from everybody else by it.
const ErrorRow* WhyNotCalled(Database& database, int userId, const Text& name);

}
