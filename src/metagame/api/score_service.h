// The ratings of players. ILexaroPlayerService::ShowPlayerProfile opens the popup with a player's rating and
// statistics.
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
    Weak<Node> SourceButton;  // the button that was tapped, or null

    explicit ScoreNavigationModel(Ref<LexaroPlayerModel> player, Node* sourceButton = nullptr)
        : NavigationModel(NavigationViews::POPUP_PROFILE, ""),
          PlayerModel(std::move(player)),
          SourceButton(sourceButton) {}
};

struct PlayerScoreResult {
    Ref<LexaroScore> CurrentScore{};   // null if it couldn't be loaded
    Ref<LexaroScore> PreviousScore{};  // before the last change, or null if this device doesn't know it
    bool IsNew = false;                // CurrentScore has changed with this answer
};

class IScoreService : public virtual IBaseService {
public:
    virtual const ScoreConfig& Config() = 0;  // the settings at the time of the first call
    virtual bool IsFeatureEnabled() = 0;
    // The medal for the percentile: the smaller the number, the better the medal. The largest int means that
    // there is no medal.
    virtual int GetPercentileTier(int percentile) = 0;
    virtual int GetSurfaceValue(int percentile) = 0;  // the percentile that screens show

    // Both use the copy on this device while it is fresh. After a failure, the score is null.
    virtual void RequestPlayerScore(int userId, Answer<Ref<LexaroScore>> callback) = 0;
    virtual void RequestSelfPlayerScore(Answer<PlayerScoreResult> callback) = 0;
    virtual PlayerScoreResult LoadCachedPlayerScore() = 0;  // the player's own copy, however old
};

}
