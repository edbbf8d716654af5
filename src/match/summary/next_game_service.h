// The button that leads from the end of a turn straight to the next game.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "match/summary/api/next_game_service.h"
#include "metagame/api/feature_coordinator.h"

namespace Lexaro {

struct EottNextGameResponse;

// Other code asks this service whether to show the button and reports presses to it. The tray's
// state and the target both come from _config.
class EottNextGameService final : public BaseService,
                                  public IEottNextGameService,
                                  public IFeatureService,
                                  public Tracked {
public:
    bool IsFeatureActive() const;
    bool IsFeatureActiveByGameMode(GameMode mode) const override;
    bool KeepsTrayClosed() const override;

    void NextGameButtonIsShown() override;
    void NextGameButtonIsPressed() override;
    void MoreGameButtonIsPressed() override;

private:
    void EnabledStatusChange(bool enabled) override;
    void OnConfigSettingsUpdated() override;
    void OnTeardown() override;
    // Sends the request and returns at once. With announcesFeature, the answer also raises an
    // event with the feature's availability.
    void RequestConfig(bool announcesFeature);

    // Needs a _config, as does NextGameId.
    int CurrentActiveGames() const;
    Text NextGameId() const;  // empty if a new game should begin

    // Null until the first answer, after a teardown and after an answer of unknown version.
    Ref<EottNextGameResponse> _config;
    // Set when the request is sent, not when it is answered.
    bool _hasRequestedConfig = false;
};

class EottNextGameButton final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _buttonIsPressed); }
    void OnCreated() override;
    void OnEnabled() override;

    Observable<Action<>> _buttonIsPressed;
};

}
