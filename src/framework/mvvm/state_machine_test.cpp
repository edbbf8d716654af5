#include "framework/mvvm/state_machine.h"

#include <gtest/gtest.h>

using namespace Harbix;

namespace {

struct Flow {
    bool go = false, alarm = false;
    std::string story;
};

// Adds its name to the story when it is entered and left.
struct RecordedState : StateMachine<Flow>::State {
    const char name;
    explicit RecordedState(char name) : name(name) {}
    void OnEnter() override { Context().story += {'+', name}; }
    void OnExit() override { Context().story += {'-', name}; }
};

}

TEST(StateMachines, TakeOneTransitionPerUpdateAndGlobalOnesFirst) {
    Flow flow;
    StateMachine<Flow> machine(flow);
    auto& a = machine.AddState<RecordedState>('a');
    auto& b = machine.AddState<RecordedState>('b');
    auto& c = machine.AddState<RecordedState>('c');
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
    // The global transition still applies. So the machine stays in this state, and checks no others.
    machine.ContextUpdate();
    EXPECT_EQ(flow.story, "+a-a+b-b+a");
}
