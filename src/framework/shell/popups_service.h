// Loads popups, keeps the open ones as a stack, and puts the blackout behind the topmost one.
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Engine {
class Canvas;
}

namespace Harbix {

class PopupBlackoutComponent;
struct BackButtonEvent;

// Tracks popups through weak references, because their nodes belong to the canvas. Requests are
// owned here until they end.
class PopupsService final : public BaseService, public IPopupsService, public Tracked {
public:
    PopupsService();

    int PopupCount() const override { return int(_popups.size()); }
    bool IsLoadingAnyPopup() const override { return !_requests.empty(); }
    Text GetOpenPopupNameByIndex(int index) const override;

    void FadeOutTopmostPopup() override;
    void CloseTopmostPopupNoBlackout() override;

    void DestroyPopup(Popup* popup) override;
    // Unlike DestroyPopup, this leaves the blackout as it is when the last popup goes. If others
    // remain, they are restacked.
    void DestroyPopupImmediately(Popup* popup) override;
    void DestroyAllPopups(Popup* except) override;
    void DestroyAllPopups(const std::vector<Text>& popupNamesToAvoid) override;
    void DestroyAllPopupsButLast() override;
    void DestroyPagesOfPlace() override;
    void OnTearDown() override;

    // The popup is still in the stack while it plays its outro, but Restack treats it as gone, so
    // the one below it appears already.
    void BlackOutFadeOutOnLastPopup(Popup& dismissing) override { Restack(&dismissing); }
    void ForceBlackOutFadeOutImmediately() override;
    void RenewBackground() override;

    // Pauses aren't counted: one Unpause ends them all, and so does a teardown. Popups that are
    // already open stay open.
    void Pause() override { _paused = true; }
    void Unpause() override { _paused = false; }
    void OverrideLayerSettings(SortingLayer layer, int orderInLayer) override;
    void RestoreLayerSettings() override;

private:
    // A popup that is being loaded: first its content, then its skeleton.
    struct Request : Tracked {
        Ref<PopupConfig> config;
        bool forceNew, ignorePause;
        Answer<PopupContent*> onOpened;
        // Null until the content has arrived, and again if its node is destroyed before the
        // skeleton is there.
        Weak<Node> content;
        // skeletonLoad stays unset if the content brings its own skeleton or if the skeleton
        // arrives at once.
        Connection contentLoad, skeletonLoad;
    };

    void Open(
        Ref<PopupConfig> config, bool forceNew, Answer<PopupContent*> opened, bool ignorePause) override;
    void LoadPopup(const Ref<Request>& request);
    void OnContentLoaded(Request& request, Node* made);
    void OnSkeletonLoaded(Request& request, Node* made);
    Ref<Request> RemoveRequest(Request& request);  // removes the request from _requests
    void AbandonRequest(Request& request);
    void InitializePopup(Popup& popup, PopupContent& content);
    void ReportOpened(Popup& popup, const Answer<PopupContent*>& opened);

    void ApplyBlackOut(Popup& popup);
    Routine RenewBackgroundAfterResizing();
    void Restack(const Popup* leaving = nullptr);
    void DestroyPopupsWhere(Callee<bool(Popup&)> goes);
    Routine FadeOutRemovedPopups();
    void ReleaseAssets(const Text& context);  // unloads its assets, unless another popup uses them
    void OnBackButtonEvent(BackButtonEvent& event);
    std::vector<Popup*> PopupStack() const;
    Canvas& PopupsCanvas() const;

    std::vector<Weak<Popup>> _popups;  // the lowest first
    std::vector<Ref<Request>> _requests;
    // Created for the first popup and kept while none is open. A teardown destroys it, and the
    // next popup creates another.
    Weak<PopupBlackoutComponent> _blackout;
    Weak<Node> _removedPopups;  // a picture of them
    // They outlive that popup, since the last fade-out needs them.
    Color _blackoutStartColor, _blackoutEndColor;  // those of the topmost popup
    std::optional<std::pair<SortingLayer, int>> _originalSorting;  // set while it is overridden
    bool _paused = false;

    Service<IAssetService> _assets;
    Service<ILoadingScreenService> _loadingScreen;
    Service<ITriggerService> _triggers;
    Connections _lasting;
    Connection _resizeConnection;
    Routines _routines;
    // The wait after a resize, kept so that the next resize can stop it.
    RoutineHandle _backgroundRenewal;
};

}
