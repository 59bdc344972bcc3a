#pragma once

#include "engine/ui/TextInput.h"
#include "store/vip/ShippingAddress.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/choices/Dropdown.h"

namespace Zelk {

// "vip/AddressForm": an address to fill in.
class UiAddressFields : public ContextedUiBehaviour {
public:
    DESCRIBED;
    ShippingAddress CreateShippingAddress() const;
    void FocusFirstEmptyField();

protected:
    void OnCreate() override;
    void InitWithContextInternal(IContext& context) override;

private:
    std::vector<base::Ref<engine::TextInput>> Fields() const;  // in the order of the Tab key
    const ShippingCountry& ChosenCountry() const { return *_countries.at(size_t(countryDropdown->Selected())); }
    void UpdateProvinceDropdown();

    base::Ref<engine::TextInput> firstNameField, lastNameField, emailField, phoneField, address1Field, address2Field,
        cityField, zipField;
    base::Ref<Dropdown> countryDropdown, provinceDropdown;
    std::vector<const ShippingCountry*> _countries;  // in the order of their names in the player's language
};

}  // namespace Zelk
