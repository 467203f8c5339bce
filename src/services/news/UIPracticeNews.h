#pragma once

#include <vector>

#include "engine/canvas/ScrollView.h"
#include "ui/screens/UIObject.h"

/// Stands in for the maker's board of news, and says so.
class UIPracticeNews final : public UISharedObject {
public:
    Ref<ScrollView> messages;

    /// From now on the practice board looks like this, and has something to tell; without it nothing is seen of it.
    static void Serve();

    void Signal_OnClose();

    bool OwnsBackKey() const override { return true; }
    void OnBackButton() override { Signal_OnClose(); }
    void OnWake() override;
    void InvokeShowStart() override;

private:
    static void Present(bool isShown);
    void List();

    std::vector<Ref<SceneObject>> rows;
};
