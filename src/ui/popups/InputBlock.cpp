#include "ui/popups/InputBlock.h"

#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

namespace {

struct Held {
    ~Held() {
        if (UIManager::Instance) UIManager::Instance->Hide<UIInputBlockingPopup>();
    }
};

}  // namespace

InputBlock InputBlock::Hold() {
    static std::weak_ptr<Held> shared;
    std::shared_ptr<Held> held = shared.lock();
    if (!held) shared = held = std::make_shared<Held>();
    if (UIManager::Instance) UIManager::Instance->Show<UIInputBlockingPopup>();  // something may have closed all popups meanwhile
    InputBlock block;
    block.held = std::move(held);
    return block;
}
