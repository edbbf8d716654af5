/*
 * Follows the bound style: each change removes the old background, finds the archive of the new
 * style and loads its template under this node.
 */
#include "metagame/prize_boxes/loading_background.h"

#include "framework/assets/api/load_asset_task.h"

namespace Lexaro {

void PrizeBoxBGBinder::OnStarted() {
    _styleSource.Bind<Text>([this](auto& styleId) {
        // Otherwise a routine that still waits for the previous style's archive could add its
        // background later.
        StopAll();
        Start(ShowBackground(styleId));
    });
}

Routine PrizeBoxBGBinder::ShowBackground(Text styleId) {
    _backgroundLoad = {};
    if (_styleBG) std::exchange(_styleBG, nullptr)->Destroy();
    Text archive;
    co_await FindChestArchive(styleId, &archive);
    if (archive.Empty()) co_return;
    _backgroundLoad = LoadAssetTask<Template>(
        {"PrizeBox_Loading_BG", archive},
        [this](auto& background) { _styleBG = &background->Instantiate(node); }, /*fail=*/[] {},
        AssetContext::GetParentContext(*this));
}

}
