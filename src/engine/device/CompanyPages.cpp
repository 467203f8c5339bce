#include "engine/device/CompanyPages.h"

#include "engine/device/OutsideApps.h"
#include "engine/objects/TypeInfo.h"

REGISTER(CompanyPagesStandIn) {
    Field("address", &CompanyPagesStandIn::address);
}

std::unique_ptr<CompanyPages> CompanyPages::MakeStandIn() {
    return std::make_unique<CompanyPagesStandIn>();
}

void CompanyPagesStandIn::Show(CompanyPage page, std::string) {
    shown.push_back(page);
    if (!address.empty()) Browser::Open(address + std::string(Name(page)) + ".html");
}
