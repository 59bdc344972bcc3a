#pragma once

#include "base/Json.h"
#include "player/database/TeamData.h"

#include <memory>

// What DbManager keeps for the account and the store. Texts are empty where nothing is known.
namespace Zelk {

ENUM(ProductType, Consumable, NonConsumable, Subscription)

// A product as the store last described it.
struct ProductDataModel {
    DESCRIBED;
    const std::string& PrimaryKey() const { return ID; }

    std::string LocalizedPriceString;
    std::string LocalizedTitle;
    std::string LocalizedDescription;
    std::string IsoCurrencyCode;
    double LocalizedPrice = 0;
    std::string ID;
    std::string StoreSpecificId;
    ProductType Type = ProductType::Consumable;
    bool Enabled = false;
};

// What others see of the player. There is one, without a key.
struct ProfileDataModel {
    DESCRIBED;
    ProfileDataModel() = default;
    ProfileDataModel(std::string userId, std::string displayName);
    // From the loosely typed profile that servers and older games deliver: numbers may be texts, anything may be
    // missing.
    explicit ProfileDataModel(const base::Json& map) { SetData(map); }
    void SetData(const base::Json& map);
    void SetTrophies(const base::Json& map);

    std::string Uid;
    std::string Avatar;
    std::string FacebookAvatar;
    std::string Name;
    std::string DisplayName;
    std::string Country;
    std::string LastUnlockedLocationId;
    std::string HighestPassedLevelId;
    int LastActiveTimeStamp = 0;
    std::optional<RPC::TeamData> TeamDataModel;
    bool IsDisplayNameOverriden = false;
    std::string FacebookName;
    std::string FacebookId;
    std::string FacebookEmail;
    std::string ProvidedEmail;
    std::string AppleId;
    std::string AppleGivenName;
    std::string AppleFamilyName;
    std::string AppleEmail;
    std::string GoogleId;
    std::string GoogleEmail;
    std::string GoogleDisplayName;
    std::string GoogleAvatar;
    std::string PhoneNumber;
    int CurrentLevelStage = 0;
    bool NotificationsEnabled = false;
    int HelpCount = 0;
    std::string RaveDisplayName;
    std::string RaveAvatar;
    int OldTrophies = 0;
    int Trophies = 0;
    std::string LastLevelPassedId;
    std::string CurrentLevelId;
    bool IsAvatarChosen = false;  // by the player, so that no social network replaces it
    int LookNumber = 0;           // how often he has chosen a name or a picture, on whichever device
};

}  // namespace Zelk
