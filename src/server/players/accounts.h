// Accounts of people, and the profiles of all players, including the computer players.
#pragma once
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/error_row.h"
#include "server/core/database.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

struct Call;

bool IsPerson(int userId);  // false for computer players, also for those removed from opponents.json
int FindUserBySession(Database& database, const Text& token);  // the user's id, or 0
// Signs the caller out on all other devices, and removes all other ways into the account than its password.
// `includeRecoveryLink` tells whether that includes the recovery link. When players set their first
// password, a link that they have copied before stays valid.
void EndOtherSessions(const Call& call, bool includeRecoveryLink);
int FindUserByRecoveryCode(Database& database, const Text& code);  // the user's id, or 0
// If the caller's session came from a recovery code, the code has been used now.
void FinishRecovery(const Call& call);
// The guest's account and its token.
std::optional<std::pair<int, Text>> FindGuest(Database& database, const Text& guest);
int GetOrCreateGuestAccount(const Call& call, const Text& guest);  // creates it if there is none
// Lets the user sign in with another provider's secret. Does nothing if an account has this secret already.
void AttachIdentity(Database& database, int userId, SsoType provider, const Text& secret);

// Null if there is no such player, or if the profile can't be read.
Ref<ProfileDTO> FindProfile(Database& database, int userId);
// The same, but quicker for people: of the statistics, it has only the average word scores.
Ref<ProfileDTO> FindBriefProfile(Database& database, int userId);
void SaveProfile(Database& database, const ProfileDTO& profile);  // only for people
// Flags in accounts.hides. SaveProfile sets them from the profile's privacy options.
enum Hides { HidesFromSearches = 1, HidesFromSocial = 2, HidesPresence = 4 };
void CompleteAccounts(Database& database);  // fills in columns that older programs didn't know

// These two find players by name, people first. Upper and lower case don't matter. FindUsersByNamePart finds
// all names that contain `namePart`, and at most `maxPeople` people.
std::vector<int> FindUsersNamed(Database& database, const Text& name);
std::vector<int> FindUsersByNamePart(Database& database, const Text& namePart, int maxPeople);

// Why the user can't have this name, or null. A name must be readable, and must not be mistaken for another
// player's.
const ErrorRow* WhyNameRefused(Database& database, int userId, const Text& name);

}
