// Applies the server's content rules: opens the popup that belongs to a trigger, has the server run the
// rules' actions, and keeps the rules up to date.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/live_ops_popups.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class DynamicContentRuleManager : public Tracked {
public:
    DynamicContentRuleManager();

    // Opens what the rules have for this trigger. Returns true if that is a popup, and false if it is only a
    // native dialog or nothing. `onShown` is called when the popup is about to open. A rule of the type POPUP
    // counts as an open popup, although it opens nothing.
    bool CheckTriggerForPopup(const Text& trigger, Function<void()> onShown = nullptr);
    // Has the server run the actions that the rules attach to this trigger: each rule's actions only once.
    void CheckServerActions(const Text& trigger);
    // Returns false if there is no such feature.
    bool LaunchPopupById(int featureId);
    // Asks the server for new rules. Without `force`, this happens at most once in REFRESH_MINUTES.
    void Update(bool force = false);

private:
    static constexpr float POPUP_DELAY = 0.5f, HOME_LOBBY_POPUP_DELAY = 1;  // seconds
    static constexpr double REFRESH_MINUTES = 3;

    // Opens a popup by calling `open` after `delay` seconds. Unless the popup may interrupt the player, it
    // waits for a quiet moment, and is dropped once the player has left the current page or pressed anything.
    // A match has no quiet moments, so there the popup for a trigger always interrupts. Without a delay, the
    // popup answers a tap, and opens at once.
    void OpenSoon(float delay, bool mayInterrupt, Function<void()> open);
    void CheckForRegisteredNativePopup(const Text& trigger);
    // Tries the popups that the rules describe, then the game's own. `emptyFeatures` are the features whose
    // popups turned out to have nothing to show.
    bool TryOpenPopup(
        const Text& trigger, float delay, Function<void()> onShown, std::set<int> emptyFeatures = {});
    bool TryOpenGamePopup(const Text& trigger, float delay, Function<void()> onShown);
    Ref<DynamicGamePopupConfig> PrepareGamePopup(const DynamicContentRule& rule, const Text& trigger);
    void CheckAndSetActionResults(const DynamicContentRule& rule, Answer<bool> done);
    void OnRulesChanged(const DynamicRuleUpdateEvent& update);

    Text _lastTrigger;
    Routines _openingPopup;  // the popup that is about to open; navigation cancels it
    // The requests for server actions, by feature id. They stay here when they are done, because each
    // feature's actions are requested only once.
    std::map<int, TickerTimeout> _actionRequests;
    DateTime _lastRefresh = Clock::Instance()->DeviceTime();

    Service<IDynamicContentRuleService> _rules;
    Service<ILiveOpsPopupService> _liveOps;
    Connections _connections;
};

}
