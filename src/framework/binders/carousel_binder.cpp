/*
 * Registers the carousel as a part, so that screens can name it.
 */
#include "framework/binders/carousel_binder.h"

#include "engine/parts.h"
#include "framework/binders/register.h"

namespace Harbix {

void RegisterCarousels() {
    REGISTER_PARTS(CarouselBinder);
}

}
