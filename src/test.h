// What every test uses besides std.h; compiled together with it.
#include <gtest/gtest.h>
