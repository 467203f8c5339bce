#include "chat/UIRewardData.h"
#include "engine/canvas/CanvasWorld.h"

namespace {

TEST(UIRewardData, HasAFaceForEveryEmoticonAndABotForEveryLevel) {
    CanvasWorld world;
    Assets::LoadText(*Files::Read(ASSETS "/data/chat.xml"), "chat.xml");
    const auto* database = Assets::Find<UIRewardDatabase>("UIRewardDatabase");
    ASSERT_TRUE(database);
    const UIRewardData* data = database->Get("RewardData");
    ASSERT_TRUE(data);

    ASSERT_EQ(data->ChatEmoticons.size(), static_cast<size_t>(ChatIDs::emoticon_5) - static_cast<size_t>(ChatIDs::emoticon_1) + 1);
    for (const Ref<Sprite>& face : data->ChatEmoticons) EXPECT_TRUE(face);
    const auto levels = AllValues<golf::ownership_info::level_type>();
    ASSERT_EQ(data->chatBots.size(), levels.size());
    for (size_t i = 0; i < levels.size(); ++i) EXPECT_EQ(data->chatBots[i]->botType, levels[i]);
}

}  // namespace
