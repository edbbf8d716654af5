// The footer's share button: when it is offered, when its pip asks for attention, and the pictures that go with it.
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
        std::vector<Weak<Node>> omittedObjects;  // that may lie over them
    };
    explicit BoardSharing(const Frames& frames) : _frames(frames) {}
    void Fields(ObservableBinder& binder);

    struct Situation {
        LexaroRulesType Rules{};
        bool IsTournament = false;
        bool IsViewingEnd = false;  // the match is over, and the player looks at the board
    };
    void Begin();  // of a match
    void Update(const Situation& now);

    // ---- The pip: there is a big word of the player's that he has not offered to anybody ----

    void OnCelebrationPlayed() { _isSharePipEnabled.Set(_hasBigWord = _isShareFeatureEnabled); }
    void WithdrawPip() { _isSharePipEnabled.Set(_hasBigWord = false); }

    // ---- Pictures ----

    void Share();  // takes them, and opens the popup that fits
    void TakeScreenshot();  // only where they can be shared
    void ClearScreenshot() { BoardPicture = RackPicture = nullptr; }
    Ref<Texture> BoardPicture, RackPicture;

private:
    const Frames& _frames;
    Observable<bool> _isShareFeatureEnabled, _shareIsVisibleForModeAndPlatform, _isSharePipEnabled;
    Situation _now;
    bool _hasBigWord = false;
};

}
