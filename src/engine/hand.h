// Taps, drags and types like a player, on nodes that are given by their names. Mostly used by tests.
#pragma once
#include "engine/input.h"

namespace Engine {

class Node;

class Hand {
public:
    // Finds an active node by its path, such as "Lobby/Header/Close", or by the end of its path. Find
    // throws if there is none, TryFind returns null.
    static Node& Find(std::string_view node);
    static Node* TryFind(std::string_view node);
    static Vec2 Middle(Node& node);  // on the screen
    // Tells why the middle of the node can't be tapped now. Empty if it can.
    static std::string Obstacle(std::string_view node);

    // Throws if there is no such node, or if something else covers its middle.
    static void Tap(std::string_view node);
    static bool TryTap(std::string_view node);  // does nothing and returns false if Tap would throw
    static void HoverOver(std::string_view node);  // moves the pointer there, without pressing it
    static void Drag(std::string_view node, Vec2 pixels, int frames = 4, bool release = true);
    static void Release();

    static void Type(std::string_view text);
    static void Press(Key key, bool shift = false);

    static constexpr double FrameSeconds = 1 / 60.0;
    // Called instead of App::Step if set, by programs that have more to do in each frame.
    static inline std::function<void(double seconds)> makeFrame;
};

}
