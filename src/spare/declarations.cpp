// Makes sure that these headers compile. They only have declarations, and no source files of their own.
#include "spare/double_tuple.h"
#include "spare/enums.h"
#include "spare/errors.h"
#include "spare/names.h"
#include "spare/string_model.h"
