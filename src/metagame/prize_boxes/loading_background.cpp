#include "metagame/prize_boxes/loading_background.h"

#include "framework/assets/api/load_asset_task.h"

namespace Lexaro {

void PrizeBoxBGBinder::OnStarted() {
    _styleSource.Bind<Text>([this](auto& styleId) {
        StopAll();
        Start(Show(styleId));
    });
}

Routine PrizeBoxBGBinder::Show(Text styleId) {
    _load = {};
    if (_styleBG) std::exchange(_styleBG, nullptr)->Destroy();
    Text archive;
    co_await FindChest(styleId, &archive);
    if (archive.Empty()) co_return;
    _load = LoadAssetTask<Template>(
        {"PrizeBox_Loading_BG", archive},
        [this](auto& background) { _styleBG = &background->Instantiate(node); }, /*fail=*/[] {},
        AssetContext::GetParentContext(*this));
}

}
