// A picture cut from a texture. It can have a border, which keeps its size when the picture is drawn larger.
#pragma once
#include "base/ordered_map.h"
#include "base/signal.h"
#include "engine/texture.h"

namespace Engine {

class Sprite final : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Ref<Texture> texture, float pixelsPerUnit = 1);  // shows the whole texture

    Ref<Texture> texture;
    Rect rect;      // the part of the texture that it shows, in pixels from the lower left corner
    Edges border;   // in pixels; isn't stretched when an image is sliced
    Edges padding;  // in pixels; an empty margin that was cut off the picture
    Vec2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 1;
    bool isFromAtlas = false;

    Vec2 Size() const { return rect.Size() / pixelsPerUnit; }  // in units
    Rect OuterUv() const;  // the part of the texture, from 0 to 1, with v pointing upwards

    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
};

// Many small pictures in one texture. The build draws them from the SVG files of a content folder.
class Atlas final : public Asset {
public:
    OrderedMap<Text, Ref<Sprite>> sprites;
    Ref<Sprite> Find(const Text& name) const { return sprites.Get(name); }  // null when missing

    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
};

}
