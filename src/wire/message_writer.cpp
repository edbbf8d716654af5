#include "wire/message_writer.h"

namespace Kindrel {

namespace {

// Memory of this thread's last writer, for its next one.
thread_local std::vector<uint8_t> spare;
constexpr size_t firstSize = 4096, mostSpare = 1 << 20;

constexpr size_t mostVarint = 10;

// Into memory that is reserved; returns where the number begins.
inline uint8_t* VarintBefore(uint8_t* end, uint64_t value) {
    if (value < 0x80) [[likely]] {
        end[-1] = uint8_t(value);
        return end - 1;
    }
    uint8_t* start = end - (std::bit_width(value) + 6) / 7;
    uint8_t* to = start;
    for (; value >= 0x80; value >>= 7) *to++ = uint8_t(value | 0x80);
    *to = uint8_t(value);
    return start;
}

}

MessageWriter::MessageWriter() : _memory(std::exchange(spare, {})) {
    if (_memory.empty()) _memory.resize(firstSize);
    _start = _memory.data();
    _at = _end = _start + _memory.size();
}

MessageWriter::~MessageWriter() {
    if (_memory.size() <= mostSpare) spare = std::move(_memory);
}

// ---- Bytes ----

void MessageWriter::Grow(size_t size) {
    std::vector<uint8_t> larger(std::max(_memory.size() * 2, Size() + size));
    uint8_t* end = larger.data() + larger.size();
    _at = std::copy_backward(_at, _end, end);
    _end = end;
    _start = larger.data();
    _memory = std::move(larger);
}

// Through a local pointer: after each byte stored through `_at`, the compiler would have to read `_at` anew.
inline void MessageWriter::Header(int number, Wire::Type type, std::optional<uint64_t> value) {
    Reserve(2 * mostVarint);
    _at = VarintBefore(value ? VarintBefore(_at, *value) : _at, uint64_t(number) << 3 | type);
}

template <class T>
void MessageWriter::Fixed(int number, T value) {
    Reserve(sizeof value);
    std::memcpy(_at -= sizeof value, &value, sizeof value);
    Header(number, sizeof value == 4 ? Wire::Fixed32 : Wire::Fixed64);
}

void MessageWriter::Delimited(int number, const void* bytes, size_t size) {
    Reserve(size);
    if (size) std::memcpy(_at -= size, bytes, size);
    Header(number, Wire::Delimited, size);
}

inline void MessageWriter::Close(int number, size_t behind) {
    Header(number, Wire::Delimited, Size() - behind);
}

// ---- Values ----

// One short function a kind: there are thousands of calls in a game.
struct MessageWriter::Kinds {
    using Function = void(MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t flags);
    static const std::array<Function*, ValueType::Forms> functions;  // by form

    template <class T>
    static void Write(MessageWriter& to, int number, const ValueType&, const void* value, uint8_t flags) {
        Put(to, number, *static_cast<const T*>(value), flags);
    }
    template <class T>
    static void Held(MessageWriter& to, int number, const ValueType&, const void* value, uint8_t) {
        if (auto& held = *static_cast<const std::optional<T>*>(value)) Put(to, number, *held, Plain);
    }
    template <class T>
    [[gnu::always_inline]] static void Put(MessageWriter& to, int number, const T& held, uint8_t flags) {
        if constexpr (std::integral<T>) {
            if (held || !(flags & NonZero)) to.Header(number, Wire::Varint, uint64_t(held));
        } else if constexpr (std::floating_point<T>) {
            to.Fixed(number, held);
        } else if constexpr (std::same_as<T, Text>) {
            if (!held.Null()) to.Delimited(number, held.View().data(), held.Size());
        } else if constexpr (std::same_as<T, Bytes>) {
            if (!held.empty() || flags & WriteEmpty) to.Delimited(number, held.data(), held.size());
        } else if constexpr (std::same_as<T, DateTime>) {  // from 1970, whatever its kind
            auto ticks = [](DateTime date) { return date.Ticks() - DateTime::UnixEpochTicks; };
            to.WriteSpan(number, ticks(held), ticks(DateTime::Min()), ticks(DateTime::Max()));
        } else if constexpr (std::same_as<T, TimeSpan>) {
            to.WriteSpan(number, held.Ticks(), TimeSpan::Min().Ticks(), TimeSpan::Max().Ticks());
        } else if constexpr (std::same_as<T, Guid>) {
            to.WriteGuid(number, held);
        } else {
            to.WriteDecimal(number, held);
        }
    }

    // Most values of a game are of these few forms, and a call through the table costs more than writing them.
    [[gnu::always_inline]] static void Any(int form, MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t flags) {
        if (form == valueType<std::optional<uint16_t>>.Form()) Held<uint16_t>(to, number, type, value, flags);
        else if (form == valueType<int32_t>.Form()) Write<int32_t>(to, number, type, value, flags);
        else if (form == valueType<uint8_t>.Form()) Write<uint8_t>(to, number, type, value, flags);
        else functions[form](to, number, type, value, flags);
    }

