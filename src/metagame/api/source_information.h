// A place where the player can get a tile, a card or a pack, with a button that leads there.
// DynamicSourceInfoVM shows it.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

struct DynamicEventPromoModel;

enum class SourceType : int32_t {
    NA,
    ARENA,
    LEAGUES,
    DAILY_POINT_CHEST,
    DUELS,
    PUSH_ENABLED,
    SOCIAL_CONNECTED,
    UNAVAILABLE,
    EVENT_PROMO
};
ENUM_NAMES(SourceType, NA, ARENA, LEAGUES, DAILY_POINT_CHEST, DUELS, PUSH_ENABLED, SOCIAL_CONNECTED,
    UNAVAILABLE, EVENT_PROMO)

class DynamicSourceInformationModel final : public ModelBase {
public:
    int FeatureId = 0, Priority = 0;
    ::Lexaro::SourceType SourceType{};
    Text TitleCopy, DescriptionCopy, CTAButtonLabel;  // in the player's language
    Ref<DynamicEventPromoModel> EventPromo;  // only for the type EVENT_PROMO
    std::optional<DateTime> EndDate;         // empty if there is no countdown

    bool IsEnded() const;
    void CTAButtonClick();
    bool Equals(const DynamicSourceInformationModel& other) const { return FeatureId == other.FeatureId; }
};

}
