#include "social/api/records/invites.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/invites.h"

namespace Lexaro {

const RecordType BragEntryDTO::record = RecordType::Of<BragEntryDTO>("BragEntryDTO", nullptr, {
    {1, "Name", &BragEntryDTO::Name},
    {2, "Description", &BragEntryDTO::Description},
    {3, "ImageURL", &BragEntryDTO::ImageURL},
    {4, "GameBrand", &BragEntryDTO::GameBrand},
});

const RecordType BragCreatedResponse::record = RecordType::Of<BragCreatedResponse>("BragCreatedResponse", nullptr, {
    {1, "Entry", &BragCreatedResponse::Entry},
    {2, "URI", &BragCreatedResponse::URI},
});

const RecordType BragCreateRequest::record = RecordType::Of<BragCreateRequest>("BragCreateRequest", nullptr, {
    {1, "BragOpportunity", &BragCreateRequest::BragOpportunity},
    {2, "Brand", &BragCreateRequest::Brand},
    {3, "Tokens", &BragCreateRequest::Tokens},
});

const RecordType GiftingStatusResponse::record = RecordType::Of<GiftingStatusResponse>("GiftingStatusResponse", nullptr, {
    {1, "ReceivedGiftsCount", &GiftingStatusResponse::ReceivedGiftsCount},
    {2, "ResetTime", &GiftingStatusResponse::ResetTime},
    {3, "Limit", &GiftingStatusResponse::Limit},
});

const RecordType GiftReceivedEvent::record = RecordType::Of<GiftReceivedEvent>("GiftReceivedEvent", nullptr, {
    {1, "SenderId", &GiftReceivedEvent::SenderId},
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

const RecordType MatchOfTheDayResponse::record = RecordType::Of<MatchOfTheDayResponse>("MatchOfTheDayResponse", nullptr, {
    {1, "MatchOfTheDay", &MatchOfTheDayResponse::MatchOfTheDay},
    {2, "Rewards", &MatchOfTheDayResponse::Rewards},
});

const RecordType PlayAFriendResponse::record = RecordType::Of<PlayAFriendResponse>("PlayAFriendResponse", nullptr, {
    {1, "ProposedOpponents", &PlayAFriendResponse::ProposedOpponents},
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
