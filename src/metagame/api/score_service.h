// A player's rating, and the screen that shows it with his statistics: ILexaroPlayerService::ShowPlayerProfile opens it.
#pragma once
#include "engine/node.h"
#include "framework/mvvm/base_service.h"
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {

struct LexaroPlayerModel;
struct LexaroScore;
struct ScoreConfig;

struct ScoreNavigationModel : NavigationModel {
    Ref<LexaroPlayerModel> PlayerModel;
    Weak<Node> SourceButton;  // what was tapped, if anything

    explicit ScoreNavigationModel(Ref<LexaroPlayerModel> player, Node* sourceButton = nullptr)
        : NavigationModel(NavigationViews::POPUP_PROFILE, ""),
          PlayerModel(std::move(player)),
          SourceButton(sourceButton) {}
};

struct PlayerScoreResult {
    Ref<LexaroScore> CurrentScore{};  // none: it could not be had
    Ref<LexaroScore> PreviousScore{};  // before its last change, if this device saw that
    bool IsNew = false;  // it has changed with this answer
};

class IScoreService : public virtual IBaseService {
public:
    virtual const ScoreConfig& Config() = 0;  // as the settings were at the first look
    virtual bool IsFeatureEnabled() = 0;
    // its medal, from gold down; the largest int when it is in no band
    virtual int GetPercentileTier(int percentile) = 0;
    virtual int GetSurfaceValue(int percentile) = 0;  // as it is shown

    // Both answer from this device while what it has is fresh.
    virtual void RequestPlayerScore(int userId, Answer<Ref<LexaroScore>> callback) = 0;  // or null
    virtual void RequestSelfPlayerScore(Answer<PlayerScoreResult> callback) = 0;
    virtual PlayerScoreResult LoadCachedPlayerScore() = 0;  // the player's own, however old
};

}
