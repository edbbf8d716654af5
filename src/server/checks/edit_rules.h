// The rules that find unlikely edits. Each adds messages such as "Levels[3].Turns: this was 5 and is now 500".
#pragma once
#include "server/checks/file_changes.h"
#include "server/checks/unlikely_edits.h"

namespace Lexaro::Server {

// Collects the messages. If one place contains another, it only keeps the first message about them.
class UnlikelyEdits {
public:
    void Add(const std::string& place, const std::string& message);
    // To be called if the message about another place also names this one.
    void LeaveOut(const std::string& place) { _places.push_back(place); }

    const std::vector<std::string>& Messages() const { return _messages; }

private:
    std::vector<std::string> _places;
    std::vector<std::string> _messages;
};

// Finds numbers, texts and colours whose edit is probably a slip.
void FindUnlikelyValues(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits);

// Finds rows that no longer fit to the others since the edit: a copy with the old picture, or a number that breaks
// the order.
void FindUnlikelyRows(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits);

// Finds what others may still need: a row whose partner is left in another list, a member that all similar objects
// have, the rule that shows a hidden node.
void FindUnlikelyRemovals(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits);

// Whether the numbers of this member aren't quantities, but names, such as UserId.
bool HasNames(std::string_view member);

// Whether the place is in an animation. There, numbers and lengths often change a lot.
bool IsInAnimation(std::string_view place);

// Whether it is ordinary that several rows have the same value in this member, such as a colour.
bool MayRepeat(const Text& member);

}
