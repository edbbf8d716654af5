// The scenery behind a duels ladder. Each style has an archive: a built-in one holds "BG", any other a DLCDataCommon that
// names its main asset. In it, a node named "_parallax" lets its parent move with the ladder, by its own y; one named
// "_fxray" gets rays of light.
#pragma once
#include "engine/scroll_rect.h"
#include "framework/shell/event_branding.h"

namespace Lexaro {

Text DuelsStylePath(const Text& styleId);  // "" for none

class DuelsBackground final : public Component {
public:
    static void Describe(PartFields& f);
    // as a ladder names it: its archive is the style's id
    void Show(const AssetConfig& style, Action<> failed);

private:
    struct Layer {
        Weak<RectTransform> rect;
        float home, amount;
    };

    void OnLateTick() override;
    void Create(const AssetConfig& asset, Action<> failed);
    void Prepare(Node& style);

    Weak<ScrollRect> _scroll;
    Text _styleID;
    Weak<Node> _style;
    std::vector<Layer> _parallaxItems;
    Connections _loads;
};

}
