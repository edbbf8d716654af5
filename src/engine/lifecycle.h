// Calls the hooks of all components, frame by frame. Only the engine uses it.
#pragma once
#include "engine/node.h"

namespace Engine {

class Lifecycle {
public:
    // Keeps hooks from being called while a tree is built. It is made for a new root that is still empty.
    // Its destructor calls OnLoaded for all components and activates the tree. If an exception has ended
    // the building, the destructor destroys the root instead.
    class Building {
    public:
        explicit Building(Node& root);
        ~Building() noexcept(false);
        void Discard() { _exceptionsBefore = -1; }  // has the destructor destroy the root

    private:
        Node& _root;
        int _exceptionsBefore = std::uncaught_exceptions();
    };

    static void RunStarts();  // calls OnStarted of components that run for the first time
    static void RunTicks();
    static void RunLateTicks();
    static void RunDestroys();  // destroys what Destroy() was called for
    static void ForEach(const Function<void(Component&)>& call);  // calls it with all running components

private:
    friend Node;
    friend Component;
    struct Queue;
    static Queue running, starting, ticking, lateTicking;
    static void Enable(Component& component);
    static void Disable(Component& component);
    static void EndLife(Component& component);
    template <class F>
    static void CallHook(Component& component, const char* hook, F call);
};

}
