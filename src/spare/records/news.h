// Records for news items, which can have pictures, buttons and rewards. This game doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "spare/records/news_enums.h"

namespace Kindrel {

// A forward declaration is enough for the Ref in Rewards; code that looks inside a reward has to
// include the full type, as news.cpp does through inventory.h.
struct LineItemAdjustmentDto;

struct NewsItemCategoryDto : Record {
    Text Name;
    Text ColorHex;
    Text AssetId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NewsItemContentBlockDto : Record {
    Text Heading;
    Text Body;
    Text ImageUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The member called Text hides the type Text inside this struct. That is why both text members
// spell out ::Base::Text; with the short name, Link would refer to the member instead of the type.
struct NewsItemCtaDto : Record {
    NewsItemCtaType Type{};
    ::Base::Text Text;
    ::Base::Text Link;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Holds its own BannerUrl and Ctas, separate from the fields of the same names in NewsItemDto, so
// filling one does not fill the other.
struct NewsItemContentDto : Record {
    Text OverlayUrl;
    Text BannerUrl;
    Text Deeplink;
    std::vector<Ref<NewsItemContentBlockDto>> Blocks;
    std::vector<Ref<NewsItemCtaDto>> Ctas;
    Text BackgroundHex;
    std::vector<Ref<LineItemAdjustmentDto>> Rewards;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Unlike the dates of NewsItemDto, both ends are optional here, so a countdown can exist with one
// or neither of them set.
struct NewsItemCountdownDto : Record {
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;
    std::optional<int> RedZone;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NewsItemDto : Record {
    Text Id;
    // Starts as Mail, the enumerator with value 0.
    NewsItemType Type{};
    Text Title;
    Text SubTitle;
    Ref<NewsItemCategoryDto> Category;
    Text Description;
    Text ThumbnailUrl;
    Text BannerUrl;
    std::vector<Ref<NewsItemCtaDto>> Ctas;
    Ref<NewsItemContentDto> Content;
    DateTime StartDate;
    DateTime EndDate;
    Ref<NewsItemCountdownDto> Countdown;
    int Order = 0;
    NewsItemCtaPlacementType CtaPlacement{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserNewsItemDto : Record {
    NewsItemStatus Status{};
    Ref<NewsItemDto> Config;
    // An empty optional differs from a stored 0, so test has_value() before reading it. The type
    // limits it to 0 to 255.
    std::optional<uint8_t> NthLoginPopupTrigger;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Featured is a single entry beside the list. Nothing in the struct says whether that entry also
// appears in Items.
struct NewsResponse : Record {
    Ref<UserNewsItemDto> Featured;
    std::vector<Ref<UserNewsItemDto>> Items;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
