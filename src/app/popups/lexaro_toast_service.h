// Shows toasts, and creates those about the player's games.
#pragma once
#include "app/popups/api/toasts.h"
#include "app/popups/news_toasts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/toast_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class ToastVM;

struct LexaroToastConfig final : ToastConfig {
    // ToastPrefabs[i] is for toasts of the type ToastTypes[i]. Other types use the first prefab.
    std::vector<ToastType> ToastTypes;
    std::vector<Ref<Template>> ToastPrefabs;
    float SlowConnectionCooldown = 0;  // seconds
    static void Describe(PartFields& f);
};

class LexaroToastService final : public ToastService {
public:
    LexaroToastService();
    void ShowToast(Ref<ToastModel> toast) override;
    // Pausing also removes the displayed toast. It is shown again later if the player can't have read it.
    void SetPaused(bool paused) override;
    Connection Hold() override;

private:
    void Init() override;
    void OnTeardown() override;
    bool ValidToast(const ToastModel& toast) override;
    bool AdmitSlowConnectionToast(const ToastModel& toast);  // if it returns true, the cooldown has begun
    bool FitsCurrentPlace(const ToastModel& toast) const override;
    bool IsBusy() const override;
    void DismissToast() override;
    void CutToastShort();
    void RequeueIfCutShort();
    bool IsUnread() const;
    void DestroyView();
    void OnPopupsChanged(bool isPlayerAsked);

    bool IsOutsideMatch() const { return _navigation->Current()->Route != NavigationRoute::GAME; }
    void ProcessUpdatedGame(const Text& gameId);
    void OnNudge(const Text& gameId, int senderId);
    void QueueGameToast(const Text& gameId, int senderId, ToastMessage message, Function<bool()> testValid);

    Ref<LexaroToastConfig> _config;
    Weak<ToastVM> _toastVM;
    // By game id: the user who has changed the game. The game's new record hasn't arrived yet.
    std::map<Text, int> _updatedGameSenders;
    std::optional<DateTime> _lastSlowConnectionToast;
    Service<INavigationService> _navigation;
    std::optional<NewsToasts> _news;
    bool _isPlayingLive = false;
    bool _isCutShort = false;  // the displayed toast is removed before the player can have read it
    Connection _configLoad;
};

}
