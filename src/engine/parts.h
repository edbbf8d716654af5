// Describes components and other types to content files: which fields a file can set, and which methods an
// event can call. Each type has a function Describe. Its body belongs in the .cpp file, where all types that
// the fields refer to are complete:
//
//   class Image : public Graphic {
//   public:
//       Property<Ref<Sprite>> sprite{this};
//       static void Describe(PartFields& f);
//   };
//
//   void Image::Describe(PartFields& f) {
//       Graphic::Describe(f);
//       PART_FIELDS(f, Image, sprite, pixelsPerUnit);
//       f.Method("Flash", &Image::Flash);
//   }
//
// A component must also be registered in its folder's Register… function: REGISTER_PARTS(Image, Label). If
// files know a field or a component by another name than the code, pass that name as text:
// f.Field("sprite", &Image::_picture), Parts::Register<Image>("Picture").
//
// A field is a plain member or a Property. Its type is one of these, written in files as follows:
//   numbers, bool, Text, enumerations with ENUM_NAMES ("Left"), dates, records (an object of their fields)
//   Value                   any JSON value
//   Vec2, Vec3, Rect, Edges [1, 2]; or {"x": 1}, which sets the rest to 0; or one number for all
//   Color                   "#rrggbb", "#rrggbbaa" or a name from content/theme.json. An alpha may follow:
//                           "gold 50%"
//   Weak<Node>, Weak<RectTransform>, Weak<Image>, Weak<IAnything>
//                           "path", or "path:Type" if several components of the node fit. template.h explains
//                           paths
//   Ref<Sprite>, Ref<Template> or any other asset
//                           "lobby/common/panel", or "panel" for an asset of the file's own archive
//   a struct that has a function Describe
//                           {"vm": "path:Type", "field": "_score"}, or the values of its first fields in
//                           order: [0, 1]
//   ScreenEvent             "path:Type.Method", {"call": "path:Type.Method", "arg": 3}, or a list of these
//   std::vector of any of these types
#pragma once
#include "base/each.h"
#include "base/record.h"
#include "base/value.h"
#include "engine/asset.h"
#include "engine/node.h"

namespace Engine {

class PartType;
class PartFields;
struct PartMethod;

// ---- Types of fields ----

enum class PartKind : uint8_t { Plain, Any, Floats, Color, Node, Part, Asset, Struct, List, Event };

// Describes a C++ type that fields can have. Its functions take the addresses of values. Members with a
// comment are set only for the kinds that the comment names.
struct PartValueType {
    PartKind kind;
    void (*assign)(void* to, const void* from) = nullptr;
    const ValueType* plain = nullptr;  // Plain
    // Floats and Color: the names of the numbers, in the order in which they lie in memory.
    std::span<const std::string_view> floats{};
    const PartType& (*type)() = nullptr;  // Struct
    const AssetType& (*asset)() = nullptr;  // Asset
    bool (*setAsset)(void* ref, const Ref<Asset>& to) = nullptr;

    // Node and Part: makes the reference `weak` point to `part`. If `part` is null, the first component
    // of the node that fits is used. Returns false if nothing fits.
    bool (*setReference)(void* weak, Engine::Node* node, Component* part) = nullptr;
    // Node and Part: the node that `weak` points to, and for Part also the component.
    std::pair<Engine::Node*, Component*> (*getReference)(const void* weak) = nullptr;

    // List
    const PartValueType* element = nullptr;
    size_t (*count)(const void* list) = nullptr;
    void (*resize)(void* list, size_t count) = nullptr;
    void* (*at)(void* list, size_t i) = nullptr;
    void (*setBool)(void* list, size_t i, bool value) = nullptr;  // replaces `at` for std::vector<bool>
};

template <class T>
constexpr PartValueType DescribePartValue();
template <class T>
inline constexpr PartValueType partValueType = DescribePartValue<T>();

// ---- Tables ----

// A field of a type. If the type is a component, `object` must point to its base class Component.
struct PartField {
    std::string_view name;
    const PartValueType* type;
    ptrdiff_t offset;
    // Both are set only for a Property. `getValue` returns the address of its value. `changeValue` lets `use`
    // change the value, then tells the owner of the Property.
    const void* (*getValue)(const void* property) = nullptr;
    void (*changeValue)(void* property, Callee<void(void*)> use) = nullptr;

