// A player's rating, and the screen that shows it with his statistics.
#pragma once
#include "app/lobby/api/navigation_model.h"
#include "engine/node.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct LexaroPlayerModel;

struct ScoreNavigationModel : NavigationModel {
    Ref<LexaroPlayerModel> PlayerModel;
    Weak<Node> SourceButton;  // what was tapped, if anything

    explicit ScoreNavigationModel(Ref<LexaroPlayerModel> player, Node* sourceButton = nullptr)
        : NavigationModel(NavigationViews::POPUP_PROFILE, ""), PlayerModel(std::move(player)), SourceButton(sourceButton) {}
};

class IScoreService : public virtual IBaseService {
public:
    virtual bool IsFeatureEnabled() { return false; }
};

}
