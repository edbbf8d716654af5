// A view that is loaded when it is first needed, and kept until its match ends.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "match/board/manager/base_board_manager.h"

namespace Lexaro {

template <class VM>
class Panel {
public:
    // Calls `onLoaded` with the view, which may have to be loaded first, or `onFailed` if that is impossible.
    void WhenLoaded(Node& parent, Function<void(VM&)> onLoaded, Function<void()> onFailed = nullptr) {
        if (_view) return onLoaded(*_view);
        auto loaded = [this, use = std::move(onLoaded), failed = std::move(onFailed)](Node* node) {
            _root = node;
            _view = node ? node->GetFirstInChildren<VM>(true) : nullptr;
            if (_view) {
                use(*_view);
            } else if (failed) {
                failed();
            }
        };
        _load = Service<IAssetService>()->CreateGameObjectAsync(
            VM::Asset(), std::move(loaded), &parent, BaseBoardManager::AssetContext);
    }
    void Destroy() {
        _load = {};
        _view = nullptr;
        if (auto root = std::exchange(_root, nullptr)) root->Destroy();
    }

    explicit operator bool() const { return bool(_view); }
    VM* operator->() const { return &*_view; }
    VM& operator*() const { return *_view; }

private:
    Weak<Node> _root;
    Weak<VM> _view;
    Connection _load;
};

}
