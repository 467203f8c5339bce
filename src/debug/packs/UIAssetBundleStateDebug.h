#pragma once

#include "debug/packs/UIAssetBundleBaseDebug.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"

class UIAssetBundleStateDebug;

/// Where a pack is: on the disk, or in memory.
class UIBundlePlaceDebug final : public Component {
public:
    Ref<ImageView> background;
    Ref<Text> title, errorPoints;
    Ref<SceneObject> errors;
    Ref<Slider> progress;

    /// A progress below 0 isn't shown.
    void Show(const std::string& state, const char* colour, const Corvalen::ZOAssetBundles::CumulativeErrors& failures, float part);
};

/// Somebody who wants a pack in memory.
class UIRequestorDebug final : public Component {
public:
    Ref<Text> RequestorName;
    Ref<Corvalen::ZOAssetBundles::IBundleRequestor> requestor;
    Ref<UIAssetBundleStateDebug> myAssetBundleStateDebug;

    void Signal_OnRemoveButtonClick();
};

/// Another pack that needs one.
class UIDependantBundleDebug final : public Component {
public:
    Ref<Text> DependantBundleName, DependantBundleState;
    const Corvalen::ZOAssetBundles::AssetBundleState* dependantBundleState = nullptr;

    void RefreshGfx();
};

/// A pack in the list. A tap on its place on the disk changes whether it is wanted there; one on its place in memory shows who wants it.
class UIAssetBundleStateDebug final : public UIAssetBundleBaseDebug {
public:
    Ref<ImageView> selection, priority, inRamByDefault, requestors, ramDependants, cacheDependants;
    Ref<Text> grade, bundleName, managed, cacheCriteria, requestorCount, ramDependantCount, cacheDependantCount;
    Ref<UIBundlePlaceDebug> storing, loading;

    // The control panel below the line
    Ref<SceneObject> loadingControl, requestorList, dependantList;
    Ref<ImageView> inRamByDefaultCheck;

    void RefreshGfx() override;
    /// Draws the eye to it for two seconds.
    void Select() { isSelecting = true; }
    void ShowLoadingControl(bool on);

    void Signal_OnStoringStateTap();
    void Signal_OnLoadingStateTap();
    void Signal_ToggleInRamByDefault();
    void Signal_AddFakeRequestor();
    void Signal_RemoveRequestor(Corvalen::ZOAssetBundles::IBundleRequestor& requestor);

    void OnEnable() override;

private:
    void ShowSelection();
    void ShowPriority();
    void ShowUsage();
    void SynchRequestors();
    void SynchDependants();
    static void ShowCount(const Ref<ImageView>& background, const Ref<Text>& label, size_t count);

    bool isSelecting = false;
    double enabledTime = 0;
    std::vector<Ref<UIRequestorDebug>> shownRequestors;
    std::vector<Ref<UIDependantBundleDebug>> shownDependants;
};