    const void* ValueOf(const void* object) const {
        auto* member = static_cast<const char*>(object) + offset;
        return getValue ? getValue(member) : member;
    }
    void ChangeValue(void* object, Callee<void(void*)> use) const {
        auto* member = static_cast<char*>(object) + offset;
        if (changeValue) {
            changeValue(member, use);
        } else {
            use(member);
        }
    }
};

struct PartMethod {
    std::string_view name;
    bool takesValue;
    Function<void(Component&, const Value&)> call;
};

// Lists what files can use of a type.
class PartType {
public:
    const std::string name;  // as files know it; a struct has the name of its C++ type
    const PartField* Field(std::string_view name) const;
    const PartMethod* Method(std::string_view name) const;
    const std::vector<PartField>& Fields() const { return _fields; }

    std::unique_ptr<Component> (*make)() = nullptr;  // null for types that are no components
    uint8_t ticks = 0;  // as Node::TicksOf returns it
    std::vector<Function<void(const void*)>> checks;

    // The table of a struct.
    template <class T>
    static const PartType& Of() {
        static const auto& type = *new PartType(TypeName(typeid(T)), &T::Describe);
        return type;
    }
    PartType(std::string name, void (*describe)(PartFields&));

private:
    friend PartFields;
    std::vector<PartField> _fields;
    std::vector<PartMethod> _methods;
};

// Fills the table of a type. Describe functions get it as their argument.
class PartFields {
public:
    // If a derived class uses the name of an inherited field, its own field replaces the inherited one.
    template <class C, class T>
    PartFields& Field(std::string_view name, T C::* member) {
        return Add({name, &partValueType<T>, OffsetOf(member)});
    }
    template <class C, class T>
    PartFields& Field(std::string_view name, Property<T> C::* member) {
        return Add({name, &partValueType<T>, OffsetOf(member),
            [](const void* p) -> const void* { return &**static_cast<const Property<T>*>(p); },
            [](void* p, Callee<void(void*)> use) {
                auto& property = *static_cast<Property<T>*>(p);
                T value = *property;
                use(&value);
                property = std::move(value);
            }});
    }

    // The method takes no argument, or one: a number, a bool, a text or an enumeration.
    template <class C, class R>
    void Method(std::string_view name, R (C::*method)()) {
        auto call = [method](Component& c, const Value&) { (dynamic_cast<C&>(c).*method)(); };
        Add(PartMethod{.name = name, .takesValue = false, .call = call});
    }
    template <class C, class R, class A>
    void Method(std::string_view name, R (C::*method)(A)) {
        auto call = [method](Component& c, const Value& value) {
            (dynamic_cast<C&>(c).*method)(value.To<std::decay_t<A>>());
        };
        Add(PartMethod{.name = name, .takesValue = true, .call = call});
    }

    // `check` runs when the object's fields have been read. All nodes and components of the file exist
    // by then. If it throws, the file counts as invalid.
    template <class C>
    void Check(void (C::*check)() const) {
        _type.checks.push_back([check](const void* object) {
            if constexpr (std::derived_from<C, Component>) {
                (static_cast<const C*>(static_cast<const Component*>(object))->*check)();
            } else {
                (static_cast<const C*>(object)->*check)();
            }
        });
    }

private:
    friend PartType;
    friend class Parts;
    explicit PartFields(PartType& type) : _type(type) {}
    PartFields& Add(PartField field);
    void Add(PartMethod method);

