/*
 * Gives the calendar records their descriptions, in two parallel families. The Dto records carry a
 * category and LineItemAdjustmentDto rewards, the Model records have no category and carry
 * RewardModel rewards, and each family has its own response at the top. Numbers are written out by
 * hand and don't follow a field's position, so a field must be matched by name in its own RECORD
 * line.
 */
#include "spare/records/calendar_events.h"

#include "platform/foundation/api/enums/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(KindrelEventCategory, InternalValue = 1);
RECORD(EventDto, Id = 1, Order = 2, StartTime = 3, EndTime = 4, IconUrl = 5, Category = 6, Title = 7,
    Subtitle = 8, ButtonText = 9, DeepLinkUrl = 10, DetailsPageDescription = 11, DetailsPageButtonText = 12,
    DetailsPageButtonDeepLinkUrl = 13, DetailsPageImageUrl = 14, Rewards = 15, Metadata = 16,
    HideFromEventLobby = 17, DlcKey = 18, CountdownWarningSeconds = 19, ClientEffect = 20);
// Number 6, which is Category in EventDto, is skipped. The two records agree up to Metadata = 16
// but part at 17, which is ShowInSuggestedCell here and HideFromEventLobby there; DlcKey, for
// instance, is 19 here and 18 there.
RECORD(EventModel, Id = 1, Order = 2, StartTime = 3, EndTime = 4, IconUrl = 5, Title = 7, Subtitle = 8,
    ButtonText = 9, DeepLinkUrl = 10, DetailsPageDescription = 11, DetailsPageButtonText = 12,
    DetailsPageButtonDeepLinkUrl = 13, DetailsPageImageUrl = 14, Rewards = 15, Metadata = 16,
    ShowInSuggestedCell = 17, HideFromEventLobby = 18, DlcKey = 19, CountdownWarningSeconds = 20,
    ClientEffect = 21);
RECORD(GameElementModel, Key = 1, Metadata = 2);
RECORD(SectionContentModel, EventIds = 1, GameElements = 2);
RECORD(SectionModel, Title = 1, Content = 2, Order = 3, Metadata = 4);
// Skips 9, the number of Category in MarqueeDto, so all the fields that the two records share keep
// equal numbers.
RECORD(MarqueeModel, Id = 1, Order = 2, StartTime = 3, EndTime = 4, HideDuration = 5, DurationSeconds = 6,
    IconUrl = 7, BannerBackground = 8, Title = 10, Subtitle = 11, ButtonText = 12, DeepLinkUrl = 13,
    Rewards = 14, Metadata = 15, DlcKey = 16, CountdownWarningSeconds = 17);
RECORD(EventsResponse, Sections = 1, Marquees = 2, Events = 3, Version = 4, UpcomingDlcKeys = 5);
RECORD(MarqueeDto, Id = 1, Order = 2, StartTime = 3, EndTime = 4, HideDuration = 5, DurationSeconds = 6,
    IconUrl = 7, BannerBackground = 8, Category = 9, Title = 10, Subtitle = 11, ButtonText = 12,
    DeepLinkUrl = 13, Rewards = 14, Metadata = 15, DlcKey = 16, CountdownWarningSeconds = 17);
RECORD(GetEventsResponse, Sections = 1, Marquees = 2, Events = 3, Version = 4, UpcomingDlcKeys = 5);
// Number 4 is not used; Rewards goes straight to 5.
RECORD(RewardInboxEntryModel, RewardId = 1, Title = 2, Metadata = 3, Rewards = 5, Created = 6, Expiration = 7,
    ReferenceType = 8, ReferenceId = 9);
RECORD(UnclaimedRewardsResponse, UnclaimedRewards = 1, Version = 2);

}
