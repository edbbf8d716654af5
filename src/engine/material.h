// Named values that change how something is drawn, beyond its colour. A value that the drawing doesn't know
// has no effect.
#pragma once
#include "base/ordered_map.h"
#include "engine/texture.h"

namespace Engine {

class Material final : public Asset {
public:
    using Value = std::variant<float, int, Color, Ref<Texture>>;

    // The drawing knows "_Color"; "_Hue" in degrees; "_Sat" and "_Val" as factors; and for texts the values
    // at Label::OwnMaterial. If a shader's name contains this word, light is added to what lies below.
    static constexpr const char* Additive = "Additive";

    Material() = default;
    explicit Material(Text shader) : shader(std::move(shader)) {}
    // Reads a file such as {"$type": "Material", "_OutlineColor": "ink", "_OutlineWidth": 5}.
    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
    Ref<Material> Copy() const { return Make<Material>(*this); }

    Text shader;

    void Set(const Text& property, Value value);
    bool Has(const Text& property) const { return _values.Contains(property); }
    float GetFloat(const Text& property, float otherwise = 0) const;
    int GetInt(const Text& property, int otherwise = 0) const;
    Color GetColor(const Text& property, Color otherwise = {}) const;
    Ref<Texture> GetTexture(const Text& property) const;

    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color color) { Set("_Color", color); }
    Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }

private:
    OrderedMap<Text, Value> _values;
};

}
