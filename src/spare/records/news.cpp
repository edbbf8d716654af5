/*
 * Gives the structs of news.h their static record descriptors, pairing each field with an explicit
 * number. recordType() hands out that descriptor through a virtual call, so code that holds just a
 * Record can reach the fields of the concrete news type.
 */
#include "spare/records/news.h"

#include "platform/foundation/api/records/inventory.h"
#include "spare/records/news_enums.h"

namespace Kindrel {

RECORD(NewsItemCategoryDto, Name = 1, ColorHex = 2, AssetId = 3);
RECORD(NewsItemContentBlockDto, Heading = 1, Body = 2, ImageUrl = 3);
RECORD(NewsItemCtaDto, Type = 1, Text = 2, Link = 3);
RECORD(NewsItemContentDto, OverlayUrl = 1, BannerUrl = 2, Deeplink = 3, Blocks = 4, Ctas = 5,
    BackgroundHex = 6, Rewards = 7);
RECORD(NewsItemCountdownDto, StartDate = 1, EndDate = 2, RedZone = 3);
RECORD(NewsItemDto, Id = 1, Type = 2, Title = 3, SubTitle = 4, Category = 5, Description = 6,
    ThumbnailUrl = 7, BannerUrl = 8, Ctas = 9, Content = 10, StartDate = 11, EndDate = 12, Countdown = 13,
    Order = 14, CtaPlacement = 15);
RECORD(UserNewsItemDto, Status = 1, Config = 2, NthLoginPopupTrigger = 3);
RECORD(NewsResponse, Featured = 1, Items = 2);

}
