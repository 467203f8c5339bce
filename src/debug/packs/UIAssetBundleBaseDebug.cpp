#include "debug/packs/UIAssetBundleBaseDebug.h"

#include "debug/packs/UIZOAssetBundleDebugPage.h"

using namespace Corvalen::ZOAssetBundles;

void UIAssetBundleBaseDebug::Setup(UIZOAssetBundleDebugPage& page, ZOAssetBundlesManager& manager, const AssetBundleState& state) {
    debugPage = &page;
    myManager = &manager;
    assetBundleState = &state;
}

const char* UIAssetBundleBaseDebug::ColourOf(PriorityLayer layer) {
    switch (layer) {
        case PriorityLayer::Low: return "grey-dark";
        case PriorityLayer::High: return "yellow-dark";
        default: return "purple";
    }
}

const char* UIAssetBundleBaseDebug::ColourOf(StoringState state) {
    switch (state) {
        case StoringState::InCache: return "green-dark";
        case StoringState::Downloading: return "blue-dark";
        case StoringState::Clearing: return "red-dark";
        default: return "grey-deep";
    }
}

const char* UIAssetBundleBaseDebug::ColourOf(LoadingState state) {
    switch (state) {
        case LoadingState::InRam: return "green-dark";
        case LoadingState::Loading: return "blue-dark";
        case LoadingState::WaitForUnloading:
        case LoadingState::Unloading: return "red-dark";
        default: return "grey-deep";
    }
}

const char* UIAssetBundleBaseDebug::ColourOf(bool isWanted) {
    return ColourOf(isWanted ? LoadingState::InRam : LoadingState::NotLoaded);
}
