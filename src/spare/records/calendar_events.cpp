#include "spare/records/calendar_events.h"

#include "platform/foundation/api/enums/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType KindrelEventCategory::record = RecordType::Of<KindrelEventCategory>("KindrelEventCategory", nullptr, {
    {1, "InternalValue", &KindrelEventCategory::InternalValue},
});

const RecordType EventDto::record = RecordType::Of<EventDto>("EventDto", nullptr, {
    {1, "Id", &EventDto::Id},
    {2, "Order", &EventDto::Order},
    {3, "StartTime", &EventDto::StartTime},
    {4, "EndTime", &EventDto::EndTime},
    {5, "IconUrl", &EventDto::IconUrl},
    {6, "Category", &EventDto::Category},
    {7, "Title", &EventDto::Title},
    {8, "Subtitle", &EventDto::Subtitle},
    {9, "ButtonText", &EventDto::ButtonText},
    {10, "DeepLinkUrl", &EventDto::DeepLinkUrl},
    {11, "DetailsPageDescription", &EventDto::DetailsPageDescription},
    {12, "DetailsPageButtonText", &EventDto::DetailsPageButtonText},
    {13, "DetailsPageButtonDeepLinkUrl", &EventDto::DetailsPageButtonDeepLinkUrl},
    {14, "DetailsPageImageUrl", &EventDto::DetailsPageImageUrl},
    {15, "Rewards", &EventDto::Rewards},
    {16, "Metadata", &EventDto::Metadata},
    {17, "HideFromEventLobby", &EventDto::HideFromEventLobby},
    {18, "DlcKey", &EventDto::DlcKey},
    {19, "CountdownWarningSeconds", &EventDto::CountdownWarningSeconds},
    {20, "ClientEffect", &EventDto::ClientEffect},
});

const RecordType EventModel::record = RecordType::Of<EventModel>("EventModel", nullptr, {
    {1, "Id", &EventModel::Id},
    {2, "Order", &EventModel::Order},
    {3, "StartTime", &EventModel::StartTime},
    {4, "EndTime", &EventModel::EndTime},
    {5, "IconUrl", &EventModel::IconUrl},
    {7, "Title", &EventModel::Title},
    {8, "Subtitle", &EventModel::Subtitle},
    {9, "ButtonText", &EventModel::ButtonText},
    {10, "DeepLinkUrl", &EventModel::DeepLinkUrl},
    {11, "DetailsPageDescription", &EventModel::DetailsPageDescription},
    {12, "DetailsPageButtonText", &EventModel::DetailsPageButtonText},
    {13, "DetailsPageButtonDeepLinkUrl", &EventModel::DetailsPageButtonDeepLinkUrl},
    {14, "DetailsPageImageUrl", &EventModel::DetailsPageImageUrl},
    {15, "Rewards", &EventModel::Rewards},
    {16, "Metadata", &EventModel::Metadata},
    {17, "ShowInSuggestedCell", &EventModel::ShowInSuggestedCell},
    {18, "HideFromEventLobby", &EventModel::HideFromEventLobby},
    {19, "DlcKey", &EventModel::DlcKey},
    {20, "CountdownWarningSeconds", &EventModel::CountdownWarningSeconds},
    {21, "ClientEffect", &EventModel::ClientEffect},
});

const RecordType GameElementModel::record = RecordType::Of<GameElementModel>("GameElementModel", nullptr, {
    {1, "Key", &GameElementModel::Key},
    {2, "Metadata", &GameElementModel::Metadata},
});

const RecordType SectionContentModel::record = RecordType::Of<SectionContentModel>("SectionContentModel", nullptr, {
    {1, "EventIds", &SectionContentModel::EventIds},
    {2, "GameElements", &SectionContentModel::GameElements},
});

const RecordType SectionModel::record = RecordType::Of<SectionModel>("SectionModel", nullptr, {
    {1, "Title", &SectionModel::Title},
    {2, "Content", &SectionModel::Content},
    {3, "Order", &SectionModel::Order},
    {4, "Metadata", &SectionModel::Metadata},
});

