/*
 * Links the record tables at run time and uses them to find, make, compare and copy records. Table
 * constructors chain themselves into one list; the first question about a type's base, fields or
 * parent then builds its Links, which stay unchanged from then on. Comparing and copying go
 * through Fields() and, by the ValueType of a field, into containers and nested records, so
 * EqualValues and Equal call each other, as do Assign, DeepCopy and CopyFields.
 */
#include "base/record.h"

#include <cxxabi.h>

namespace Base {

namespace {

// The list of all types. It is constant-initialised, because the tables of other files add themselves while
// static objects are constructed.
constinit const RecordType* firstType = nullptr;
std::mutex linksLock;  // for MakeLinks

}

RecordType::RecordType(const char* name, const std::type_info& type, std::initializer_list<Field> fields,
    std::initializer_list<Include> includes, Record* (*construct)(Detail::Counted))
    : _name(name),
      _type(type),
      _fields(fields),
      _includes(includes),
      _construct(construct),
      _next(std::exchange(firstType, this)) {}

// Finds the base class in the compiler's type information. A record that derives from another has it as its
// first base.
const RecordType* RecordType::FindBase() const {
    static const auto& tables = *[] {
        auto* tables = new std::unordered_map<std::type_index, const RecordType*>;
        for (auto* type : All()) tables->emplace(type->_type, type);
        return tables;
    }();
    // Climbs one class at a time until one has a table. Cat leads straight to Animal; from Animal
    // the way goes through Record, which has no table, and on to a class without bases, which
    // gives null.
    for (auto* type = &_type;;) {
        if (auto* singleBase = dynamic_cast<const abi::__si_class_type_info*>(type)) {
            type = singleBase->__base_type;
        } else if (auto* severalBases = dynamic_cast<const abi::__vmi_class_type_info*>(type)) {
            type = severalBases->__base_info[0].__base_type;
        } else {
            return nullptr;
        }
        if (auto found = tables.find(*type); found != tables.end()) return found->second;
    }
}

const RecordType::Links& RecordType::MakeLinks() const {
    // For each subtype of the program: its parent and its number there.
    static const auto& parents = *[] {
        auto* parents = new std::unordered_map<const RecordType*, std::pair<const RecordType*, int>>;
        for (auto* type : All()) {
            for (auto& include : type->_includes) {
                parents->emplace(include.type, std::pair(type, include.number));
            }
        }
        return parents;
    }();

    std::lock_guard hold(linksLock);
    // Another thread may have made the links after Link() looked and before the lock was free.
    // Checking again keeps it at one Links per type.
    if (auto* links = _links.load()) return *links;
    auto* links = new Links;  // never deleted: the table needs it until the program ends
    links->base = FindBase();
    // Goes from the type itself to its bases, because emplace keeps the first field of a name. It
    // calls FindBase, not Base(): that could link the base's table and lock linksLock a second
    // time in the same thread, which std::mutex doesn't allow.
    for (auto* type = this; type; type = type->FindBase()) {
        for (auto& field : type->_fields) {
            // A field hides one of the same name in a base.
            if (links->byName.emplace(field.name, &field).second) links->fields.push_back(&field);
        }
    }
    // For the Cat in record.h, the numbers arrive as 101, 102, 1, 2 and become 1, 2, 101, 102.
    // Fields with equal numbers, such as several with 0, stay in the order derived before base.
    std::ranges::stable_sort(links->fields, {}, &Field::number);
    auto parentOf = [](const RecordType* type) {
        auto found = parents.find(type);
        return found == parents.end() ? std::pair<const RecordType*, int>() : found->second;
    };
    std::tie(links->parent, links->numberInParent) = parentOf(this);
    links->root = this;
    while (auto* parent = parentOf(links->root).first) links->root = parent;
    // Published last: the release pairs with the acquire in Link(), so a thread that sees the
    // pointer sees the filled Links without taking the lock.
    _links.store(links, std::memory_order_release);
    return *links;
}

const Field* RecordType::Find(std::string_view name) const {
    auto& byName = Link().byName;
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

Ref<Record> RecordType::New() const {
    if (!_construct) throw InvalidOperation(std::string(_name) + " is abstract: none can be made");
    Record* record = _construct({[](void* record) { static_cast<Record*>(record)->~Record(); }});
    if (record != dynamic_cast<void*>(record)) {
        throw InvalidOperation(
            std::string(_name) + ": Record must be its first base, or its fields are not found");
    }
    return Ref<Record>(Holder(record, record));
}

std::string RecordType::FullName() const {
    return TypeName(_type);
}

const RecordType* RecordType::Named(std::string_view name) {
    static const auto& byName = *[] {
        auto* names = new std::unordered_map<std::string, const RecordType*>;
        for (auto* type : All()) {
            names->emplace(type->FullName(), type);
            // For a type without a namespace both names are the same, and emplace finds this very
            // type, which is no clash. After a real clash the entry stays null, also for a third
            // type.
            auto [entry, isNew] = names->emplace(type->_name, type);
            if (!isNew && entry->second != type) entry->second = nullptr;  // the name needs its namespace
        }
        return names;
    }();
    auto found = byName.find(std::string(name));
    return found == byName.end() ? nullptr : found->second;
}

std::vector<const RecordType*> RecordType::All() {
    std::vector<const RecordType*> all;
    for (auto* type = firstType; type; type = type->_next) all.push_back(type);
    return all;
}

void ValueType::Set(void* ref, Ref<Record> value) const {
    // Null fits every declared type. The check comes first because `put` uses static_cast, which
    // checks nothing.
    if (value && !value->recordType().DerivesFrom(*record)) {
        throw InvalidCast(Concat(value->recordType().Name(), " is no ", record->Name()));
    }
    put(ref, std::move(value));
}

Field::Field(const Row& row, Number as)
    : number(as.number),
      flags(as.flags),
      form(row.type->Form()),
      name(row.text),
      type(row.type),
      offset(row.offset) {
    // "Legs = 2" becomes "Legs"; text with neither character stays whole.
    name = name.substr(0, name.find_first_of(" ="));
}

// ---- Comparing ----

bool EqualValues(const ValueType& type, const void* a, const void* b) {
    switch (type.kind) {
        case Kind::Enum: return EqualValues(*type.element, a, b);
        case Kind::Record: return Equal(type.peek(a), type.peek(b));
        case Kind::Optional:
        case Kind::List: {
            size_t count = type.Count(a);
            if (count != type.Count(b)) return false;
            for (size_t i = 0; i < count; ++i) {
                if (!EqualValues(*type.element, type.At(a, i), type.At(b, i))) return false;
            }
            return true;
        }
        case Kind::Set:
        case Kind::Map: {  // the order doesn't matter
            size_t count = type.Count(a);
            if (count != type.Count(b)) return false;
            for (size_t i = 0; i < count; ++i) {
                bool found = false;
                for (size_t n = 0; n < count && !found; ++n) {
                    size_t j = (i + n) % count;  // most elements are at the same position in both
                    const bool isSameKey =
                        !type.key || EqualValues(*type.key, type.KeyAt(a, i), type.KeyAt(b, j));
                    found = isSameKey && EqualValues(*type.element, type.At(a, i), type.At(b, j));
                }
                if (!found) return false;
            }
            return true;
        }
        default:
            return WithHeldType(type.kind, [&]<class T>(std::type_identity<T>) {
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            });
    }
}

bool Equal(const Record* a, const Record* b) {
    if (a == b) return true;
    if (!a || !b || &a->recordType() != &b->recordType()) return false;
    for (auto* field : a->recordType().Fields()) {
        bool same = false;
        // The reads are nested because a computed value lives only until its callback returns.
        field->Read(*a, [&](const void* left) {
            field->Read(*b, [&](const void* right) { same = EqualValues(*field->type, left, right); });
        });
        if (!same) return false;
    }
    return true;
}

// ---- Copying ----

namespace {

void Assign(const ValueType& type, void* to, const void* from) {
    switch (type.kind) {
        case Kind::Enum: return Assign(*type.element, to, from);
        case Kind::Record: {
            auto* record = type.peek(from);
            // DeepCopy makes the record's actual type, so a Cat held as an Animal stays a Cat. A
            // record held in two places becomes two copies.
            return type.put(to, record ? DeepCopy(*record) : nullptr);
        }
        case Kind::Optional:
        case Kind::List:
        case Kind::Set:
        case Kind::Map:
            // Emptied first: the defaults of a new record would otherwise remain, and `add`
            // refuses a key that a map already has.
            type.clear(to);
            for (size_t i = 0, count = type.Count(from); i < count; ++i) {
                type.add(to, [&](void* key, void* value) {
                    if (key) Assign(*type.key, key, type.KeyAt(from, i));
                    Assign(*type.element, value, type.At(from, i));
                });
            }
            return;
        default:
            WithHeldType(type.kind,
                [&]<class T>(std::type_identity<T>) { *static_cast<T*>(to) = *static_cast<const T*>(from); });
    }
}

}

Ref<Record> DeepCopy(const Record& record) {
    auto copy = record.recordType().New();
    CopyFields(record, *copy);
    return copy;
}

void CopyFields(const Record& from, Record& to) {
    bool isSameType = &from.recordType() == &to.recordType();
    for (auto* field : to.recordType().Fields()) {
        auto* source = isSameType ? field : from.recordType().Find(field->name);
        // Each C++ type has one valueType object, so comparing addresses compares types. A field
        // without a match keeps its value in `to`.
        if (!source || source->type != field->type) continue;
        // Change is the outer call, so that a computed field passes the value to its setter only
        // after Assign has filled it.
        field->Change(to, [&](void* target) {
            source->Read(from, [&](const void* value) { Assign(*field->type, target, value); });
        });
    }
}

}
