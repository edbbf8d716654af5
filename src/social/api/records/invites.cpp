#include "social/api/records/invites.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/invites.h"

namespace Lexaro {

const RecordType GiftingStatusResponse::record = RecordType::Of<GiftingStatusResponse>("GiftingStatusResponse", nullptr, {
    {1, "ReceivedGiftsCount", &GiftingStatusResponse::ReceivedGiftsCount},
    {2, "ResetTime", &GiftingStatusResponse::ResetTime},
    {3, "Limit", &GiftingStatusResponse::Limit},
});

const RecordType SendGiftsRequest::record = RecordType::Of<SendGiftsRequest>("SendGiftsRequest", nullptr, {
    {1, "RecipientIds", &SendGiftsRequest::RecipientIds},
});

const RecordType CreateSocialInviteLinkResponse::record = RecordType::Of<CreateSocialInviteLinkResponse>("CreateSocialInviteLinkResponse", &Response::record, {
    {101, "Url", &CreateSocialInviteLinkResponse::Url},
    {102, "Message", &CreateSocialInviteLinkResponse::Message},
    {103, "MessageSubject", &CreateSocialInviteLinkResponse::MessageSubject},
});

const RecordType MatchOfTheDayIncentivizedDomainEvent::record = RecordType::Of<MatchOfTheDayIncentivizedDomainEvent>("MatchOfTheDayIncentivizedDomainEvent", nullptr, {
    {1, "RewardInboxId", &MatchOfTheDayIncentivizedDomainEvent::RewardInboxId},
    {2, "OpponentId", &MatchOfTheDayIncentivizedDomainEvent::OpponentId},
});

const RecordType SuggestedUsersResponse::record = RecordType::Of<SuggestedUsersResponse>("SuggestedUsersResponse", nullptr, {
    {1, "SuggestedUsers", &SuggestedUsersResponse::SuggestedUsers},
    {2, "NextRefresh", &SuggestedUsersResponse::NextRefresh},
});

const RecordType Trait::record = RecordType::Of<Trait>("Trait", nullptr, {
    {1, "Behavior", &Trait::Behavior},
    {2, "DisplayName", &Trait::DisplayName},
    {3, "Description", &Trait::Description},
    {4, "NewGameImage", &Trait::NewGameImage},
    {5, "MainMenuImage", &Trait::MainMenuImage},
    {6, "Weight", &Trait::Weight},
});

}
