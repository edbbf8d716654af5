/*
 * Checks that fields of a component can be found by name and changed through untyped pointers,
 * even if a base class declares them. The test makes a Lamp from its registered type, changes a
 * plain field and a property, then reads both from the object itself.
 */
#include <gtest/gtest.h>

#include "engine/parts.h"

using namespace Engine;

namespace {

enum class Side { Left, Right };
ENUM_NAMES(Side, Left, Right)

struct ILamp {
    virtual ~ILamp() = default;
    int flashes = 0;
};
struct HookWatcher {
    Weak<ILamp> lamp;
    std::vector<bool> flags;
    static void Describe(PartFields& f) { PART_FIELDS(f, HookWatcher, lamp, flags); }
};
struct Base0 : Component {
    Property<float> width{this, 3};
    int changes = 0;
    void OnPropertyChanged(const void* p) override {
        changes += p == &width;
        Component::OnPropertyChanged(p);
    }
    static void Describe(PartFields& f) { PART_FIELDS(f, Base0, width); }
};
struct Lamp final : ILamp, Base0 {  // so its Component doesn't lie at its beginning
    Side side = Side::Left;
    std::vector<HookWatcher> watchers;
    ScreenEvent<int> lit;
    void Flash(int times) { flashes += times; }
    static void Describe(PartFields& f) {
        // A static function doesn't call its namesake in the base, so without this line `width`
        // would not be described here.
        Base0::Describe(f);
        PART_FIELDS(f, Lamp, side, watchers, lit);
        f.Method("Flash", &Lamp::Flash);
    }
};

}

TEST(Parts, FieldsAreFoundByNameInDerivedComponents) {
    REGISTER_PARTS(Lamp);
    auto& type = *Parts::TypeNamed("Lamp");
    auto component = type.make();
    EXPECT_EQ(Parts::TypeOf(*component), &type);
    auto& lamp = dynamic_cast<Lamp&>(*component);
    Component* object = component.get();

    type.Field("side")->ChangeValue(object, [](void* value) { *static_cast<Side*>(value) = Side::Right; });
    // The callback sees a bare float, 3 + 1 = 4, yet the component must hear of the change exactly
    // once.
    type.Field("width")->ChangeValue(object, [](void* value) { *static_cast<float*>(value) += 1; });
    EXPECT_EQ(lamp.side, Side::Right);
    EXPECT_EQ(*lamp.width, 4);
    EXPECT_EQ(lamp.changes, 1);
    EXPECT_EQ(type.Field("nothing"), nullptr);
}
