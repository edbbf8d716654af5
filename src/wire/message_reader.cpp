#include "wire/message_reader.h"

namespace Kindrel {

namespace {

// The limit for inner messages. An empty record takes two bytes in a message but hundreds of bytes in memory,
// so a small message could otherwise use up the memory. Long messages may have one for each 12 bytes, because
// a list of all past matches has one for each 25.
size_t MaxInnerMessages(size_t messageBytes) {
    return std::max<size_t>(250'000, messageBytes / 12);
}

// How often computed fields may occur in one record. The whole value is read and written back each time, and
// normal messages have far fewer of them.
constexpr int MaxComputedFields = 100;

int WireType(Kind kind) {
    if (kind == Kind::Float) return Wire::Fixed32;
    if (kind == Kind::Double) return Wire::Fixed64;
    return kind <= Kind::Enum ? Wire::Varint : Wire::Delimited;
}

// Whether a field that occurs again adds to the value, rather than replacing it.
bool IsAccumulated(const Field& field) {
    return field.form == int(Kind::Bytes) || field.form == int(Kind::Record) ||
        (field.form >= int(Kind::List) && field.form <= int(Kind::Map));
}

void ClearValue(const ValueType& type, void* value) {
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

MessageReader::MessageReader(ByteView data)
    : _at(data.data()), _end(data.data() + data.size()), _maxInnerMessages(MaxInnerMessages(data.size())) {}

inline MessageReader::Tag MessageReader::NextTag() {
    if (_at == _end) return {};
    uint64_t header = ReadVarint();
    if (header == 0 && !_isInner) {
        // The outermost message ends here. What follows is the unused rest of a larger buffer.
        _at = _end;
    } else if (header >> 3 == 0 || header >> 32) {
        Fail("No field has such a number");
    }
    return {int(header >> 3), int(header & 7)};
}

inline void MessageReader::ReadInner(int wireType, auto&& read) {
    ++_innerMessageCount;
    if (_innerMessageCount > _maxInnerMessages) Fail("Too many messages in one");
    auto content = ReadDelimited(wireType);
    auto* outerAt = std::exchange(_at, reinterpret_cast<const uint8_t*>(content.data()));
    auto* outerEnd = std::exchange(_end, _at + content.size());
    const bool wasInner = std::exchange(_isInner, true);
    read();
    _at = outerAt;
    _end = outerEnd;
    _isInner = wasInner;
}

// ---- Values ----

void MessageReader::Read(int number, const ValueType& type, void* value) {
    while (const Tag tag = NextTag()) {
        if (tag.number == number) {
            ReadValue(tag, type, value);
        } else {
            SkipField(tag);
        }
    }
}

// Functions that read a single value, one for each form. They are short, since a game has thousands of
// values.
struct MessageReader::ValueReaders {
    using Function = void(MessageReader& from, Tag tag, const ValueType& type, void* value);
    static const std::array<Function*, ValueType::FormCount> functions;  // indexed by ValueType::Form()

    template <class T>
    static void ReadAs(MessageReader& from, Tag tag, const ValueType&, void* value) {
        ReadInto(from, tag, *static_cast<T*>(value));
    }
    // For a std::optional.
    template <class T>
    static void ReadOptional(MessageReader& from, Tag tag, const ValueType&, void* value) {
        ReadInto(from, tag, static_cast<std::optional<T>*>(value)->emplace());
    }
    template <class T>
    [[gnu::always_inline]] static void ReadInto(MessageReader& from, Tag tag, T& value) {
        if constexpr (std::same_as<T, bool>) {
            value = from.ReadInteger(tag.type) != 0;
        } else if constexpr (std::integral<T> && sizeof(T) < 4) {
            // A number that is too large is an error. Of a negative one, only the low bits are used.
            auto number = int32_t(from.ReadInteger(tag.type));
            if (number > std::numeric_limits<T>::max()) from.Fail("A number out of range");
            value = T(number);
        } else if constexpr (std::integral<T>) {
            value = T(from.ReadInteger(tag.type));
        } else if constexpr (std::floating_point<T>) {
            if (tag.type == Wire::Fixed32) {
                value = T(from.ReadFixed<float>());
            } else if (tag.type == Wire::Fixed64) {
                value = T(from.ReadFixed<double>());
            } else {
                from.Fail("Something else than a fraction");
            }
        } else if constexpr (std::same_as<T, Text>) {
            value = from.ReadDelimited(tag.type);
        } else if constexpr (std::same_as<T, Bytes>) {
            auto more = from.ReadDelimited(tag.type);
            value.insert(value.end(), more.begin(), more.end());
        } else if constexpr (std::same_as<T, DateTime>) {
            uint64_t kind = 0;
            int64_t ticks = from.ReadTicks(
                tag.type, -DateTime::UnixEpochTicks, DateTime::MaxTicks - DateTime::UnixEpochTicks, kind);
            value = DateTime(ticks + DateTime::UnixEpochTicks, DateTimeKind(kind));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            uint64_t kind = 0;
            value =
                TimeSpan(from.ReadTicks(tag.type, TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks(), kind));
        } else if constexpr (std::same_as<T, Guid>) {
            from.ReadInner(tag.type, [&] { value = from.ReadGuid(); });
        } else {
            from.ReadInner(tag.type, [&] { value = from.ReadDecimal(); });
        }
    }

    // Reads a value of any form. The first three forms are the most frequent ones in a game. They are read
    // without the table, because the call through it takes longer than the reading.
    [[gnu::always_inline]] static void ReadAny(
        int form, MessageReader& from, Tag tag, const ValueType& type, void* value) {
        if (form == valueType<std::optional<uint16_t>>.Form()) {
            ReadOptional<uint16_t>(from, tag, type, value);
        } else if (form == valueType<int32_t>.Form()) {
            ReadAs<int32_t>(from, tag, type, value);
        } else if (form == valueType<uint8_t>.Form()) {
            ReadAs<uint8_t>(from, tag, type, value);
        } else {
            functions[form](from, tag, type, value);
        }
    }

    static void ReadInnerRecord(MessageReader& from, Tag tag, const ValueType& type, void* value) {
        from.ReadInner(tag.type, [&] { from.ReadRecord(type, value); });
    }
    static void ReadElement(MessageReader& from, Tag tag, const ValueType& type, void* container) {
        type.add(container, [&](void*, void* value) { from.ReadValue(tag, *type.element, value); });
    }
    // Reads one element, or a sequence of packed numbers.
    static void ReadElements(MessageReader& from, Tag tag, const ValueType& type, void* list) {
        const int elementWireType = WireType(type.element->kind);
        const bool isPacked = elementWireType != Wire::Delimited && tag.type == Wire::Delimited;
        if (!isPacked) return ReadElement(from, tag, type, list);
        from.ReadInner(tag.type, [&] {
            while (from._at != from._end) ReadElement(from, {tag.number, elementWireType}, type, list);
        });
    }
    static void ReadEntry(MessageReader& from, Tag tag, const ValueType& type, void* map) {
        bool isNewKey = type.add(map, [&](void* key, void* value) {
            from.ReadInner(tag.type, [&] {
                while (const Tag part = from.NextTag()) {
                    if (part.number == 1) {
                        from.ReadValue(part, *type.key, key);
                    } else if (part.number == 2) {
                        from.ReadValue(part, *type.element, value);
                    } else {
                        from.SkipField(part);
                    }
                }
            });
            if (type.key->kind == Kind::Text && static_cast<Text*>(key)->Null()) {
                from.Fail("An entry without a key");
            }
        });
        if (!isNewKey) from.Fail("A key that stands twice");
    }
};

constexpr std::array<MessageReader::ValueReaders::Function*, ValueType::FormCount>
    MessageReader::ValueReaders::functions = [] {
        std::array<Function*, ValueType::FormCount> table{};
        for (int kind = 0; kind <= int(Kind::Map); ++kind) {
            table[ValueType::InOptional + kind] = ReadElement;
            // An enum has the form of its number.
            if (kind > int(Kind::Decimal) || kind == int(Kind::Enum)) continue;
            WithHeldType(Kind(kind), [&]<class T>(std::type_identity<T>) {
                table[kind] = ReadAs<T>;
                table[ValueType::InOptional + kind] = ReadOptional<T>;
            });
        }
        table[int(Kind::Record)] = ReadInnerRecord;
        table[int(Kind::List)] = ReadElements;
        table[int(Kind::Set)] = ReadElements;
        table[int(Kind::Map)] = ReadEntry;
        return table;
    }();

void MessageReader::ReadValue(Tag tag, const ValueType& type, void* value) {
    ValueReaders::functions[type.Form()](*this, tag, type, value);
}

// ---- Records ----

Ref<Record> MessageReader::Read(Record* record, const RecordType& type) {
    Wire::Place place{type, _place};
    _place = &place;
    if (place.depth > Wire::MaxDepth) Fail("Too many records within each other");
    auto newRecord = type.Includes().empty() ? ReadPlain(record, place) : ReadFamily(record, place);
    _place = place.outer;
    return newRecord;
}

inline Ref<Record> MessageReader::CreateRecord(const RecordType& type) const {
    if (type.IsAbstract()) Fail("No subtype is named, and this one is abstract");
    return type.New();
}

// Reads a record of a type without subtypes.
[[gnu::always_inline]] inline Ref<Record> MessageReader::ReadPlain(Record* record, Wire::Place& place) {
    auto newRecord = record ? nullptr : CreateRecord(place.type);
    if (newRecord) record = newRecord.Get();
    FieldFinder fields(place.type);
    int computedFields = 0;
    while (const Tag tag = NextTag()) {
        auto* field = fields.Find(tag.number);
        place.field = field;
        if (!field) {
            SkipField(tag);
        } else if (field->offset >= 0) {
            ValueReaders::ReadAny(
                field->form, *this, tag, *field->type, reinterpret_cast<char*>(record) + field->offset);
        } else {
            ++computedFields;
            if (computedFields > MaxComputedFields) Fail("A field that comes too often");
            field->Change(*record, [this, tag, field](void* value) { ReadValue(tag, *field->type, value); });
        }
    }
    return newRecord;
}

// Reads a record that can have subtypes. The record is created as late as possible, because its type is
// known only when the subtype's part comes. Usually that is the first field.
Ref<Record> MessageReader::ReadFamily(Record* record, Wire::Place& place) {
    auto& type = place.type;
    Ref<Record> newRecord;
    FieldFinder fields(type);
    bool hasSubtype = false;  // whether the subtype's part has been read, which repeats the fields of `type`
    std::vector<const Field*> replaced;  // fields whose values from the subtype's part have been removed

    while (const Tag tag = NextTag()) {
        auto* field = fields.Find(tag.number);
        place.field = field;
        auto include =
            field ? type.Includes().end() : std::ranges::find(type.Includes(), tag.number, &Include::number);
        if (include != type.Includes().end()) {
            ReadInner(tag.type, [&] {
                if (auto other = ReadSubtype(record, type, *include->type)) newRecord = std::move(other);
                if (newRecord) record = newRecord.Get();
            });
            hasSubtype = true;
            continue;
        }
        if (!record) {
            newRecord = CreateRecord(type);
            record = newRecord.Get();
        }
        if (!field) {
            SkipField(tag);
            continue;
        }
        // The subtype's part has already set this field. Its elements are removed when the field comes again,
        // so that the record doesn't get them twice.
        const bool replaces =
            hasSubtype && IsAccumulated(*field) && std::ranges::find(replaced, field) == replaced.end();
        if (replaces) replaced.push_back(field);
        field->Change(*record, [this, tag, field, replaces](void* value) {
            if (replaces) ClearValue(*field->type, value);
            ValueReaders::functions[field->form](*this, tag, *field->type, value);
        });
    }
    return record ? std::move(newRecord) : CreateRecord(type);
}

// Reads the part of the subtype `type` in a message of the type `level`. If `record` isn't of the subtype,
// returns a new record, which takes over the fields that came before this part.
Ref<Record> MessageReader::ReadSubtype(Record* record, const RecordType& level, const RecordType& type) {
    if (!record || record->recordType().DerivesFrom(type)) return Read(record, type);
    if (&record->recordType() != &level) Fail("Two subtypes in one message");
    if (type.IsAbstract()) Fail(Concat(type.Name(), " is abstract"));
    auto newRecord = type.New();
    CopyFields(*record, *newRecord);
    auto other = Read(newRecord.Get(), type);
    return other ? other : newRecord;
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
int64_t MessageReader::ReadTicks(int wireType, int64_t min, int64_t max, uint64_t& dateKind) {
    int64_t ticks = 0;
    uint64_t unit = Wire::TickUnit;
    if (wireType == Wire::Fixed64) {
        ticks = ReadFixed<int64_t>();
    } else {
        uint64_t count = 0;
        unit = 0;
        ReadInner(wireType, [&] {
            while (const Tag part = NextTag()) {
                if (part.number == 1) {
                    count = ReadInteger(part.type);
                } else if (part.number == 2) {
                    unit = ReadInteger(part.type);
                } else if (part.number == 3) {
                    dateKind = ReadInteger(part.type);
                } else {
                    SkipField(part);
                }
            }
        });
        ticks = int64_t(count >> 1) ^ -int64_t(count & 1);  // zigzag encoding
    }
    if (unit == Wire::LimitUnit && (ticks == 1 || ticks == -1)) return ticks < 0 ? min : max;
    const bool isUnknown = unit >= Wire::TimeUnits.size() || dateKind > uint64_t(DateTimeKind::Local);
    if (isUnknown) Fail("An unknown unit or kind of time");
    const bool isOverflow = __builtin_mul_overflow(ticks, Wire::TimeUnits[unit], &ticks);
    if (isOverflow || ticks < min || ticks > max) {
        Fail("A time out of range");
    }
    return ticks;
}

Guid MessageReader::ReadGuid() {
    std::array<uint64_t, 2> halves{};
    while (const Tag part = NextTag()) {
        if (part.number <= 2) {
            halves[part.number - 1] = ReadInteger(part.type);
        } else {
            SkipField(part);
        }
    }
    return Guid::FromMixedEndian(std::bit_cast<std::array<uint8_t, 16>>(halves));
}

Decimal MessageReader::ReadDecimal() {
    uint64_t low = 0, high = 0, signAndScale = 0;
    while (const Tag part = NextTag()) {
        if (part.number == 1) {
            low = ReadInteger(part.type);
        } else if (part.number == 2) {
            high = ReadInteger(part.type);
        } else if (part.number == 3) {
            signAndScale = ReadInteger(part.type);
        } else {
            SkipField(part);
        }
    }
    constexpr uint64_t maxScale = 28;  // as in Decimal
    if (signAndScale >> 1 > maxScale) Fail("A decimal with too many digits");
    return Decimal(Decimal::Mantissa(uint32_t(high)) << 64 | low, signAndScale & 1, int(signAndScale >> 1));
}

// ---- Numbers ----

uint64_t MessageReader::ReadFixedInteger(int wireType) {
    if (wireType == Wire::Fixed64) return ReadFixed<uint64_t>();
    if (wireType == Wire::Fixed32) return uint64_t(ReadFixed<int32_t>());
    Fail("Something else than a number");
}

// ---- Bytes ----

void MessageReader::SkipField(Tag tag) {
    switch (tag.type) {
        case Wire::Varint: ReadVarint(); return;
        case Wire::Fixed64: ReadFixed<uint64_t>(); return;
        case Wire::Fixed32: ReadFixed<uint32_t>(); return;
        case Wire::Delimited: ReadDelimited(tag.type); return;
        case Wire::StartGroup:
            for (int open = 1; open;) {
                Tag inner = NextTag();
                if (!inner.number) Fail("A group without an end");
                if (inner.type == Wire::StartGroup) {
                    ++open;
                } else if (inner.type == Wire::EndGroup) {
                    --open;
                } else {
                    SkipField(inner);
                }
            }
            return;
        default: Fail("An unknown kind of field");
    }
}

uint64_t MessageReader::ReadLongVarint() {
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
T MessageReader::ReadFixed() {
    if (size_t(_end - _at) < sizeof(T)) Fail("The data ends within a number");
    T value;
    std::memcpy(&value, _at, sizeof value);
    _at += sizeof value;
    return value;
}

inline std::string_view MessageReader::ReadDelimited(int wireType) {
    if (wireType != Wire::Delimited) Fail("A number in place of something longer");
    uint64_t size = ReadVarint();
    if (size > size_t(_end - _at)) Fail("Longer than the data around it");
    auto* bytes = reinterpret_cast<const char*>(_at);
    _at += size;
    return {bytes, size};
}

void MessageReader::Fail(std::string_view what) const {
    throw FormatError(Concat(_place ? _place->ToString() : "Message", ": ", what));
}

}
