/*
 * Stores a material's named values and reads them from JSON. LoadFrom turns each entry into a
 * number, a colour or a texture and passes it to Set, which asks for a redraw when something
 * changes. The getters fall back to the caller's default if a value is absent or has another type.
 */
#include "engine/material.h"

#include "base/json.h"
#include "engine/app.h"
#include "engine/theme.h"

namespace Engine {

void Material::Set(const Text& property, Value value) {
    // The type counts as well: an int 1 replaces a float 1.
    if (const Value* old = _values.Find(property); old && *old == value) return;
    _values.Set(property, std::move(value));
    App::RequestRedraw();
}

Ref<Asset> Material::LoadFrom(Archive& archive, std::string_view name) {
    auto bytes = archive.Read(Concat(name, ".json"));
    auto json = bytes ? ParseJson(AsChars(*bytes), true) : Base::Value();
    if (json["$type"].ToText() != "Material") return {};
    auto material = Make<Material>(json["shader"].ToText());
    for (auto& [key, value] : json.As<Base::Value::Map>()) {
        // Skips entries such as "$type" and "shader", which aren't properties.
        if (!key.View().starts_with('_')) continue;
        if (!value.Is<Text>()) {
            // Numbers from files become floats, even whole ones, so GetInt returns its default for
            // them.
            material->Set(key, value.To<float>());
        } else if (auto color = ParseColor(value.As<Text>())) {
            // Colours are tried first, so a text that reads as a colour is not looked up as a
            // texture.
            material->Set(key, *color);
        } else if (auto texture = Assets::Load<Texture>(value.As<Text>())) {
            material->Set(key, texture);
        } else {
            throw FormatError(Concat(archive.name, ": ", name, ".json: ", key, ": \"", value.As<Text>(),
                "\" is neither a colour nor a picture"));
        }
    }
    return material;
}

template <class T>
static T ValueOr(const Material::Value* value, T otherwise) {
    const T* typedValue = value ? std::get_if<T>(value) : nullptr;
    return typedValue ? *typedValue : otherwise;
}

float Material::GetFloat(const Text& property, float otherwise) const {
    const Value* value = _values.Find(property);
    if (value && std::holds_alternative<int>(*value)) return float(std::get<int>(*value));
    return ValueOr(value, otherwise);
}
int Material::GetInt(const Text& property, int otherwise) const {
    return ValueOr(_values.Find(property), otherwise);
}
Color Material::GetColor(const Text& property, Color otherwise) const {
    return ValueOr(_values.Find(property), otherwise);
}
Ref<Texture> Material::GetTexture(const Text& property) const {
    return ValueOr(_values.Find(property), Ref<Texture>());
}

}
