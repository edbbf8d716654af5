// The base of all popup contents. A content is shown in a skeleton (popup.h), which adds a card, a title,
// buttons, an intro and an outro.
//
//   class GiftPopup : public PopupContent {
//   public:
//       struct Config : PopupConfig {
//           int Coins;
//           explicit Config(int coins) : PopupConfig("GiftPopup", "popups/gifts.ab"), Coins(coins) {}
//       };
//       void ProcessConfig() override {
//           PopupContent::ProcessConfig();
//           _coins.Set(ConfigAs<Config>().Coins);
//       }
//       …
//   };
//   _popups->OpenPopup(Make<GiftPopup::Config>(50));
//
// globals/prefabs/QuitAppPopupContent.json is the smallest screen file of a popup. Its root node is 560
// units wide, and may have any height.
//
// The hooks are called in this order: ProcessConfig, OnIntroComplete, Cancel or Accept,
// OnOutroAfter…Complete, Settle, OnClose, OnDestroyed. If the service removes the popup, only Settle and
// OnDestroyed are called. OnCreated and OnEnabled are called before there is a config.
#pragma once
#include "engine/math.h"
#include "framework/assets/api/asset_context.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/popup_config.h"

namespace Engine {
class Sprite;
class Template;
}

namespace Harbix {

class Popup;

class PopupContent : public ObservableBehaviour, public IAssetContextHolder {
public:
    static void Describe(PartFields& f);

    // ---- Settings of the skeleton, from the screen file or ProcessConfig ----
    // Skeletons are in globals/immediate/all. Popup_Skeleton_Bare shows only the content.
    // Popup_Skeleton_Fullscreen fades it in.
    Ref<Template> overrideDefaultSkeleton;
    Text titleLocalizationKey, titleString, TitleArgs;
    Text acceptButtonLocalizationKey, acceptButtonString;  // the default is "OK"
    bool isAcceptButtonVisible = true, isCancelButtonVisible = true;
    bool disableCloseFromBlackout = false;  // also disables the back key
    // The popup is a page of the lobby or the board. It is
    // removed when the player has reached another place.
    bool belongsToPlace = false;
    // If the header with the player's currencies is shown
    // over popups, this popup hides it while it is open.
    bool toggleHeader = false;
    Ref<Sprite> icon;  // on a medallion above the title
    Color iconColor;  // the colour of the medallion

    // ---- Set by the popups service ----
    Weak<Popup> PopupSkeleton;
    Ref<PopupConfig> popupConfig;
    template <class C>
    C& ConfigAs() const {
        return *popupConfig.As<C>();
    }

    virtual void ProcessConfig();  // overrides must call it first
    virtual void Cancel();  // called by the close button, the back key and a tap beside the popup
    virtual void Accept();
    void DestroyPopup();  // at once, without an outro
    bool IsBeingClosed() const { return _beingClosed; }

    using Component::OnFocus;
    virtual void OnFocus() {}  // the open popup was requested again, and has come to the front
    virtual void OnIntroComplete() {}
    virtual void OnOutroAfterCancelComplete() {}
    virtual void OnOutroAfterAcceptComplete() {}
    // For everything that must happen however the popup goes: an answer, a
    // prize, a setting, the end of a lock. Called exactly once.
    virtual void Settle() {}
    // For what comes next, such as navigation or another popup.
    // Not called if the popup was removed instead of closed.
    virtual void OnClose() {}
    virtual Vec2 GetSize() const { return Rect()->Size(); }

    Text GetAssetContext() const override {
        return popupConfig ? popupConfig->GetId() : Text(AssetContext::OTHER);
    }
    PopupContentAnalyticsModule analyticsModule;
    // Called when the popup has become the topmost one: once, unless the module allows retriggering.
    virtual void OnAnalyticsReadyToTrack() { analyticsModule.SetAnalyticsAsTriggered(); }
    void SetAnalyticsData(const Ref<PopupContentAnalyticsModel>& model) {
        popupConfig->UpdateAnalyticsData(model);
    }

protected:
    void Fields(ObservableBinder& binder) override;

    Observable<Action<>> _onCancelPopup{{this, &PopupContent::Cancel}},
        _onAcceptPopup{{this, &PopupContent::Accept}};
    Observable<bool> _beingClosed;
    bool _beingDestroyed = false;  // set just before Settle is called

private:
    friend class Popup;
    friend class PopupsService;
    void CheckTextKeys() const;
    void BeginClosing();
    void RestoreHeader();
    bool SettleOnce();  // returns false if Settle has already been called
    bool _headerDisabled = false;
};

}
