// Decides which of the server's content appears at a trigger, and when; has the server run the rules' actions; keeps the rules fresh.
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

    // Whether content takes the trigger. `shown` hears when one of the game's own popups is on its way.
    bool CheckTriggerForPopup(const Text& trigger, Function<void()> shown = nullptr);
    void CheckServerActions(const Text& trigger);
    bool LaunchPopupById(int featureId);  // false when there is no such feature
    void Update(bool force = false);  // unforced, every three minutes at most

private:
    static constexpr float POPUP_DELAY = 0.5f, HOME_LOBBY_POPUP_DELAY = 1;
    static constexpr double REFRESH_MINUTES = 3;

    // Unasked, only over the page at which it was fired. A rule that names a moment of the match asks for it there.
    void OpenSoon(float delay, bool isAsked, Function<void()> open);
    void CheckForRegisteredNativePopup(const Text& trigger);
    bool CheckLiveOpsPopups(const Text& trigger, float delay, std::set<int> empty = {});
    bool CheckGamePopups(const Text& trigger, float delay, Function<void()> shown);
    Ref<DynamicGamePopupConfig> ReadyGamePopup(const DynamicContentRule& rule, const Text& trigger);
    void CheckAndSetActionResults(const DynamicContentRule& rule, Answer<bool> done);
    void OnRulesChanged(const DynamicRuleUpdateEvent& update);

    Text _lastTrigger;
    Routines _opening;  // a popup that is about to come; navigation calls it off
    // by feature: its actions have been asked for, or are about to be
    std::map<int, TickerTimeout> _acting;
    DateTime _lastRefresh = Clock::Instance()->DeviceTime();

    Service<IDynamicContentRuleService> _rules;
    Service<ILiveOpsPopupService> _liveOps;
    Connections _connections;
};

}
