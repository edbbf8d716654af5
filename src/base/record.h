// Records: plain structs that travel, are stored, copied and compared. Each is described once, in a table of its fields
// with their numbers on the wire:
//
//   struct GameModuleConfig : Record {
//       int Id = 0;
//       std::vector<Text> Modules;
//
//       static const RecordType record;
//       const RecordType& recordType() const override { return record; }
//   };
//
//   RECORD(GameModuleConfig, Id = 1, Modules = 3 | SkipAbsent);
//
// A record has its base's fields, too. One with subtypes, or with fields that have code behind them or another name in
// files, says the same at length:
//
//   const RecordType Animal::record = RecordType::Of<Animal>("Animal", {RECORD_FIELDS(Animal, Name = 1, Legs = 2)}, {
//       {100, &Cat::record},
//   });
//   const RecordType Cat::record = RecordType::Of<Cat>("Cat", {
//       {101, "colour", &Cat::Fur},
//       {102, "Chance", Computed<&Cat::Chance, &Cat::SetChance>()},
//   });
//
// What walks the tables is no template, so that a record costs no compile time. Tables point at each other; they are
// linked at first use, never while statics are being built.
#pragma once
#include "base/date_time.h"
#include "base/decimal.h"
#include "base/each.h"
#include "base/enum_names.h"
#include "base/guid.h"
#include "base/object.h"
#include "base/ordered_map.h"

namespace Base {

class RecordType;

struct Record : Object {
    virtual const RecordType& recordType() const = 0;
};

// ---- Types of fields ----

enum class Kind : uint8_t {
    Bool,
    Int8,
    UInt8,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,  // held as they are named
    Enum,  // `element` says as what
    Text,
    Bytes,
    DateTime,
    TimeSpan,
    Guid,
    Decimal,
    Record,  // Ref to one
    Optional,
    List,
    Set,
    Map,  // containers
};

// A call that lasts no longer than the one it is passed to.
template <class Signature>
class Callee;
template <class R, class... Args>
class Callee<R(Args...)> {
public:
    template <class F>
    Callee(F&& f)
        : _object((void*)&f), _call([](void* o, Args... args) -> R {
              return (*static_cast<std::remove_reference_t<F>*>(o))(args...);
          }) {}
    R operator()(Args... args) const { return _call(_object, args...); }

private:
    void* _object;
    R (*_call)(void*, Args...);
};

// One for each C++ type that a field may have. Values are handed about by address.
struct ValueType {
    Kind kind;
    // of Enum (its number), Optional, List, Set; the value of a Map
    const ValueType* element = nullptr;
    const ValueType* key = nullptr;  // of a Map
    const RecordType* record = nullptr;  // declared type of a Record
    const EnumTable& (*names)() = nullptr;  // of an Enum that has them

    const Record* (*peek)(const void* ref) = nullptr;  // Record
    // what Set does once it has looked at the type
    void (*put)(void* ref, Ref<Record>&& value) = nullptr;

    // Containers keep their elements in a row. `add` makes one, has it filled in (key: Map only) and keeps it; false when
    // the key or element was there already. An Optional has none or one.
    struct Row {
        const void* first;
        size_t count;
    };
    Row (*row)(const void*) = nullptr;
    uint16_t stride = 0, valueAt = 0;  // of an element; of the value in a Map's
    bool (*add)(void*, Callee<void(void* key, void* value)> fill) = nullptr;
    void (*clear)(void*) = nullptr;

