/*
 * Puts a backend manager into a small context of its own, with just the services registered below,
 * so that tests can talk to a server without launching a game. The caller chooses the transport
 * and the user, and reaches the manager through the arrow. The context is registered on
 * construction and released on destruction.
 */
#pragma once

#include "backend/braincloud/BrainCloudManager.h"
#include "base/File.h"
#include "core/context/IncrementalContext.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/messages/MessageDispatcher.h"

namespace support {

// The backend's client with as little of a game around it as it needs.
struct BackendClient {
    template <class Transport>
    BackendClient(std::shared_ptr<Transport> transport, const std::filesystem::path& folder, const std::string& user) {
        using namespace Zelk;
        // The path is relative, so the test program has to run in the directory that holds
        // `build`.
        const auto settings = base::ReadFile("build/data/settings/Game.json").value();
        manager = std::make_shared<BrainCloudManager>(JsonConvertExtensions::DeserializeObject<GameSettings>(settings));
        // The file is named after the user, so several clients can share a folder: "ann" gets
        // "ann.json", "ben" gets "ben.json".
        auto preferences = std::make_shared<Preferences>(folder / (user + ".json"));
        auto device = std::make_shared<MultiDevice>(preferences);
        device->SetUserId(user);
        context.AddServiceToRegister<GameFacts>(std::make_shared<GameFacts>());
        context.AddServiceToRegister<Preferences>(preferences);
        context.AddServiceToRegister<MultiDevice>(device);
        context.AddServiceToRegister<MessageDispatcher>(messages);
        context.AddServiceToRegister<ITransport>(transport);
        context.AddServiceToRegister<BrainCloudManager>(manager);
        // Comes last, once all services have been added.
        context.RegisterContext();
    }
    // The body of a destructor runs before the members go, so the manager and the messages still
    // exist while the context is released.
    ~BackendClient() { context.ReleaseContext(); }

    Zelk::BrainCloudManager* operator->() const { return manager.get(); }

    Zelk::IncrementalContext context;
    std::shared_ptr<Zelk::MessageDispatcher> messages = std::make_shared<Zelk::MessageDispatcher>();
    std::shared_ptr<Zelk::BrainCloudManager> manager;
};

}  // namespace support
