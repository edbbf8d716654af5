// Opens popups and keeps them as a stack. The player sees the topmost
// one. While a popup is open, the service handles the back key.
#pragma once
#include "base/routine.h"
#include "engine/sorting.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/popup_config.h"

namespace Harbix {

class Popup;
class PopupContent;

struct PopupServiceChangedEvent : SingletonEvent<PopupServiceChangedEvent> {
    std::vector<Popup*> Popups;  // the lowest first
    bool Opening = false;  // true: a popup was opened or brought to the front; false: it was destroyed
    std::type_index ModifiedPopupType = typeid(void);  // the type of the popup's content
    Text AssetBundleName;
};
struct DismissingPopupEvent : SingletonEvent<DismissingPopupEvent> {};
struct PopupBlackoutFadeCompleteEvent : SingletonEvent<PopupBlackoutFadeCompleteEvent> {
    bool isVisible = false;
};

class IPopupsService : public virtual IBaseService {
public:
    // If the popup is already open, it comes to the front, unless `forceNew` is set. `onOpened` is always
    // called, usually before OpenPopup returns. It gets null if the service is paused, or if the popup
    // is already being loaded or can't be loaded.
    void OpenPopup(Ref<PopupConfig> config, bool forceNew = false, Answer<PopupContent*> onOpened = nullptr,
        bool ignorePause = false) {
        Open(std::move(config), forceNew, std::move(onOpened), ignorePause);
    }

    virtual int PopupCount() const = 0;
    bool IsPopupOpen() const { return PopupCount() > 0; }
    virtual bool IsLoadingAnyPopup() const = 0;
    virtual Text GetOpenPopupNameByIndex(int) const = 0;  // the asset name of the popup's content
    Text CurrentPopupName() const { return GetOpenPopupNameByIndex(PopupCount() - 1); }
    Text PreviousPopupName() const { return GetOpenPopupNameByIndex(PopupCount() - 2); }

    // ---- Closing, as if by the player ----
    virtual void FadeOutTopmostPopup() = 0;  // like a tap beside the popup
    virtual void CloseTopmostPopupNoBlackout() = 0;  // like the close button

    // ---- Removing at once. Calls the content's Settle, but not its OnClose. ----
    virtual void DestroyPopup(Popup*) = 0;
    virtual void DestroyPopupImmediately(Popup*) = 0;  // the blackout stays if this was the last popup
    virtual void DestroyAllPopups(Popup* except = nullptr) = 0;
    virtual void DestroyAllPopups(const std::vector<Text>& popupNamesToAvoid) = 0;  // or parts of names
    virtual void DestroyAllPopupsButLast() = 0;
    virtual void DestroyPagesOfPlace() = 0;  // removes the pages of the place that the player leaves
    virtual void OnTearDown() = 0;  // removes everything, also popups that are still being loaded

    // ---- The blackout ----
    // Called when the popup's outro begins. The blackout fades out, too, unless another popup stays or is
    // being loaded.
    virtual void BlackOutFadeOutOnLastPopup(Popup& closingPopup) = 0;
    // For a popup that leads straight to another screen.
    virtual void ForceBlackOutFadeOutImmediately() = 0;
    // Takes a new picture of what lies behind the popups, for instance when the board behind them has gone.
    virtual void RenewBackground() = 0;

    virtual void Pause() = 0;  // one Unpause ends it, however often it was called
    virtual void Unpause() = 0;
    virtual void OverrideLayerSettings(SortingLayer, int orderInLayer) = 0;
    virtual void RestoreLayerSettings() = 0;

protected:
    virtual void Open(Ref<PopupConfig>, bool forceNew, Answer<PopupContent*>, bool ignorePause) = 0;
};

// Waits until no popup is open or being loaded. When a link has removed a popup, the code that was waiting
// for this popup can use this to go on once the link's own popups have closed.
Routine PopupsGone();

}
