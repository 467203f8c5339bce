#include "shop/piggybank/PiggyBankNotice.h"

REGISTER(UIPiggyBankProgressNotice, GolfNotification::ProgressNotice) {}
