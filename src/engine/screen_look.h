// Tells how a screen looks and what can be pressed, from its file alone. No view model runs, so the screen is
// as it is before the game fills in its values. The build's check compares it before and after an edit:
//
//   const ScreenLook look(*Template::Parse(json, "GameCard", "lobby/cards.ab"), [](Node&) {});
//   look.Nodes().at("Game/Name").letters  // the area of the text
#pragma once
#include "engine/template.h"

namespace Engine {

// What players see of a node, without the nodes below it. Lengths are in units of the screen.
struct NodeLook {
    enum class Kind : uint8_t { Part, Picture, Text, Button, List };

    Text name;
    Kind kind = Kind::Part;
    std::string parent;  // its path; empty for a root
    // If the node is hidden at first, the look is the one that it has when it is switched on.
    bool isActive = false;
    bool isSwitched = false;  // something in the file may switch the node on and off
    bool mayAppear = false;  // the node is active, or something in the file refers to it

    Vec2 size;  // negative if its edges have changed sides
    Rect area;
    Rect visiblePart;  // of the area: without what lies outside the screen, or is cut off
    float gap = 0;  // the distance from the parent's area; negative if the areas overlap
    bool hasContent = false;  // it has a picture or a text, takes presses, or is filled by the game
    bool isFaded = false;  // the file makes it transparent or scales it to nothing. The rest ignores this

    Color color;
    Color behind{0, 0, 0, 0};  // the average colour behind it; transparent where the file has nothing there

    // Only for texts. Where the game fills in a text or a number, there is a short sample.
    Rect letters;  // the area of the text itself
    float letterSize = 0;
    float overflow = 0;  // how far the text reaches out of its node
    bool isCutOff = false;

    // Only for buttons and lists, and for their middle.
    bool isOnScreen = false;
    bool takesPointer = false;

    // The paths of what hides a text, or lies above the middle of a button or list.
    std::set<std::string> covers;
};

class ScreenLook {
public:
    // `showTexts` may give texts to the labels, before anything is measured. Opens a hidden display, and closes
    // the one that was open.
    ScreenLook(const Template& file, const Function<void(Node& root)>& showTexts);

    // By their paths, such as "Lobby/Header/Back". Further siblings of the same name are called "Back#1" and so
    // on.
    const std::map<std::string, NodeLook>& Nodes() const { return _nodes; }

    // Whether a node may be hidden while another one is shown. Both are paths.
    bool MayHideAlone(const std::string& node, const std::string& other) const;

private:
    std::map<std::string, NodeLook> _nodes;
};

}
