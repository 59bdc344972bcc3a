/*
 * Supplies the countries and regions for an address form and turns an address into text for
 * display. The Countries asset is joined by two-letter code with regions read from a JSON file,
 * sorted by name and kept until the program ends.
 */
#include "store/vip/ShippingAddress.h"

#include "base/File.h"
#include "base/Json.h"
#include "core/text/ILocalizationManager.h"
#include "core/text/TextUtility.h"
#include "engine/assets/Assets.h"
#include "ui/images/Countries.h"

#include <nlohmann/json.hpp>

#include <map>

namespace Zelk {

// Only the largest divisions: states, and not their counties.
static std::map<std::string, std::vector<ShippingCountry::Region>> ReadRegionsByCountry() {
    constexpr const char* file = "/usr/share/iso-codes/json/iso_3166-2.json";
    std::map<std::string, std::vector<ShippingCountry::Region>> regions;
    const auto text = base::ReadFile(file);
    // Without the file the countries are still listed, only without regions.
    if (!text) return regions;
    base::Guard([&] {
        const base::Json divisions = base::ParseJson(*text, file);
        for (const base::Json& division : divisions.at("3166-2")) {
            const auto code = division.at("code").get<std::string>();  // "US-CA"
            // "US-CA" is filed under "US" with the short code "CA": two letters of country, a
            // hyphen, then the rest.
            if (!division.contains("parent"))
                regions[code.substr(0, 2)].push_back({division.at("name").get<std::string>(), code.substr(3)});
        }
    });
    return regions;
}

static std::vector<ShippingCountry> ReadShippingCountries() {
    const engine::Asset<Countries> known("Countries");
    auto regions = ReadRegionsByCountry();
    std::vector<ShippingCountry> countries;
    for (const auto& [smallCode, country] : known->ByCode) {
        std::string code = smallCode;
        // The region file writes its codes in capitals, so the asset's small ones must be raised
        // to match. The cast is needed because toupper is undefined for negative values.
        for (char& letter : code) letter = char(std::toupper(static_cast<unsigned char>(letter)));
        // For a country without regions the lookup creates an empty list, which sorts and moves
        // like any other.
        std::ranges::sort(regions[code], {}, &ShippingCountry::Region::name);
        countries.push_back({country.Name, code, std::move(regions[code])});
    }
    std::ranges::sort(countries, {}, &ShippingCountry::countryName);
    return countries;
}

const std::vector<ShippingCountry>& ShippingCountries() {
    // Built once and never changed, so pointers to its elements stay valid. UiAddressFields keeps
    // such pointers.
    static const std::vector<ShippingCountry> countries = ReadShippingCountries();
    return countries;
}

std::string CountryName(const std::string& shortCode, ILocalizationManager& texts) {
    const std::string id = "COUNTRY_" + shortCode;
    return texts.ContainsLocalizableText(id) ? texts.getLocalizedText(id)
                                             : Countries::ConvertShortCountryNameToFullName(shortCode);
}

bool ShippingAddress::RequiredFieldsFilled() const {
    const auto required = {&FirstName, &LastName, &Address1, &City, &Zip, &Phone};
    return std::ranges::none_of(required, [](const std::string* field) { return field->empty(); }) &&
           IsValidEmail(Email);
}

std::string ShippingAddress::RecipientText() const { return FirstName + " " + LastName + "\n" + Email + "\n" + Phone; }

std::string ShippingAddress::AddressText(ILocalizationManager& texts) const {
    std::string text = Address1 + "\n";
    if (!Address2.empty()) text += Address2 + "\n";
    // "Los Angeles, CA" with a province, else the city alone.
    text += Province.empty() ? City : City + ", " + Province;
    return text + "\n" + Zip + "\n" + CountryName(Country, texts);
}

}  // namespace Zelk
