// Scenes hold the root nodes that are loaded and unloaded together. New roots go to the active scene. The
// lasting scene stays loaded until the program ends.
#pragma once
#include "base/answer.h"
#include "engine/node.h"

namespace Engine {

class Scene {
public:
    Scene(Text name, Text path);
    ~Scene();

    const Text name;
    const Text path;
    const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }
    Node* Find(std::string_view path) const;  // "Canvas/Header/Title"; null if there is none

    static Scene& Active();  // makes an empty scene if none is active
    static void SetActive(Scene& scene);
    static Scene& Lasting();  // made by the first call
    static Scene* Named(std::string_view name);
    static const std::vector<std::unique_ptr<Scene>>& All();
    static Scene& Add(Text name, Text path = {});
    // Loads a scene such as "lobby/scenes2/Lobby2" from its archive, and keeps the other scenes. Throws
    // if it is missing or broken.
    static Scene& Load(const Text& address);
    // Loads a scene in the next frame. If that fails, the failure is reported and `done` gets null.
    static void LoadAdditive(Text address, Answer<Scene*> done);
    static void Unload(Scene& scene);  // destroys its nodes at once
    static void UnloadAll();           // for the end of the program or of a test

private:
    friend Node;
    void AddRoot(std::unique_ptr<Node> root);
    std::unique_ptr<Node> DetachRoot(Node& root);
    std::vector<std::unique_ptr<Node>> _roots;
};

}
