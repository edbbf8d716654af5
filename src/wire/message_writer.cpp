#include "wire/message_writer.h"

namespace Kindrel {

namespace {

// Memory of this thread's last writer, for its next one.
thread_local std::vector<uint8_t> spare;
constexpr size_t firstSize = 4096, mostSpare = 1 << 20;

bool Absent(const ValueType& type, const void* value) {
    return type.kind == Kind::Text ? static_cast<const Text*>(value)->Null() : type.kind == Kind::Record && !type.peek(value);
}

}

MessageWriter::MessageWriter() : _memory(std::exchange(spare, {})) {
    if (_memory.empty()) _memory.resize(firstSize);
    _at = _end = _memory.data() + _memory.size();
}

MessageWriter::~MessageWriter() {
    if (_memory.size() <= mostSpare) spare = std::move(_memory);
}

// ---- Records ----

// A subtype stands as the first field in its parent's message; each level repeats the members that it inherits.
void MessageWriter::WriteLevel(const Record& record, const RecordType& level) {
    Wire::Place place{level, nullptr, _place};
    if (++_depth > Wire::mostDepth) throw InvalidOperation("Too many records within each other, or one that holds itself: " + place.ToString());
    _place = &place;
    for (auto* field : std::views::reverse(level.Fields())) {
        place.field = field;
        field->Look(record, [&](const void* value) { Write(field->number, *field->type, value, field->flags); });
    }
    _place = place.outer;

    if (auto* type = &record.recordType(); type != &level) {
        while (type && type->Parent() != &level) type = type->Parent();
        if (!type) throw InvalidOperation("Unexpected sub-type: " + record.recordType().FullName());
        WriteMessage(type->NumberInParent(), [&] { WriteLevel(record, *type); });
    }
    --_depth;
}

// ---- Values ----

void MessageWriter::Write(int number, const ValueType& type, const void* value, uint8_t flags) {
    switch (type.kind) {
        case Kind::Optional:
            if (type.Count(value)) WritePresent(number, *type.element, type.At(value, 0), flags);
            return;
        case Kind::List: case Kind::Set:
            for (size_t i = type.Count(value); i-- > 0;) {
                auto* element = type.At(value, i);
                if (!Absent(*type.element, element)) WritePresent(number, *type.element, element, flags);
                else if (!(flags & SkipAbsent)) throw InvalidArgument("A list holds an absent element: " + (_place ? _place->ToString() : ""));
            }
            return;
        case Kind::Map:
            for (size_t i = type.Count(value); i-- > 0;) {
                WriteMessage(number, [&] {
                    Write(2, *type.element, type.At(value, i), flags);
                    Write(1, *type.key, type.KeyAt(value, i));
                });
            }
            return;
        case Kind::Bytes:
            if (static_cast<const Bytes*>(value)->empty() && !(flags & WriteEmpty)) return;
            break;
        default:
            if (Absent(type, value)) return;
    }
    WritePresent(number, type, value, flags);
}

void MessageWriter::WritePresent(int number, const ValueType& type, const void* value, uint8_t flags) {
    auto whole = [&](uint64_t n) {
        if (n == 0 && flags & NonZero) return;
        Varint(n);
        Header(number, Wire::Varint);
    };
    auto held = [&]<class T>(std::type_identity<T>) -> const T& { return *static_cast<const T*>(value); };
    switch (type.kind) {
        case Kind::Bool: return whole(held(std::type_identity<bool>()));
        case Kind::Int8: return whole(held(std::type_identity<int8_t>()));
        case Kind::UInt8: return whole(held(std::type_identity<uint8_t>()));
        case Kind::Int16: return whole(held(std::type_identity<int16_t>()));
        case Kind::UInt16: return whole(held(std::type_identity<uint16_t>()));
        case Kind::Int32: return whole(held(std::type_identity<int32_t>()));
        case Kind::UInt32: return whole(held(std::type_identity<uint32_t>()));
        case Kind::Int64: case Kind::UInt64: return whole(held(std::type_identity<uint64_t>()));
        case Kind::Enum: return WritePresent(number, *type.element, value, flags);
        case Kind::Float: return Fixed(number, held(std::type_identity<float>()));
        case Kind::Double: return Fixed(number, held(std::type_identity<double>()));
        case Kind::Text: {
            auto& text = held(std::type_identity<Text>());
            return Delimited(number, text.View().data(), text.Size());
        }
        case Kind::Bytes: {
            auto& bytes = held(std::type_identity<Bytes>());
            return Delimited(number, bytes.data(), bytes.size());
        }
        case Kind::DateTime: {  // from 1970, whatever its kind
            auto ticks = [](DateTime date) { return date.Ticks() - DateTime::UnixEpochTicks; };
            return WriteSpan(number, ticks(held(std::type_identity<DateTime>())), ticks(DateTime::Min()), ticks(DateTime::Max()));
        }
        case Kind::TimeSpan:
            return WriteSpan(number, held(std::type_identity<TimeSpan>()).Ticks(), TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks());
        case Kind::Guid: {
            auto& guid = held(std::type_identity<Guid>());
            return WriteMessage(number, [&] {
                if (guid == Guid()) return;
                auto halves = std::bit_cast<std::array<uint64_t, 2>>(guid.Mixed());
                Fixed(2, halves[1]);
                Fixed(1, halves[0]);
            });
        }
        case Kind::Decimal: {
            auto& decimal = held(std::type_identity<Decimal>());
            return WriteMessage(number, [&] {
                NotZero(3, decimal.Scale() << 1 | decimal.Negative());
                NotZero(2, uint64_t(decimal.Whole() >> 64));
                NotZero(1, uint64_t(decimal.Whole()));
            });
        }
        case Kind::Record: return WriteMessage(number, [&] { WriteLevel(*type.peek(value), type.record->Root()); });
        default: throw NotSupported("Lists of lists do not travel");
    }
}

void MessageWriter::WriteSpan(int number, int64_t ticks, int64_t least, int64_t greatest) {
    uint64_t unit = 0;
    int64_t count = ticks == least ? -1 : 1;
    if (ticks == least || ticks == greatest) {
        unit = Wire::limitUnit;
    } else {
        while (ticks % Wire::units[unit]) ++unit;
        count = ticks / Wire::units[unit];
    }
    WriteMessage(number, [&] {
        NotZero(2, unit);
        NotZero(1, uint64_t(count) << 1 ^ uint64_t(count >> 63));
    });
}

// ---- Bytes ----

uint8_t* MessageWriter::Take(size_t size) {
    if (size_t(_at - _memory.data()) < size) {
        std::vector<uint8_t> larger(std::max(_memory.size() * 2, Size() + size));
        uint8_t* end = larger.data() + larger.size();
        _at = std::copy_backward(_at, _end, end);
        _end = end;
        _memory = std::move(larger);
    }
    return _at -= size;
}

void MessageWriter::Varint(uint64_t value) {
    uint8_t* to = Take((std::bit_width(value | 1) + 6) / 7);
    for (; value >= 0x80; value >>= 7) *to++ = uint8_t(value | 0x80);
    *to = uint8_t(value);
}

void MessageWriter::NotZero(int number, uint64_t value) {
    if (!value) return;
    Varint(value);
    Header(number, Wire::Varint);
}

template <class T>
void MessageWriter::Fixed(int number, T value) {
    std::memcpy(Take(sizeof value), &value, sizeof value);
    Header(number, sizeof value == 4 ? Wire::Fixed32 : Wire::Fixed64);
}

void MessageWriter::Delimited(int number, const void* bytes, size_t size) {
    if (size) std::memcpy(Take(size), bytes, size);
    Varint(size);
    Header(number, Wire::Delimited);
}

void MessageWriter::WriteMessage(int number, Callee<void()> inside) {
    size_t behind = Size();
    inside();
    Varint(Size() - behind);
    Header(number, Wire::Delimited);
}

}
