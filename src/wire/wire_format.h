// What writing and reading of protocol buffers share.
#pragma once
#include "base/record.h"

namespace Kindrel::Wire {
using namespace Base;

enum Type { Varint = 0, Fixed64 = 1, Delimited = 2, StartGroup = 3, EndGroup = 4, Fixed32 = 5 };

// Records inside records. Nobody sends as many levels; a record that holds itself would.
inline constexpr int mostDepth = 100;

// A span travels as a count of the largest unit that divides it.
inline constexpr std::array<int64_t, 6> units = {TimeSpan::PerDay, TimeSpan::PerHour, TimeSpan::PerMinute,
    TimeSpan::PerSecond, TimeSpan::PerMillisecond, 1};
inline constexpr uint64_t limitUnit = 15;  // with a count of −1 or 1: the least or greatest value there is

// Where in a message the work stands: "GameDetailDto.Parcels: ClassicLexaroDataParcel.Words".
struct Place {
    Place(const RecordType& type, const Place* outer)
        : type(type), outer(outer), depth(outer ? outer->depth + 1 : 1) {}

    const RecordType& type;
    const Field* field = nullptr;
    const Place* outer;
    int depth;

    std::string ToString() const {
        return (outer ? outer->ToString() + ": " : "") + type.Name() +
            (field ? Concat('.', field->name) : "");
    }
};

}
