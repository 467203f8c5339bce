#include "seasons/pass/AnimationQueue.h"

REGISTER(AnimationQueue) {}

void AnimationQueue::StartQueue(const std::vector<Step>& steps) {
    StopQueue();
    queue->assign(steps.begin(), steps.end());
    PlayNext();
}

void AnimationQueue::PlayNext() {
    if (!queue->empty()) queue->front().player->Restart(queue->front().clip);
}

void AnimationQueue::StopQueue() {
    if (!queue->empty() && queue->front().player) queue->front().player->Stop();
    queue->clear();
    OnQueueOver.Clear();
}

void AnimationQueue::OnFrame() {
    if (queue->empty() || queue->front().player->IsPlaying()) return;
    queue->pop_front();
    PlayNext();
    if (queue->empty()) OnQueueOver.Raise();
}
