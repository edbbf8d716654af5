/*
 * Checks when Ref and Weak keep, lose or refuse an object. The types combine Object, Tracked and
 * Referable differently, because a Weak watches the Life() of a Tracked object but the reference
 * count of others.
 */
#include "base/object.h"

#include <gtest/gtest.h>

using namespace Base;

namespace ObjectTest {
struct CountedThing : Object, Tracked {
    int n = 7;
};
struct Named {
    virtual ~Named() = default;
    int name = 3;
};
// Counts its destructions in the caller's variable, which must outlive it.
struct Clerk : Object, Named, Referable {
    explicit Clerk(int& ended) : ended(ended) {}
    ~Clerk() override { ++ended; }
    int& ended;
    Ref<Clerk> Self() { return RefTo(this); }
};
}
using ObjectTest::CountedThing;

TEST(Weak, IsNullAfterTheObjectIsDestroyed) {
    auto thing = std::make_unique<CountedThing>();
    Weak<CountedThing> weak(thing.get());
    EXPECT_EQ(weak->n, 7);
    thing.reset();
    EXPECT_FALSE(weak);
    EXPECT_THROW(weak->n = 1, NullReference);

    auto shared = Make<CountedThing>();
    Weak<Object> lost(shared);
    EXPECT_EQ(lost, shared.Get());
    // `shared` still owns the object, yet `lost` becomes null, since it watches Life() and not the
    // reference count.
    shared->MarkAsDestroyed();  // from now on, the object counts as destroyed
    EXPECT_FALSE(lost);
    EXPECT_FALSE(Weak<CountedThing>(shared));
}

TEST(Ref, ANullAccessNamesTheMissingType) {
    Ref<CountedThing> none;
    try {
        none->n = 1;
        FAIL();
    } catch (const NullReference& e) {
        EXPECT_EQ(e.Message(), "Object reference not set: ObjectTest::CountedThing");
    }
    // The cast starts from the object's real type, so the way through Ref<Object> loses nothing.
    EXPECT_EQ(Ref<Object>(Make<CountedThing>()).As<CountedThing>()->n, 7);
    EXPECT_EQ(Ref<Object>(Make<Object>()).As<CountedThing>(), nullptr);
}

TEST(Ref, KeepsTheObjectAliveThroughAnyOfItsTypes) {
    using namespace ObjectTest;
    int ended = 0;
    Ref<Named> named = Make<Clerk>(ended);  // Named isn't the first base, so its address differs
    EXPECT_EQ(named->name, 3);
    Ref<Clerk> self = named.As<Clerk>()->Self();
    // Both Refs must hold the address of the Named part for == to be true; the conversion from
    // Clerk adjusts it.
    EXPECT_EQ(Ref<Named>(self), named);
    Ref<int> part(self.Held(), &self->name);  // keeps the whole Clerk alive
    // Named isn't Tracked, so this Weak lasts until the last Ref is gone, here `part`.
    Weak<Named> weak = named;
    named = nullptr;
    self = nullptr;

    EXPECT_EQ(ended, 0);
    EXPECT_EQ(*part, 3);
    EXPECT_TRUE(weak);
    // Although it points to an int, releasing it runs the destructor of the whole Clerk.
    part = nullptr;
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(weak);

    // Make never set _self for this one, so RefTo finds nothing to share and throws.
    Clerk onStack(ended);
    EXPECT_THROW(onStack.Self(), InvalidOperation);
}
