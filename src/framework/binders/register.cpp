#include "framework/binders/register.h"

#include "engine/parts.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/tweener.h"

namespace Harbix {

void RegisterBinders() {
    Parts::Register<ColorMultiplier>("ColorMultiplier");
    Parts::Register<Tweener>("Tweener");
    Assets::RegisterData<TweenerSO>("TweenerSO");
}

}
