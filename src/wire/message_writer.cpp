/*
 * Encodes records and single values as protocol buffers, filling the memory from its end towards
 * its start. A record begins at the level of its root type; each level writes its fields, last one
 * first, and then the subtype's part goes in front of them. The functions hand the current
 * position from call to call, and the public Write functions store the final one in `_at`. Since
 * writing may move the memory, what has to outlast a write is kept as a size counted from `_end`,
 * not as a pointer. `_place` links the records being written, for the depth limit and for error
 * messages.
 */
#include "wire/message_writer.h"

namespace Kindrel {

namespace {

// The memory of this thread's last writer. The next writer uses it again.
thread_local std::vector<uint8_t> spareMemory;
constexpr size_t InitialSize = 4096;
constexpr size_t MaxSpareSize = 1 << 20;  // larger memory isn't kept

// A byte carries 7 bits of the number, so 64 bits need 10 bytes: nine would hold just 63.
constexpr size_t MaxVarintSize = 10;  // bytes

// Writes a number that ends at `end`, and returns where it begins. The memory must be reserved.
[[gnu::always_inline]] inline uint8_t* WriteVarintBefore(uint8_t* end, uint64_t value) {
    if (value < 0x80) [[likely]] {
        end[-1] = uint8_t(value);
        return end - 1;
    }
    // Two bytes hold 14 bits, the low 7 first. 300 becomes AC 02: its low 7 bits with the top bit
    // set as a sign that more follows, then 300 >> 7 = 2.
    if (value < 0x4000) {
        end[-2] = uint8_t(value | 0x80);
        end[-1] = uint8_t(value >> 7);
        return end - 2;
    }
    // Even here the low bits come first, so the length must be known before the first byte is
    // placed. It is the bit count divided by 7, rounded up: 1,000,000 has 20 bits, and (20 + 6) /
    // 7 gives 3 bytes.
    uint8_t* start = end - (std::bit_width(value) + 6) / 7;
    uint8_t* to = start;
    for (; value >= 0x80; value >>= 7) *to++ = uint8_t(value | 0x80);
    *to = uint8_t(value);
    return start;
}

// A record that holds itself would recurse without end. The depth limit turns this into an
// exception before the stack runs out.
[[noreturn, gnu::cold]] void ThrowTooDeep(const Wire::Place& place) {
    throw InvalidOperation(
        "Too many records within each other, or one that holds itself: " + place.ToString());
}

}

// Taking the spare memory leaves an empty vector behind, so a second writer that lives at the same
// time on this thread gets memory of its own. Old bytes needn't be cleared, because just those
// from `_at` on are handed out.
MessageWriter::MessageWriter() : _memory(std::exchange(spareMemory, {})) {
    if (_memory.empty()) _memory.resize(InitialSize);
    _start = _memory.data();
    _end = _start + _memory.size();
    _at = _end;
}

MessageWriter::~MessageWriter() {
    if (_memory.size() <= MaxSpareSize) spareMemory = std::move(_memory);
}

// ---- Bytes ----

auto MessageWriter::Grow(Position at, size_t size) -> Position {
    // Doubling keeps the number of moves small. A large request gets exactly what it needs: with
    // 4,096 bytes of memory, 4,000 of them written and 10,000 requested, the new size is 14,000
    // and not 8,192.
    std::vector<uint8_t> larger(std::max(_memory.size() * 2, WrittenSize(at) + size));
    Position end = larger.data() + larger.size();
    // The message moves to the end of the new memory, which leaves the free room in front of it.
    // This must come before `_memory` is replaced, since `at` and `_end` still point into the old
    // memory.
    at = std::copy_backward(at, _end, end);
    _end = end;
    _start = larger.data();
    // Moving a vector hands over its buffer, so `_start`, `_end` and `at` stay valid.
    _memory = std::move(larger);
    return at;
}

[[gnu::always_inline]] inline auto MessageWriter::WriteHeader(
    Position at, int number, Wire::Type type, std::optional<uint64_t> value) -> Position {
    // One check covers both numbers, since WriteVarintBefore doesn't check for room itself.
    at = Reserve(at, 2 * MaxVarintSize);
    const uint64_t tag = uint64_t(number) << 3 | type;
    // The OR is below 0x80 just when both numbers are. For the tag this means a field number up to
    // 15: field 5 as a varint gives 5 << 3 | 0 = 0x28.
    const bool haveOneByteEach = value && (tag | *value) < 0x80;
    if (!haveOneByteEach) {
        // The value follows the tag in the message, so it is written first.
        if (value) at = WriteVarintBefore(at, *value);
        return WriteVarintBefore(at, tag);
    }
    at[-2] = uint8_t(tag);
    at[-1] = uint8_t(*value);
    return at - 2;
}

template <class T>
auto MessageWriter::WriteFixed(Position at, int number, T value) -> Position {
    // The size is subtracted from what Reserve returns, as the old `at` may point into memory that
    // is gone.
    at = Reserve(at, sizeof value) - sizeof value;
    // This copies the machine's byte order, which is that of the format on a little-endian
    // machine.
    std::memcpy(at, &value, sizeof value);
    return WriteHeader(at, number, sizeof value == 4 ? Wire::Fixed32 : Wire::Fixed64);
}

auto MessageWriter::WriteDelimited(Position at, int number, const void* bytes, size_t size) -> Position {
    at = Reserve(at, size) - size;
    // An empty value may come with a null pointer, which memcpy doesn't allow even for 0 bytes.
    // `bytes` must not point into this writer's own memory, because Reserve may have replaced it.
    if (size) std::memcpy(at, bytes, size);
    return WriteHeader(at, number, Wire::Delimited, size);
}

[[gnu::always_inline]] inline auto MessageWriter::CloseInner(Position at, int number, size_t sizeBefore)
    -> Position {
    return WriteHeader(at, number, Wire::Delimited, WrittenSize(at) - sizeBefore);
}

// ---- Values ----

// Functions that write a single value, one for each form. They are short, since a game has thousands of
// values.
struct MessageWriter::ValueWriters {
    using Function = Position(
        MessageWriter& to, Position at, int number, const ValueType& type, const void* value, uint8_t flags);
    static const std::array<Function*, ValueType::FormCount> functions;  // indexed by ValueType::Form()

