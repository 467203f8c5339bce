#include "shop/ShopSession.h"

#include "protocol/Request.h"
#include "shop/Store.h"

void ShopSession::StartStore(const golf::session_state& state) {
    if (Store* store = Store::Instance()) store->StartSession(state.is_paying_customer);
}
