#pragma once

#include "core/scene/Manager.h"
#include "menu/doors/VideoLadder.h"
#include "net/Question.h"
#include "protocol/Codec.h"

namespace golf {
struct req;
struct video_progressive;
}  // namespace golf

/// The ladder of prizes for one video after the other, as the server has told it last.
class ProgressiveReward final : public Manager<ProgressiveReward>, public IVideoLadder {
public:
    void StartSession(const golf::Optional<golf::video_progressive>& newLadder);
    /// A video was paid.
    void Take(const golf::req& answer);

    const golf::video_progressive* Ladder() const override { return ladder ? &*ladder : nullptr; }
    int GetResetTime() const override;
    void Watch() override;

    void OnWake() override;
    void OnFrame() override;

private:
    void Renew(const golf::video_progressive& newLadder);
    void AskForNewLadder();

    golf::Optional<golf::video_progressive> ladder;
    double toldAt = 0;  // native time
    Question reset;
    double nextReset = 0;
};
