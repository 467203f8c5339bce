#include "seasons/leaderboards/UIBoardEmblem.h"

#include "engine/canvas/Sprite.h"

REGISTER(UIBoardEmblem) {
    FIELDS(image);
}

void UIBoardEmblem::Show(LeaderboardCategories category, int league, const std::string& country) {
    Sprite* picture = nullptr;
    switch (category) {
        case LeaderboardCategories::League: picture = Sprite::Find("league_" + std::to_string(league)); break;
        case LeaderboardCategories::Friends: picture = Sprite::Find("sp_Social"); break;
        case LeaderboardCategories::Country: picture = Sprite::Find(country); break;
        default: picture = Sprite::Find("sp_WorldIcon"); break;
    }
    image->SetSprite(picture ? picture : Sprite::Find("DEFAULT"));
}
