// The service for express matches, which have a limited number of turns. They are one of the variants, the
// kinds of matches that the player can choose for a new game.
#pragma once
#include "framework/mvvm/of_player.h"
#include "modes/api/express_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;
struct LexaroExpressResponse;

struct ExpressOfPlayer {
    Ref<LexaroExpressEventDto> _currentEvent;
    // The callbacks that wait for the running request. The request owns them.
    std::weak_ptr<std::vector<Answer<Ref<LexaroExpressEventDto>>>> _waitingCallbacks;
};

class LexaroExpressService : public BaseService,
                             OfPlayer<ExpressOfPlayer>,
                             public ILexaroExpressService,
                             public Tracked {
public:
    bool FeatureEnabled() const override { return _featureEnabled; }
    GameMode DefaultGameMode() const override;

    void GetCurrentEvent(Answer<Ref<LexaroExpressEventDto>> callback, bool forceRefresh = false) override;
    Text CurrentKey() const override;
    int CurrentTurns() const override;
    int CurrentBoardSize() const override;
    std::vector<int> ShowTurnsPercentages() const override { return _shownTurnsPercentages; }

    bool GetShouldShowBurst() const override;
    void SetLastEventSeen(int eventId) override;

private:
    void Init() override;
    void ReadSettings();
    void LeaveExpressIfDisabled();
    void ChooseEvent(const LexaroExpressResponse& list);

    bool _featureEnabled = false;
    int _turnLimit = 0, _defaultBoardSize = 0;  // used while there is no current event
    std::vector<int> _shownTurnsPercentages;
    Service<ILexaroProfileService> _profile;
};

}
