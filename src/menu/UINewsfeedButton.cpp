#include "menu/UINewsfeedButton.h"

#include "menu/Menu.h"
#include "menu/doors/Newsfeed.h"

REGISTER(UINewsfeedButton) {
    FIELDS(NewsButton, NewsBadge, NewsNumber);
    METHODS(Signal_OnBtNewsRelease);
}

void UINewsfeedButton::SetNewsNumber(int unread) {
    NewsNumber->SetText(unread < 1 ? "" : std::to_string(unread));
    NewsBadge->SetActive(unread > 0);
}

void UINewsfeedButton::Signal_OnBtNewsRelease() {
    INewsfeed* news = RoomAbove<INewsfeed>();
    if (!news || !news->ShowBoard()) Menu::Open("UIWhatsNewPopup");
}