const RecordType MarqueeModel::record = RecordType::Of<MarqueeModel>("MarqueeModel", nullptr, {
    {1, "Id", &MarqueeModel::Id},
    {2, "Order", &MarqueeModel::Order},
    {3, "StartTime", &MarqueeModel::StartTime},
    {4, "EndTime", &MarqueeModel::EndTime},
    {5, "HideDuration", &MarqueeModel::HideDuration},
    {6, "DurationSeconds", &MarqueeModel::DurationSeconds},
    {7, "IconUrl", &MarqueeModel::IconUrl},
    {8, "BannerBackground", &MarqueeModel::BannerBackground},
    {10, "Title", &MarqueeModel::Title},
    {11, "Subtitle", &MarqueeModel::Subtitle},
    {12, "ButtonText", &MarqueeModel::ButtonText},
    {13, "DeepLinkUrl", &MarqueeModel::DeepLinkUrl},
    {14, "Rewards", &MarqueeModel::Rewards},
    {15, "Metadata", &MarqueeModel::Metadata},
    {16, "DlcKey", &MarqueeModel::DlcKey},
    {17, "CountdownWarningSeconds", &MarqueeModel::CountdownWarningSeconds},
});

const RecordType EventsResponse::record = RecordType::Of<EventsResponse>("EventsResponse", nullptr, {
    {1, "Sections", &EventsResponse::Sections},
    {2, "Marquees", &EventsResponse::Marquees},
    {3, "Events", &EventsResponse::Events},
    {4, "Version", &EventsResponse::Version},
    {5, "UpcomingDlcKeys", &EventsResponse::UpcomingDlcKeys},
});

const RecordType MarqueeDto::record = RecordType::Of<MarqueeDto>("MarqueeDto", nullptr, {
    {1, "Id", &MarqueeDto::Id},
    {2, "Order", &MarqueeDto::Order},
    {3, "StartTime", &MarqueeDto::StartTime},
    {4, "EndTime", &MarqueeDto::EndTime},
    {5, "HideDuration", &MarqueeDto::HideDuration},
    {6, "DurationSeconds", &MarqueeDto::DurationSeconds},
    {7, "IconUrl", &MarqueeDto::IconUrl},
    {8, "BannerBackground", &MarqueeDto::BannerBackground},
    {9, "Category", &MarqueeDto::Category},
    {10, "Title", &MarqueeDto::Title},
    {11, "Subtitle", &MarqueeDto::Subtitle},
    {12, "ButtonText", &MarqueeDto::ButtonText},
    {13, "DeepLinkUrl", &MarqueeDto::DeepLinkUrl},
    {14, "Rewards", &MarqueeDto::Rewards},
    {15, "Metadata", &MarqueeDto::Metadata},
    {16, "DlcKey", &MarqueeDto::DlcKey},
    {17, "CountdownWarningSeconds", &MarqueeDto::CountdownWarningSeconds},
});

const RecordType GetEventsResponse::record = RecordType::Of<GetEventsResponse>("GetEventsResponse", nullptr, {
    {1, "Sections", &GetEventsResponse::Sections},
    {2, "Marquees", &GetEventsResponse::Marquees},
    {3, "Events", &GetEventsResponse::Events},
    {4, "Version", &GetEventsResponse::Version},
    {5, "UpcomingDlcKeys", &GetEventsResponse::UpcomingDlcKeys},
});

const RecordType RewardInboxEntryModel::record = RecordType::Of<RewardInboxEntryModel>("RewardInboxEntryModel", nullptr, {
    {1, "RewardId", &RewardInboxEntryModel::RewardId},
    {2, "Title", &RewardInboxEntryModel::Title},
    {3, "Metadata", &RewardInboxEntryModel::Metadata},
    {5, "Rewards", &RewardInboxEntryModel::Rewards},
    {6, "Created", &RewardInboxEntryModel::Created},
    {7, "Expiration", &RewardInboxEntryModel::Expiration},
    {8, "ReferenceType", &RewardInboxEntryModel::ReferenceType},
    {9, "ReferenceId", &RewardInboxEntryModel::ReferenceId},
});

const RecordType UnclaimedRewardsResponse::record = RecordType::Of<UnclaimedRewardsResponse>("UnclaimedRewardsResponse", nullptr, {
    {1, "UnclaimedRewards", &UnclaimedRewardsResponse::UnclaimedRewards},
    {2, "Version", &UnclaimedRewardsResponse::Version},
});

}
