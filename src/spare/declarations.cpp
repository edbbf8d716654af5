// These declare only, so nothing else compiles them.
#include "spare/enums.h"
#include "spare/errors.h"
#include "spare/names.h"
