#pragma once

#include "engine/ui/TextInput.h"
#include "store/vip/ShippingAddress.h"
#include "ui/widgets/choices/Dropdown.h"

namespace Zelk {

// "vip/AddressForm": an address to fill in.
class UiAddressFields : public engine::Component {
public:
    DESCRIBED;
    ShippingAddress CreateShippingAddress() const;
    void FocusFirstEmptyField();

protected:
    void OnCreate() override;

private:
    std::vector<base::Ref<engine::TextInput>> Fields() const;  // in the order of the Tab key
    const ShippingCountry& ChosenCountry() const;
    void UpdateProvinceDropdown();

    base::Ref<engine::TextInput> firstNameField, lastNameField, emailField, phoneField, address1Field, address2Field,
        cityField, zipField;
    base::Ref<Dropdown> countryDropdown, provinceDropdown;
};

}  // namespace Zelk
