#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/data/Numbers.h"
#include "menu/doors/CollectionFrame.h"
#include "menu/doors/CollectionFrames.h"

namespace {

class UICollectionFrame final : public Component, public ICollectionFrame {
public:
    Ref<ImageView> frameImage;
    Ref<Text> multiplierText;
    Ref<SceneObject> multiplier;  // what holds the text
    std::string DefaultFrameName = "frame_00";

    void SetupForPlayer() override;
    void SetupWithMultiplier(double value, int level, bool overrideForPlayer) override;
    void SetupDefault() override;

    void OnDisable() override { StopListening(); }

private:
    void ShowFrame(const std::string& name);
    void ShowBonus(std::optional<double> bonus);
    void ShowPicture(Sprite* picture);
    void OnFrameLoaded(const std::string& name, Sprite* picture);
    void StopListening();

    std::string awaited;  // the frame whose picture is on its way
};

}  // namespace

REGISTER(UICollectionFrame) {
    FIELDS(frameImage, multiplierText, multiplier, DefaultFrameName);
}

void UICollectionFrame::SetupForPlayer() {
    ICollectionFrames* frames = RoomAbove<ICollectionFrames>();
    if (!frames) return SetupDefault();
    const ICollectionFrames::Look look = frames->OfPlayer();
    ShowFrame(look.frame);
    ShowBonus(look.bonus);
    frames->PlayerChanged.Once(this, &UICollectionFrame::SetupForPlayer);
}

void UICollectionFrame::SetupWithMultiplier(double value, int level, bool overrideForPlayer) {
    if (overrideForPlayer) return SetupForPlayer();
    const ICollectionFrames* frames = RoomAbove<ICollectionFrames>();
    if (!frames) return SetupDefault();
    const ICollectionFrames::Look look = frames->Of(value, level);
    ShowFrame(look.frame);
    ShowBonus(look.bonus);
}

void UICollectionFrame::SetupDefault() {
    ShowFrame({});
    ShowBonus({});
}

void UICollectionFrame::ShowFrame(const std::string& name) {
    StopListening();
    if (name.empty()) return ShowPicture(Sprite::Find(DefaultFrameName));
    ICollectionFrames* frames = RoomAbove<ICollectionFrames>();
    Sprite* picture = frames->FindFrame(name);
    ShowPicture(picture);
    if (picture) return;
    awaited = name;
    frames->FrameLoaded.Once(this, &UICollectionFrame::OnFrameLoaded);
}

void UICollectionFrame::ShowPicture(Sprite* picture) {
    if (!frameImage) return;
    frameImage->SetSprite(picture);
    frameImage->SetAlpha(picture ? 1 : 0);
}

/// 0 without collections: everybody counts once.
void UICollectionFrame::ShowBonus(std::optional<double> bonus) {
    if (!multiplier || !multiplierText) return;
    multiplier->SetActive(bonus.has_value());
    if (bonus) multiplierText->SetText("x" + Numbers::Fixed(*bonus + 1, 1));
}

void UICollectionFrame::OnFrameLoaded(const std::string& name, Sprite* picture) {
    if (name != awaited) return;
    awaited.clear();
    ShowPicture(picture);
}

void UICollectionFrame::StopListening() {
    awaited.clear();
    if (ICollectionFrames* frames = RoomAbove<ICollectionFrames>()) {
        frames->PlayerChanged.RemoveAll(this);
        frames->FrameLoaded.RemoveAll(this);
    }
}
