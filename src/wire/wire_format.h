// What MessageReader and MessageWriter share: constants of the format, and the position for errors.
#pragma once
#include "base/record.h"

namespace Kindrel::Wire {
using namespace Base;

// How a field is encoded. This number is in the lowest three bits of the field's tag.
enum Type { Varint = 0, Fixed64 = 1, Delimited = 2, StartGroup = 3, EndGroup = 4, Fixed32 = 5 };

// How deep records may be nested. No real record comes near it, but one that contains itself would never end.
inline constexpr int MaxDepth = 100;

// A time is a message of its own: field 1 is a number of units, and field 2 says which unit. The writer takes
// the largest one that divides the time. Other programs also send a DateTimeKind, in field 3.
inline constexpr std::array<int64_t, 6> TimeUnits = {TimeSpan::PerDay, TimeSpan::PerHour, TimeSpan::PerMinute,
    TimeSpan::PerSecond, TimeSpan::PerMillisecond, 1};
inline constexpr uint64_t TickUnit = TimeUnits.size() - 1;
// With this unit, −1 and 1 stand for the least and the greatest possible time.
inline constexpr uint64_t LimitUnit = 15;

// The record and the field that are being read or written. Errors name them, for example as
// "GameDetailDto.Parcels: ClassicLexaroDataParcel.Words".
struct Place {
    Place(const RecordType& type, const Place* outer)
        : type(type), outer(outer), depth(outer ? outer->depth + 1 : 1) {}

    const RecordType& type;
    const Field* field = nullptr;
    const Place* outer;
    int depth;

    std::string ToString() const {
        std::string text = outer ? outer->ToString() + ": " : "";
        text += type.Name();
        if (field) text += Concat('.', field->name);
        return text;
    }
};

}
