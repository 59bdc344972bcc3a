/*
 * Answers calls to the backend by finding the handler registered under the request's path and
 * wrapping its result in an envelope. A session is required first, except for signing in. A
 * BackendError from a script becomes a reply with status 200 and the error inside, while one from
 * an operation is thrown on.
 */
#include "protocol/backend/Accounts.h"
#include "server/Handlers.h"

namespace Zelk::server {

namespace {

// The one door to all scripts and operations of the backend.
HttpReply Dispatch(Call& call) {
    const CallHandler* handler = base::Registry<CallHandler>::Find(call.request.path);
    // Called for its exception: without a session, nobody learns whether a path exists.
    if (!handler || handler->endpoint != &Backend::Authenticate) call.Sender();
    if (!handler)
        throw BackendError(404, BrainCloudError::NoSuchScript, "nothing answers " + call.request.path.substr(0, 100));

    const EndpointInfo& endpoint = *handler->endpoint;
    if (std::string_view(endpoint.name).starts_with("/debug/") && call.Options().environment == EnvType::Prod) {
        throw BackendError(403, BrainCloudError::NoSuchScript, "this script is only for developers' servers");
    }
    try {
        return {200, Envelope::OfResult(endpoint, handler->answer(call))};
    } catch (const BackendError& error) {
        if (endpoint.kind == EndpointInfo::Operation) throw;
        // Thrown, not returned, so that what the script has done is undone.
        throw Refusal{{200, Envelope::OfScriptFailure(error)}};
    }
}

}  // namespace

SERVER_ROUTE(std::string("POST ") + BrainCloudConstants::DispatcherPath, Dispatch);

}  // namespace Zelk::server
