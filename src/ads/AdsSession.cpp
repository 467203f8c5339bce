#include "ads/AdsSession.h"

#include "ads/GolfVideoAds.h"

void AdsSession::TakeVideoAds(const golf::session_state& state) {
    GolfVideoAds::GetOrCreate(true)->OnSessionState(state);
}
