// Records are plain structs that can be sent, stored, copied and compared. Each has one table, which lists
// its fields and their numbers in messages:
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
// A record also has the fields of its base. If it has subtypes, computed fields, or fields with another name
// in files, its table needs the long form:
//
//   const RecordType Animal::record = RecordType::Of<Animal>("Animal",
//       {RECORD_FIELDS(Animal, Name = 1, Legs = 2)}, {
//           {100, &Cat::record},
//       });
//   const RecordType Cat::record = RecordType::Of<Cat>("Cat", {
//       {101, "colour", &Cat::Fur},
//       {102, "Chance", Computed<&Cat::Chance, &Cat::SetChance>()},
//   });
//
// The code that reads the tables has no templates, so that another record costs hardly any compile time.
// Tables refer to each other and are linked at first use. Nothing may use them before main() begins.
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
    Double,
    Enum,  // `element` is the type of its number
    Text,
    Bytes,
    DateTime,
    TimeSpan,
    Guid,
    Decimal,
    Record,  // a Ref to a record
    // Containers:
    Optional,
    List,
    Set,
    Map,
};

// A reference to a callable, for parameters. It must not be kept after the call it was passed to.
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

// Describes a C++ type that a field may have. Its functions take the addresses of values.
struct ValueType {
    Kind kind;
    // What is inside: the number of an Enum, the value of an Optional, the elements of a List or Set, the
    // values of a Map.
    const ValueType* element = nullptr;
    const ValueType* key = nullptr;  // of a Map
    const RecordType* record = nullptr;  // the declared type of a Record
    const EnumTable& (*names)() = nullptr;  // of an Enum with ENUM_NAMES

    // For a Record: read and replace the Ref at an address. Set checks the type before it calls `put`.
    const Record* (*peek)(const void* ref) = nullptr;
    void (*put)(void* ref, Ref<Record>&& value) = nullptr;

    // For containers. The elements lie behind each other in memory; an Optional has one or none. `add` makes
    // an element, calls `fill` to set it (`key` is null except for a Map) and puts it into the container. It
    // returns false if the key or element was there already.
    struct Row {
        const void* first;
        size_t count;
    };
    Row (*row)(const void*) = nullptr;
    uint16_t stride = 0;  // bytes from one element to the next
    uint16_t valueAt = 0;  // where the value begins in an element of a Map
    bool (*add)(void*, Callee<void(void* key, void* value)> fill) = nullptr;
    void (*clear)(void*) = nullptr;

    // Says how a value is stored, to choose a function by: its kind, or for an Enum the kind of its number.
    // An Optional is InOptional plus the kind inside.
    static constexpr int InOptional = 32;
    static constexpr int FormCount = 64;  // above all forms
    constexpr uint8_t Form() const {
        if (kind == Kind::Optional) return InOptional + int(element->kind);
        return int(kind == Kind::Enum ? element->kind : kind);
    }
    // For a Record. Throws InvalidCast if `value` isn't of the declared type.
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

// Calls f with the std::type_identity of the C++ type that stores this kind of value. For an Enum, pass the
// kind of its `element`. Throws for records and containers.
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
    SkipAbsent = 1,  // a list: absent elements are left out instead of failing
    NonZero = 2,  // written only if it isn't 0
    WriteEmpty = 4,  // bytes: written even if there are none
};

// One field of a record, as its table describes it.
struct Field {
    int number;  // in messages; 0 for a field that only JSON has
    uint8_t flags = Plain;
    uint8_t form;  // the Form() of its type
    std::string_view name;
    const ValueType* type;
    ptrdiff_t offset = -1;  // from the start of the record; −1 for a computed field
    // For a computed field: calls `use` with its value. If `store` is true, the value is then written back.
    void (*callWithValue)(Record&, bool store, Callee<void(void*)> use) = nullptr;

    template <class R, class T>
    Field(int number, const char* name, T R::* member, FieldFlags flags = Plain)
        : Field(Row{name}->*member, {number, flags}) {}

