#pragma once

#include <map>
#include <memory>

#include "core/containers/QueuePool.h"
#include "seasons/pass/UISeasonItem.h"

/// Lends the views of prizes, so that a long track scrolls without making new ones.
class UISeasonItemPool final : public Component {
public:
    /// A view in somebody's hands, with what it was lent as.
    struct SeasonItemPoolData {
        Ref<UISeasonItem> item;
        UISeasonItemType type = UISeasonItemType::CHEST;
    };

    /// Shows a prize in the middle of `place`, in the view that is lent already if it suits.
    void Show(SeasonItemPoolData& loan, const UISeasonItemData& data, ItemDataStatus prevItemStatus, SceneObject& place);
    void Return(SeasonItemPoolData& loan);

private:
    using Items = QueuePool<UISeasonItem>;
    Items& PoolOf(UISeasonItemType type);

    NotCloned<std::map<std::string, std::unique_ptr<Items>>> pools;  // by the layout of the views
};
