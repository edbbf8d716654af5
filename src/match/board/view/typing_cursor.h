// Shows on the board where the next typed letter will lie, and in which direction the word runs.
#pragma once
#include "base/function.h"
#include "engine/component.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class TypingCursor final : public Component {
public:
    struct Place {
        int square = -1;  // -1: no cursor is shown
        bool isDown = false;
        bool operator==(const Place&) const = default;
    };
    static void Describe(PartFields& f);

    // `findPlace` is called in each frame.
    void FollowPlace(Function<Place()> findPlace) { _findPlace = std::move(findPlace); }

private:
    void OnLateTick() override;

    Weak<Node> _mark;  // an arrow, which points to the right unless it is turned
    Function<Place()> _findPlace;
    Place _shownPlace;
};

}
