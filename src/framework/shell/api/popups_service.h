// Opens popups and keeps them as a stack, of which the player sees the topmost. It has the back key while one is open.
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
    bool Opening = false;  // one was opened or brought to the front; else one was destroyed
    std::type_index ModifiedPopupType = typeid(void);  // of its content
    Text AssetBundleName;
};
struct DismissingPopupEvent : SingletonEvent<DismissingPopupEvent> {};
struct PopupBlackoutFadeCompleteEvent : SingletonEvent<PopupBlackoutFadeCompleteEvent> {
    bool isVisible = false;
};

class IPopupsService : public virtual IBaseService {
public:
    // One that is open comes to the front, unless `forceNew`. Always answers, as a rule within the call: null when the
    // service is paused, or the popup is being loaded already or can't be had.
    void OpenPopup(Ref<PopupConfig> config, bool forceNew = false, Answer<PopupContent*> opened = nullptr,
        bool ignorePause = false) {
        Open(std::move(config), forceNew, std::move(opened), ignorePause);
    }

    virtual int PopupCount() const = 0;
    bool IsPopupOpen() const { return PopupCount() > 0; }
    virtual bool IsLoadingAnyPopup() const = 0;
    virtual Text GetOpenPopupNameByIndex(int) const = 0;  // its content's asset
    Text CurrentPopupName() const { return GetOpenPopupNameByIndex(PopupCount() - 1); }
    Text PreviousPopupName() const { return GetOpenPopupNameByIndex(PopupCount() - 2); }

    // ---- As the player would close it ----
    virtual void FadeOutTopmostPopup() = 0;  // by a tap beside it
    virtual void CloseTopmostPopupNoBlackout() = 0;  // by its close button

    // ---- At once: what the popup owes is settled, but nothing leads on (no OnClose) ----
    virtual void DestroyPopup(Popup*) = 0;
    virtual void DestroyPopupImmediately(Popup*) = 0;  // leaves the blackout as it is
    virtual void DestroyAllPopups(Popup* except = nullptr) = 0;
    virtual void DestroyAllPopups(const std::vector<Text>& popupNamesToAvoid) = 0;  // parts of names
    virtual void DestroyAllPopupsButLast() = 0;
    virtual void LeavePlace() = 0;  // the pages that belong to it
    virtual void OnTearDown() = 0;

    // ---- The blackout ----
    virtual void BlackOutFadeOutOnLastPopup(Popup& dismissing) = 0;
    virtual void ForceBlackOutFadeOutImmediately() = 0;  // for a popup that leads straight to another screen

    virtual void Pause() = 0;  // a flag, not a count
    virtual void Unpause() = 0;
    virtual void OverrideLayerSettings(SortingLayer, int orderInLayer) = 0;
    virtual void RestoreLayerSettings() = 0;

protected:
    virtual void Open(Ref<PopupConfig>, bool forceNew, Answer<PopupContent*>, bool ignorePause) = 0;
};

// What waits for a popup that a link has taken away goes on when the player has seen where the link led.
Routine PopupsGone();

}
