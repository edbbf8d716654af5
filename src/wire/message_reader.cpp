#include "wire/message_reader.h"

namespace Kindrel {

namespace {

// The limit for inner messages. An empty record takes two bytes in a message but hundreds of bytes in memory,
// so a small message could otherwise use up the memory.
constexpr int mostMessages = 250'000;

// How often computed fields may occur in one record. The whole value is read and written back each time, and
// normal messages have far fewer of them.
constexpr int mostComputed = 100;

int WireType(Kind kind) {
    if (kind == Kind::Float) return Wire::Fixed32;
    if (kind == Kind::Double) return Wire::Fixed64;
    return kind <= Kind::Enum ? Wire::Varint : Wire::Delimited;
}

// Whether a field that occurs again adds to the value, rather than replacing it.
bool Adds(const Field& field) {
    return field.form == int(Kind::Bytes) || field.form == int(Kind::Record) ||
        (field.form >= int(Kind::List) && field.form <= int(Kind::Map));
}

void Clear(const ValueType& type, void* value) {
    if (type.kind == Kind::Record) {
        type.put(value, nullptr);
    } else if (type.kind == Kind::Bytes) {
        static_cast<Bytes*>(value)->clear();
    } else {
        type.clear(value);
    }
}

// Finds the fields of a record by their numbers. Fields usually come in order, so it looks first where the
// last search has ended.
class FieldFinder {
public:
    explicit FieldFinder(const RecordType& type) : _fields(type.Fields()), _next(_fields.begin()) {}

    const Field* Find(int number) {
        while (_next != _fields.end() && (*_next)->number < number) ++_next;
        if (_next != _fields.end() && (*_next)->number == number) return *_next;
        _next = std::ranges::lower_bound(_fields, number, {}, &Field::number);
        return _next != _fields.end() && (*_next)->number == number ? *_next : nullptr;
    }

private:
    std::span<const Field* const> _fields;
    std::span<const Field* const>::iterator _next;
};

}

inline MessageReader::Tag MessageReader::Next() {
    if (_at == _end) return {};
    uint64_t header = Varint();
    if (header == 0 && !_inner) {
        // The outermost message ends here. What follows is the unused rest of a larger buffer.
        _at = _end;
    } else if (header >> 3 == 0 || header >> 32) {
        Fail("No field has such a number");
    }
    return {int(header >> 3), int(header & 7)};
}

inline void MessageReader::Within(int wireType, auto&& read) {
    ++_messages;
    if (_messages > mostMessages) Fail("Too many messages in one");
    auto inside = Delimited(wireType);
    auto* outerAt = std::exchange(_at, reinterpret_cast<const uint8_t*>(inside.data()));
    auto* outerEnd = std::exchange(_end, _at + inside.size());
    const bool wasInner = std::exchange(_inner, true);
    read();
    _at = outerAt;
    _end = outerEnd;
    _inner = wasInner;
}

// ---- Values ----

void MessageReader::Read(int number, const ValueType& type, void* value) {
    while (const Tag tag = Next()) {
        if (tag.number == number) {
            Read(tag, type, value);
        } else {
            Skip(tag);
        }
    }
}

// Functions that read a single value, one for each form. They are short, since a game has thousands of
// values.
struct MessageReader::Kinds {
    using Function = void(MessageReader& from, Tag tag, const ValueType& type, void* value);
    static const std::array<Function*, ValueType::Forms> functions;  // indexed by ValueType::Form()

