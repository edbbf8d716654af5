/*
 * Builds the notices of the game modes and registers the duels popups that are opened by name. The
 * notices are described by a ModeNoticeConfig, from which ModeNoticePopupContent takes its text
 * parameter and the callbacks for accepting and cancelling.
 */
#include "modes/api/mode_popups.h"

#include "app/popups/info_popups.h"
#include "base/culture.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "modes/events/register.h"

namespace Lexaro {
namespace {

class ModeNoticePopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _parameter);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _parameter.Set(ConfigAs<ModeNoticeConfig>().Parameter);
    }
    void Accept() override {
        Close(ConfigAs<ModeNoticeConfig>().AcceptCallback, [this] { PopupContent::Accept(); });
    }
    void Cancel() override {
        Close(ConfigAs<ModeNoticeConfig>().CancelCallback, [this] { PopupContent::Cancel(); });
    }

    // The check comes first, because a second press on a closing popup would run the callback
    // again. The popup closes before the callback runs, so that whatever the callback opens comes
    // after it. A null callback is skipped.
    void Close(Action<> callback, Callee<void()> close) {
        if (IsBeingClosed()) return;
        close();
        if (callback) callback();
    }

    Observable<Text> _parameter;
};

}

// The same callback serves both buttons, so it runs however the player closes the notice. A place
// of 3 is written into the text, while 0 or less selects the text without a place.
Ref<PopupConfig> LexaroArenaOverPopup(int place, const Action<>& onClosed) {
    auto config = Make<ModeNoticeConfig>("LexaroArenaOverPopup", "popups/arena.ab", onClosed, onClosed);
    config->Parameter = place > 0 ? Format("ARENA_OVER_NOTICE_PLACE"_text.Localize(), place)
                                  : "ARENA_OVER_NOTICE_TEXT"_text.Localize();
    return config;
}

Ref<PopupConfig> AdventuresRequiresUpgradePopup() {
    auto openAppStore = [] { Service<INavigationService>()->Navigate(NavigationViews::APP_STORE_PAGE); };
    return Make<ModeNoticeConfig>("AdventuresRequiresUpgradePopup",
        "popups/adventures/adventuresrequiresupgradepopup.ab", openAppStore, nullptr);
}

void RegisterModePopupNames() {
    Service<IDynamicContentRuleService> rules;
    rules->RegisterGamePopup("InfoPopupDuelsPlayAgain",
        Make<InfoPopupContent::Config>("DuelsPlayAgainPopupContent", "popups/duels.ab"));
    rules->RegisterGamePopup(
        "InfoPopupDuels", Make<InfoPopupContent::Config>("InfoDuelsPopupContent", "popups/infoduels.ab"));
}

void RegisterModePopups() {
    REGISTER_PARTS(ModeNoticePopupContent);
}

}