    // The offset of a member within its object, or for a component from its base class Component.
    template <class C, class T>
    static ptrdiff_t OffsetOf(T C::* member) {
        ptrdiff_t place = std::bit_cast<ptrdiff_t>(member);
        if constexpr (std::derived_from<C, Component>) {
            // No object is at this address. It only serves to find the offset of the base class.
            auto* any = reinterpret_cast<C*>(uintptr_t(1) << 20);
            place += reinterpret_cast<char*>(any) - reinterpret_cast<char*>(static_cast<Component*>(any));
        }
        return place;
    }
    PartType& _type;
};

// PART_FIELDS(f, Image, sprite, color) adds fields that have the same names in files as in the code.
#define PART_FIELDS(fields, C, ...) fields FOR_EACH(PART_FIELD, C, __VA_ARGS__)
#define PART_FIELD(C, member) .Field(#member, &C::member)

// The registry of components that files can name.
class Parts {
public:
    // `names` holds the names in files, separated by commas, in the order of the types.
    template <class... T>
    static void Register(std::string_view names) {
        const Entry parts[] = {Entry{typeid(T), &T::Describe,
            [] { return std::unique_ptr<Component>(new T()); }, Node::TicksOf<T>()}...};
        Register(names, parts);
    }
    static const PartType* TypeNamed(std::string_view name);  // null if the name is unknown
    static const PartType* TypeOf(const Component& component);  // null if its type isn't registered

private:
    struct Entry {
        const std::type_info& type;
        void (*describe)(PartFields&);
        std::unique_ptr<Component> (*make)();
        uint8_t ticks;
    };
    static void Register(std::string_view names, std::span<const Entry> parts);
    static void Register(std::string_view name, const Entry& part);
};

#define REGISTER_PARTS(...) ::Engine::Parts::Register<__VA_ARGS__>(#__VA_ARGS__)

// ---- Data ----

// Reads the fields of an asset from its file in the archive. Returns false if the archive has no such file,
// or if the file holds another type of data.
bool ReadData(Archive& archive, std::string_view asset, const PartType& type, Asset& to);

template <class A>
void Assets::RegisterData(std::string_view name) {
    // The loader is a plain function and can't capture the name.
    static std::string_view registeredName;
    registeredName = name;
    Register<A>(name, [](Archive& archive, std::string_view asset) -> Ref<Asset> {
        static const PartType type(std::string(registeredName), &A::Describe);
        auto made = Make<A>();
        return ReadData(archive, asset, type, *made) ? made : nullptr;
    });
}

// ---- Events ----

// The method calls that a file has attached to an event.
struct ScreenCalls {
    struct Call {
        Weak<Component> target;
        const PartMethod* method;
        Value arg;  // if set, the method gets this value instead of the event's
    };
    std::vector<Call> calls;
    bool hasValue = false;  // whether the event passes a value

