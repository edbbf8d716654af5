#include "wire/message_writer.h"

namespace Kindrel {

namespace {

// The memory of this thread's last writer. The next writer uses it again.
thread_local std::vector<uint8_t> spare;
constexpr size_t firstSize = 4096;
constexpr size_t mostSpare = 1 << 20;  // larger memory isn't kept

constexpr size_t mostVarint = 10;  // bytes

// Writes a number that ends at `end`, and returns where it begins. The memory must be reserved.
[[gnu::always_inline]] inline uint8_t* VarintBefore(uint8_t* end, uint64_t value) {
    if (value < 0x80) [[likely]] {
        end[-1] = uint8_t(value);
        return end - 1;
    }
    if (value < 0x4000) {
        end[-2] = uint8_t(value | 0x80);
        end[-1] = uint8_t(value >> 7);
        return end - 2;
    }
    uint8_t* start = end - (std::bit_width(value) + 6) / 7;
    uint8_t* to = start;
    for (; value >= 0x80; value >>= 7) *to++ = uint8_t(value | 0x80);
    *to = uint8_t(value);
    return start;
}

[[noreturn, gnu::cold]] void TooDeep(const Wire::Place& place) {
    throw InvalidOperation(
        "Too many records within each other, or one that holds itself: " + place.ToString());
}

}

MessageWriter::MessageWriter() : _memory(std::exchange(spare, {})) {
    if (_memory.empty()) _memory.resize(firstSize);
    _start = _memory.data();
    _end = _start + _memory.size();
    _at = _end;
}

MessageWriter::~MessageWriter() {
    if (_memory.size() <= mostSpare) spare = std::move(_memory);
}

// ---- Bytes ----

auto MessageWriter::Grow(At at, size_t size) -> At {
    std::vector<uint8_t> larger(std::max(_memory.size() * 2, Size(at) + size));
    At end = larger.data() + larger.size();
    at = std::copy_backward(at, _end, end);
    _end = end;
    _start = larger.data();
    _memory = std::move(larger);
    return at;
}

[[gnu::always_inline]] inline auto MessageWriter::Header(
    At at, int number, Wire::Type type, std::optional<uint64_t> value) -> At {
    at = Reserve(at, 2 * mostVarint);
    const uint64_t tag = uint64_t(number) << 3 | type;
    const bool haveOneByteEach = value && (tag | *value) < 0x80;
    if (!haveOneByteEach) {
        if (value) at = VarintBefore(at, *value);
        return VarintBefore(at, tag);
    }
    at[-2] = uint8_t(tag);
    at[-1] = uint8_t(*value);
    return at - 2;
}

template <class T>
auto MessageWriter::Fixed(At at, int number, T value) -> At {
    at = Reserve(at, sizeof value) - sizeof value;
    std::memcpy(at, &value, sizeof value);
    return Header(at, number, sizeof value == 4 ? Wire::Fixed32 : Wire::Fixed64);
}

auto MessageWriter::Delimited(At at, int number, const void* bytes, size_t size) -> At {
    at = Reserve(at, size) - size;
    if (size) std::memcpy(at, bytes, size);
    return Header(at, number, Wire::Delimited, size);
}

[[gnu::always_inline]] inline auto MessageWriter::Close(At at, int number, size_t behind) -> At {
    return Header(at, number, Wire::Delimited, Size(at) - behind);
}

// ---- Values ----

// Functions that write a single value, one for each form. They are short, since a game has thousands of
// values.
struct MessageWriter::Kinds {
    using Function = At(
        MessageWriter& to, At at, int number, const ValueType& type, const void* value, uint8_t flags);
    static const std::array<Function*, ValueType::Forms> functions;  // indexed by ValueType::Form()

