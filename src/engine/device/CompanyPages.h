#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/device/Services.h"

enum class CompanyPage {
    CustomerSupport,
    MoreGames,
    CorporateInfo,
    PrivacyPolicy,
    TermsAndConditions,
    StudioSupport,
    StudioPrivacyPolicy,
    StudioTermsAndConditions
};
VALUE_NAMES(CompanyPage, CustomerSupport, MoreGames, CorporateInfo, PrivacyPolicy, TermsAndConditions, StudioSupport, StudioPrivacyPolicy,
            StudioTermsAndConditions)

/// The maker's own pages outside the game.
class CompanyPages : public OutsideService {
public:
    using StandIn = class CompanyPagesStandIn;

    /// False where nothing would open.
    virtual bool AreThere() const = 0;
    virtual void Show(CompanyPage page, std::string gameId = {}) = 0;
};

/// Opens the pages in the browser, below one address.
class CompanyPagesStandIn final : public CompanyPages {
public:
    using Interface = CompanyPages;

    std::string address;  // "https://.../"; empty: only remembers what was asked for
    std::vector<CompanyPage> shown;

    bool AreThere() const override { return !address.empty(); }
    void Show(CompanyPage page, std::string gameId) override;
};
