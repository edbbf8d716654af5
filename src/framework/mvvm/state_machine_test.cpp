#include "framework/mvvm/state_machine.h"

using namespace Harbix;

namespace {

struct Flow {
    bool go = false, alarm = false;
    std::string story;
};

struct Told : StateMachine<Flow>::State {
    const char name;
    explicit Told(char name) : name(name) {}
    void OnEnter() override { Context().story += {'+', name}; }
    void OnExit() override { Context().story += {'-', name}; }
};

}

TEST(StateMachines, TakeOneTransitionAStepAndGlobalOnesFirst) {
    Flow flow;
    StateMachine<Flow> machine(flow);
    auto &a = machine.AddState<Told>('a'), &b = machine.AddState<Told>('b'), &c = machine.AddState<Told>('c');
    auto go = [](const Flow& now) { return now.go; };
    machine.AddTransition(a, b, go);
    machine.AddTransition(a, c, go);
    machine.AddTransition(b, c, go);
    machine.AddGlobalTransition(a, [](const Flow& now) { return now.alarm; });
    EXPECT_THROW(machine.ContextUpdate(), InvalidOperation);

    machine.SetInitialState(a);
    machine.ContextUpdate();
    flow.go = true;
    machine.ContextUpdate();
    EXPECT_EQ(flow.story, "+a-a+b");
    flow.alarm = true;
    machine.ContextUpdate();
    machine.ContextUpdate();  // it is there already, and no other transition is asked
    EXPECT_EQ(flow.story, "+a-a+b-b+a");
}