    template <class T>
    [[gnu::always_inline]] static Position WriteAs(
        MessageWriter& to, Position at, int number, const ValueType&, const void* value, uint8_t flags) {
        return WriteTyped(to, at, number, *static_cast<const T*>(value), flags);
    }
    // For a std::optional.
    template <class T>
    [[gnu::always_inline]] static Position WriteOptional(
        MessageWriter& to, Position at, int number, const ValueType&, const void* value, uint8_t) {
        auto& held = *static_cast<const std::optional<T>*>(value);
        // The field's flags are dropped here: a 0 that is held must be written even if the field
        // has NonZero, or it would read back as absent.
        return held ? WriteTyped(to, at, number, *held, Plain) : at;
    }
    template <class T>
    [[gnu::always_inline]] static Position WriteTyped(
        MessageWriter& to, Position at, int number, const T& held, uint8_t flags) {
        if constexpr (std::integral<T>) {
            // The cast below extends the sign, so a negative number of any width takes ten bytes:
            // -1 becomes nine times FF and then 01.
            const bool isWritten = held || !(flags & NonZero);
            return isWritten ? to.WriteHeader(at, number, Wire::Varint, uint64_t(held)) : at;
        } else if constexpr (std::floating_point<T>) {
            return to.WriteFixed(at, number, held);
        } else if constexpr (std::same_as<T, Text>) {
            // Null and empty differ: null writes nothing, while an empty text writes a header with
            // length 0.
            return held.Null() ? at : to.WriteDelimited(at, number, held.View().data(), held.Size());
        } else if constexpr (std::same_as<T, Bytes>) {
            // Empty bytes are normally left out. WriteElements passes WriteEmpty, since a list
            // would otherwise lose the element.
            const bool isWritten = !held.empty() || (flags & WriteEmpty);
            return isWritten ? to.WriteDelimited(at, number, held.data(), held.size()) : at;
        } else if constexpr (std::same_as<T, DateTime>) {
            // Written as the time since 1970, without the DateTime's kind.
            auto ticks = [](DateTime date) { return date.Ticks() - DateTime::UnixEpochTicks; };
            // The limits are shifted by the same epoch as the date, so that WriteTicks still
            // recognizes them by comparison.
            return to.WriteTicks(at, number, ticks(held), ticks(DateTime::Min()), ticks(DateTime::Max()));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            return to.WriteTicks(at, number, held.Ticks(), TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks());
        } else if constexpr (std::same_as<T, Guid>) {
            return to.WriteGuid(at, number, held);
        } else {
            return to.WriteDecimal(at, number, held);
        }
    }