    template <class T>
    static void Read(MessageReader& from, Tag tag, const ValueType&, void* value) {
        Take(from, tag, *static_cast<T*>(value));
    }
    // For a std::optional.
    template <class T>
    static void Held(MessageReader& from, Tag tag, const ValueType&, void* value) {
        Take(from, tag, static_cast<std::optional<T>*>(value)->emplace());
    }
    template <class T>
    [[gnu::always_inline]] static void Take(MessageReader& from, Tag tag, T& value) {
        if constexpr (std::same_as<T, bool>) {
            value = from.Whole(tag.type) != 0;
        } else if constexpr (std::integral<T> && sizeof(T) < 4) {
            // A number that is too large is an error. Of a negative one, only the low bits are used.
            auto number = int32_t(from.Whole(tag.type));
            if (number > std::numeric_limits<T>::max()) from.Fail("A number out of range");
            value = T(number);
        } else if constexpr (std::integral<T>) {
            value = T(from.Whole(tag.type));
        } else if constexpr (std::floating_point<T>) {
            if (tag.type == Wire::Fixed32) {
                value = T(from.Fixed<float>());
            } else if (tag.type == Wire::Fixed64) {
                value = T(from.Fixed<double>());
            } else {
                from.Fail("Something else than a fraction");
            }
        } else if constexpr (std::same_as<T, Text>) {
            value = from.Delimited(tag.type);
        } else if constexpr (std::same_as<T, Bytes>) {
            auto more = from.Delimited(tag.type);
            value.insert(value.end(), more.begin(), more.end());
        } else if constexpr (std::same_as<T, DateTime>) {
            uint64_t kind = 0;
            int64_t ticks = from.ReadSpan(
                tag.type, -DateTime::UnixEpochTicks, DateTime::MaxTicks - DateTime::UnixEpochTicks, kind);
            value = DateTime(ticks + DateTime::UnixEpochTicks, DateTimeKind(kind));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            uint64_t kind = 0;
            value = TimeSpan(from.ReadSpan(tag.type, TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks(), kind));
        } else if constexpr (std::same_as<T, Guid>) {
            from.Within(tag.type, [&] { value = from.ReadGuid(); });
        } else {
            from.Within(tag.type, [&] { value = from.ReadDecimal(); });
        }
    }

    // Reads a value of any form. The first three forms are the most frequent ones in a game. They are read
    // without the table, because the call through it takes longer than the reading.
    [[gnu::always_inline]] static void Any(
        int form, MessageReader& from, Tag tag, const ValueType& type, void* value) {
        if (form == valueType<std::optional<uint16_t>>.Form()) {
            Held<uint16_t>(from, tag, type, value);
        } else if (form == valueType<int32_t>.Form()) {
            Read<int32_t>(from, tag, type, value);
        } else if (form == valueType<uint8_t>.Form()) {
            Read<uint8_t>(from, tag, type, value);
        } else {
            functions[form](from, tag, type, value);
        }
    }