    template <class T>
    [[gnu::always_inline]] static At Write(
        MessageWriter& to, At at, int number, const ValueType&, const void* value, uint8_t flags) {
        return Put(to, at, number, *static_cast<const T*>(value), flags);
    }
    // For a std::optional.
    template <class T>
    [[gnu::always_inline]] static At Held(
        MessageWriter& to, At at, int number, const ValueType&, const void* value, uint8_t) {
        auto& held = *static_cast<const std::optional<T>*>(value);
        return held ? Put(to, at, number, *held, Plain) : at;
    }
    template <class T>
    [[gnu::always_inline]] static At Put(MessageWriter& to, At at, int number, const T& held, uint8_t flags) {
        if constexpr (std::integral<T>) {
            const bool isWritten = held || !(flags & NonZero);
            return isWritten ? to.Header(at, number, Wire::Varint, uint64_t(held)) : at;
        } else if constexpr (std::floating_point<T>) {
            return to.Fixed(at, number, held);
        } else if constexpr (std::same_as<T, Text>) {
            return held.Null() ? at : to.Delimited(at, number, held.View().data(), held.Size());
        } else if constexpr (std::same_as<T, Bytes>) {
            const bool isWritten = !held.empty() || (flags & WriteEmpty);
            return isWritten ? to.Delimited(at, number, held.data(), held.size()) : at;
        } else if constexpr (std::same_as<T, DateTime>) {
            // Written as the time since 1970, without the DateTime's kind.
            auto ticks = [](DateTime date) { return date.Ticks() - DateTime::UnixEpochTicks; };
            return to.WriteSpan(at, number, ticks(held), ticks(DateTime::Min()), ticks(DateTime::Max()));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            return to.WriteSpan(at, number, held.Ticks(), TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks());
        } else if constexpr (std::same_as<T, Guid>) {
            return to.WriteGuid(at, number, held);
        } else {
            return to.WriteDecimal(at, number, held);
        }
    }

    // Writes a value of any form. The first three forms are the most frequent ones in a game. They are
    // written without the table, because the call through it takes longer than the writing.
    [[gnu::always_inline]] static At Any(int form, MessageWriter& to, At at, int number,
        const ValueType& type, const void* value, uint8_t flags) {
        if (form == valueType<std::optional<uint16_t>>.Form()) {
            return Held<uint16_t>(to, at, number, type, value, flags);
        }
        if (form == valueType<int32_t>.Form()) return Write<int32_t>(to, at, number, type, value, flags);
        if (form == valueType<uint8_t>.Form()) return Write<uint8_t>(to, at, number, type, value, flags);
        return functions[form](to, at, number, type, value, flags);
    }

