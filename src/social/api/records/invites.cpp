/*
 * Numbers the fields of the records about gifts, invitations and suggestions.
 * CreateSocialInviteLinkResponse derives from Response and starts at 101, while the others derive
 * from Record directly and start at 1.
 */
#include "social/api/records/invites.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/invites.h"

namespace Lexaro {

RECORD(GiftingStatusResponse, ReceivedGiftsCount = 1, ResetTime = 2, Limit = 3);
RECORD(SendGiftsRequest, RecipientIds = 1);
RECORD(CreateSocialInviteLinkResponse, Url = 101, Message = 102, MessageSubject = 103);
RECORD(MatchOfTheDayIncentivizedDomainEvent, RewardInboxId = 1, OpponentId = 2);
RECORD(SuggestedUsersResponse, SuggestedUsers = 1, NextRefresh = 2);
RECORD(Trait, Behavior = 1, DisplayName = 2, Description = 3, NewGameImage = 4, MainMenuImage = 5, Weight = 6);

}
