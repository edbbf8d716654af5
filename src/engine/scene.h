// The roots that come and go together. One scene is active: new roots go there. Another is never unloaded.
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
    Node* Find(std::string_view path) const;  // "Canvas/Header/Title"

    static Scene& Active();
    static void SetActive(Scene& scene);
    static Scene& Lasting();
    static Scene* Named(std::string_view name);
    static const std::vector<std::unique_ptr<Scene>>& All();
    static Scene& Add(Text name, Text path = {});
    // Beside those that are there, from an archive: "lobby/scenes2/Lobby2". Throws when it is missing or broken.
    static Scene& Load(const Text& address);
    // In the next frame. Always answers: null when it failed, which is reported.
    static void LoadAdditive(Text address, Answer<Scene*> done);
    static void Unload(Scene& scene);  // destroys its nodes now
    static void UnloadAll();  // tests start and end with it

private:
    friend Node;
    void Adopt(std::unique_ptr<Node> root);
    std::unique_ptr<Node> Take(Node& root);
    std::vector<std::unique_ptr<Node>> _roots;
};

}
