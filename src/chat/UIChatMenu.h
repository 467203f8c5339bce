#pragma once

#include <vector>

#include "chat/ChatIDs.h"
#include "engine/canvas/Text.h"
#include "engine/objects/Component.h"

class UIChatBaloon;

/// A page on which players chat. It has a UIChatMenu with a UIChatPanel, and a UIChatPlayer for each of them.
class IChatPage {
public:
    virtual ~IChatPage() = default;
    virtual void OnChatPanelClosed() = 0;
    virtual void SendChat(ChatIDs id, ChatCategories category) = 0;
    virtual ChatCategories GetDefaultChatCategory() const = 0;
};

/// What the player can say: the phrases of the page's category, and faces. A tap says it and closes the panel.
class UIChatPanel final : public Component {
public:
    Ref<SceneObject> chatScrollerContentTransform;  // its children are the phrases

    /// Hides it. The page must outlive it.
    void Init(IChatPage& chatPage);
    void Show();
    void Hide();
    void SendChat(ChatIDs id, ChatCategories category);

private:
    IChatPage* page = nullptr;
};

/// The button that opens the panel, in whose place the panel comes.
class UIChatMenu final : public Component {
public:
    Ref<UIChatPanel> ChatMenuGo;
    Ref<SceneObject> btShowChat;

    void SetChatButtonActive(bool active) { btShowChat->SetActive(active); }
    void OnChatShowClick();
    void OnChatHideClick() { btShowChat->SetActive(true); }
};

/// One thing to say.
class UIChatBaloon final : public Component {
public:
    ChatCategories ChatCategory = ChatCategories::emoticon;
    ChatIDs ChatID = ChatIDs::invalid;
    Ref<Text> BalloonText;  // none for a face

    void Setup(ChatIDs id, ChatCategories category);
    void OnBalloonClick();
};