    // RECORD writes a field as Row{"Legs = 2"}->*&Animal::Legs = 2. Only a Row that gets a number becomes a
    // Field.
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

    // A computed field: {5, "Chance", Computed<&PrizeBoxLootDto::Chance, &PrizeBoxLootDto::SetChance>()}
    template <class R, class T>
    struct Functions {
        void (*callWithValue)(Record&, bool store, Callee<void(void*)> use);
    };
    template <class R, class T>
    Field(int number, std::string_view name, Functions<R, T> functions, uint8_t flags = Plain)
        : number(number),
          flags(flags),
          form(valueType<T>.Form()),
          name(name),
          type(&valueType<T>),
          callWithValue(functions.callWithValue) {}

    // Call `use` with the address of the value, to read it or to change it.
    void Read(const Record& record, Callee<void(const void*)> use) const {
        if (offset >= 0) return use(reinterpret_cast<const char*>(&record) + offset);
        callWithValue(const_cast<Record&>(record), /*store=*/false, [&](void* value) { use(value); });
    }
    void Change(Record& record, Callee<void(void*)> use) const {
        if (offset >= 0) return use(reinterpret_cast<char*>(&record) + offset);
        callWithValue(record, /*store=*/true, use);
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

// For a field that is read by a getter and written by a setter.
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

// A subtype of a record. Its own fields are sent inside the parent's message, as a field with this number.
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

    // The table is linked when one of these functions is first called.

    // The nearest base class that is a record, or null.
    const RecordType* Base() const { return Link().base; }
    // Includes inherited fields. Sorted by number.
    const std::vector<const Field*>& Fields() const { return Link().fields; }
    const Field* Find(std::string_view name) const;
    // The type that has this one among its Includes(), or null.
    const RecordType* Parent() const { return Link().parent; }
    int NumberInParent() const { return Link().numberInParent; }
    // The topmost parent, or this type if it has none. Messages are written as this type.
    const RecordType& Root() const { return *Link().root; }

    bool IsAbstract() const { return !_construct; }
    Ref<Record> New() const;  // throws for an abstract type
    bool DerivesFrom(const RecordType& other) const {
        for (auto* type = this; type; type = type->Base()) {
            if (type == &other) return true;
        }
        return false;
    }

    // Finds a type by name. If two types share the name, it needs the namespace, too.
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
    const RecordType* _next;  // in the list of all types
    mutable std::atomic<const Links*> _links = nullptr;
};

// ---- Comparing and copying ----

// Whether both have the same type and the same values. Two null pointers are equal, too.
bool Equal(const Record* a, const Record* b);
template <class T, class U>
bool Equal(const Ref<T>& a, const Ref<U>& b) {
    return Equal(a.Get(), b.Get());
}
bool EqualValues(const ValueType& type, const void* a, const void* b);

// Returns a new record with the same fields, which shares nothing with the original. Members that aren't in
// the table aren't copied.
Ref<Record> DeepCopy(const Record& record);
template <class T>
Ref<T> DeepCopy(const Ref<T>& record) {
    return record ? DeepCopy(static_cast<const Record&>(*record)).template As<std::remove_const_t<T>>()
                  : nullptr;
}

// Copies the fields that have the same name and type in both records. Records inside them are copied, too.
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
                    if (list.empty()) list.reserve(4);  // most lists have a few elements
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
            .valueAt = (sizeof(K) + alignof(V) - 1) / alignof(V) * alignof(V),  // as in std::pair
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
        constexpr bool isSigned = std::is_signed_v<T>;
        switch (sizeof(T)) {
            case 1: return {.kind = isSigned ? Kind::Int8 : Kind::UInt8};
            case 2: return {.kind = isSigned ? Kind::Int16 : Kind::UInt16};
            case 4: return {.kind = isSigned ? Kind::Int32 : Kind::UInt32};
            default: return {.kind = isSigned ? Kind::Int64 : Kind::UInt64};
        }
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
