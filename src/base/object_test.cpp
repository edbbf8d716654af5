#include "base/object.h"

#include <gtest/gtest.h>

using namespace Base;

namespace ObjectTest {
struct Thing : Object, Tracked {
    int n = 7;
};
}
using ObjectTest::Thing;

TEST(Weak, ReadsNullOnceTheObjectIsGone) {
    auto thing = std::make_unique<Thing>();
    Weak<Thing> weak(thing.get());
    EXPECT_EQ(weak->n, 7);
    thing.reset();
    EXPECT_FALSE(weak);
    EXPECT_THROW(weak->n = 1, NullReference);

    auto shared = Make<Thing>();
    Weak<Object> lost(shared);
    EXPECT_EQ(lost, shared.Get());
    shared->Lose();  // destroyed, as far as anybody may know
    EXPECT_FALSE(lost);
    EXPECT_FALSE(Weak<Thing>(shared));
}

TEST(Ref, SaysWhatIsMissing) {
    Ref<Thing> none;
    try {
        none->n = 1;
        FAIL();
    } catch (const NullReference& e) {
        EXPECT_EQ(e.Message(), "Object reference not set: ObjectTest::Thing");
    }
    EXPECT_EQ(Ref<Object>(Make<Thing>()).As<Thing>()->n, 7);
    EXPECT_EQ(Ref<Object>(Make<Object>()).As<Thing>(), nullptr);
}
