// The requests about invitations, phone numbers, contacts and weekly rankings.
#pragma once
#include "modes/api/records/arena.h"
#include "platform/foundation/api/endpoint.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "wire/api/records/contacts.h"

namespace Lexaro::Api {

// A Post without a body that returns the link together with the texts to send along.
inline constexpr Endpoint<void, CreateSocialInviteLinkResponse> GetInviteLink{Post, "social-invites/link"};
// The slot takes the code of the invitation. The answer is the same record that friend lists hold,
// so the new friend can be added to a list directly.
inline constexpr Endpoint<void, FriendsModuleUser> AcceptInvite{Post, "social-invites/accept/{}"};

// First step of two: it has to come before VerifyPhoneNumber, which confirms the number.
inline constexpr Endpoint<AuthenticateRequest> SendPhoneNumber{Post, "phone/authenticate"};
inline constexpr Endpoint<VerifyRequest> VerifyPhoneNumber{Post, "phone/verify"};
inline constexpr Endpoint<> RevokePhoneNumber{Post, "phone/revoke"};
inline constexpr Endpoint<SynchronizeRequest, SynchronizeResponse> SyncContacts{Post, "address-book/sync"};
// Numbers beyond this have no effect, so a client with 25'000 would have to leave 5'000 out or
// send them in another request.
inline constexpr size_t MaxContacts = 20'000;  // phone numbers in one request; the server ignores the others

inline constexpr Endpoint<void, SocialLeaderboardResponse> GetWeeklyBoards{Get, "socialleaderboard/current"};
// Same answer type as GetWeeklyBoards, so the same code can show both weeks.
inline constexpr Endpoint<void, SocialLeaderboardResponse> GetLastWeeklyBoards{
    Get, "socialleaderboard/previous"};

}
