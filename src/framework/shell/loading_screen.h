// The service behind the loading screen, and the screen's view model.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/loading_screen_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class LoadingScreenService final : public BaseService, public ILoadingScreenService {
public:
    LoadingScreenService();

    void StartLoading(
        const void* sender, Action<> cancelHandler, LoadingScreenType type, const Text& styleId) override;
    void StopLoading(const void* sender) override;
    void CancelLoading() override;
    bool IsLoading(const void* sender) const override;

private:
    struct LoadingSender {
        // Only identifies the caller: it isn't used as a pointer.
        const void* sender;
        Action<> cancelHandler;
    };
    void LoadScreen();
    void UpdateModel();

    std::vector<LoadingSender> _senders;
    Weak<Node> _screen;
    bool _isScreenLoading = false;
    Connection _screenLoad, _teardownConnection;
    Service<IAssetService> _assets;
};

// Shows more the longer the player has to wait: at first, it only blocks touches. Then it darkens the
// screen, and in the end it offers a cancel button.
class LoadingScreenVM final : public ViewModel<LoadingScreenModel> {
public:
    enum class VisualStates : int32_t { DISABLED = 0, SHOW_ACTIVE = 1, SHOW_BLACKOUT = 2, SHOW_CANCEL = 3 };

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override { Bind(_service->Model); }
    void OnModelUpdate() override;
    Routine ShowStages(LoadingScreenType type);
    void Cancel() { _service->CancelLoading(); }

    Observable<VisualStates> _visualState;
    Observable<Action<>> _cancelAction{{this, &LoadingScreenVM::Cancel}};
    Observable<Text> _prizeBoxStyleId;
    Observable<LocalizableString> _message;  // beside the cancel button
    Service<ILoadingScreenService> _service;
};

}
