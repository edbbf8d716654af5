// Shows the scenery behind a duels ladder. Each style has an archive. The archive of a built-in style
// contains the asset "BG"; any other contains a DLCDataCommon that names the main asset.
//
// Nodes with these names have a meaning in the main asset:
//   _parallax   its parent moves when the ladder is scrolled; the node's own y says how far (see Layer)
//   _fxray      gets rays of light
#pragma once
#include "engine/scroll_rect.h"
#include "framework/mvvm/action.h"
#include "framework/shell/event_branding.h"

namespace Lexaro {

Text DuelsStylePath(const Text& styleId);  // the path of the style's archive; "" without a style

class DuelsBackground final : public Component {
public:
    static void Describe(PartFields& f);
    // `style` comes from the ladder: its assetBundleName is the id of the style instead of a path.
    // `onFailed` is called if the scenery can't be created.
    void Show(const AssetConfig& style, Action<> onFailed);

private:
    struct Layer {
        Weak<RectTransform> rect;
        float startY;        // its y while the ladder is at the bottom
        float scrollFactor;  // how far it moves for each unit of scrolling
    };

    void OnLateTick() override;
    void CreateScenery(const AssetConfig& asset, Action<> onFailed);
    void SetUpScenery(Node& scenery);

    Weak<ScrollRect> _scroll;
    Text _styleID;
    Weak<Node> _scenery;
    std::vector<Layer> _parallaxItems;
    Connections _loadConnections;
};

}
