// Counts the badges that features put on the tabs of the lobby's footer. A tab shows its badge while the
// count is above 0.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

// Raised after every call that may have changed a badge.
struct LobbyBadgeEvent : SingletonEvent<LobbyBadgeEvent> {};

class LobbyBadgeService {
public:
    int GetBadges(NavigationViews panelId) const {
        return _counts.contains(panelId) ? _counts.at(panelId) : 0;
    }

    void SetBadge(NavigationViews panelId, int count) {
        _counts[panelId] = count;
        LobbyBadgeEvent::Raise();
    }
    void IncrementBadge(NavigationViews panelId) { SetBadge(panelId, GetBadges(panelId) + 1); }
    void DecrimentBadge(NavigationViews panelId) { SetExistingBadge(panelId, GetBadges(panelId) - 1); }
    void ClearBadge(NavigationViews panelId) { SetExistingBadge(panelId, 0); }
    void ClearBadges() {
        for (auto& [view, count] : _counts) count = 0;
        LobbyBadgeEvent::Raise();
    }

private:
    void SetExistingBadge(NavigationViews panelId, int count) {
        if (_counts.contains(panelId)) _counts[panelId] = count;
        LobbyBadgeEvent::Raise();
    }

    std::map<NavigationViews, int> _counts;
};

}