    static void Record(MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t) {
        if (auto* record = type.peek(value)) to.WriteRecord(number, type.record->Root(), *record);
    }
    static void Other(MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t) {
        if (auto row = type.row(value); row.count) to.Write(number, *type.element, row.first);
    }
    static void List(MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t flags) {
        auto& element = *type.element;
        auto row = type.row(value);
        if (!row.count) return;
        int form = element.Form();
        auto* root = element.record ? &element.record->Root() : nullptr;
        for (auto* at = static_cast<const char*>(row.first) + row.count * type.stride; row.count-- > 0;) {
            at -= type.stride;
            size_t before = to.Size();
            if (!root) Any(form, to, number, element, at, WriteEmpty);
            else if (auto* record = element.peek(at)) to.WriteRecord(number, *root, *record);
            if (to.Size() == before && !(flags & SkipAbsent)) throw InvalidArgument("A list holds an absent element: " + (to._place ? to._place->ToString() : ""));
        }
    }
    static void Map(MessageWriter& to, int number, const ValueType& type, const void* value, uint8_t flags) {
        for (size_t i = type.Count(value); i-- > 0;) {
            size_t behind = to.Size();
            to.Write(2, *type.element, type.At(value, i), flags);
            to.Write(1, *type.key, type.KeyAt(value, i));
            to.Close(number, behind);
        }
    }
};

constexpr std::array<MessageWriter::Kinds::Function*, ValueType::Forms> MessageWriter::Kinds::functions = [] {
    std::array<Function*, ValueType::Forms> all{};
    for (int kind = 0; kind <= int(Kind::Map); ++kind) {
        all[ValueType::InOptional + kind] = Other;
        if (kind > int(Kind::Decimal) || kind == int(Kind::Enum)) continue;
        WithHeldType(Kind(kind), [&]<class T>(std::type_identity<T>) {
            all[kind] = Write<T>;
            all[ValueType::InOptional + kind] = Held<T>;
        });
    }
    all[int(Kind::Record)] = Record;
    all[int(Kind::List)] = all[int(Kind::Set)] = List;
    all[int(Kind::Map)] = Map;
    return all;
}();

void MessageWriter::Write(int number, const ValueType& type, const void* value, uint8_t flags) {
    Kinds::functions[type.Form()](*this, number, type, value, flags);
}

// ---- Records ----

// A subtype stands as the first field in its parent's message; each level repeats the members that it inherits. Where these
// have the lowest numbers, their bytes are copied: `parent` is the level around this one, its members end `inherited` bytes
// before what was written until then.
void MessageWriter::WriteLevel(const Record& record, const RecordType& level, const RecordType* parent, size_t inherited) {
    Wire::Place place{level, _place};
    if (place.depth > Wire::mostDepth) throw InvalidOperation("Too many records within each other, or one that holds itself: " + place.ToString());
    _place = &place;
    size_t behind = Size();
    auto& fields = level.Fields();
    size_t copied = parent ? parent->Fields().size() : 0;
    if (copied && fields[copied - 1] != parent->Fields().back()) copied = 0;
    for (size_t i = fields.size(); i-- > copied;) {
        auto* field = place.field = fields[i];
        if (field->offset >= 0) [[likely]] {
            auto* value = reinterpret_cast<const char*>(&record) + field->offset;
            Kinds::Any(field->form, *this, field->number, *field->type, value, field->flags);
        } else {
            field->Look(record, [this, field](const void* value) { Write(field->number, *field->type, value, field->flags); });
        }
    }
    if (copied) {
        Reserve(inherited);
        std::memcpy(_at - inherited, _end - behind, inherited);
        _at -= inherited;
    }
    _place = place.outer;

    if (auto* type = &record.recordType(); type != &level) {
        while (type && type->Parent() != &level) type = type->Parent();
        if (!type) throw InvalidOperation("Unexpected sub-type: " + record.recordType().FullName());
        size_t inner = Size();
        WriteLevel(record, *type, &level, inner - behind);
        Close(type->NumberInParent(), inner);
    }
}

inline void MessageWriter::WriteRecord(int number, const RecordType& root, const Record& record) {
    size_t behind = Size();
    WriteLevel(record, root, nullptr, 0);
    Close(number, behind);
}

void MessageWriter::WriteSpan(int number, int64_t ticks, int64_t least, int64_t greatest) {
    uint64_t unit = Wire::units.size() - 1;
    if (ticks == least || ticks == greatest) {
        unit = Wire::limitUnit;
        ticks = ticks == least ? -1 : 1;
    } else {
        auto larger = [&](int64_t factor) {
            if (ticks % factor) return false;
            ticks /= factor;
            --unit;
            return true;
        };
        larger(TimeSpan::PerMillisecond) && larger(1000) && larger(60) && larger(60) && larger(24);
    }
    size_t behind = Size();
    NotZero(2, unit);
    NotZero(1, uint64_t(ticks) << 1 ^ uint64_t(ticks >> 63));
    Close(number, behind);
}

void MessageWriter::WriteGuid(int number, const Guid& guid) {
    auto halves = std::bit_cast<std::array<uint64_t, 2>>(guid.Mixed());
    size_t behind = Size();
    if (guid != Guid()) {
        Fixed(2, halves[1]);
        Fixed(1, halves[0]);
    }
    Close(number, behind);
}

void MessageWriter::WriteDecimal(int number, const Decimal& decimal) {
    size_t behind = Size();
    NotZero(3, decimal.Scale() << 1 | decimal.Negative());
    NotZero(2, uint64_t(decimal.Whole() >> 64));
    NotZero(1, uint64_t(decimal.Whole()));
    Close(number, behind);
}

}
