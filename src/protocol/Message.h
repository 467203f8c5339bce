#pragma once

#include "protocol/Request.h"

namespace golf {

/// A message with what belongs to its type: `Message<req::ping>({.id = 5})`. For the few whose content has a name of its own, see
/// Request.proto.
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
