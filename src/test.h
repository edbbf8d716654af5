// What every test uses besides std.h. It is precompiled together with std.h.
#include <gtest/gtest.h>
