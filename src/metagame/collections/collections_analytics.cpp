/*
 * Builds the analytics events for the album screens and hands them to `_module`. The steps of a
 * flow come from MakeStep, which fills the fields they share. TrackTap and TrackLoad wrap it for
 * the two interaction types, and functions that need other fields change the returned step before
 * they send it. TrackVanityDetail fills a ScreenInteractionEvent instead. Nothing here checks that
 * a flow's earlier steps were sent, so callers must call in flow order.
 */
#include "metagame/collections/collections_analytics.h"

#include "base/strings.h"
#include "sdk/analytics/api/framework_events.h"
#include "metagame/api/vanity_models.h"
#include "metagame/collections/album_models.h"

namespace Lexaro {

static UIAnalyticsModel MakeStep(Text type, Text object, Text flow, int order, Text content) {
    return {.InteractionType = std::move(type),
        .InteractionObject = std::move(object),
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = std::move(flow),
        .FlowOrder = order,
        .ScreenContent = std::move(content)};
}

// The section goes to ScreenSection, while ScreenContent stays empty for taps.
void CollectionsAnalyticsController::TrackTap(Text object, Text flow, int order, Text section) {
    auto step = MakeStep(UIInteractionType::Tap, std::move(object), std::move(flow), order, "");
    step.ScreenSection = std::move(section);
    _module.TrackUIEvent(step);
}

void CollectionsAnalyticsController::TrackLoad(Text flow, int order, Text content) {
    _module.TrackUIEvent(
        MakeStep(UIInteractionType::Load, "screen", std::move(flow), order, std::move(content)));
}

void CollectionsAnalyticsController::TrackOpenAlbumDetail(const AlbumModel& album, bool isFromCosmetic) {
    UIAnalyticsModel currentScreens;
    // Asks which screen is showing now. OpenAlbum therefore calls this function before it opens
    // the album's popup.
    Service<IScreenContextService>()->FillInScreens(currentScreens);
    // All four conditions must hold: a past album with something to claim, opened from the lobby
    // and not by way of a cosmetic.
    const bool isLeftOver = !isFromCosmetic && album.ReadyToClaim() && album.IsPastAlbum() &&
        currentScreens.ScreenName == "LOBBY_COLLECTIONS";
    const char* section = isLeftOver ? "ready_to_collect" : "";
    // For an album named "X", the object is "collection_detail_X", or plain "collection_detail" if
    // the player came from a cosmetic.
    TrackTap(isFromCosmetic ? Text("collection_detail") : Text("collection_detail_" + album.Dto->Name),
        "collection_detail", 1, section);
}

void CollectionsAnalyticsController::TrackClickAlbum(const BookModel& book) {
    TrackTap("album_detail_" + book.Dto->Name, "album_detail", 1);
}

void CollectionsAnalyticsController::TrackCardPackInfo() {
    _module.TrackUIEvent(
        MakeStep(UIInteractionType::Tap, /*object=*/"", "card_pack_info", /*order=*/1, /*content=*/nullptr));
}

void CollectionsAnalyticsController::TrackCardPackInfo(const BaseVanityModel& vanity) {
    // Step 2 of the flow that the overload without parameters starts.
    auto step =
        MakeStep(UIInteractionType::Tap, /*object=*/"", "card_pack_info", /*order=*/2, /*content=*/"");
    step.ScreenId = "card_pack_details";
    step.ScreenName = "card_pack_detail_" + vanity.Name;
    step.ScreenType = UIScreenType::Popup;
    step.PreviousScreenCategory = "inventory";
    // Copies the line above, so the previous category must be set first.
    step.ScreenCategory = step.PreviousScreenCategory;
    step.ScreenSubcategory = "tiles";
    step.PreviousScreenName = "tile_inventory";
    _module.Publish(step);
}

void CollectionsAnalyticsController::TrackOpenCardPacks(
    const std::vector<CardItemPackType>& tiers, Text object) {
    // The tiers are sent as their enum numbers, in the given order and with repeats: values 1, 1
    // and 3 become "[1,1,3]", and no tiers become "[]".
    std::vector<Text> numbers;
    for (auto tier : tiers) numbers.push_back(Concat(int(tier)));
    auto step = MakeStep(
        UIInteractionType::Tap, std::move(object), "open_card_pack", 1, Concat("[", Join(numbers, ","), "]"));
    // Clears the Display category that MakeStep has set.
    step.InteractionObjectCategory = nullptr;
    _module.TrackUIEvent(step);
}

void CollectionsAnalyticsController::TrackVanityDetail(const BaseVanityModel& vanity) {
    ScreenInteractionEvent event;
    event.InteractionType = "CLICK";
    event.InteractionCategory = "tiles";
    event.PreviousScreenName = "Tile Inventory";
    event.ScreenName = "tile individual detail";
    event.EntityID = Concat(vanity.RefId);
    event.EntityCategory = "tiles_individual_card";
    _module.Publish(event);
}

}
