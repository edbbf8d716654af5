#include "wire/message_reader.h"

namespace Kindrel {

namespace {

// An empty record takes two bytes to send and hundreds to keep.
constexpr int mostMessages = 250'000;

int WireType(Kind kind) {
    return kind == Kind::Float ? Wire::Fixed32 : kind == Kind::Double ? Wire::Fixed64 : kind <= Kind::Enum ? Wire::Varint : Wire::Delimited;
}

void Clear(const ValueType& type, void* value) {
    if (type.kind == Kind::Record) type.put(value, nullptr);
    else if (type.kind == Kind::Bytes) static_cast<Bytes*>(value)->clear();
    else if (type.clear) type.clear(value);
}

}

// ---- Records ----

Ref<Record> MessageReader::Read(Record* record, const RecordType& type) {
    Wire::Place place{type, nullptr, _place};
    _place = &place;
    if (++_depth > Wire::mostDepth) Fail("too many records within each other");

    Ref<Record> made;
    auto hold = [&](Ref<Record> other) {
        made = std::move(other);
        record = made.Get();
    };
    auto& fields = type.Fields();
    auto next = fields.begin();          // mostly they come in order
    bool subtype = false;                // its part has been read, with all that it inherits from here
    std::vector<const Field*> replaced;  // of that, what has come again

    for (Tag tag; (tag = Next()).number;) {
        if (next == fields.end() || (*next)->number != tag.number) next = std::ranges::lower_bound(fields, tag.number, {}, &Field::number);
        const Field* field = place.field = next != fields.end() && (*next)->number == tag.number ? *next : nullptr;
        if (!field) {
            auto include = std::ranges::find(type.Includes(), tag.number, &Include::number);
            if (include != type.Includes().end()) {
                Within(tag.type, [&] {
                    if (auto other = ReadSubtype(record, type, *include->type)) hold(std::move(other));
                });
                subtype = true;
                continue;
            }
        }
        if (!record) {
            if (type.Abstract()) Fail("No subtype is named, and this one is abstract");
            hold(type.New());
        }
        if (!field) {
            Skip(tag);
            continue;
        }
        field->Change(*record, [&](void* value) {
            bool computed = field->offset < 0 && field->type->kind == Kind::Bytes;
            if (computed || (subtype && std::ranges::find(replaced, field) == replaced.end())) {
                Clear(*field->type, value);
                replaced.push_back(field);
            }
            Read(tag, *field->type, value);
        });
        if (field->type->kind < Kind::List) ++next;
    }
    if (!record) {
        if (type.Abstract()) Fail("No subtype is named, and this one is abstract");
        hold(type.New());
    }
    --_depth;
    _place = place.outer;
    return made;
}

// What came before the subtype's part was read into a plain record: the new one takes it over.
Ref<Record> MessageReader::ReadSubtype(Record* record, const RecordType& level, const RecordType& type) {
    if (!record || record->recordType().DerivesFrom(type)) return Read(record, type);
    if (&record->recordType() != &level) Fail("Two subtypes in one message");
    if (type.Abstract()) Fail(Concat(type.Name(), " is abstract"));
    auto taken = type.New();
    CopyFields(*record, *taken);
    auto other = Read(taken.Get(), type);
    return other ? other : taken;
}

// ---- Values ----

void MessageReader::Read(int number, const ValueType& type, void* value) {
    for (Tag tag; (tag = Next()).number;) {
        if (tag.number == number) Read(tag, type, value);
        else Skip(tag);
    }
}

void MessageReader::Read(Tag tag, const ValueType& type, void* value) {
    auto held = [&]<class T>(std::type_identity<T>) -> T& { return *static_cast<T*>(value); };
    switch (type.kind) {
        case Kind::Bool: held(std::type_identity<bool>()) = Whole(tag.type) != 0; return;
        case Kind::Int8: return Small<int8_t>(tag.type, value);
        case Kind::UInt8: return Small<uint8_t>(tag.type, value);
        case Kind::Int16: return Small<int16_t>(tag.type, value);
        case Kind::UInt16: return Small<uint16_t>(tag.type, value);
        case Kind::Int32: case Kind::UInt32: held(std::type_identity<uint32_t>()) = uint32_t(Whole(tag.type)); return;
        case Kind::Int64: case Kind::UInt64: held(std::type_identity<uint64_t>()) = Whole(tag.type); return;
        case Kind::Enum: return Read(tag, *type.element, value);
        case Kind::Float: return Fraction<float>(tag.type, value);
        case Kind::Double: return Fraction<double>(tag.type, value);
        case Kind::Text: held(std::type_identity<Text>()) = Delimited(tag.type); return;
        case Kind::Bytes: {
            auto more = Delimited(tag.type);
            auto& bytes = held(std::type_identity<Bytes>());
            bytes.insert(bytes.end(), more.begin(), more.end());
            return;
        }
        case Kind::DateTime: {
            uint64_t kind = 0;
            int64_t ticks = ReadSpan(tag.type, -DateTime::UnixEpochTicks, DateTime::MaxTicks - DateTime::UnixEpochTicks, kind);
            held(std::type_identity<DateTime>()) = DateTime(ticks + DateTime::UnixEpochTicks, DateTimeKind(kind));
            return;
        }
        case Kind::TimeSpan: {
            uint64_t kind = 0;
            held(std::type_identity<TimeSpan>()) = TimeSpan(ReadSpan(tag.type, TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks(), kind));
            return;
        }
        case Kind::Guid: return Within(tag.type, [&] { held(std::type_identity<Guid>()) = ReadGuid(); });
        case Kind::Decimal: return Within(tag.type, [&] { held(std::type_identity<Decimal>()) = ReadDecimal(); });
        case Kind::Record: return Within(tag.type, [&] { ReadRecord(type, value); });
        case Kind::Optional: type.add(value, [&](void*, void* inside) { Read(tag, *type.element, inside); }); return;
        case Kind::List: case Kind::Set: return ReadList(tag, type, value);
        case Kind::Map: return ReadEntry(tag, type, value);
    }
}

// One element, or a run of packed numbers.
void MessageReader::ReadList(Tag tag, const ValueType& type, void* list) {
    auto add = [&](Tag element) { type.add(list, [&](void*, void* value) { Read(element, *type.element, value); }); };
    int own = WireType(type.element->kind);
    if (own == Wire::Delimited || tag.type != Wire::Delimited) return add(tag);
    Within(tag.type, [&] {
        while (_at != _end) add({tag.number, own});
    });
}

void MessageReader::ReadEntry(Tag tag, const ValueType& type, void* map) {
    bool added = type.add(map, [&](void* key, void* value) {
        Within(tag.type, [&] {
            for (Tag part; (part = Next()).number;) {
                if (part.number == 1) Read(part, *type.key, key);
                else if (part.number == 2) Read(part, *type.element, value);
                else Skip(part);
            }
        });
        if (type.key->kind == Kind::Text && static_cast<Text*>(key)->Null()) Fail("An entry without a key");
    });
    if (!added) Fail("A key that stands twice");
}

void MessageReader::ReadRecord(const ValueType& type, void* ref) {
    auto other = Read(const_cast<Record*>(type.peek(ref)), type.record->Root());
    if (!other) return;
    if (!other->recordType().DerivesFrom(*type.record)) Fail(Concat(other->recordType().Name(), " is no ", type.record->Name()));
    type.put(ref, std::move(other));
}

int64_t MessageReader::ReadSpan(int wireType, int64_t least, int64_t greatest, uint64_t& dateKind) {
    int64_t ticks = 0;
    uint64_t unit = Wire::units.size() - 1;
    if (wireType == Wire::Fixed64) {
        ticks = Fixed<int64_t>();
    } else {
        uint64_t count = unit = 0;
        Within(wireType, [&] {
            for (Tag part; (part = Next()).number;) {
                if (part.number == 1) count = Whole(part.type);
                else if (part.number == 2) unit = Whole(part.type);
                else if (part.number == 3) dateKind = Whole(part.type);
                else Skip(part);
            }
        });
        ticks = int64_t(count >> 1) ^ -int64_t(count & 1);
    }
    if (unit == Wire::limitUnit && (ticks == 1 || ticks == -1)) return ticks < 0 ? least : greatest;
    if (unit >= Wire::units.size() || dateKind > 2) Fail("An unknown unit or kind of time");
    if (__builtin_mul_overflow(ticks, Wire::units[unit], &ticks) || ticks < least || ticks > greatest) Fail("A time out of range");
    return ticks;
}

Guid MessageReader::ReadGuid() {
    std::array<uint64_t, 2> halves{};
    for (Tag part; (part = Next()).number;) {
        if (part.number <= 2) halves[part.number - 1] = Whole(part.type);
        else Skip(part);
    }
    return Guid::FromMixed(std::bit_cast<std::array<uint8_t, 16>>(halves));
}

Decimal MessageReader::ReadDecimal() {
    uint64_t low = 0, high = 0, signAndScale = 0;
    for (Tag part; (part = Next()).number;) {
        if (part.number == 1) low = Whole(part.type);
        else if (part.number == 2) high = Whole(part.type);
        else if (part.number == 3) signAndScale = Whole(part.type);
        else Skip(part);
    }
    if (signAndScale >> 1 > 28) Fail("A decimal with too many digits");
    return Decimal(Decimal::Mantissa(uint32_t(high)) << 64 | low, signAndScale & 1, int(signAndScale >> 1));
}

// ---- Numbers ----

uint64_t MessageReader::Whole(int wireType) {
    if (wireType == Wire::Varint) return Varint();
    if (wireType == Wire::Fixed64) return Fixed<uint64_t>();
    if (wireType == Wire::Fixed32) return uint64_t(Fixed<int32_t>());
    Fail("Something else than a number");
}

// The low bits of a negative number do; a greater one than there is room for does not.
template <class T>
void MessageReader::Small(int wireType, void* value) {
    auto number = int32_t(Whole(wireType));
    if (number > std::numeric_limits<T>::max()) Fail("A number out of range");
    *static_cast<T*>(value) = T(number);
}

template <class T>
void MessageReader::Fraction(int wireType, void* value) {
    if (wireType == Wire::Fixed32) *static_cast<T*>(value) = T(Fixed<float>());
    else if (wireType == Wire::Fixed64) *static_cast<T*>(value) = T(Fixed<double>());
    else Fail("Something else than a fraction");
}

// ---- Bytes ----

MessageReader::Tag MessageReader::Next() {
    if (_at == _end) return {};
    uint64_t header = Varint();
    if (header == 0 && !_inner) _at = _end;  // what follows a message in a larger buffer
    else if (header >> 3 == 0 || header >> 32) Fail("No field has such a number");
    return {int(header >> 3), int(header & 7)};
}

void MessageReader::Skip(Tag tag) {
    switch (tag.type) {
        case Wire::Varint: Varint(); return;
        case Wire::Fixed64: Fixed<uint64_t>(); return;
        case Wire::Fixed32: Fixed<uint32_t>(); return;
        case Wire::Delimited: Delimited(tag.type); return;
        case Wire::StartGroup:
            for (int open = 1; open;) {
                Tag inner = Next();
                if (!inner.number) Fail("A group without an end");
                if (inner.type == Wire::StartGroup) ++open;
                else if (inner.type == Wire::EndGroup) --open;
                else Skip(inner);
            }
            return;
        default: Fail("An unknown kind of field");
    }
}

uint64_t MessageReader::Varint() {
    if (_at != _end && *_at < 0x80) return *_at++;
    uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        if (_at == _end) Fail("The data ends within a number");
        uint8_t byte = *_at++;
        value |= uint64_t(byte & 0x7F) << shift;
        if (byte < 0x80) return value;
    }
    Fail("A number without an end");
}

template <class T>
T MessageReader::Fixed() {
    if (size_t(_end - _at) < sizeof(T)) Fail("The data ends within a number");
    T value;
    std::memcpy(&value, _at, sizeof value);
    _at += sizeof value;
    return value;
}

std::string_view MessageReader::Delimited(int wireType) {
    if (wireType != Wire::Delimited) Fail("A number in place of something longer");
    uint64_t size = Varint();
    if (size > size_t(_end - _at)) Fail("Longer than the data around it");
    return {reinterpret_cast<const char*>(std::exchange(_at, _at + size)), size};
}

void MessageReader::Within(int wireType, Callee<void()> read) {
    if (++_messages > mostMessages) Fail("Too many messages in one");
    auto inside = Delimited(wireType);
    auto* after = std::exchange(_at, reinterpret_cast<const uint8_t*>(inside.data()));
    auto* end = std::exchange(_end, _at + inside.size());
    bool inner = std::exchange(_inner, true);
    read();
    _at = after;
    _end = end;
    _inner = inner;
}

void MessageReader::Fail(std::string_view what) const {
    throw FormatError(Concat(_place ? _place->ToString() : "Message", ": ", what));
}

}
