// Uses the program as a player does: by the names of nodes, frame by frame. Mostly for tests.
#pragma once
#include "engine/input.h"

namespace Engine {

class Node;

class Hand {
public:
    // An active node by its path, "Lobby/Header/Close", or by any end of that. Throws when there is none.
    static Node& Find(std::string_view node);
    static Node* TryFind(std::string_view node);
    static Vec2 Middle(Node& node);  // on the screen
    // why its middle can't be touched now; empty when it can
    static std::string Obstacle(std::string_view node);

    // Throws also when something else lies on top of the node's middle.
    static void Tap(std::string_view node);
    static void Drag(std::string_view node, Vec2 pixels, int frames = 4, bool release = true);
    static void Release();

    static void Type(std::string_view text);
    static void Press(Key key, bool shift = false);

    static constexpr double frame = 1 / 60.0;
    // in place of App::Step, for whoever has more to do in one
    static inline std::function<void(double seconds)> makeFrame;
};

}
