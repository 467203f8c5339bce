#pragma once

#include <string>
#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

struct TierConfig;

/// The card of a tier: what it costs and brings, its lock, and the tap that leads into a match. In rooms with friends it shows the pictures
/// alone.
class UITierItem final : public Component {
public:
    Ref<ImageView> TierSnap, TierLogo, ImgBg, ImgTierImageStroke, BgLock, BgDownloading, bgTicket, bgUnlock;
    Ref<ImageView> downloadingProgress, downloadingProgressStroke;
    std::vector<Ref<ImageView>> ImgBoxBgs;
    Ref<Text> TfTitle, tfPrizeLabel, TfPrizeValue, TfOnlineLabel, TfOnlineValue, TfFeeLabel, TfFeeValue, TfNewHoles;
    Ref<Text> tfDownloadingProgress, tfLoading, tfDownloadingErrorBtnLabel, tfLocked, tfComingSoon, txTicketCount;
    Ref<SceneObject> newHoleObj, content, downloadingRoot, downloadingErrorRoot, iconLoadingImages, descriptionRoot, lockedRoot;
    Ref<SceneObject> comingSoonGo, glowCard, GOTicket, unlockGO, fxUnlock;
    Ref<TextGradient> bgGradient;
    std::vector<Ref<Outline>> ShadowsList;
    Ref<CanvasGroup> comingSoonAlphaGroup;
    Ref<RectPlace> FeeCoverLine;
    Ref<ClipPlayer> anim, lockedGoAnimation, ticketAnim;
    std::string flipForInfoClip, flipForPlayClip;
    bool isChallengeTierItem = false;
    float unlockBeginTime = 1, unlockEndTime = 1, glowDelay = 1;  // seconds

    bool BtnsEnabled = false;  // written by the carousel: it is in the middle

    void Setup(int tier);
    /// The free ones that the player has for it.
    void SetupTicket();
    int TierId() const { return tierId; }
    const TierConfig* InternalTierConfig() const;
    bool IsComingSoon() const;
    bool HasFreeTickets() const;
    /// The ticket's own, or the usual one until it comes.
    static Sprite* TicketPicture(int ticketId);
    void OnItemChanged(bool isCurrentlyActive);

    // Taps
    void Signal_OnBtTierRelease();
    void Signal_OnLockedTierRelease();
    void Signal_OnBtInfoRelease();
    void Signal_OnBtBackToPlayRelease();

    void OnFrame() override;

private:
    void SetupColours(const TierConfig& tier);
    void SetupTexts(const TierConfig& tier);
    void SetupImages(const TierConfig& tier);
    void SetupNewHoles();
    void SetupLock(const TierConfig& tier);
    void SetFreeTicket(bool playAnimation);
    void OnPictureLoaded(const std::string& pack);

    bool IsFirstUnlocked() const;
    void StartUnlocking();
    Routine Unlock();
    Routine GlowLater();

    /// True when everything that the tier may play on is there; what isn't begins to come.
    bool RequestContent(const TierConfig& tier) const;
    void ShowDownload();
    void ShowDownloadProgress();
    void ShowFailure();
    void OnDownloadFailed(const std::string& pack);
    Routine WaitForConfiguration();

    int tierId = 0;
    float bestProgress = 0;  // of the download that is shown
    double lastGain = 0;     // when it came so far
    bool isDisplayingInfo = false;
    RoutineHandle waitingForConfiguration, unlocking;
};
