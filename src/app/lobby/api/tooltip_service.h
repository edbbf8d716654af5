// Tooltips: small bubbles that explain what the player has tapped. A screen file needs no code for one:
//
//   "UIRaycast": {}, "TooltipBinder": {"_onClickObserver": [".", "_onClick"]},
//   "TooltipHeaderTextVM": {"headerText": ["CHEST_TITLE"], "descriptionText": ["CHEST_NOTE"],
//                           "_descriptionParams": ["/", "_points"]}
//
// There is a Tooltip…VM for each of the TooltipTypes. Their fields are in ../tooltips/tooltip_views.h.
#pragma once
#include "engine/math.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"

namespace Engine {
class Node;
}

namespace Lexaro {

struct HarbixRewardModel;

enum class TooltipTypes : int32_t {
    Text,
    HeaderText,
    HeaderImageText,
    LeagueChest,
    LeftImageHeaderText,
    NonLocalizedText,
    NonLocalizedHeaderText,
    Reward,
    TextCTA
};
ENUM_NAMES(TooltipTypes, Text, HeaderText, HeaderImageText, LeagueChest, LeftImageHeaderText,
    NonLocalizedText, NonLocalizedHeaderText, Reward, TextCTA)

// The side of its position on which a tooltip opens.
enum class TooltipPosition : int32_t { Bottom = 0, Top = 1 };
ENUM_NAMES(TooltipPosition, Bottom, Top)

// Empty fields take no space in the tooltip. Texts must already be in the player's language.
struct TooltipConfig {
    static constexpr float StandardWidth = 320;

    TooltipTypes Type{};  // the screen shows at most one tooltip of each type
    // The node that the player has tapped. A second tap on the node closes the tooltip. The tooltip also
    // closes when the node disappears.
    Weak<Node> Opener{};
    Vec2 Position{}, Offset{};
    TooltipPosition ToPosition{};
    float Width = StandardWidth;

    Text HeaderText{}, DescriptionText{};
    std::optional<Color> HeaderColor{}, DescriptionColor{};
    Ref<AssetConfig> HeaderImage{}, LeftImage{};
    Ref<HarbixRewardModel> RewardModel{};
    Text CTAText{};
    Action<> CTA{};
};

class ITooltipService : public virtual IBaseService {
public:
    virtual void OpenTooltip(TooltipConfig config) = 0;
    virtual void CloseTooltip(TooltipTypes type) = 0;
    virtual void DestroyAllTooltips() = 0;
};

}
