// These declare only, so nothing else compiles them.
#include "spare/double_tuple.h"
#include "spare/enums.h"
#include "spare/errors.h"
#include "spare/names.h"
#include "spare/string_model.h"
