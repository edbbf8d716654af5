// The classic lobby's row of tabs. The selected tab is wider, and a coloured backing slides under it.
#pragma once
#include "app/lobby/footer_config_service.h"
#include "framework/assets/api/asset_context.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/feature_locks.h"

namespace Lexaro {

class Bubble;

class LobbyFooterTabVM : public ObservableBehaviour {
public:
    FooterTab PanelId = FooterTab::NOTHING;
    Observable<bool> IsBadged, IsHighlighted;

    int PipAmount() const { return _count; }
    void ShowName(bool shown) {
        _footerTextColor.Set(_inactiveTextColor.WithAlpha(shown ? _inactiveTextColor.a : 0));
    }
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    virtual void OnCounterChange(int amount) { _count.Set(amount); }

    Observable<int> _count;
    Connections _connections;

private:
    void UpdateCountValue();

    Color _inactiveTextColor{1, 1, 1, 1};
    std::vector<Color> _colors;  // [0] when selected, [1] otherwise
    Observable<Color> _currentColor, _footerTextColor;
};

// The events tab. It counts the rewards to collect. Without any, it shows 1 if there is something new.
class EventsLobbyFooterTabVM : public LobbyFooterTabVM {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnCounterChange(int amount) override;

private:
    void ShowCharmAndCount();

    Observable<bool> _charmInUse;
    int _pendingRewards = 0;
};

class LobbyFooterVM : public ObservableBehaviour, public IAssetContextHolder {
public:
    static constexpr float NEXT_CLICK_DELAY = 0.25f;  // seconds

    Text GetAssetContext() const override;
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void OnTick() override;
    void OnDestroyed() override;

private:
    void OnNavigationUpdated(FooterTab tab);
    void OnFooterTabClick(FooterTab tab);
    bool CanNavigate() const;
    void UpdateConfigSettings();
    void LoadConfig();
    void RenderFooterTabs();
    void LayOutTabs();

    // Set by the screen file
    std::vector<Weak<LobbyFooterTabVM>> Tabs;
    std::vector<Color> TabsColors;  // of the backing, for each of Tabs
    Weak<Node> _backing;
    Weak<Bubble> _hintBubble;

    Observer _shownTab;  // the tab of the view that the lobby scene shows
    Observable<FooterTab> _currentTab{FooterTab::HOME}, _tooltipTab;
    Observable<LocalizableString> _tooltipMessage;
    Observable<Action<FooterTab>> _onTabClick;
    Observable<bool> _useEventsLobbyNewTab, _gameRoomsFeatureActive;
    Observable<FeatureLocks> _lastButtonFeatureLock;

    Ref<LobbyFooterConfig> _hint;
    double _nextValidClick = 0;
    Service<LobbyFooterConfigService> _hints;
    Service<INavigationService> _navigation;
    Connections _connections;
};

}
