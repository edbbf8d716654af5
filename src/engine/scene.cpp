/*
 * Keeps the list of loaded scenes, which owns them, and each scene owns its root nodes. Load()
 * adds a scene and fills it from a template. Two plain pointers into the list mark the active and
 * the lasting scene; Unload() clears them, and the next call of Active() or Lasting() makes a new
 * scene.
 */
#include "engine/scene.h"

#include "engine/app.h"
#include "engine/template.h"

namespace Engine {

namespace {

std::vector<std::unique_ptr<Scene>> scenes;
Scene* activeScene = nullptr;
Scene* lastingScene = nullptr;

}

Scene::Scene(Text name, Text path) : name(std::move(name)), path(std::move(path)) {}
Scene::~Scene() = default;

Scene& Scene::Add(Text name, Text path) {
    scenes.push_back(std::make_unique<Scene>(std::move(name), std::move(path)));
    return *scenes.back();
}

Scene& Scene::Load(const Text& address) {
    auto file = Assets::Load<Template>(address);
    if (!file) throw InvalidArgument(Concat("There is no scene ", address));
    Scene& scene = Add(file->name, address);
    try {
        file->Fill(scene);
    } catch (...) {
        // Takes the half-filled scene out of the list again before the caller learns of the
        // failure.
        Unload(scene);
        throw;
    }
    return scene;
}

void Scene::LoadAdditive(Text address, Answer<Scene*> done) {
    MainThread::Post([address = std::move(address), done = std::move(done)] {
        Scene* scene = nullptr;
        try {
            scene = &Load(address);
        } catch (...) {
            MainThread::Report(Concat("Scene ", address));
        }
        // Called outside the try block, so an exception from the receiver isn't reported as a
        // failure to load.
        done(scene);
    });
}

Scene& Scene::Active() {
    if (!activeScene) activeScene = &Add("Main");
    return *activeScene;
}
void Scene::SetActive(Scene& scene) {
    activeScene = &scene;
    Time::MarkSceneLoad();
}

Scene& Scene::Lasting() {
    if (!lastingScene) lastingScene = &Add("Lasting");
    return *lastingScene;
}

Scene* Scene::Named(std::string_view name) {
    for (auto& scene : scenes) {
        if (scene->name == name) return scene.get();
    }
    return nullptr;
}

const std::vector<std::unique_ptr<Scene>>& Scene::All() {
    return scenes;
}

Node* Scene::Find(std::string_view path) const {
    auto name = path.substr(0, path.find('/'));
    for (auto& root : _roots) {
        if (root->name != name) continue;
        if (name.size() == path.size()) return root.get();
        // For "Canvas/Header", the root "Canvas" is asked for "Header". Roots may share a name, so
        // the search goes on if this one has no such node.
        if (Node* found = root->Find(path.substr(name.size() + 1))) return found;
    }
    return nullptr;
}

void Scene::AddRoot(std::unique_ptr<Node> root) {
    Node& node = *root;
    _roots.push_back(std::move(root));
    node.UpdateAfterMove(this);
}

std::unique_ptr<Node> Scene::DetachRoot(Node& root) {
    // The node must be a root of this scene, since the result of the search is used unchecked.
    auto at = std::ranges::find(_roots, &root, [](auto& r) { return r.get(); });
    auto detachedRoot = std::move(*at);
    _roots.erase(at);
    return detachedRoot;
}

void Scene::Unload(Scene& scene) {
    while (!scene._roots.empty()) scene._roots.back()->DestroyNow();
    if (activeScene == &scene) activeScene = nullptr;
    if (lastingScene == &scene) lastingScene = nullptr;
    // This frees the scene, so the reference is invalid from here on.
    std::erase_if(scenes, [&](auto& s) { return s.get() == &scene; });
}

void Scene::UnloadAll() {
    while (!scenes.empty()) Unload(*scenes.back());
}

}
