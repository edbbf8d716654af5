#include "match/board/view/typing_cursor.h"

#include "engine/parts.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

void TypingCursor::Describe(PartFields& f) {
    PART_FIELDS(f, TypingCursor, _mark);
}

void TypingCursor::OnLateTick() {
    const auto now = _find ? _find() : Place();
    const bool isSame = std::exchange(_shown, now) == now;
    if (isSame) return;
    auto* square = TileDropManager::GetDropTarget(TileLayer::BOARD, now.square);
    _mark->SetActive(square != nullptr);
    if (!square) return;
    node->SetParent(&square->Above(), false);
    _mark->Place().rotation = Vec3(0, 0, now.isDown ? -90 : 0);
}

}
