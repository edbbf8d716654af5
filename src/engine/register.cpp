/*
 * Makes the engine's components and asset types known under their names: the drawing ones first,
 * then the remaining components, then each asset type with the function that loads it.
 * AnimatorGraph is registered as data and names no such function.
 */
#include "engine/register.h"

#include "engine/animator.h"
#include "engine/audio.h"
#include "engine/cell_scroller.h"
#include "engine/drawing_parts.h"
#include "engine/input_field.h"
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/slider.h"
#include "engine/template.h"

namespace Engine {

void RegisterEngine() {
    RegisterDrawing();
    REGISTER_PARTS(LayoutElement, LayoutGroup, SizeFitter, ScrollRect, CellScroller, ScrollerCell, Slider,
        InputField, ClipPlayer, Animator, AudioSource);

    Assets::Register<TextAsset>("TextAsset", &TextAsset::Load);
    Assets::Register<Template>("Template", &Template::Load);
    Assets::Register<AudioClip>("AudioClip", &AudioClip::LoadFrom);
    Assets::Register<Clip>("Clip", &Clip::Load);
    Assets::RegisterData<AnimatorGraph>("AnimatorGraph");
}

}
