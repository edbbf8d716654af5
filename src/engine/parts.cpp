/*
 * Builds the tables through which content files reach fields and methods by name, and keeps those
 * of all registered components. Registering a component runs its describe function, which fills
 * the table through PartFields; lookups by name or by object then return that same table.
 * ScreenCalls uses the methods found in such tables to run what files attached to an event.
 */
#include "engine/parts.h"

namespace Engine {

// ---- Tables ----

PartType::PartType(std::string name, void (*describe)(PartFields&)) : name(std::move(name)) {
    PartFields fields(*this);
    describe(fields);
}

const PartField* PartType::Field(std::string_view name) const {
    auto found = std::ranges::find(_fields, name, &PartField::name);
    return found == _fields.end() ? nullptr : &*found;
}

const PartMethod* PartType::Method(std::string_view name) const {
    auto found = std::ranges::find(_methods, name, &PartMethod::name);
    return found == _methods.end() ? nullptr : &*found;
}

PartFields& PartFields::Add(PartField field) {
    // The replacement goes to the end, not to the old place, which matters where files give values
    // in the order of the fields.
    std::erase_if(_type._fields, [&](auto& f) { return f.name == field.name; });
    _type._fields.push_back(std::move(field));
    return *this;
}

void PartFields::Add(PartMethod method) {
    std::erase_if(_type._methods, [&](auto& m) { return m.name == method.name; });
    _type._methods.push_back(std::move(method));
}

// ---- Components by name ----

namespace {

struct Registry {
    // Owns the tables; byType only points to them. The keys are views, so the registered names
    // must outlive the registry.
    std::unordered_map<std::string_view, std::unique_ptr<PartType>> byName;
    std::unordered_map<std::type_index, const PartType*> byType;
};
Registry& AllComponents() {
    static Registry registry;
    return registry;
}

}

void Parts::Register(std::string_view names, std::span<const Entry> parts) {
    for (auto& part : parts) Register(NextName(names), part);
}

void Parts::Register(std::string_view name, const Entry& part) {
    auto& [byName, byType] = AllComponents();
    // Tests register the same components several times.
    if (auto registered = byType.find(part.type);
        registered != byType.end() && registered->second->name == name) {
        return;
    }
    auto [at, isNew] = byName.emplace(name, nullptr);
    if (!isNew) throw InvalidArgument(Concat("Two types of components are called ", name));
    at->second = std::make_unique<PartType>(std::string(name), part.describe);
    // Added after the type's own fields, so `enabled` comes last and replaces any field of that
    // name.
    PART_FIELDS(PartFields(*at->second), Component, enabled);
    at->second->make = part.make;
    at->second->ticks = part.ticks;
    byType[part.type] = at->second.get();
}

const PartType* Parts::TypeNamed(std::string_view name) {
    auto found = AllComponents().byName.find(name);
    return found == AllComponents().byName.end() ? nullptr : found->second.get();
}

const PartType* Parts::TypeOf(const Component& component) {
    // Looks up the object's exact dynamic type, so an unregistered subclass of a registered
    // component gives null.
    auto found = AllComponents().byType.find(typeid(component));
    return found == AllComponents().byType.end() ? nullptr : found->second;
}

// ---- Events ----

void ScreenCalls::Run(const Value& value) const {
    auto snapshot = calls;  // a copy, because a call may destroy this event
    for (auto& call : snapshot) {
        // Checked just before each call, because an earlier call may have destroyed this target.
        auto* target = call.target.Get();
        if (!target) continue;
        try {
            call.method->call(*target, call.arg.None() ? value : call.arg);
        } catch (...) {
            // A failing call is reported here, and the remaining calls still run.
            MainThread::Report(Concat(target->node->Path(), ": ", call.method->name));
        }
    }
}

}
