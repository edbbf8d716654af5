// Shows on the board where the next letter that is typed will lie, and which way the word runs.
#pragma once
#include "base/function.h"
#include "engine/component.h"

namespace Lexaro {

class TypingCursor final : public Component {
public:
    struct Place {
        int square = -1;  // none: -1
        bool isDown = false;
        bool operator==(const Place&) const = default;
    };
    static void Describe(PartFields& f);

    void Follow(Function<Place()> place) { _find = std::move(place); }  // asked in each frame

private:
    void OnLateTick() override;

    Weak<Node> _mark;  // points to the right
    Function<Place()> _find;
    Place _shown;
};

}