    // How a value is held, to choose a function by: its kind, or that of an enumeration's number; for an optional value
    // InOptional and the kind inside.
    static constexpr int InOptional = 32, Forms = 64;
    constexpr uint8_t Form() const {
        if (kind == Kind::Optional) return InOptional + int(element->kind);
        return int(kind == Kind::Enum ? element->kind : kind);
    }
    // throws InvalidCast for another type than a Record's declared one
    void Set(void* ref, Ref<Record> value) const;
    size_t Count(const void* container) const { return row(container).count; }
    const void* At(const void* container, size_t i) const {
        return static_cast<const char*>(KeyAt(container, i)) + valueAt;
    }
    const void* KeyAt(const void* container, size_t i) const {
        return static_cast<const char*>(row(container).first) + i * stride;
    }
};

template <class T>
constexpr ValueType DescribeValue();

template <class T>
inline constexpr ValueType valueType = DescribeValue<T>();

// Calls f with the std::type_identity of what holds a value of this kind. For all but records and containers; an
// enumeration is held as its element's kind.
template <class F>
constexpr decltype(auto) WithHeldType(Kind kind, F&& f) {
    switch (kind) {
        case Kind::Bool: return f(std::type_identity<bool>());
        case Kind::Int8: return f(std::type_identity<int8_t>());
        case Kind::UInt8: return f(std::type_identity<uint8_t>());
        case Kind::Int16: return f(std::type_identity<int16_t>());
        case Kind::UInt16: return f(std::type_identity<uint16_t>());
        case Kind::Int32: return f(std::type_identity<int32_t>());
        case Kind::UInt32: return f(std::type_identity<uint32_t>());
        case Kind::Int64: return f(std::type_identity<int64_t>());
        case Kind::UInt64: return f(std::type_identity<uint64_t>());
        case Kind::Float: return f(std::type_identity<float>());
        case Kind::Double: return f(std::type_identity<double>());
        case Kind::Text: return f(std::type_identity<Text>());
        case Kind::Bytes: return f(std::type_identity<Bytes>());
        case Kind::DateTime: return f(std::type_identity<DateTime>());
        case Kind::TimeSpan: return f(std::type_identity<TimeSpan>());
        case Kind::Guid: return f(std::type_identity<Guid>());
        case Kind::Decimal: return f(std::type_identity<Decimal>());
        default: throw InvalidArgument("Records and containers are held in many types");
    }
}

// ---- Tables ----

enum FieldFlags : uint8_t {
    Plain = 0,
    SkipAbsent = 1,  // an array: absent elements are left out instead of failing
    NonZero = 2,  // written only when it is not 0
    WriteEmpty = 4,  // bytes that are written also when there are none
};

struct Field {
    int number;  // on the wire; 0 for what stands in JSON alone
    uint8_t flags = Plain;
    uint8_t form;  // its type's
    std::string_view name;
    const ValueType* type;
    ptrdiff_t offset = -1;  // in the record; −1 for a value that functions give and take:
    void (*with)(Record&, bool store, Callee<void(void*)> use) = nullptr;

    template <class R, class T>
    Field(int number, const char* name, T R::* member, FieldFlags flags = Plain)
        : Field(Row{name}->*member, {number, flags}) {}

    // RECORD's rows: Row{"Legs = 2"}->*&Animal::Legs = 2. Without its number none is a field.
    struct Number {
        int number;
        uint8_t flags = Plain;
        Number(int number, FieldFlags flags = Plain) : number(number), flags(flags) {}
    };
    struct Row {
        const char* text;
        const ValueType* type = nullptr;
        ptrdiff_t offset = 0;

        template <class R, class T>
        Row operator->*(T R::* member) const {
            static_assert(std::derived_from<R, Record>,
                "a member of a class beside the record would be looked for at a wrong place");
            return {text, &valueType<T>, std::bit_cast<ptrdiff_t>(member)};
        }
        Field operator=(Number as) const { return {*this, as}; }
    };
    Field(const Row& row, Number as);

    // One with code behind it: {5, "Chance", Computed<&PrizeBoxLootDto::Chance, &PrizeBoxLootDto::SetChance>()}
    template <class R, class T>
    struct Functions {
        void (*with)(Record&, bool, Callee<void(void*)>);
    };
    template <class R, class T>
    Field(int number, std::string_view name, Functions<R, T> functions, uint8_t flags = Plain)
        : number(number),
          flags(flags),
          form(valueType<T>.Form()),
          name(name),
          type(&valueType<T>),
          with(functions.with) {}

