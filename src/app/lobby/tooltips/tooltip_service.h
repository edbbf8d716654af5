// Opens and closes tooltips. The view of each type is loaded when it is first needed.
#pragma once
#include "app/lobby/api/tooltip_service.h"
#include "base/signal.h"

namespace Lexaro {

class Tooltip;

class TooltipService final : public BaseService, public ITooltipService {
public:
    TooltipService();

    void OpenTooltip(TooltipConfig config) override;
    void CloseTooltip(TooltipTypes type) override;
    void DestroyAllTooltips() override;

private:
    // The tooltip of one type. Its view is kept when it closes.
    struct Kind {
        Weak<Tooltip> view;
        std::optional<TooltipConfig> pendingConfig;  // to be shown when the view has been loaded
        Connection loading;
    };
    static void OnViewLoaded(Kind& kind, Node* loaded);

    std::map<TooltipTypes, Kind> _kinds;
    Connection _teardown;
};

}
