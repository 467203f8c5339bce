#pragma once

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"

/// What was bought and came when nobody waited for it any more: shown in the shop at once, elsewhere as soon as the home page is clear.
class LateGoods final : public Manager<LateGoods> {
public:
    void OnWake() override;

private:
    void Keep(const std::string& product, Prizes& goods);
    void Show();

    NotCloned<Prizes> waiting;
};
