// Reads values from content files into the fields of components and of other types that describe themselves.
#pragma once
#include "engine/parts.h"

namespace Engine {

class Template;

class PartReader {
public:
    explicit PartReader(Text archive, Node* root = nullptr) : archive(std::move(archive)), root(root) {}

    Text archive;                    // where asset names without a slash are looked for
    Node* root;                      // the root of the file's tree; null for data without nodes
    Node* currentNode = nullptr;            // the node where relative paths begin
    const Template* currentTemplate = nullptr;  // the file that is read, whose own templates may be named

    // Both throw FormatError with the way to the faulty value, such as "watchers: [2]: lamp: there is no
    // node …".
    void ReadFields(const PartType& type, void* object, const Value& fields);
    void Read(const PartValueType& type, void* to, const Value& from);
    template <class T>
    T ReadAs(const Value& from) {
        T value{};
        Read(partValueType<T>, &value, from);
        return value;
    }

    Node& FindNode(std::string_view path) const;
    Ref<Asset> FindAsset(const AssetType& type, std::string_view address) const;  // throws when there is none

private:
    void ReadInOrder(const PartType& type, void* object, const Value::List& values);
    void ReadFloats(const PartValueType& type, float* to, const Value& from);
    void ReadReference(const PartValueType& type, void* to, const Value& from);
    void ReadAsset(const PartValueType& type, void* to, const Value& from);
    void ReadList(const PartValueType& type, void* to, const Value& from);
    ScreenCalls::Call ReadCall(const Value& from, bool eventHasValue);
    std::pair<Node*, Component*> FindReference(std::string_view reference) const;  // "path" or "path:Type"
};

// Calls `read`. If it fails, puts the name of this step before its message. `step` is a text, or returns one.
template <class Step, class F>
void WithErrorContext(const Step& step, F read) {
    try {
        read();
    } catch (const Exception& e) {
        if constexpr (std::invocable<Step>) {
            throw FormatError(Concat(step(), ": ", e.what()));
        } else {
            throw FormatError(Concat(step, ": ", e.what()));
        }
    }
}

}