    // Writes a value of any form. The first three forms are the most frequent ones in a game. They are
    // written without the table, because the call through it takes longer than the writing.
    [[gnu::always_inline]] static Position WriteAny(int form, MessageWriter& to, Position at, int number,
        const ValueType& type, const void* value, uint8_t flags) {
        if (form == valueType<std::optional<uint16_t>>.Form()) {
            return WriteOptional<uint16_t>(to, at, number, type, value, flags);
        }
        if (form == valueType<int32_t>.Form()) return WriteAs<int32_t>(to, at, number, type, value, flags);
        if (form == valueType<uint8_t>.Form()) return WriteAs<uint8_t>(to, at, number, type, value, flags);
        return functions[form](to, at, number, type, value, flags);
    }

    static Position WriteInnerRecord(
        MessageWriter& to, Position at, int number, const ValueType& type, const void* value, uint8_t) {
        // The record's declared type may itself be a subtype, but a message starts at the root, so
        // the levels are written from there.
        auto* record = type.peek(value);
        return record ? to.WriteRecord(at, number, type.record->Root(), *record) : at;
    }
    // For an optional enum, record or container.
    static Position WriteOptionalObject(
        MessageWriter& to, Position at, int number, const ValueType& type, const void* value, uint8_t) {
        auto row = type.row(value);
        return row.count ? to.Write(at, number, *type.element, row.first) : at;
    }
    // Writes each element as a field of its own with the same number, from the last to the first
    // so that they end up in order. Numbers aren't packed: {1, 2} as field 2 becomes 10 01 10 02.
    static Position WriteElements(
        MessageWriter& to, Position at, int number, const ValueType& type, const void* value, uint8_t flags) {
        auto& element = *type.element;
        auto row = type.row(value);
        if (!row.count) return at;
        int form = element.Form();
        auto* root = element.record ? &element.record->Root() : nullptr;
        // Starts one past the last element, and each round steps back before it reads.
        auto* item = static_cast<const char*>(row.first) + row.count * type.stride;
        while (row.count > 0) {
            --row.count;
            item -= type.stride;
            const size_t before = to.WrittenSize(at);
            if (!root) {
                // WriteEmpty replaces the flags of the field, so elements that are 0 or empty are
                // written and the list keeps its length.
                at = WriteAny(form, to, at, number, element, item, WriteEmpty);
            } else if (auto* record = element.peek(item)) {
                at = to.WriteRecord(at, number, *root, *record);
            }
            // Whatever is present writes at least a tag, so an unchanged size means a null.
            // Leaving it out silently would shift the later elements.
            const bool isAbsent = to.WrittenSize(at) == before;
            if (isAbsent && !(flags & SkipAbsent)) {
                throw InvalidArgument(
                    "A list holds an absent element: " + (to._place ? to._place->ToString() : ""));
            }
        }
        return at;
    }
    static Position WriteEntries(
        MessageWriter& to, Position at, int number, const ValueType& type, const void* value, uint8_t flags) {
        for (size_t i = type.Count(value); i-- > 0;) {
            size_t sizeBefore = to.WrittenSize(at);
            // An entry is an inner message with the key as field 1 and the value as field 2, so
            // the value goes first here. The key gets no flags, and is written even if it is 0. An
            // absent value leaves an entry with just a key.
            at = to.Write(at, 2, *type.element, type.At(value, i), flags);
            at = to.Write(at, 1, *type.key, type.KeyAt(value, i));
            at = to.CloseInner(at, number, sizeBefore);
        }
        return at;
    }
};

constexpr std::array<MessageWriter::ValueWriters::Function*, ValueType::FormCount>
    MessageWriter::ValueWriters::functions = [] {
        std::array<Function*, ValueType::FormCount> table{};
        for (int kind = 0; kind <= int(Kind::Map); ++kind) {
            // Stands for every kind at first; the single values replace it below with
            // WriteOptional.
            table[ValueType::InOptional + kind] = WriteOptionalObject;
        // An enum has the form of its number.
            if (kind > int(Kind::Decimal) || kind == int(Kind::Enum)) continue;
            WithHeldType(Kind(kind), [&]<class T>(std::type_identity<T>) {
                table[kind] = WriteAs<T>;
                table[ValueType::InOptional + kind] = WriteOptional<T>;
            });
        }
        // These kinds come after Decimal, where the loop above sets just their optional form.
        table[int(Kind::Record)] = WriteInnerRecord;
        table[int(Kind::List)] = WriteElements;
        table[int(Kind::Set)] = WriteElements;
        table[int(Kind::Map)] = WriteEntries;
        return table;
    }();

auto MessageWriter::Write(Position at, int number, const ValueType& type, const void* value, uint8_t flags)
    -> Position {
    return ValueWriters::functions[type.Form()](*this, at, number, type, value, flags);
}

// ---- Records ----

// Writes the fields that the type `level` has: the record's own type, or a parent of it. A subtype's part is
// the first field in the message of its parent type, and repeats the inherited fields. If these have the
// lowest numbers, their bytes are copied from the message of `parent`: `inheritedSize` bytes from `at` on.
[[gnu::always_inline]] inline auto MessageWriter::WriteLevel(Position at, const Record& record,
    const RecordType& level, const RecordType* parent, size_t inheritedSize) -> Position {
    Wire::Place place{level, _place};
    if (place.depth > Wire::MaxDepth) ThrowTooDeep(place);
    _place = &place;
    size_t sizeBefore = WrittenSize(at);
    std::span fields = level.Fields();
    // `fields` also lists the inherited ones. If the parent has 3 fields and its last one is also
    // third here, those 3 are copied and the loop stops at index 3. Otherwise the loop writes all
    // of them.
    size_t copiedFields = parent ? parent->Fields().size() : 0;  // the number of fields that are copied
    if (copiedFields && fields[copiedFields - 1] != parent->Fields().back()) copiedFields = 0;
    for (size_t i = fields.size(); i-- > copiedFields;) {
        auto* field = fields[i];
        place.field = field;
        // A field without a number isn't part of the message.
        if (!field->number) [[unlikely]]
            continue;
        // A negative offset marks a field that has no place in the record's memory and must be
        // read through Field::Read.
        if (field->offset >= 0) [[likely]] {
            auto* value = reinterpret_cast<const char*>(&record) + field->offset;
            at = ValueWriters::WriteAny(
                field->form, *this, at, field->number, *field->type, value, field->flags);
        } else {
            at = WriteComputed(at, record, *field);
        }
    }
    if (copiedFields) {
        at = Reserve(at, inheritedSize) - inheritedSize;
        // The parent's bytes were the last ones written before this level, so they begin
        // `sizeBefore` bytes from the end. The address is taken after Reserve, which may move
        // them. The copy ends where they begin at the latest, so the two don't overlap.
        std::memcpy(at, _end - sizeBefore, inheritedSize);
    }
    // `place` ends with this call. Going back before WriteSubtype also gives the subtype's level
    // the same outer place, so the levels of one record don't count as records within each other.
    _place = place.outer;
    return &record.recordType() == &level ? at
                                          : WriteSubtype(at, record, level, WrittenSize(at) - sizeBefore);
}

auto MessageWriter::WriteSubtype(
    Position at, const Record& record, const RecordType& level, size_t inheritedSize) -> Position {
    // Climbs from the record's own type to the child directly below `level`. With A, its child B
    // and B's child C, a C at level A stops at B, and the next level finds C. Null means that
    // `level` is no ancestor.
    auto* type = &record.recordType();
    while (type && type->Parent() != &level) type = type->Parent();
    if (!type) throw InvalidOperation("Unexpected sub-type: " + record.recordType().FullName());
    size_t sizeBefore = WrittenSize(at);
    return CloseInner(
        WriteLevel(at, record, *type, &level, inheritedSize), type->NumberInParent(), sizeBefore);
}

[[gnu::noinline]] auto MessageWriter::WriteComputed(Position at, const Record& record, const Field& field)
    -> Position {
    // The value exists just during the callback, so it is written there. `at` is captured by
    // reference to bring the new position back, and stays as it is if there is no value.
    field.Read(
        record, [&](const void* value) { at = Write(at, field.number, *field.type, value, field.flags); });
    return at;
}

[[gnu::always_inline]] inline auto MessageWriter::WriteRecord(
    Position at, int number, const RecordType& root, const Record& record) -> Position {
    size_t sizeBefore = WrittenSize(at);
    return CloseInner(
        WriteLevel(at, record, root, /*parent=*/nullptr, /*inheritedSize=*/0), number, sizeBefore);
}

void MessageWriter::Write(const Record& record) {
    // The outermost message has no header, as its length is that of the data.
    _at = WriteLevel(_at, record, record.recordType().Root(), /*parent=*/nullptr, /*inheritedSize=*/0);
}

// Writes a time as a count and a unit, in the largest unit that loses nothing. 90 minutes pass as
// milliseconds, 5,400 seconds and 90 minutes; 90 % 60 isn't 0, so the result is 90 with the unit
// for minutes. A time of 0 divides all the way to days, and becomes an empty message.
auto MessageWriter::WriteTicks(Position at, int number, int64_t ticks, int64_t min, int64_t max) -> Position {
    uint64_t unit = Wire::TickUnit;
    // The smallest and largest times get a unit of their own, with -1 or 1 as the count.
    if (ticks == min || ticks == max) {
        unit = Wire::LimitUnit;
        ticks = ticks == min ? -1 : 1;
    } else {
        // Find the largest unit that divides the time.
        auto tryLargerUnit = [&](int64_t factor) {
            if (ticks % factor) return false;
            ticks /= factor;
            --unit;
            return true;
        };
        bool isDivided = tryLargerUnit(TimeSpan::PerMillisecond);
        // Each step needs the one before it. Without this condition, 24 seconds would fail to
        // divide by 60 but then divide by 24, and end up as 1 of a wrong unit.
        if (isDivided) isDivided = tryLargerUnit(1000);  // seconds
        if (isDivided) isDivided = tryLargerUnit(60);  // minutes
        if (isDivided) isDivided = tryLargerUnit(60);  // hours
        if (isDivided) tryLargerUnit(24);  // days
    }
    size_t sizeBefore = WrittenSize(at);
    at = WriteUnlessZero(at, 2, unit);
    // Keeps small negative counts short: 0, -1, 1 and 30 become 0, 1, 2 and 60.
    at = WriteUnlessZero(at, 1, uint64_t(ticks) << 1 ^ uint64_t(ticks >> 63));  // zigzag encoding
    return CloseInner(at, number, sizeBefore);
}

auto MessageWriter::WriteGuid(Position at, int number, const Guid& guid) -> Position {
    // The halves are copied back to memory unchanged, so the 16 bytes appear in mixed-endian
    // order. An empty Guid becomes an empty message.
    auto halves = std::bit_cast<std::array<uint64_t, 2>>(guid.ToMixedEndian());
    size_t sizeBefore = WrittenSize(at);
    if (guid != Guid()) {
        at = WriteFixed(at, 2, halves[1]);
        at = WriteFixed(at, 1, halves[0]);
    }
    return CloseInner(at, number, sizeBefore);
}

auto MessageWriter::WriteDecimal(Position at, int number, const Decimal& decimal) -> Position {
    size_t sizeBefore = WrittenSize(at);
    // The lowest bit is the sign and the rest the scale. 2.5 has the digits 25 and scale 1, so
    // field 1 is 25 and field 3 is 2; for -2.5, field 3 is 3.
    at = WriteUnlessZero(at, 3, decimal.Scale() << 1 | decimal.IsNegative());
    at = WriteUnlessZero(at, 2, uint64_t(decimal.UnscaledValue() >> 64));
    at = WriteUnlessZero(at, 1, uint64_t(decimal.UnscaledValue()));
    return CloseInner(at, number, sizeBefore);
}

}