    static At Record(
        MessageWriter& to, At at, int number, const ValueType& type, const void* value, uint8_t) {
        auto* record = type.peek(value);
        return record ? to.WriteRecord(at, number, type.record->Root(), *record) : at;
    }
    // For an optional enum, record or container.
    static At Other(MessageWriter& to, At at, int number, const ValueType& type, const void* value, uint8_t) {
        auto row = type.row(value);
        return row.count ? to.Write(at, number, *type.element, row.first) : at;
    }
    static At List(
        MessageWriter& to, At at, int number, const ValueType& type, const void* value, uint8_t flags) {
        auto& element = *type.element;
        auto row = type.row(value);
        if (!row.count) return at;
        int form = element.Form();
        auto* root = element.record ? &element.record->Root() : nullptr;
        auto* item = static_cast<const char*>(row.first) + row.count * type.stride;
        while (row.count > 0) {
            --row.count;
            item -= type.stride;
            const size_t before = to.Size(at);
            if (!root) {
                at = Any(form, to, at, number, element, item, WriteEmpty);
            } else if (auto* record = element.peek(item)) {
                at = to.WriteRecord(at, number, *root, *record);
            }
            const bool isAbsent = to.Size(at) == before;
            if (isAbsent && !(flags & SkipAbsent)) {
                throw InvalidArgument(
                    "A list holds an absent element: " + (to._place ? to._place->ToString() : ""));
            }
        }
        return at;
    }
    static At Map(
        MessageWriter& to, At at, int number, const ValueType& type, const void* value, uint8_t flags) {
        for (size_t i = type.Count(value); i-- > 0;) {
            size_t behind = to.Size(at);
            at = to.Write(at, 2, *type.element, type.At(value, i), flags);
            at = to.Write(at, 1, *type.key, type.KeyAt(value, i));
            at = to.Close(at, number, behind);
        }
        return at;
    }
};

constexpr std::array<MessageWriter::Kinds::Function*, ValueType::Forms> MessageWriter::Kinds::functions = [] {
    std::array<Function*, ValueType::Forms> all{};
    for (int kind = 0; kind <= int(Kind::Map); ++kind) {
        all[ValueType::InOptional + kind] = Other;
        // An enum has the form of its number.
        if (kind > int(Kind::Decimal) || kind == int(Kind::Enum)) continue;
        WithHeldType(Kind(kind), [&]<class T>(std::type_identity<T>) {
            all[kind] = Write<T>;
            all[ValueType::InOptional + kind] = Held<T>;
        });
    }
    all[int(Kind::Record)] = Record;
    all[int(Kind::List)] = List;
    all[int(Kind::Set)] = List;
    all[int(Kind::Map)] = Map;
    return all;
}();

auto MessageWriter::Write(At at, int number, const ValueType& type, const void* value, uint8_t flags) -> At {
    return Kinds::functions[type.Form()](*this, at, number, type, value, flags);
}

// ---- Records ----

// Writes the fields that the type `level` has: the record's own type, or a parent of it. A subtype's part is
// the first field in the message of its parent type, and repeats the inherited fields. If these have the
// lowest numbers, their bytes are copied from the message of `parent`: `inheritedSize` bytes from `at` on.
[[gnu::always_inline]] inline auto MessageWriter::WriteLevel(
    At at, const Record& record, const RecordType& level, const RecordType* parent, size_t inherited) -> At {
    Wire::Place place{level, _place};
    if (place.depth > Wire::mostDepth) TooDeep(place);
    _place = &place;
    size_t behind = Size(at);
    std::span fields = level.Fields();
    size_t copied = parent ? parent->Fields().size() : 0;  // the number of fields that are copied
    if (copied && fields[copied - 1] != parent->Fields().back()) copied = 0;
    for (size_t i = fields.size(); i-- > copied;) {
        auto* field = fields[i];
        place.field = field;
        if (!field->number) [[unlikely]]
            continue;
        if (field->offset >= 0) [[likely]] {
            auto* value = reinterpret_cast<const char*>(&record) + field->offset;
            at = Kinds::Any(field->form, *this, at, field->number, *field->type, value, field->flags);
        } else {
            at = WriteComputed(at, record, *field);
        }
    }
    if (copied) {
        at = Reserve(at, inherited) - inherited;
        std::memcpy(at, _end - behind, inherited);
    }
    _place = place.outer;
    return &record.recordType() == &level ? at : WriteSubtype(at, record, level, Size(at) - behind);
}

auto MessageWriter::WriteSubtype(At at, const Record& record, const RecordType& level, size_t inherited)
    -> At {
    auto* type = &record.recordType();
    while (type && type->Parent() != &level) type = type->Parent();
    if (!type) throw InvalidOperation("Unexpected sub-type: " + record.recordType().FullName());
    size_t behind = Size(at);
    return Close(WriteLevel(at, record, *type, &level, inherited), type->NumberInParent(), behind);
}

[[gnu::noinline]] auto MessageWriter::WriteComputed(At at, const Record& record, const Field& field) -> At {
    field.Look(
        record, [&](const void* value) { at = Write(at, field.number, *field.type, value, field.flags); });
    return at;
}

[[gnu::always_inline]] inline auto MessageWriter::WriteRecord(
    At at, int number, const RecordType& root, const Record& record) -> At {
    size_t behind = Size(at);
    return Close(WriteLevel(at, record, root, /*parent=*/nullptr, /*inheritedSize=*/0), number, behind);
}

void MessageWriter::Write(const Record& record) {
    _at = WriteLevel(_at, record, record.recordType().Root(), /*parent=*/nullptr, /*inheritedSize=*/0);
}

auto MessageWriter::WriteSpan(At at, int number, int64_t ticks, int64_t least, int64_t greatest) -> At {
    uint64_t unit = Wire::TickUnit;
    if (ticks == least || ticks == greatest) {
        unit = Wire::limitUnit;
        ticks = ticks == least ? -1 : 1;
    } else {
        // Find the largest unit that divides the time.
        auto tryLargerUnit = [&](int64_t factor) {
            if (ticks % factor) return false;
            ticks /= factor;
            --unit;
            return true;
        };
        bool isDivided = tryLargerUnit(TimeSpan::PerMillisecond);
        if (isDivided) isDivided = tryLargerUnit(1000);  // seconds
        if (isDivided) isDivided = tryLargerUnit(60);  // minutes
        if (isDivided) isDivided = tryLargerUnit(60);  // hours
        if (isDivided) tryLargerUnit(24);  // days
    }
    size_t behind = Size(at);
    at = NotZero(at, 2, unit);
    at = NotZero(at, 1, uint64_t(ticks) << 1 ^ uint64_t(ticks >> 63));  // zigzag encoding
    return Close(at, number, behind);
}

auto MessageWriter::WriteGuid(At at, int number, const Guid& guid) -> At {
    auto halves = std::bit_cast<std::array<uint64_t, 2>>(guid.Mixed());
    size_t behind = Size(at);
    if (guid != Guid()) {
        at = Fixed(at, 2, halves[1]);
        at = Fixed(at, 1, halves[0]);
    }
    return Close(at, number, behind);
}

auto MessageWriter::WriteDecimal(At at, int number, const Decimal& decimal) -> At {
    size_t behind = Size(at);
    at = NotZero(at, 3, decimal.Scale() << 1 | decimal.Negative());
    at = NotZero(at, 2, uint64_t(decimal.Whole() >> 64));
    at = NotZero(at, 1, uint64_t(decimal.Whole()));
    return Close(at, number, behind);
}

}
