/*
 * Compares two looks of a screen and returns messages about the nodes that an edit has spoilt.
 * Comparison pairs the nodes that exist in both looks, then runs its checks one after the other,
 * which write into one map of messages by path. The first message for a path wins, so the order of
 * the checks is also their order of importance. Only when all have run does FindAll drop nodes
 * below another spoilt one and shorten the remaining paths.
 */
#include "engine/spoilt_nodes.h"

#include "engine/theme.h"

namespace Engine {

namespace {

using Nodes = std::map<std::string, NodeLook>;

const char* KindOf(const NodeLook& look) {
    switch (look.kind) {
        case NodeLook::Kind::Picture: return "picture";
        case NodeLook::Kind::Text: return "text";
        case NodeLook::Kind::Button: return "button";
        case NodeLook::Kind::List: return "list";
        default: return "part";
    }
}

bool HasSize(const NodeLook& look) {
    return look.size.x >= 1 && look.size.y >= 1;
}
bool IsInView(const NodeLook& look) {
    return HasSize(look) && look.visiblePart.width >= 1 && look.visiblePart.height >= 1;
}

std::string SizeOf(const NodeLook& look) {
    return Concat(std::lround(look.size.x), " × ", std::lround(look.size.y));
}

float AreaOf(const Rect& rect) {
    return rect.width * rect.height;
}

float VisibleShareOf(const NodeLook& look) {
    return AreaOf(look.visiblePart) / AreaOf(look.area);
}

// Whether two texts lie on each other, so that neither can be read.
bool Collide(const Rect& a, const Rect& b) {
    constexpr float largestOverlap = 0.25f;  // of the smaller text
    if (!a.Overlaps(b)) return false;
    const Vec2 min{std::max(a.x, b.x), std::max(a.y, b.y)};
    const Vec2 max{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
    // Two texts of 100 × 20 and 200 × 40 that share 50 × 20 collide: 1000 is more than a quarter
    // of the smaller area, 500.
    return AreaOf(Rect::Between(min, max)) > largestOverlap * std::min(AreaOf(a), AreaOf(b));
}

// The contrast between a node and what lies behind it, if its screen is shown on this ground.
float ContrastOn(const Color& ground, const NodeLook& look) {
    // The colour behind the node is laid over the ground first, by its alpha, and the node's own
    // colour over the result. So a half transparent node counts with half its colour.
    const Color behind = Lerp(ground, look.behind, look.behind.a).WithAlpha(1);
    return ContrastOf(Lerp(behind, look.color, look.color.a), behind);
}

// The two limits lie apart, so that a slight change isn't reported: a text that goes from 1.9 to
// 1.5 passes, one that goes from 1.9 to 1.3 doesn't.
bool HasLostContrast(const NodeLook& before, const NodeLook& now) {
    const bool isText = now.kind == NodeLook::Kind::Text;
    if (!isText && now.kind != NodeLook::Kind::Picture) return false;
    // A thin frame may lie between the points that were measured.
    const bool isMeasured = before.color.a > 0 && now.color.a > 0;
    if (!isMeasured) return false;
    const float enough = isText ? 1.8f : 1.5f;  // even pale texts have 2
    const float tooLittle = isText ? 1.4f : 1.1f;
    // Parts of a screen may lie on paper or on a dark page.
    bool isLost = false;
    for (const char* name : {"paper", "pine"}) {
        const Color ground = ParseColor(name).value_or(Color());
        // On a ground where the node was already faint, nothing could be lost. If that holds for
        // both grounds, the node isn't reported.
        if (ContrastOn(ground, before) < enough) continue;
        // It isn't known which ground the screen lies on, so one on which the node can still be
        // told apart is enough to acquit it.
        if (ContrastOn(ground, now) > tooLittle) return false;
        isLost = true;
    }
    return isLost;
}

// The path as people know it: without the numbers of siblings that have the same name.
std::string PathInFile(const std::string& path) {
    std::string names;
    bool isInNumber = false;
    for (char c : path) {
        // A number starts at # and ends before the next slash, which is kept: "Page/Row#2/Icon"
        // becomes "Page/Row/Icon".
        if (c == '#' || c == '/') isInNumber = c == '#';
        if (!isInNumber) names += c;
    }
    return names;
}

// Holds references to both looks and to the nodes in them, so the looks must outlive it.
class Comparison {
public:
    Comparison(const ScreenLook& before, const ScreenLook& now) : _before(before), _now(now) {
        for (auto& [path, look] : now.Nodes()) {
            // A node that was removed gets no pair, and so no message. New nodes get none either;
            // the checks for collisions, copies and new buttons go through _now themselves.
            const auto old = before.Nodes().find(path);
            if (old != before.Nodes().end()) _nodes.push_back({path, old->second, look});
        }
    }

    std::vector<SpoiltNode> FindAll() {
        // This runs for all nodes before the other checks, so that a node which has vanished is
        // described as such, and not by a side effect such as lost contrast.
        for (auto& node : _nodes) FindVanished(node);
        for (auto& node : _nodes) {
            if (!IsInView(node.before) || !IsInView(node.now) || node.before.kind != node.now.kind) continue;
            FindCovered(node);
            if (node.now.kind == NodeLook::Kind::Text) FindUnreadable(node);
            if (HasLostContrast(node.before, node.now)) {
                Add(node, " now has nearly the same colour as what lies behind it");
            }
        }
        FindCollisions();
        FindHiddenCopies();
        FindDeadNewButtons();

        std::vector<SpoiltNode> outermost;
        for (auto& [path, message] : _spoilt) {
            // A parent may get its message after its children, so this can't be decided while the
            // checks still run. The map is sorted by path, and so is the result.
            if (!HasSpoiltParent(path)) outermost.emplace_back(PathInFile(path), message);
        }
        return outermost;
    }

private:
    // A node that is in both versions.
    struct Pair {
        const std::string& path;
        const NodeLook& before;
        const NodeLook& now;
    };

    // The first message about a node counts.
    void Add(const Pair& node, std::string_view whatHappened) {
        _spoilt.emplace(node.path, Concat("this ", KindOf(node.now), whatHappened));
    }

    bool HasSpoiltParent(const std::string& path) const {
        // Climbs from parent to parent up to the root, whose parent is empty. The paths in _spoilt
        // come from _now, so the first lookup succeeds.
        for (std::string parent = _now.Nodes().at(path).parent; !parent.empty();
            parent = _now.Nodes().at(parent).parent) {
            if (_spoilt.contains(parent)) return true;
        }
        return false;
    }

    void FindVanished(const Pair& node) {
        const auto& [path, before, now] = node;
        // An inactive node isn't lost as long as something may show it, so only losing that
        // counts.
        const bool wasShownLater = !before.isActive && before.mayAppear;
        if (wasShownLater && !now.mayAppear) return Add(node, " is hidden, and nothing shows it any more");
        if (!before.isFaded && now.isFaded) return Add(node, " is now invisible");
        // Add would name the node by its new kind, so this message is written out.
        if (before.kind == NodeLook::Kind::List && now.kind != before.kind) {
            _spoilt.emplace(path, "this list can no longer be scrolled");
        }
        if (!IsInView(before) || before.kind != now.kind) return;

        // A node without a size passes here, since that is only reported for nodes with content,
        // further below.
        if (HasSize(now) && !IsInView(now)) return Add(node, " now lies outside the screen, or is cut off");
        constexpr float nearby = 40;
        // A node of 300 × 60 has to be more than 60 away from its parent, and one of 20 × 20 more
        // than 40.
        const float leastGap = std::max(nearby, std::min(now.size.x, now.size.y));
        const bool hasLeftParent = before.gap < 0 && now.gap > leastGap;
        if (hasLeftParent) {
            return Add(node, Concat(" now lies far outside ", _now.Nodes().at(now.parent).name));
        }

        // The size of other nodes depends on their content, which may have been removed on purpose.
        if (!before.hasContent) return;
        if (!HasSize(now)) return Add(node, " now has no room");
        if (VisibleShareOf(before) > 0.9f && VisibleShareOf(now) < 0.5f) {
            return Add(node, " now lies mostly outside the screen, or is cut off");
        }
        constexpr float largestFactor = 5;
        // The old size is at least 1 in both directions, as IsInView has checked, so this can't
        // divide by zero. A width that shrinks from 400 to 40 gives 0.1, and 0.1 × 5 is less than
        // 1, so it is reported.
        const Vec2 growth{now.size.x / before.size.x, now.size.y / before.size.y};
        const auto [least, most] = std::minmax(growth.x, growth.y);
        if (least * largestFactor < 1 || most > largestFactor) {
            Add(node, Concat(" was ", SizeOf(before), " large, and is now ", SizeOf(now)));
        }
    }

    // Finds texts that are hidden, and buttons that something else takes the presses of.
    void FindCovered(const Pair& node) {
        const auto& [path, before, now] = node;
        const bool isText = now.kind == NodeLook::Kind::Text;
        if (!isText && !before.takesPointer) return;
        for (auto& cover : now.covers) {
            const bool isNew = !before.covers.contains(cover);
            // Only covers that the edit has added count, and only if they can't be hidden while
            // the node is shown.
            if (!isNew || _now.MayHideAlone(cover, path)) continue;
            return Add(node, Concat(" is now covered by ", _now.Nodes().at(cover).name));
        }
        // From here on the node took presses before and has no new cover to blame, so the message
        // depends on whether it is still on the screen.
        if (isText || now.takesPointer) return;
        Add(node, now.isOnScreen ? " no longer reacts to the mouse" : " no longer fits on the screen");
    }

    void FindUnreadable(const Pair& node) {
        const auto& [path, before, now] = node;
        // The overflow is measured against the letters of its own look: at a size of 40 it must
        // have been below 12 and now be above 32.
        const bool reachesOut =
            before.overflow < 0.3f * before.letterSize && now.overflow > 0.8f * now.letterSize;
        const bool isCutOff = !before.isCutOff && now.isCutOff;
        constexpr float readable = 12;
        constexpr float unreadable = 9;
        if (isCutOff || reachesOut) {
            Add(node, " no longer fits into its place");
        } else if (before.letterSize >= readable && now.letterSize < unreadable) {
            Add(node, " is now too small to read");
        }
    }

    // Finds new buttons that nobody can press.
    void FindDeadNewButtons() {
        for (auto& [path, look] : _now.Nodes()) {
            const bool isNew = !_before.Nodes().contains(path);
            if (!isNew || !look.isActive || look.kind != NodeLook::Kind::Button) continue;
            // Some parts move onto the screen when they are needed.
            const bool isPlaceInView = look.parent.empty() || IsInView(_now.Nodes().at(look.parent));
            if (!IsInView(look) && isPlaceInView) {
                _spoilt.emplace(path, "this button lies outside the screen, or is cut off");
            } else if (look.isOnScreen && !look.takesPointer) {
                _spoilt.emplace(path, "this button doesn't react to the mouse");
            }
        }
    }

    // If two siblings have the same name, the program only finds the first one.
    void FindHiddenCopies() {
        for (auto& [path, look] : _now.Nodes()) {
            // Only the last part of the path counts, since a # further up belongs to a parent.
            // Without a slash, rfind gives npos, and adding 1 wraps to 0, which takes the whole
            // path.
            const bool isCopy = path.substr(path.rfind('/') + 1).find('#') != path.npos;
            if (!isCopy || look.mayAppear || _before.Nodes().contains(path)) continue;
            _spoilt.emplace(path,
                Concat("there are two nodes called ", look.name,
                    " here. This one is hidden, and only the other one is ever shown"));
        }
    }

    // Whether a text is new or lies elsewhere now.
    bool HasMoved(const Nodes::value_type& text) const {
        const auto old = _before.Nodes().find(text.first);
        return old == _before.Nodes().end() || old->second.letters != text.second.letters;
    }

    bool HaveOverlapped(const std::string& text, const std::string& other) const {
        const auto old = _before.Nodes().find(text);
        const auto otherOld = _before.Nodes().find(other);
        const bool areOld = old != _before.Nodes().end() && otherOld != _before.Nodes().end();
        // Any overlap counts here, even one too small for Collide, so texts that already touched
        // aren't reported when they move closer together.
        return areOld && old->second.letters.Overlaps(otherOld->second.letters);
    }

    // Finds texts that lie on others now. They may be new, such as a copy that was never moved.
    void FindCollisions() {
        std::vector<const Nodes::value_type*> texts;
        for (auto& entry : _now.Nodes()) {
            const auto& look = entry.second;
            if (look.kind == NodeLook::Kind::Text && look.isActive && IsInView(look)) texts.push_back(&entry);
        }
        for (auto* text : texts) {
            // The text that has moved gets the message, and not the one it now lies on. If both
            // have moved, each can get one.
            if (!HasMoved(*text)) continue;
            for (auto* other : texts) {
                if (other == text || !Collide(text->second.letters, other->second.letters)) continue;
                const bool mayAlternate = _now.MayHideAlone(text->first, other->first) ||
                    _now.MayHideAlone(other->first, text->first);
                if (mayAlternate || HaveOverlapped(text->first, other->first)) continue;
                _spoilt.emplace(text->first, Concat("this text now lies on the text ", other->second.name));
            }
        }
    }

    const ScreenLook& _before;
    const ScreenLook& _now;
    std::vector<Pair> _nodes;
    std::map<std::string, std::string> _spoilt;  // messages by path
};

}

std::vector<SpoiltNode> FindSpoiltNodes(const ScreenLook& before, const ScreenLook& now) {
    return Comparison(before, now).FindAll();
}

}
