#include "services/news/UIPracticeNews.h"

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/device/NewsBoard.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Settings.h"
#include "ui/screens/UIManager.h"

REGISTER(UIPracticeNews, UISharedObject) {
    FIELDS(messages);
    METHODS(Signal_OnClose);
}

namespace {

constexpr struct {
    const char *icon, *title, *text;
} news[] = {{"icon_season", "practice_news_season", "practice_news_season_text"},
            {"icon_target", "practice_news_shot", "practice_news_shot_text"},
            {"icon_friends", "practice_news_friends", "practice_news_friends_text"}};
constexpr int newsCount = std::size(news);
constexpr const char* readKey = "practice_news_read";  // so many the player has seen at an earlier time

}  // namespace

void UIPracticeNews::Serve() {
    auto& board = Services::Script<NewsBoardStandIn>();
    board.screen = Present;
    board.messages = newsCount;
    board.unread = newsCount - Settings::Player().GetInt(readKey);
}

void UIPracticeNews::Present(bool isShown) {
    UIPracticeNews& board = *UIManager::Instance->Get<UIPracticeNews>();
    isShown ? UIManager::Instance->Show(board) : UIManager::Instance->Hide(board);
}

void UIPracticeNews::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = OffsetType::SpecialNotice + 1;
}

void UIPracticeNews::InvokeShowStart() {
    UISharedObject::InvokeShowStart();
    if (rows.empty()) List();
    int unread = newsCount - Settings::Player().GetInt(readKey);
    for (const Ref<SceneObject>& row : rows) row->FindDeep("unread")->SetActive(unread-- > 0);
    Settings::Player().SetInt(readKey, newsCount);
    messages->ScrollToTop();
}

void UIPracticeNews::List() {
    for (const auto& [icon, title, text] : news) {
        SceneObject* row = rows.emplace_back(Layout::Create("newsRow", &messages->content->Object())).Get();
        row->FindDeep("icon")->Get<ImageView>()->SetSpriteNamed(icon);
        row->FindDeep("tfTitle")->Get<Text>()->SetKey(title);
        row->FindDeep("tfText")->Get<Text>()->SetKey(text);
    }
}

void UIPracticeNews::Signal_OnClose() {
    Services::Get<NewsBoard>().DismissBoard();
}
