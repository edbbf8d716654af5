#include "engine/material.h"

#include "engine/app.h"

namespace Engine {

void Material::Set(const Text& property, Value value) {
    if (const Value* old = _values.Find(property); old && *old == value) return;
    _values.Set(property, std::move(value));
    App::PictureChanged();
}

template <class T>
static T Or(const Material::Value* value, T otherwise) {
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : otherwise;
}

float Material::GetFloat(const Text& property, float otherwise) const {
    const Value* value = _values.Find(property);
    if (value && std::holds_alternative<int>(*value)) return float(std::get<int>(*value));
    return Or(value, otherwise);
}
int Material::GetInt(const Text& property, int otherwise) const { return Or(_values.Find(property), otherwise); }
Color Material::GetColor(const Text& property, Color otherwise) const { return Or(_values.Find(property), otherwise); }
Ref<Texture> Material::GetTexture(const Text& property) const { return Or(_values.Find(property), Ref<Texture>()); }

}
