// Rules, errors and analytics events of the metagame that this game doesn't use.
#pragma once
#include "base/numbers.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/metagame_objects.h"
#include "platform/foundation/api/records/store.h"
#include "sdk/analytics/api/records/client_events.h"
#include "spare/records/framework.h"

namespace Harbix {

// A numeric code with a readable message. ToEvent turns it into an analytics event.
struct DynamicError {
    int Code = 0;
    Text Message;
};

namespace DynamicErrors {

// The codes come in groups: 680 to 684 concern components, 690 to 699 requests and loading, 670 to
// 676 configuration and tokens. Numbers are skipped in places, and the groups aren't in numerical
// order, so look through the whole list before adding a code.
inline const DynamicError COMPONENT_NOT_FOUND{680, "Component not found"};
inline const DynamicError COMPONENT_NOT_BOUND{681, "Component not bound"};
inline const DynamicError COMPONENT_NOT_MATCH{682, "Component not matching"};
inline const DynamicError COMPONENT_TYPE_NOTFOUND{683, "Model deserialization into an invalid type."};
inline const DynamicError COMPONENT_DESERIALIZATION{684, "Model deserialization into an error."};
inline const DynamicError REQUEST_NULL{690, "Request is null"};
inline const DynamicError TEMPLATE_NULL{691, "Requested template is null"};
inline const DynamicError FEATURE_NULL{692, "Requested feature is null"};
inline const DynamicError DTO_FAILURE{693, "Could not load data for template."};
inline const DynamicError PREFAB_FAILURE{695, "Could not load the needed prefab."};
inline const DynamicError STOREFRONT_FAILURE{696, "Could not load the needed storefront."};
inline const DynamicError PRODUCT_FAILURE{697, "Could not load the needed product."};
inline const DynamicError ASSET_FAILURE{699, "Could not load the needed asset bundle."};
inline const DynamicError BAD_CONFIG_MODEL{670, "Model is null"};
inline const DynamicError BAD_CONFIG_PREFAB{671, "Prefab is null"};
inline const DynamicError BAD_CONFIG_INSTANCE{672, "Instance is null"};
inline const DynamicError BAD_CONFIG_VM{673, "ContainerVM is null"};
inline const DynamicError BAD_CONFIG_BIND{674, "ContainerVM failed to bind"};
inline const DynamicError BAD_TOKEN_DEFAULT{675, "Tokenization token failed to toke default value."};
inline const DynamicError BAD_TOKEN_VALUE{676, "Tokenization token failed to toke value."};

}

// Copies only the code and the message; whatever else the event holds keeps its default.
inline DynamicErrorEvent ToEvent(const DynamicError& error) {
    DynamicErrorEvent event;
    event.Code = error.Code;
    event.Message = error.Message;
    return event;
}

}

namespace Lexaro {

// All three conditions must hold: an upload with a name and a hash is still invalid if its
// platform is Unknown.
inline bool IsValid(const AssetBundleUpload& upload) {
    return !upload.Name.Empty() && !upload.VersionHash.Empty() &&
        upload.Platform != ::Kindrel::Platform::Unknown;
}

enum class CommodityType : int32_t { VANITY_ITEM = 0, HOME_TURF_ITEM = 1, GENERIC = 2 };

// Two category keys lead to VANITY_ITEM. A key that isn't named here, even an empty one, gives
// GENERIC rather than an error.
inline CommodityType CommodityTypeOf(const CommodityDto& commodity) {
    using enum CommodityType;
    if (commodity.CategoryKey == "Tiles" || commodity.CategoryKey == "AvatarFrames") return VANITY_ITEM;
    return commodity.CategoryKey == "HomeTurfItems" ? HOME_TURF_ITEM : GENERIC;
}

// The rarity is one of the listing's display details.
inline MetagameRarity RarityOf(const StoreListingSkuDto& listing) {
    // Text that can't be parsed as a number gives the rarity with the value 0.
    return MetagameRarity(ParseNumber<int>(listing.DisplayDetails.Get("MetagameRarity")).value_or(0));
}

// The LOCKED status alone isn't enough. An object with that status but an amount of 1, or with one
// completed task, doesn't count as locked.
inline bool IsMetagameObjectLocked(const UserMetagameObjectDto& object) {
    return object.Status == MetagameObjectStatus::LOCKED && object.Amount == 0 &&
        object.TasksCompleted.Empty();
}

// Negative if the player has more copies of the card than needed.
inline int PointsRemainingToComplete(const MetagameCardModel& card) {
    // With 10 points required, an amount of 4 gives 6 and an amount of 12 gives -2. If the
    // requirement is 0 or less, the result is 0 whatever the amount.
    return card.PointsTotalRequired() < 1 ? 0 : card.PointsTotalRequired() - card.Amount;
}

// Reports the new status of a metagame object by its key, and opts in to marketing tracking.
struct MetagameStatusChangeEvent : AnalyticsEvent {
    Text Key, Status;

    Text GetAnalyticsEventName() const override { return "metagame_status_change"; }
    Value::Map ToEventSpec() const override { return {{"key", Key}, {"status", Status}}; }
    bool TrackMarketing() const override { return true; }
};

// Doesn't override TrackMarketing, unlike the status event, so the base class decides about that.
struct MetagameTaskCompletedEvent : AnalyticsEvent {
    Text Key;
    int TaskId = 0;
    DateTime DateCompleted;

    Text GetAnalyticsEventName() const override { return "metagame_task_completed"; }
    Value::Map ToEventSpec() const override {
        return {{"key", Key}, {"task_id", TaskId}, {"date_completed", DateCompleted}};
    }
};

}
