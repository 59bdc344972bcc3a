/*
 * Runs the address form: it links the text fields, fills the country and province lists and
 * gathers the entries into a ShippingAddress. _countries runs parallel to the country dropdown's
 * options, so the selected index finds the country, and a new choice rebuilds the provinces from
 * it. InitWithContextInternal has to fill _countries before an address can be created.
 */
#include "store/vip/UiAddressFields.h"

#include "core/text/ILocalizationManager.h"
#include "core/text/PlainLetters.h"

namespace Zelk {

DESCRIBE(UiAddressFields, BASE(ContextedUiBehaviour), FIELD(firstNameField), FIELD(lastNameField), FIELD(emailField),
         FIELD(phoneField), FIELD(address1Field), FIELD(address2Field), FIELD(cityField), FIELD(zipField),
         FIELD(countryDropdown), FIELD(provinceDropdown));

std::vector<base::Ref<engine::TextInput>> UiAddressFields::Fields() const {
    // This order also decides where Submit leads and which empty field is focused first. Zip comes
    // before city.
    return {firstNameField, lastNameField, emailField, phoneField, address1Field, address2Field, zipField, cityField};
}

void UiAddressFields::OnCreate() {
    const auto fields = Fields();
    for (size_t i = 1; i < fields.size(); i++) {
        fields[i]->previous = fields[i - 1];
        fields[i - 1]->next = fields[i];
        // The next field is captured by value, because the local list is gone when the event
        // comes. The last field gets no such handler.
        fields[i - 1]->Submitted.Add(this, [next = fields[i]](const std::string&) { next->Focus(); });
    }
    countryDropdown->Chosen.Add(this, [this](int) { UpdateProvinceDropdown(); });
    ContextedUiBehaviour::OnCreate();
}

void UiAddressFields::InitWithContextInternal(IContext& context) {
    const auto texts = context.Resolve<ILocalizationManager>();
    // The key only sorts, and the name beside it is what the player sees. A multimap keeps
    // countries whose keys happen to be equal.
    std::multimap<std::string, std::pair<std::string, const ShippingCountry*>> sorted;
    for (const ShippingCountry& country : ShippingCountries()) {
        const std::string name = CountryName(country.countryShortCode, *texts);
        // The pointer outlives this method, since the list behind ShippingCountries is static.
        sorted.emplace(ToPlainLetters(name), std::pair(name, &country));
    }
    std::vector<std::string> names;
    for (const auto& [key, country] : sorted) {
        names.push_back(country.first);
        _countries.push_back(country.second);
    }
    const auto usual = std::ranges::find(_countries, "US", &ShippingCountry::countryShortCode);
    countryDropdown->SetOptions(std::move(names), int(usual - _countries.begin()));
    // The preselected country needs its provinces too, before the player has chosen anything.
    UpdateProvinceDropdown();
}

void UiAddressFields::UpdateProvinceDropdown() {
    std::vector<std::string> names;
    for (const auto& region : ChosenCountry().regions) names.push_back(region.name);
    provinceDropdown->SetOptions(std::move(names));
}

void UiAddressFields::FocusFirstEmptyField() {
    for (const auto& field : Fields()) {
        // The second address line may stay empty, so it is passed over.
        if (field->Text().empty() && field != address2Field) return field->Focus();
    }
}

ShippingAddress UiAddressFields::CreateShippingAddress() const {
    const ShippingCountry& country = ChosenCountry();
    std::string province;
    // A negative index means that no province is selected, and the field stays empty.
    if (provinceDropdown->Selected() >= 0) {
        const auto& region = country.regions.at(size_t(provinceDropdown->Selected()));
        // An address in the US gets "CA", one elsewhere the region's full name.
        province = country.countryShortCode == "US" ? region.shortCode : region.name;
    }
    return {.FirstName = firstNameField->Text(),
            .LastName = lastNameField->Text(),
            .Address1 = address1Field->Text(),
            .Address2 = address2Field->Text(),
            .City = cityField->Text(),
            .Country = country.countryShortCode,
            .Zip = zipField->Text(),
            .Province = province,
            .Email = emailField->Text(),
            .Phone = phoneField->Text()};
}

}  // namespace Zelk
