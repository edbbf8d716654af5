#include "engine/dialog.h"

#include "engine/canvas.h"
#include "engine/input.h"
#include "engine/label.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/template.h"

namespace Engine {

namespace {

std::vector<Weak<Component>> open;  // the last has the back key

class Question final : public Component, public IPointerClick {
public:
    bool hasChoice = false;
    Answer<bool> done;

    void OnPointerClick(PointerEvent& event) override {
        for (Node* over = event.over.Get(); over && over != node; over = over->Parent()) {
            if (over->name == "Accept") return Close(true);
            if (over->name == "Refuse") return Close(false);
        }
    }

protected:
    void OnEnabled() override { open.push_back(this); }
    void OnDisabled() override {
        std::erase_if(open, [this](auto& question) { return question == this; });
    }
    void OnTick() override {
        if (open.back() != this || !Input::BackKeyDown()) return;
        Input::TakeBackKey();
        Close(!hasChoice);
    }

private:
    void Close(bool accepted) {
        node->Destroy();
        node->SetActive(false);
        std::exchange(done, nullptr)(accepted);
    }
};

}

void Dialog::Show(Text title, Text message, Text accept, Text refuse, Answer<bool> done) {
    Node& node = Assets::Load<Template>("ui/common/Dialog")->Instantiate();
    node.SurviveSceneChanges();
    auto write = [&](const char* path, const Text& text) {
        Node& label = *node.FindDeep(path);
        label.SetActive(!text.Empty());
        label.GetFirstInChildren<Label>(true)->text = text;
    };
    write("Title", title);
    write("Message", message);
    write("Accept", accept);
    write("Refuse", refuse);
    auto& question = node.Add<Question>();
    question.hasChoice = !refuse.Empty();
    question.done = std::move(done);
}

}
