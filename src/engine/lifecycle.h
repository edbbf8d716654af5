// Drives the hooks of all components. App::Step calls it; nothing else needs to.
#pragma once
#include "engine/node.h"

namespace Engine {

class Lifecycle {
public:
    // While a Building stands, its root, made just before and still bare, and all that is put into it get no hooks; at
    // its end come OnLoaded and the activation. An exception that ends it destroys the root.
    class Building {
    public:
        explicit Building(Node& root);
        ~Building() noexcept(false);
        void Discard() { _failures = -1; }  // as if it had failed

    private:
        Node& _root;
        int _failures = std::uncaught_exceptions();
    };

    static void RunStarts();  // components enabled since the last frame
    static void RunTicks();
    static void RunLateTicks();
    static void RunDestroys();
    static void Each(void (*call)(Component&));  // every running component: focus, pause, quit

private:
    friend Node;
    friend Component;
    struct Queue;
    static Queue running, starting, ticking, lateTicking;
    static void Enable(Component& component);
    static void Disable(Component& component);
    static void Gone(Component& component);
    template <class F>
    static void Guard(Component& component, const char* hook, F call);
};

}
