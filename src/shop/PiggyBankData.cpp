#include "shop/PiggyBankData.h"

REGISTER(PiggyBankData) {
    Field("boxMdl", &PiggyBankData::boxMdl);
    Field("runtimeAnimatorController", &PiggyBankData::runtimeAnimatorController);
    Field("FxOpen", &PiggyBankData::FxOpen);
}
