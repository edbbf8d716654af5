// The model of the loading screen, which covers everything while the client waits.
#pragma once
#include "base/enum_names.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

enum class LoadingScreenType : int32_t {
    DEFAULT = 0,
    SERVER = 1,
    CHEST = 2,
    SERVER_CHEST = 3,
    BLOCKING_BACKGROUND = 4
};
ENUM_NAMES(LoadingScreenType, DEFAULT, SERVER, CHEST, SERVER_CHEST, BLOCKING_BACKGROUND)

class LoadingScreenModel : public ModelBase {
public:
    // Assigning this or the type raises no change, so set both before SetActive(true), or call
    // RaiseChange afterwards.
    Text StyleId;
    Harbix::LoadingScreenType LoadingScreenType = Harbix::LoadingScreenType::DEFAULT;

    bool HasStyle() const { return !StyleId.Empty(); }
    bool IsActive() const { return _isActive; }
    void SetActive(bool active) {
        // The new state is stored before the change is raised, so listeners already see it in
        // IsActive. A repeated SetActive(true) raises nothing.
        const bool wasActive = std::exchange(_isActive, active);
        if (wasActive != active) RaiseChange();
    }

private:
    bool _isActive = false;
};

}