    void Run(const Value& value) const;
};

// An event of a component. Code can connect to it as to any Signal, and files can attach method calls.
template <class... Args>
    requires(sizeof...(Args) <= 1)
class ScreenEvent : public ScreenCalls, public Signal<Args...> {
public:
    ScreenEvent() { hasValue = sizeof...(Args) == 1; }
    // Copies the calls that the file has attached, but not the connections.
    ScreenEvent(const ScreenEvent& other) : ScreenCalls(other), Signal<Args...>() {}
    ScreenEvent& operator=(const ScreenEvent& other) {
        calls = other.calls;
        return *this;
    }
    void Raise(const std::type_identity_t<Args>&... args) const {
        Signal<Args...>::Raise(args...);
        Run(Value(args...));
    }
};

// ---- Descriptions of the C++ types ----

namespace Detail {

template <class T>
inline constexpr std::array<std::string_view, 0> floatNames{};
template <>
inline constexpr std::array<std::string_view, 2> floatNames<Vec2>{"x", "y"};
template <>
inline constexpr std::array<std::string_view, 3> floatNames<Vec3>{"x", "y", "z"};
template <>
inline constexpr std::array<std::string_view, 4> floatNames<Rect>{"x", "y", "width", "height"};
template <>
inline constexpr std::array<std::string_view, 4> floatNames<Edges>{"left", "bottom", "right", "top"};
template <>
inline constexpr std::array<std::string_view, 4> floatNames<Color>{"r", "g", "b", "a"};

// The general case: plain values, vectors, colours, structs and events.
template <class T>
struct PartOf {
    static constexpr PartValueType Type() {
        constexpr auto assign = [](void* to, const void* from) {
            *static_cast<T*>(to) = *static_cast<const T*>(from);
        };
        if constexpr (std::is_same_v<T, Value>) {
            return {PartKind::Any, assign};
        } else if constexpr (!floatNames<T>.empty()) {
            return {.kind = std::is_same_v<T, Color> ? PartKind::Color : PartKind::Floats,
                .assign = assign,
                .floats = floatNames<T>};
        } else if constexpr (std::derived_from<T, ScreenCalls>) {
            return {PartKind::Event, assign};
        } else if constexpr (requires(PartFields& f) { T::Describe(f); }) {
            return {.kind = PartKind::Struct, .assign = assign, .type = &PartType::Of<T>};
        } else {
            return {.kind = PartKind::Plain, .assign = assign, .plain = &valueType<T>};
        }
    }
};
template <class T>
struct PartOf<Ref<T>> {
    static constexpr PartValueType Type() {
        constexpr auto assign = [](void* to, const void* from) {
            *static_cast<Ref<T>*>(to) = *static_cast<const Ref<T>*>(from);
        };
        if constexpr (std::derived_from<T, Asset>) {
            return {.kind = PartKind::Asset,
                .assign = assign,
                .asset = []() -> const AssetType& { return Archive::TypeOf(typeid(T)); },
                .setAsset =
                    [](void* ref, const Ref<Asset>& to) {
                        auto& asset = *static_cast<Ref<T>*>(ref);
                        asset = to.template As<T>();
                        return asset != nullptr;
                    }};
        } else {
            return {.kind = PartKind::Plain, .assign = assign, .plain = &valueType<Ref<T>>};
        }
    }
};
template <class T>
struct PartOf<Weak<T>> {
    static constexpr PartValueType Type() {
        PartValueType value{PartKind::Part, [](void* to, const void* from) {
                                *static_cast<Weak<T>*>(to) = *static_cast<const Weak<T>*>(from);
                            }};
        if constexpr (std::is_same_v<T, Node> || std::derived_from<T, Transform>) {
            value.kind = PartKind::Node;
            value.setReference = [](void* weak, Node* node, Component*) {
                T* found;
                if constexpr (std::is_same_v<T, Node>) {
                    found = node;
                } else {
                    found = node ? dynamic_cast<T*>(&node->Place()) : nullptr;
                }
                *static_cast<Weak<T>*>(weak) = found;
                return found != nullptr;
            };
            value.getReference = [](const void* weak) -> std::pair<Node*, Component*> {
                T* object = static_cast<const Weak<T>*>(weak)->Get();
                if constexpr (std::is_same_v<T, Node>) {
                    return {object, nullptr};
                } else {
                    return {object ? &object->node : nullptr, nullptr};
                }
            };
        } else {
            value.setReference = [](void* weak, Node* node, Component* part) {
                T* found = nullptr;
                if (part) {
                    found = dynamic_cast<T*>(part);
                } else if (node) {
                    found = node->Get<T>();
                }
                auto& ref = *static_cast<Weak<T>*>(weak);
                ref = found ? Weak<T>(found, dynamic_cast<Component&>(*found).Life()) : nullptr;
                return found != nullptr;
            };
            value.getReference = [](const void* weak) -> std::pair<Node*, Component*> {
                auto* part = dynamic_cast<Component*>(static_cast<const Weak<T>*>(weak)->Get());
                return {part ? part->node : nullptr, part};
            };
        }
        return value;
    }
};
template <class T>
struct PartOf<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr PartValueType Type() {
        PartValueType value{.kind = PartKind::List,
            .assign = [](void* to,
                          const void* from) { *static_cast<List*>(to) = *static_cast<const List*>(from); },
            .element = &partValueType<T>,
            .count = [](const void* list) { return static_cast<const List*>(list)->size(); },
            .resize = [](void* list, size_t count) { static_cast<List*>(list)->resize(count); }};
        if constexpr (std::is_same_v<T, bool>) {
            value.setBool = [](void* list, size_t i, bool on) { (*static_cast<List*>(list))[i] = on; };
        } else {
            value.at = [](void* list, size_t i) -> void* { return &(*static_cast<List*>(list))[i]; };
        }
        return value;
    }
};

}

template <class T>
constexpr PartValueType DescribePartValue() {
    return Detail::PartOf<T>::Type();
}

}