    // Hands over the value's address, to look at or to change.
    void Look(const Record& record, Callee<void(const void*)> use) const {
        if (offset >= 0) return use(reinterpret_cast<const char*>(&record) + offset);
        with(const_cast<Record&>(record), false, [&](void* value) { use(value); });
    }
    void Change(Record& record, Callee<void(void*)> use) const {
        if (offset >= 0) return use(reinterpret_cast<char*>(&record) + offset);
        with(record, true, use);
    }
};

inline Field::Number operator|(int number, FieldFlags flags) {
    return {number, flags};
}

#define RECORD(C, ...)                   \
    const ::Base::RecordType C::record = \
        ::Base::RecordType::Of<C>(#C, {__VA_OPT__(RECORD_FIELDS(C, __VA_ARGS__))})
#define RECORD_FIELDS(C, ...) FOR_EACH(RECORD_FIELD, C, __VA_ARGS__)
#define RECORD_FIELD(C, row) ::Base::Field::Row{#row}->*&C::row,

template <auto Get, auto Set>
auto Computed() {
    return []<class R, class T>(T (R::*)() const) {
        return Field::Functions<R, std::decay_t<T>>{[](Record& record, bool store, Callee<void(void*)> use) {
            auto& r = static_cast<R&>(record);
            std::decay_t<T> value = (r.*Get)();
            use(&value);
            if (store) (r.*Set)(std::move(value));
        }};
    }(Get);
}

// A subtype travels inside its parent's message, under a number of its own.
struct Include {
    int number;
    const RecordType* type;
};

class RecordType {
public:
    template <class R>
    static RecordType Of(
        const char* name, std::initializer_list<Field> fields, std::initializer_list<Include> includes = {}) {
        Record* (*construct)(Detail::Counted) = nullptr;
        if constexpr (!std::is_abstract_v<R>) {
            construct = [](Detail::Counted how) -> Record* { return ::new (how) R(); };
        }
        return RecordType(name, typeid(R), fields, includes, construct);
    }
    RecordType(const RecordType&) = delete;

    const char* Name() const { return _name; }
    std::string FullName() const;  // with its namespace
    std::span<const Field> OwnFields() const { return _fields; }
    std::span<const Include> Includes() const { return _includes; }

    // From here on: linked at first use.
    // of the nearest record that this one derives from
    const RecordType* Base() const { return Link().base; }
    // inherited ones included, ascending by number
    const std::vector<const Field*>& Fields() const { return Link().fields; }
    const Field* Find(std::string_view name) const;
    // the type that includes this one, or null
    const RecordType* Parent() const { return Link().parent; }
    int NumberInParent() const { return Link().numberInParent; }  // under which it does
    // the topmost of that chain: what it is written as
    const RecordType& Root() const { return *Link().root; }

    bool Abstract() const { return !_construct; }
    Ref<Record> New() const;  // throws for an abstract type
    bool DerivesFrom(const RecordType& other) const {
        for (auto* type = this; type; type = type->Base()) {
            if (type == &other) return true;
        }
        return false;
    }

    // By name, with its namespace where it is needed to tell two apart.
    static const RecordType* Named(std::string_view name);
    static std::vector<const RecordType*> All();

private:
    RecordType(const char* name, const std::type_info& type, std::initializer_list<Field> fields,
        std::initializer_list<Include> includes, Record* (*construct)(Detail::Counted));
    const RecordType* FindBase() const;
    struct Links {
        std::vector<const Field*> fields;
        std::unordered_map<std::string_view, const Field*> byName;
        const RecordType* base = nullptr;
        const RecordType* parent = nullptr;
        int numberInParent = 0;
        const RecordType* root = nullptr;
    };
    const Links& Link() const {
        auto* links = _links.load(std::memory_order_acquire);
        return links ? *links : MakeLinks();
    }
    const Links& MakeLinks() const;

    const char* _name;
    const std::type_info& _type;
    std::vector<Field> _fields;
    std::vector<Include> _includes;
    Record* (*_construct)(Detail::Counted how);  // null for an abstract type
    const RecordType* _next;  // list of all types
    mutable std::atomic<const Links*> _links = nullptr;
};

// ---- What walks them ----

// Same type and same values throughout. Both absent is equal, too.
bool Equal(const Record* a, const Record* b);
template <class T, class U>
bool Equal(const Ref<T>& a, const Ref<U>& b) {
    return Equal(a.Get(), b.Get());
}
bool EqualValues(const ValueType& type, const void* a, const void* b);

// A new record with the same fields, which shares nothing with the original. Members beside the table are as in a new one.
Ref<Record> DeepCopy(const Record& record);
template <class T>
Ref<T> DeepCopy(const Ref<T>& record) {
    return record ? DeepCopy(static_cast<const Record&>(*record)).template As<std::remove_const_t<T>>()
                  : nullptr;
}

// Copies the fields that both types have by name and type, the records in them, too.
void CopyFields(const Record& from, Record& to);

// ---- Descriptions of the C++ types ----

namespace Detail {

template <class T>
struct Container : std::false_type {};
template <class T>
struct Container<std::optional<T>> : std::true_type {
    static constexpr ValueType Type() {
        return {.kind = Kind::Optional,
            .element = &valueType<T>,
            .row =
                [](const void* c) {
                    auto& optional = *static_cast<const std::optional<T>*>(c);
                    return ValueType::Row{optional ? &*optional : nullptr, optional.has_value()};
                },
            .stride = sizeof(T),
            .add =
                [](void* c, Callee<void(void*, void*)> fill) {
                    fill(nullptr, &static_cast<std::optional<T>*>(c)->emplace());
                    return true;
                },
            .clear = [](void* c) { static_cast<std::optional<T>*>(c)->reset(); }};
    }
};
template <class T>
struct Container<std::vector<T>> : std::true_type {
    static constexpr ValueType Type() {
        return {.kind = Kind::List,
            .element = &valueType<T>,
            .row =
                [](const void* c) {
                    auto& list = *static_cast<const std::vector<T>*>(c);
                    return ValueType::Row{list.data(), list.size()};
                },
            .stride = sizeof(T),
            .add =
                [](void* c, Callee<void(void*, void*)> fill) {
                    auto& list = *static_cast<std::vector<T>*>(c);
                    if (list.empty()) list.reserve(4);  // most have more than one element and few have many
                    fill(nullptr, &list.emplace_back());
                    return true;
                },
            .clear = [](void* c) { static_cast<std::vector<T>*>(c)->clear(); }};
    }
};
template <class T>
struct Container<OrderedSet<T>> : std::true_type {
    static constexpr ValueType Type() {
        return {.kind = Kind::Set,
            .element = &valueType<T>,
            .row =
                [](const void* c) {
                    auto& set = *static_cast<const OrderedSet<T>*>(c);
                    return ValueType::Row{std::to_address(set.begin()), set.Count()};
                },
            .stride = sizeof(T),
            .add =
                [](void* c, Callee<void(void*, void*)> fill) {
                    T element{};
                    fill(nullptr, &element);
                    return static_cast<OrderedSet<T>*>(c)->Add(std::move(element));
                },
            .clear = [](void* c) { static_cast<OrderedSet<T>*>(c)->Clear(); }};
    }
};
template <class K, class V>
struct Container<OrderedMap<K, V>> : std::true_type {
    using Map = OrderedMap<K, V>;
    static constexpr ValueType Type() {
        return {.kind = Kind::Map,
            .element = &valueType<V>,
            .key = &valueType<K>,
            .row =
                [](const void* c) {
                    auto& map = *static_cast<const Map*>(c);
                    return ValueType::Row{std::to_address(map.begin()), map.Count()};
                },
            .stride = sizeof(typename Map::value_type),
            .valueAt = (sizeof(K) + alignof(V) - 1) / alignof(V) * alignof(V),  // as a pair lays them out
            .add =
                [](void* c, Callee<void(void*, void*)> fill) {
                    K key{};
                    V value{};
                    fill(&key, &value);
                    return static_cast<Map*>(c)->TryAdd(key, std::move(value));
                },
            .clear = [](void* c) { static_cast<Map*>(c)->Clear(); }};
    }
};
template <class T>
struct Container<Ref<T>> : std::true_type {
    static constexpr ValueType Type() {
        return {.kind = Kind::Record,
            .record = &T::record,
            .peek = [](const void* r) -> const Record* { return static_cast<const Ref<T>*>(r)->Get(); },
            .put =
                [](void* r, Ref<Record>&& value) {
                    auto* record = static_cast<T*>(value.Get());
                    *static_cast<Ref<T>*>(r) = Ref<T>(std::move(value).Held(), record);
                }};
    }
};

}

template <class T>
constexpr ValueType DescribeValue() {
    if constexpr (std::is_same_v<T, bool>) {
        return {.kind = Kind::Bool};
    } else if constexpr (std::is_same_v<T, float>) {
        return {.kind = Kind::Float};
    } else if constexpr (std::is_same_v<T, double>) {
        return {.kind = Kind::Double};
    } else if constexpr (std::is_integral_v<T>) {
        constexpr bool sign = std::is_signed_v<T>;
        return {.kind = sizeof(T) == 1 ? (sign ? Kind::Int8 : Kind::UInt8)
                : sizeof(T) == 2       ? (sign ? Kind::Int16 : Kind::UInt16)
                : sizeof(T) == 4       ? (sign ? Kind::Int32 : Kind::UInt32)
                                       : (sign ? Kind::Int64 : Kind::UInt64)};
    } else if constexpr (std::is_enum_v<T>) {
        ValueType type{.kind = Kind::Enum, .element = &valueType<std::underlying_type_t<T>>};
        if constexpr (NamedEnum<T>) type.names = []() -> const EnumTable& { return EnumNamesOf(T{}); };
        return type;
    } else if constexpr (std::is_same_v<T, Text>) {
        return {.kind = Kind::Text};
    } else if constexpr (std::is_same_v<T, Bytes>) {
        return {.kind = Kind::Bytes};
    } else if constexpr (std::is_same_v<T, DateTime>) {
        return {.kind = Kind::DateTime};
    } else if constexpr (std::is_same_v<T, TimeSpan>) {
        return {.kind = Kind::TimeSpan};
    } else if constexpr (std::is_same_v<T, Guid>) {
        return {.kind = Kind::Guid};
    } else if constexpr (std::is_same_v<T, Decimal>) {
        return {.kind = Kind::Decimal};
    } else {
        static_assert(Detail::Container<T>::value, "no field can have this type");
        return Detail::Container<T>::Type();
    }
}

}
