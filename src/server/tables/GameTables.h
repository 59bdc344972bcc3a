#pragma once

#include "config/ConfigOverrides.h"
#include "config/IConfig.h"
#include "server/Call.h"

namespace Zelk::server {

// The game's tables as a game that has just signed in has them: the shipped ones, replaced by what has been published
// and changed by the global properties. Each is read when it is first asked for.
//
//     GameTables::Of(call).Get<VIPProductsConfg>(uid)
class GameTables : public IConfig {
public:
    static const IConfig& Of(Call& call);
    // The one that the operator means, who may leave out an "FB". BadData if the game has none.
    static ConfigTable Named(const std::string& name);

    explicit GameTables(Call& call);
    // The next build has other bundles, and ends what has been published about those of this one.
    static std::string NameOfBundles(const Call& call);
    std::string GetHash(std::string_view table) const override;
    bool Loaded() const override { return true; }
    void TriggerOnConfigUpdated() override {}

private:
    void EndFormerBundles(base::Moment now);
    void FollowOperator();
    std::shared_ptr<const void> Find(const std::type_info& row, std::string_view name) const override;
    std::string NameOf(const std::type_info& row) const override { return GetKey(row); }
    std::shared_ptr<const void> Read(const std::string& name) const;

    Database& _db;
    std::filesystem::path _folder;
    std::string _ownBundles;  // empty once nothing is published about others
    base::Moment _bundlesEnded;
    base::OrderedMap<std::string, std::string> _shippedHashes;
    std::string _changes;  // all that the operator had done when the tables below were read
    ConfigOverrides _overrides;
    mutable base::OrderedMap<std::string, std::shared_ptr<const void>> _read;
};

}  // namespace Zelk::server
