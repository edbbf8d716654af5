// A picture cut from a texture, with the edges that stay unstretched when it is drawn larger.
#pragma once
#include "base/ordered_map.h"
#include "base/signal.h"
#include "engine/texture.h"

namespace Engine {

class Sprite final : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Ref<Texture> texture, float pixelsPerUnit = 1);  // the whole picture

    Ref<Texture> texture;
    Rect rect;              // what it shows, in pixels from the texture's lower left corner
    Edges border;           // in pixels: corners and sides of a sliced image
    Edges padding;          // in pixels: empty margin that was cut off
    Vec2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 1;
    bool packed = false;    // from an atlas

    Vec2 Size() const { return rect.Size() / pixelsPerUnit; }  // in units
    Rect OuterUv() const;   // 0 to 1, v upwards

    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
};

// Many small pictures in one texture: the SVG files of a content folder, drawn when the program is built.
class Atlas final : public Asset {
public:
    OrderedMap<Text, Ref<Sprite>> sprites;
    Ref<Sprite> Find(const Text& name) const { return sprites.Get(name); }  // null when missing

    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
};

}
