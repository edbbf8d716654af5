#include "engine/register.h"

#include "engine/drawing_parts.h"
#include "engine/hit_box.h"
#include "engine/parts.h"
#include "engine/template.h"

namespace Engine {

void RegisterEngine() {
    RegisterDrawing();
    Parts::Register<HitBox>("HitBox");

    Assets::Register<TextAsset>("TextAsset", &TextAsset::Load);
    Assets::Register<Template>("Template", &Template::Load);
}

}
