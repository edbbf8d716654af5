#include "engine/register.h"

#include "engine/parts.h"
#include "engine/template.h"

namespace Engine {

void RegisterEngine() {
    Assets::Register<TextAsset>("TextAsset", &TextAsset::Load);
    Assets::Register<Template>("Template", &Template::Load);
}

}
