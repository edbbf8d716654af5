/*
 * Finds the places where an item can be obtained and carries out the click on one of them.
 * FindSources matches feature ids against dynamic configs and event promotions, turns both into
 * the same kind of model, then filters and sorts them. Configs are read first because they take
 * precedence over a promotion with the same id. A click on a source opens its feature or
 * promotion, and its analytics event is published last, when the screen name is known.
 */
#include "metagame/cosmetics/where_to_find.h"

#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/expando.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/triggers.h"
#include "metagame/cosmetics/common.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

namespace {

using Source = DynamicSourceInformationModel;

// The member SourceType has the same name as its type, so the type must be written with its full
// namespace here and in CTAButtonClick. FeatureId and Rule, which MakeSource reads, come from the
// base.
struct DynamicSourceInfoConfigDTO : DynamicConfigModel {
    ::Lexaro::SourceType SourceType{};
    Text Title, Description, CTAButtonLabel;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using Dto = DynamicSourceInfoConfigDTO;

const RecordType Dto::record = RecordType::Of<Dto>("DynamicSourceInfoConfigDTO",
    {RECORD_FIELDS(Dto, SourceType = 1, Title = 2, Description = 3, CTAButtonLabel = 4)});
const ComponentKind<Dto> sourceKind{DynamicComponentType::VANITY_SOURCE_INFO_CONFIG};

// Each text may be a localization key or plain text. EndDate and EventPromo stay unset, so a
// source made from a config never counts as ended.
Ref<Source> MakeSource(const Dto& config) {
    auto source = Make<Source>();
    source->FeatureId = config.FeatureId;
    source->Priority = config.Rule->Priority();
    source->SourceType = config.SourceType;
    source->TitleCopy = LocalizeIfKey(config.Title);
    source->DescriptionCopy = LocalizeIfKey(config.Description);
    source->CTAButtonLabel = LocalizeIfKey(config.CTAButtonLabel);
    return source;
}

// Copy written for the tile screen wins; the promotion's general copy fills in where it is empty.
// The button falls back to a localized default label.
Ref<Source> MakeSource(const Ref<DynamicEventPromoModel>& promo) {
    auto source = Make<Source>();
    source->FeatureId = promo->FeatureId;
    source->SourceType = SourceType::EVENT_PROMO;
    source->TitleCopy = promo->TileSourceTitle.OrIfEmpty(promo->HeaderCopy);
    source->DescriptionCopy = promo->TileSourceCopy.OrIfEmpty(promo->BodyCopy);
    source->CTAButtonLabel = promo->CTACollapsedExpando.OrIfEmpty("VANITY_SOURCE_GO"_text.Localize());
    source->Priority = promo->Priority;
    source->EventPromo = promo;
    // Without a real date EndDate stays empty, which means no timer and no end.
    if (IsRealDate(promo->CountdownDateTime)) source->EndDate = promo->CountdownDateTime;
    return source;
}

// Takes the player to a feature. If the feature is locked, tells the player why, and returns false.
bool TryOpenFeature(FeatureLocks feature, const Text& lockedTrigger, NavigationViews view) {
    if (Service<ILevelUpService>()->CheckFeatureLocked(feature)) {
        Service<ITriggerService>()->CheckTrigger(lockedTrigger, /*callback=*/nullptr, /*allowDynamic=*/false);
        return false;
    }
    // The arena is part of the lobby, so popups and expandos have to be closed before going there.
    // Other views skip this step.
    if (view == NavigationViews::LOBBY_ARENA) {
        Service<IPopupsService>()->DestroyAllPopups();
        Expando::CollapseAllExpandos();
    }
    Service<INavigationService>()->Navigate(view);
    return true;
}

}

std::vector<Ref<Source>> FindSources(const std::vector<int>& ids) {
    std::vector<Ref<Source>> sources, promotions;
    // True if the id was asked for and no config has supplied it yet. It looks in sources, not in
    // promotions.
    auto isMissing = [&](int id) {
        return std::ranges::count(ids, id) &&
            !std::ranges::count(sources, id, [](auto& source) { return source->FeatureId; });
    };
    for (auto& config : Service<IDynamicConfigService>()->GetAll(sourceKind, true)) {
        if (isMissing(config->FeatureId)) sources.push_back(MakeSource(*config));
    }
    for (auto& promo : Service<IDynamicEventPromoService>()->GetAll()) {
        // The source is built before the test because IsEnded is a method of the source, not of
        // the promotion.
        if (auto source = MakeSource(promo); isMissing(promo->FeatureId) && !source->IsEnded()) {
            promotions.push_back(source);
        }
    }
    // If any promotion has a countdown, those without one are dropped: of one that ends tomorrow
    // and one with no end, only the first stays. Sources from configs are already in the list and
    // aren't filtered.
    const bool hasCountdowns =
        std::ranges::any_of(promotions, [](auto& source) { return source->EndDate.has_value(); });
    std::ranges::copy_if(promotions, std::back_inserter(sources),
        [&](auto& source) { return source->EndDate || !hasCountdowns; });
    // Lower numbers come first. The sort is stable, so on equal priority configs stay ahead of
    // promotions.
    std::ranges::stable_sort(sources, {}, [](auto& source) { return source->Priority; });
    return sources;
}

// Uses server time, not the device's clock. The end moment itself already counts as ended.
bool Source::IsEnded() const {
    return EndDate && *EndDate <= Clock::Instance()->ServerTime();
}

void Source::CTAButtonClick() {
    ScreenInteractionEvent click;
    click.InteractionTrigger = "tiles_card_navigation";
    click.InteractionType = "CLICK";
    click.InteractionCategory = "tiles";
    click.PreviousScreenName = "tile collection detail";
    click.EntityID = Concat(FeatureId);
    click.EntityCategory = "tiles_individual_card";
    // A promotion with a link reports the conversion itself, when the player follows the link.
    const bool reportsItself =
        SourceType == ::Lexaro::SourceType::EVENT_PROMO && !EventPromo->DeepLinkPath.Empty();
    // Raised before the switch, which changes EntityCategory for promotions. The component name is
    // therefore the same for every source that reports here.
    if (!reportsItself) {
        DynamicConversionEvent conversion;
        conversion.FeatureId = FeatureId;
        conversion.ComponentId = FeatureId;
        conversion.ComponentName = click.EntityCategory;
        conversion.GameTrigger = click.InteractionTrigger;
        DomainEvents::Raise(conversion);
    }

    switch (SourceType) {
        using enum ::Lexaro::SourceType;
        case ARENA:
        case LEAGUES: {
            // Going to the arena closes all popups, perhaps including the one that showed this
            // source, yet SourceType is read afterwards. The caller must keep this object alive
            // during the call.
            const bool isEntered = TryOpenFeature(
                FeatureLocks::ARENAS, Triggers::ClickLockedArenas, NavigationViews::LOBBY_ARENA);
            // If the arenas are locked, ARENA still reports the screen name, but LEAGUES leaves it
            // unset.
            if (isEntered || SourceType == ARENA) click.ScreenName = "arena";
            break;
        }
        case DUELS:
            if (TryOpenFeature(FeatureLocks::DUELS, Triggers::ClickLockedDuels,
                    NavigationViews::POPUP_DUELS_MATCH_START)) {
                click.ScreenName = "duels";
            }
            break;
        case DAILY_POINT_CHEST:
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_DAILY_CHEST);
            click.ScreenName = "daily point chest";
            break;
        case PUSH_ENABLED:
        case SOCIAL_CONNECTED:
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP, "ENTER_VANITY");
            click.ScreenName = "social vip";
            break;
        case EVENT_PROMO:
            click.ScreenName = "event promo";
            click.EntityCategory = "tiles_liveops_card";
            // The same condition as for reportsItself: without a link the popup opens and the
            // conversion was raised above; with one, the promotion handles the click.
            if (EventPromo->DeepLinkPath.Empty()) {
                EventPromo->OpenPopup();
            } else {
                EventPromo->CTAButtonClick();
            }
            break;
        case NA:
        case UNAVAILABLE: break;
    }
    // Published for every click, even if the feature was locked or the source leads nowhere;
    // ScreenName may then be unset.
    Service<IDataEventService>()->Publish(click);
}

}
