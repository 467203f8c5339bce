/*
 * Remembers each page asked for and, given an address ending in a slash, opens it.
 */
#include "engine/device/CompanyPages.h"

#include "engine/device/OutsideApps.h"

void CompanyPagesStandIn::Show(CompanyPage page, std::string) {
    shown.push_back(page);
    if (!address.empty()) Browser::Open(address + std::string(Name(page)) + ".html");
}