    static void Record(MessageReader& from, Tag tag, const ValueType& type, void* value) {
        from.Within(tag.type, [&] { from.ReadRecord(type, value); });
    }
    static void Add(MessageReader& from, Tag tag, const ValueType& type, void* container) {
        type.add(container, [&](void*, void* value) { from.Read(tag, *type.element, value); });
    }
    // Reads one element, or a sequence of packed numbers.
    static void List(MessageReader& from, Tag tag, const ValueType& type, void* list) {
        const int elementWireType = WireType(type.element->kind);
        const bool isPacked = elementWireType != Wire::Delimited && tag.type == Wire::Delimited;
        if (!isPacked) return Add(from, tag, type, list);
        from.Within(tag.type, [&] {
            while (from._at != from._end) Add(from, {tag.number, elementWireType}, type, list);
        });
    }
    static void Map(MessageReader& from, Tag tag, const ValueType& type, void* map) {
        bool added = type.add(map, [&](void* key, void* value) {
            from.Within(tag.type, [&] {
                while (const Tag part = from.Next()) {
                    if (part.number == 1) {
                        from.Read(part, *type.key, key);
                    } else if (part.number == 2) {
                        from.Read(part, *type.element, value);
                    } else {
                        from.Skip(part);
                    }
                }
            });
            if (type.key->kind == Kind::Text && static_cast<Text*>(key)->Null()) {
                from.Fail("An entry without a key");
            }
        });
        if (!added) from.Fail("A key that stands twice");
    }
};

constexpr std::array<MessageReader::Kinds::Function*, ValueType::Forms> MessageReader::Kinds::functions = [] {
    std::array<Function*, ValueType::Forms> all{};
    for (int kind = 0; kind <= int(Kind::Map); ++kind) {
        all[ValueType::InOptional + kind] = Add;
        // An enum has the form of its number.
        if (kind > int(Kind::Decimal) || kind == int(Kind::Enum)) continue;
        WithHeldType(Kind(kind), [&]<class T>(std::type_identity<T>) {
            all[kind] = Read<T>;
            all[ValueType::InOptional + kind] = Held<T>;
        });
    }
    all[int(Kind::Record)] = Record;
    all[int(Kind::List)] = List;
    all[int(Kind::Set)] = List;
    all[int(Kind::Map)] = Map;
    return all;
}();

void MessageReader::Read(Tag tag, const ValueType& type, void* value) {
    Kinds::functions[type.Form()](*this, tag, type, value);
}

// ---- Records ----

Ref<Record> MessageReader::Read(Record* record, const RecordType& type) {
    Wire::Place place{type, _place};
    _place = &place;
    if (place.depth > Wire::mostDepth) Fail("Too many records within each other");
    auto made = type.Includes().empty() ? ReadPlain(record, place) : ReadFamily(record, place);
    _place = place.outer;
    return made;
}

inline Ref<Record> MessageReader::New(const RecordType& type) const {
    if (type.Abstract()) Fail("No subtype is named, and this one is abstract");
    return type.New();
}

// Reads a record of a type without subtypes.
[[gnu::always_inline]] inline Ref<Record> MessageReader::ReadPlain(Record* record, Wire::Place& place) {
    auto made = record ? nullptr : New(place.type);
    if (made) record = made.Get();
    FieldFinder fields(place.type);
    int computed = 0;
    while (const Tag tag = Next()) {
        auto* field = fields.Find(tag.number);
        place.field = field;
        if (!field) {
            Skip(tag);
        } else if (field->offset >= 0) {
            Kinds::Any(
                field->form, *this, tag, *field->type, reinterpret_cast<char*>(record) + field->offset);
        } else {
            ++computed;
            if (computed > mostComputed) Fail("A field that comes too often");
            field->Change(*record, [this, tag, field](void* value) { Read(tag, *field->type, value); });
        }
    }
    return made;
}

// Reads a record that can have subtypes. The record is created as late as possible, because its type is
// known only when the subtype's part comes. Usually that is the first field.
Ref<Record> MessageReader::ReadFamily(Record* record, Wire::Place& place) {
    auto& type = place.type;
    Ref<Record> made;
    FieldFinder fields(type);
    bool hasSubtype = false;  // whether the subtype's part has been read, which repeats the fields of `type`
    std::vector<const Field*> replaced;  // fields whose values from the subtype's part have been removed

    while (const Tag tag = Next()) {
        auto* field = fields.Find(tag.number);
        place.field = field;
        auto include =
            field ? type.Includes().end() : std::ranges::find(type.Includes(), tag.number, &Include::number);
        if (include != type.Includes().end()) {
            Within(tag.type, [&] {
                if (auto other = ReadSubtype(record, type, *include->type)) made = std::move(other);
                if (made) record = made.Get();
            });
            hasSubtype = true;
            continue;
        }
        if (!record) {
            made = New(type);
            record = made.Get();
        }
        if (!field) {
            Skip(tag);
            continue;
        }
        // The subtype's part has already set this field. Its elements are removed when the field comes again,
        // so that the record doesn't get them twice.
        const bool replaces =
            hasSubtype && Adds(*field) && std::ranges::find(replaced, field) == replaced.end();
        if (replaces) replaced.push_back(field);
        field->Change(*record, [this, tag, field, replaces](void* value) {
            if (replaces) Clear(*field->type, value);
            Kinds::functions[field->form](*this, tag, *field->type, value);
        });
    }
    return record ? std::move(made) : New(type);
}

// Reads the part of the subtype `type` in a message of the type `level`. If `record` isn't of the subtype,
// returns a new record, which takes over the fields that came before this part.
Ref<Record> MessageReader::ReadSubtype(Record* record, const RecordType& level, const RecordType& type) {
    if (!record || record->recordType().DerivesFrom(type)) return Read(record, type);
    if (&record->recordType() != &level) Fail("Two subtypes in one message");
    if (type.Abstract()) Fail(Concat(type.Name(), " is abstract"));
    auto made = type.New();
    CopyFields(*record, *made);
    auto other = Read(made.Get(), type);
    return other ? other : made;
}

inline void MessageReader::ReadRecord(const ValueType& type, void* ref) {
    auto other = Read(const_cast<Record*>(type.peek(ref)), type.record->Root());
    if (!other) return;
    if (!other->recordType().DerivesFrom(*type.record)) {
        Fail(Concat(other->recordType().Name(), " is no ", type.record->Name()));
    }
    type.put(ref, std::move(other));
}

// Reads the ticks of a TimeSpan, or of a DateTime since 1970, from the message that wire_format.h describes.
// `dateKind` is set only if the message has it.
int64_t MessageReader::ReadSpan(int wireType, int64_t least, int64_t greatest, uint64_t& dateKind) {
    int64_t ticks = 0;
    uint64_t unit = Wire::TickUnit;
    if (wireType == Wire::Fixed64) {
        ticks = Fixed<int64_t>();
    } else {
        uint64_t count = 0;
        unit = 0;
        Within(wireType, [&] {
            while (const Tag part = Next()) {
                if (part.number == 1) {
                    count = Whole(part.type);
                } else if (part.number == 2) {
                    unit = Whole(part.type);
                } else if (part.number == 3) {
                    dateKind = Whole(part.type);
                } else {
                    Skip(part);
                }
            }
        });
        ticks = int64_t(count >> 1) ^ -int64_t(count & 1);  // zigzag encoding
    }
    if (unit == Wire::limitUnit && (ticks == 1 || ticks == -1)) return ticks < 0 ? least : greatest;
    const bool isUnknown = unit >= Wire::units.size() || dateKind > uint64_t(DateTimeKind::Local);
    if (isUnknown) Fail("An unknown unit or kind of time");
    const bool isOverflow = __builtin_mul_overflow(ticks, Wire::units[unit], &ticks);
    if (isOverflow || ticks < least || ticks > greatest) {
        Fail("A time out of range");
    }
    return ticks;
}

Guid MessageReader::ReadGuid() {
    std::array<uint64_t, 2> halves{};
    while (const Tag part = Next()) {
        if (part.number <= 2) {
            halves[part.number - 1] = Whole(part.type);
        } else {
            Skip(part);
        }
    }
    return Guid::FromMixed(std::bit_cast<std::array<uint8_t, 16>>(halves));
}

Decimal MessageReader::ReadDecimal() {
    uint64_t low = 0, high = 0, signAndScale = 0;
    while (const Tag part = Next()) {
        if (part.number == 1) {
            low = Whole(part.type);
        } else if (part.number == 2) {
            high = Whole(part.type);
        } else if (part.number == 3) {
            signAndScale = Whole(part.type);
        } else {
            Skip(part);
        }
    }
    constexpr uint64_t maxScale = 28;  // as in Decimal
    if (signAndScale >> 1 > maxScale) Fail("A decimal with too many digits");
    return Decimal(Decimal::Mantissa(uint32_t(high)) << 64 | low, signAndScale & 1, int(signAndScale >> 1));
}

// ---- Numbers ----

uint64_t MessageReader::FixedWhole(int wireType) {
    if (wireType == Wire::Fixed64) return Fixed<uint64_t>();
    if (wireType == Wire::Fixed32) return uint64_t(Fixed<int32_t>());
    Fail("Something else than a number");
}

// ---- Bytes ----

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
                if (inner.type == Wire::StartGroup) {
                    ++open;
                } else if (inner.type == Wire::EndGroup) {
                    --open;
                } else {
                    Skip(inner);
                }
            }
            return;
        default: Fail("An unknown kind of field");
    }
}

uint64_t MessageReader::LongVarint() {
    uint64_t value = 0;
    auto* at = _at;
    for (int shift = 0; shift < 64; shift += 7) {
        if (at == _end) Fail("The data ends within a number");
        uint8_t byte = *at++;
        value |= uint64_t(byte & 0x7F) << shift;
        if (byte >= 0x80) continue;
        _at = at;
        return value;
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

inline std::string_view MessageReader::Delimited(int wireType) {
    if (wireType != Wire::Delimited) Fail("A number in place of something longer");
    uint64_t size = Varint();
    if (size > size_t(_end - _at)) Fail("Longer than the data around it");
    auto* bytes = reinterpret_cast<const char*>(_at);
    _at += size;
    return {bytes, size};
}

void MessageReader::Fail(std::string_view what) const {
    throw FormatError(Concat(_place ? _place->ToString() : "Message", ": ", what));
}

}
