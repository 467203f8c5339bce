// Boxes: those of matches in their four slots, and plain ones.
#include <algorithm>
#include <array>

#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/Drops.h"
#include "server/rewards/FreeBonus.h"
#include "server/rewards/PiggyBanks.h"
#include "server/rewards/TimedBoxes.h"
#include "server/rewards/Videos.h"

static TimedBoxes BoxesOf(Client& client) {
    return TimedBoxes(client.player, client.server.sheets, client.server.WallClock());
}

EXCHANGE(start_timed_bag_for_slot_request) {
    const int slot = request.start_timed_bag_for_slot_request_field.OrDefault().slot;
    golf::req answer = golf::Message(golf::req::start_timed_bag_for_slot_response);
    golf::start_timed_bag_for_slot_response& result = answer.start_timed_bag_for_slot_response_field.Make();
    TimedBoxes boxes = BoxesOf(client);
    result.result = boxes.StartTimer(slot);
    result.user_timed_bags = boxes.Slots();
    // The game takes the first one for the box that it asked about.
    std::ranges::stable_partition(result.user_timed_bags, [&](const golf::user_timed_bag& box) { return box.slot == slot; });
    client.Send(answer);
}

EXCHANGE(open_timed_bag_for_product_request) {
    golf::req answer = golf::Message(golf::req::open_timed_bag_for_product_response);
    const int before = client.player.Owned(Player::Cash);
    answer.open_timed_bag_for_product_response_field.Make().result =
        BoxesOf(client).Buy(request.open_timed_bag_for_product_request_field.OrDefault().slot);
    const int now = client.player.Owned(Player::Cash);
    answer.user_info_update_data =
        golf::user_info_update{.type = golf::user_info_update::cash, .delta_amount = now - before, .final_amount = now};
    client.Send(answer);
}

EXCHANGE(open_timed_bag_for_slot_request) {
    golf::req answer = golf::Message(golf::req::open_timed_bag_for_slot_response);
    golf::open_timed_bag_for_slot_response& result = answer.open_timed_bag_for_slot_response_field.Make();
    TimedBoxes boxes = BoxesOf(client);
    const int slot = request.open_timed_bag_for_slot_request_field.OrDefault().slot;
    const int box = boxes.Find(slot) ? static_cast<int>(boxes.Find(slot)->id) : 0;
    const bool leavesRoomForCard = Videos::HasCardFor(box, server.sheets);
    result.items_won = boxes.Open(slot, server.random, Drops::MostEntries - leavesRoomForCard);
    if (leavesRoomForCard && !result.items_won.empty()) {
        Videos(server, client.player).OfferCard(box);
        result.video_card_available = true;
    }
    result.result = result.items_won.empty() ? golf::open_timed_bag_for_slot_response::timed_bag_not_ready
                                             : golf::open_timed_bag_for_slot_response::success;
    result.user_timed_bags = boxes.Slots();
    client.Send(answer);
    if (!result.items_won.empty()) PiggyBanks::OnBoxOpened(client, box);
}

EXCHANGE(bag_request) {
    constexpr std::array boxes = {3000, 3001, 3002};
    constexpr int legendary = 3003;
    const auto type = static_cast<size_t>(request.bag_request_data.OrDefault().type);
    Player& player = client.player;
    int box = type < boxes.size() ? boxes[type] : 0;
    if (type == golf::bag_request::common && player.Owned(box) < 1) box = legendary;  // the game asks for these as for common ones

    golf::req answer = golf::Message(golf::req::bag_response);
    golf::bag_response& result = answer.bag_response_data.Make();
    result.result = golf::bag_response::bag_not_owned;
    if (box != 0 && player.Owned(box) > 0) {
        result.result = golf::bag_response::success;
        result.items_won = Drops::OfBox(server.sheets, box, player, server.random);
        player.Give(box, -1);
        Drops::Give(player, result.items_won, server.sheets);
    }
    result.products = Drops::PlainBoxesOf(player);
    client.Send(answer);
    if (result.result == golf::bag_response::success) PiggyBanks::OnBoxOpened(client, box);
}

EXCHANGE(collect_free_bonus_request) {
    const bool isBox = request.collect_free_bonus_request_data.OrDefault().type == golf::collect_free_bonus_request::chest;
    client.Send(golf::Message<golf::req::collect_free_bonus_response>(
        FreeBonus(server, client.player).Collect(isBox ? golf::free_bonus::chest : golf::free_bonus::coins)));
}
