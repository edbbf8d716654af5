// Stores what the tiles are worth that a move leaves on the rack. An entry of the table has 16 bits. From
// the highest: seven that tell which slots of the rack are kept, one that is set unless the value is
// negative, and eight for the value without its sign.
#include "rules/play/api/records/game_state.h"

#include "base/strings.h"
#include "rules/board/api/records/board_layout.h"

namespace Lexaro {

static constexpr uint16_t SlotsMask = 0xFE00, NotNegative = 0x0100, ValueMask = 0x00FF;

// If the rack has a letter twice, its first slot is used first. So equal leaves get equal slots.
static uint16_t EncodeLeave(std::span<const Text> rack, std::span<const Text> leave) {
    if (rack.size() > BoardLayout::RACK_TILE_MAX || leave.size() > BoardLayout::RACK_TILE_MAX) {
        throw InvalidArgument("Rack cannot have more than 7 in length.");
    }
    uint16_t slots = 0;
    for (auto& letter : leave) {
        auto isMatch = [&](size_t slot) { return rack[slot] == letter && !(slots & (0x8000 >> slot)); };
        size_t slot = 0;
        while (slot < rack.size() && !isMatch(slot)) ++slot;
        if (slot == rack.size()) throw InvalidArgument("Cannot find slot for encoding leave.");
        slots |= 0x8000 >> slot;
    }
    return slots;
}

void CalculatedRackLeaves::AddLeaves(
    std::vector<Text> rack, const std::vector<std::pair<std::vector<Text>, int>>& leaves) {
    std::vector<uint16_t> entries;
    for (auto& [leave, value] : leaves) {
        if (std::abs(value) > ValueMask) {
            throw InvalidArgument(Concat("Equity must be -255>=x<=255. ", value, " is out of range."));
        }
        const uint16_t slots = EncodeLeave(rack, leave);
        const bool isKnown =
            std::ranges::any_of(entries, [&](uint16_t entry) { return (entry & SlotsMask) == slots; });
        if (isKnown) continue;
        const uint16_t sign = value < 0 ? 0 : NotNegative;
        entries.push_back(uint16_t(slots | sign | std::abs(value)));
    }
    Rack = std::move(rack);
    Data = std::move(entries);
}

int CalculatedRackLeaves::GetLeaveValue(std::span<const Text> leave) const {
    const uint16_t slots = EncodeLeave(Rack, leave);
    if (leave.empty() || Data.empty()) return 0;
    for (uint16_t entry : Data) {
        if ((entry & SlotsMask) != slots) continue;
        const int value = entry & ValueMask;
        return entry & NotNegative ? value : -value;
    }
    throw InvalidArgument("I cannot find the equity value of [" + Join(leave, ",") + "].");
}

std::vector<std::vector<Text>> CalculatedRackLeaves::GetAllPossibleLeaves(std::span<const Text> rack) {
    std::vector<std::vector<Text>> leaves;
    // Each bit of `slots` stands for a slot of the rack whose tile is kept.
    for (unsigned slots = 1; slots < 1u << rack.size(); ++slots) {
        auto& leave = leaves.emplace_back();
        for (size_t slot = 0; slot < rack.size(); ++slot) {
            if (slots >> slot & 1) leave.push_back(rack[slot]);
        }
    }
    std::ranges::stable_sort(leaves, std::greater(), &std::vector<Text>::size);
    return leaves;
}

}
