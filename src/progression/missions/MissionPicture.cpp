#include "progression/missions/MissionPicture.h"

#include "content/downloads/SpriteManagers.h"

REGISTER(MissionPicture) {
    FIELDS(picture, loading);
}

void MissionPicture::Show(const std::string& newIcon) {
    icon = newIcon;
    Refresh();
}

void MissionPicture::OnEnable() {
    if (MissionsDownloadManager* packs = MissionsDownloadManager::Get())
        packs->OnBundleLoadedInRam.WhileActive(this, &MissionPicture::OnPictureLoaded);
    Refresh();
}

void MissionPicture::Refresh() {
    const MissionsDownloadManager* packs = MissionsDownloadManager::Get();
    const MissionBundleData* data = packs ? packs->GetMissionBundleData(icon) : nullptr;
    picture->Object().SetActive(data != nullptr);
    loading->SetActive(!data);
    if (data) picture->SetSprite(data->sprite.Get());
}

void MissionPicture::OnPictureLoaded(const std::string& loadedIcon, Sprite* /*sprite*/) {
    if (loadedIcon == icon) Refresh();
}
