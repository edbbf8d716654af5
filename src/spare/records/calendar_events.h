// Records for the event calendar: events, banners and unclaimed rewards. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/errors_and_events.h"

namespace Kindrel {

// Both reward types are just named inside Ref here, so their full definitions need not be included
// by this header.
struct LineItemAdjustmentDto;
struct RewardModel;

// Wraps a single Text in a record of its own. EventDto and MarqueeDto refer to it through a Ref
// instead of holding the text directly.
struct KindrelEventCategory : Record {
    Text InternalValue;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// ClientEffect is the name of both a type and a member, which is why the type is written as
// ::Kindrel::ClientEffect. The braces after the member value-initialize it, so a fresh record
// doesn't start with an indeterminate effect.
struct EventDto : Record {
    int Id = 0;
    int Order = 0;
    DateTime StartTime;
    DateTime EndTime;
    Text IconUrl;
    Ref<KindrelEventCategory> Category;
    Text Title;
    Text Subtitle;
    Text ButtonText;
    Text DeepLinkUrl;
    Text DetailsPageDescription;
    Text DetailsPageButtonText;
    Text DetailsPageButtonDeepLinkUrl;
    Text DetailsPageImageUrl;
    // These are LineItemAdjustmentDto entries, while EventModel has RewardModel entries under the
    // same field name, so the two lists can't be assigned to each other.
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Text Metadata;
    bool HideFromEventLobby = false;
    Text DlcKey;
    int CountdownWarningSeconds = 0;
    ::Kindrel::ClientEffect ClientEffect{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The counterpart of EventDto without Category and with ShowInSuggestedCell added. Code that
// copies between the two must go field by field and convert the rewards, since the structs are
// unrelated apart from their Record base.
struct EventModel : Record {
    int Id = 0;
    int Order = 0;
    DateTime StartTime;
    DateTime EndTime;
    Text IconUrl;
    Text Title;
    Text Subtitle;
    Text ButtonText;
    Text DeepLinkUrl;
    Text DetailsPageDescription;
    Text DetailsPageButtonText;
    Text DetailsPageButtonDeepLinkUrl;
    Text DetailsPageImageUrl;
    std::vector<Ref<RewardModel>> Rewards;
    Text Metadata;
    bool ShowInSuggestedCell = false;
    bool HideFromEventLobby = false;
    Text DlcKey;
    int CountdownWarningSeconds = 0;
    ::Kindrel::ClientEffect ClientEffect{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameElementModel : Record {
    Text Key;
    Text Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Refers to events by number, in the same type as the Id of EventDto and EventModel, and doesn't
// hold the events themselves. This keeps sections free of either event type, so EventsResponse and
// GetEventsResponse can both use SectionModel.
struct SectionContentModel : Record {
    std::vector<int> EventIds;
    std::vector<Ref<GameElementModel>> GameElements;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SectionModel : Record {
    Text Title;
    Ref<SectionContentModel> Content;
    int Order = 0;
    Text Metadata;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the fields of MarqueeDto except Category, and its rewards are RewardModel entries. A field
// added to one of the two isn't added to the other by anything here.
struct MarqueeModel : Record {
    int Id = 0;
    int Order = 0;
    DateTime StartTime;
    DateTime EndTime;
    bool HideDuration = false;
    int DurationSeconds = 0;
    Text IconUrl;
    Text BannerBackground;
    Text Title;
    Text Subtitle;
    Text ButtonText;
    Text DeepLinkUrl;
    std::vector<Ref<RewardModel>> Rewards;
    Text Metadata;
    Text DlcKey;
    int CountdownWarningSeconds = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The Model family's response. Events and marquees are lists beside the sections, not nested in
// them.
struct EventsResponse : Record {
    std::vector<Ref<SectionModel>> Sections;
    std::vector<Ref<MarqueeModel>> Marquees;
    std::vector<Ref<EventModel>> Events;
    Text Version;
    std::vector<Text> UpcomingDlcKeys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MarqueeDto : Record {
    int Id = 0;
    int Order = 0;
    DateTime StartTime;
    DateTime EndTime;
    bool HideDuration = false;
    int DurationSeconds = 0;
    Text IconUrl;
    Text BannerBackground;
    Ref<KindrelEventCategory> Category;
    Text Title;
    Text Subtitle;
    Text ButtonText;
    Text DeepLinkUrl;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;
    Text Metadata;
    Text DlcKey;
    int CountdownWarningSeconds = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same field names and numbers as EventsResponse, but its marquees and events are Dto
// records. The sections are the same type in both.
struct GetEventsResponse : Record {
    std::vector<Ref<SectionModel>> Sections;
    std::vector<Ref<MarqueeDto>> Marquees;
    std::vector<Ref<EventDto>> Events;
    Text Version;
    std::vector<Text> UpcomingDlcKeys;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RewardInboxEntryModel : Record {
    Text RewardId;
    Text Title;
    Text Metadata;
    std::vector<Ref<RewardModel>> Rewards;
    DateTime Created;
    // Optional, so an entry without an expiration differs from one with a default date. Created is
    // a plain DateTime and has no such empty state.
    std::optional<DateTime> Expiration;
    Text ReferenceType;
    Text ReferenceId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Matches RewardInboxResponse in commodities.h in field names and numbers, but the entries there
// are RewardInboxEntryDto.
struct UnclaimedRewardsResponse : Record {
    std::vector<Ref<RewardInboxEntryModel>> UnclaimedRewards;
    Text Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
