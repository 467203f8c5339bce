#pragma once

#include "protocol/Request.h"

namespace golf {

/// What is carried by kinds whose content isn't named after them; the others follow by themselves from Request.proto.
template <typename T, auto place>
struct ContentIn {
    using Type = T;
    static constexpr auto field = place;
};
template <>
struct ContentOf<req::new_achievements> : ContentIn<int, &req::achievement_id> {};
template <>
struct ContentOf<req::achievement_reward_request> : ContentIn<int, &req::achievement_id> {};
template <>
struct ContentOf<req::pom_prize_request> : ContentIn<std::string, &req::pom_id> {};
template <>
struct ContentOf<req::season_state> : ContentIn<season_state, &req::season_pass_updated_event> {};
template <>
struct ContentOf<req::season_skip_rank> : ContentIn<skip_rank_response, &req::skip_rank_response_data> {};

/// A message with what belongs to its type: `Message<req::ping>({.id = 5})`.
template <req::type_enum type>
req Message(typename ContentOf<type>::Type content) {
    req message;
    message.type = type;
    message.*ContentOf<type>::field = std::move(content);
    return message;
}

/// One that carries nothing, or is filled in afterwards.
inline req Message(req::type_enum type) {
    req message;
    message.type = type;
    return message;
}

}  // namespace golf
