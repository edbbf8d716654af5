#include "spare/records/news.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/news_enums.h"

namespace Kindrel {

const RecordType NewsItemCategoryDto::record = RecordType::Of<NewsItemCategoryDto>("NewsItemCategoryDto", nullptr, {
    {1, "Name", &NewsItemCategoryDto::Name},
    {2, "ColorHex", &NewsItemCategoryDto::ColorHex},
    {3, "AssetId", &NewsItemCategoryDto::AssetId},
});

const RecordType NewsItemContentBlockDto::record = RecordType::Of<NewsItemContentBlockDto>("NewsItemContentBlockDto", nullptr, {
    {1, "Heading", &NewsItemContentBlockDto::Heading},
    {2, "Body", &NewsItemContentBlockDto::Body},
    {3, "ImageUrl", &NewsItemContentBlockDto::ImageUrl},
});

const RecordType NewsItemCtaDto::record = RecordType::Of<NewsItemCtaDto>("NewsItemCtaDto", nullptr, {
    {1, "Type", &NewsItemCtaDto::Type},
    {2, "Text", &NewsItemCtaDto::Text},
    {3, "Link", &NewsItemCtaDto::Link},
});

const RecordType NewsItemContentDto::record = RecordType::Of<NewsItemContentDto>("NewsItemContentDto", nullptr, {
    {1, "OverlayUrl", &NewsItemContentDto::OverlayUrl},
    {2, "BannerUrl", &NewsItemContentDto::BannerUrl},
    {3, "Deeplink", &NewsItemContentDto::Deeplink},
    {4, "Blocks", &NewsItemContentDto::Blocks},
    {5, "Ctas", &NewsItemContentDto::Ctas},
    {6, "BackgroundHex", &NewsItemContentDto::BackgroundHex},
    {7, "Rewards", &NewsItemContentDto::Rewards},
});

const RecordType NewsItemCountdownDto::record = RecordType::Of<NewsItemCountdownDto>("NewsItemCountdownDto", nullptr, {
    {1, "StartDate", &NewsItemCountdownDto::StartDate},
    {2, "EndDate", &NewsItemCountdownDto::EndDate},
    {3, "RedZone", &NewsItemCountdownDto::RedZone},
});

const RecordType NewsItemDto::record = RecordType::Of<NewsItemDto>("NewsItemDto", nullptr, {
    {1, "Id", &NewsItemDto::Id},
    {2, "Type", &NewsItemDto::Type},
    {3, "Title", &NewsItemDto::Title},
    {4, "SubTitle", &NewsItemDto::SubTitle},
    {5, "Category", &NewsItemDto::Category},
    {6, "Description", &NewsItemDto::Description},
    {7, "ThumbnailUrl", &NewsItemDto::ThumbnailUrl},
    {8, "BannerUrl", &NewsItemDto::BannerUrl},
    {9, "Ctas", &NewsItemDto::Ctas},
    {10, "Content", &NewsItemDto::Content},
    {11, "StartDate", &NewsItemDto::StartDate},
    {12, "EndDate", &NewsItemDto::EndDate},
    {13, "Countdown", &NewsItemDto::Countdown},
    {14, "Order", &NewsItemDto::Order},
    {15, "CtaPlacement", &NewsItemDto::CtaPlacement},
});

const RecordType UserNewsItemDto::record = RecordType::Of<UserNewsItemDto>("UserNewsItemDto", nullptr, {
    {1, "Status", &UserNewsItemDto::Status},
    {2, "Config", &UserNewsItemDto::Config},
    {3, "NthLoginPopupTrigger", &UserNewsItemDto::NthLoginPopupTrigger},
});

const RecordType NewsResponse::record = RecordType::Of<NewsResponse>("NewsResponse", nullptr, {
    {1, "Featured", &NewsResponse::Featured},
    {2, "Items", &NewsResponse::Items},
});

}
