#pragma once

#include <string>
#include <vector>

namespace Zelk {

class ILocalizationManager;

struct ShippingCountry {
    struct Region {
        std::string name, shortCode;  // "California", "CA"
    };
    std::string countryName, countryShortCode;  // "United States", "US"
    std::vector<Region> regions = {};
};

// All countries by their names, read on first use. Their regions are those of Debian's iso-codes; without that package
// there are none.
const std::vector<ShippingCountry>& ShippingCountries();
// In the player's language.
std::string CountryName(const std::string& shortCode, ILocalizationManager& texts);

// As the player has typed it. It never goes into a log.
struct ShippingAddress {
    std::string FirstName, LastName, Address1, Address2, City;
    std::string Country;  // its short code
    std::string Zip, Province, Email, Phone;

    bool RequiredFieldsFilled() const;  // all but the second line and the province
    // In several lines, for the summaries.
    std::string RecipientText() const;
    std::string AddressText(ILocalizationManager& texts) const;
};

}  // namespace Zelk
