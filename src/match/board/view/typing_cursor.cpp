/*
 * Asks for the cursor's place in each late tick, and touches the nodes only when the answer has
 * changed.
 */
#include "match/board/view/typing_cursor.h"

#include "engine/parts.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

void TypingCursor::Describe(PartFields& f) {
    PART_FIELDS(f, TypingCursor, _mark);
}

void TypingCursor::OnLateTick() {
    // Without a function the default place has square -1, so no cursor appears.
    const auto place = _findPlace ? _findPlace() : Place();
    const bool isSame = std::exchange(_shownPlace, place) == place;
    if (isSame) return;
    auto* square = TileDropManager::GetDropTarget(TileLayer::BOARD, place.square);
    _mark->SetActive(square != nullptr);
    if (!square) return;
    node->SetParent(&square->NodeAbove(), false);
    // Turns the arrow clockwise from right to down.
    _mark->Place().rotation = Vec3(0, 0, place.isDown ? -90 : 0);
}

}
