// The share button in the footer: when it is shown, when its pip is, and the pictures that are shared.
#pragma once
#include "engine/texture.h"
#include "framework/mvvm/observable_behaviour.h"
#include "match/core/api/rules_types.h"

namespace Lexaro {

class BoardSharing {
public:
    struct Frames {
        static void Describe(PartFields& f);

        Weak<RectTransform> rtBoard, rtRack;
        std::vector<Weak<Node>> omittedObjects;  // hidden in the pictures, as they may cover board or rack
    };
    explicit BoardSharing(const Frames& frames) : _frames(frames) {}
    void Fields(ObservableBinder& binder);

    struct Situation {
        LexaroRulesType Rules{};
        bool IsTournament = false;
        bool IsViewingEnd = false;  // the match is over, and the player looks at the board
    };
    void OnMatchStarted();  // called at the beginning of a match
    void Update(const Situation& situation);

    // ---- The pip: shown while there is a big word that the player hasn't shared ----

    void OnCelebrationPlayed() {
        _hasBigWord = _isShareFeatureEnabled;
        _isSharePipEnabled.Set(_hasBigWord);
    }
    void HidePip() {
        _hasBigWord = false;
        _isSharePipEnabled.Set(_hasBigWord);
    }

    // ---- Pictures ----

    void Share();           // takes the pictures and opens the popup that fits
    void TakeScreenshot();  // does nothing where pictures can't be shared
    void ClearScreenshot() { BoardPicture = RackPicture = nullptr; }
    Ref<Texture> BoardPicture, RackPicture;

private:
    const Frames& _frames;
    Observable<bool> _isShareFeatureEnabled, _shareIsVisibleForModeAndPlatform, _isSharePipEnabled;
    Situation _situation;
    bool _hasBigWord = false;
};

}
