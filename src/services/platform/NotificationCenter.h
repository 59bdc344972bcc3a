#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"

#include <deque>
#include <string>

namespace Zelk {

// The names under which the publisher's services answer. An argument is empty unless a comment tells of it.
namespace vantorCommon {

#define NOTIFICATION_NAME(name) inline constexpr const char* name = #name
NOTIFICATION_NAME(Vantor_POLICY_LISTENER_WILLSHOWPOLICIES);
NOTIFICATION_NAME(Vantor_POLICY_LISTENER_ONPOLICIESCOMPLETED);

NOTIFICATION_NAME(NOTIFICATION_BILLING_INITIALIZE_SUCCEEDED);
NOTIFICATION_NAME(NOTIFICATION_BILLING_INITIALIZE_FAILED);  // why
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_PRODUCTINFORMATION);
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_PRODUCTINFORMATION_FAILED);  // why
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_ASKUSER);                    // the product's id
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_SUCCEEDED);
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT);  // {"mSku", "mReceipt", "mOrderId"}
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_FAILED);                  // the product's id; also for a cancel
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_CONSUMPTION_SUCCEEDED);   // the product's id
NOTIFICATION_NAME(NOTIFICATION_PURCHASE_CONSUMPTION_FAILED);      // the product's id
NOTIFICATION_NAME(NOTIFICATION_RESTORE_SUCCEEDED);
NOTIFICATION_NAME(NOTIFICATION_RESTORE_FAILED);  // why

NOTIFICATION_NAME(Vantor_RAVE_SIGN_IN_SUCCEEDED);
NOTIFICATION_NAME(Vantor_RAVE_SIGN_IN_CANCELLED);
NOTIFICATION_NAME(Vantor_RAVE_SIGN_IN_FAILED_WITH_ERROR);  // {"error"}
NOTIFICATION_NAME(Vantor_RAVE_USER_LOGIN_ERROR);           // {"error"}
NOTIFICATION_NAME(Vantor_RAVE_USER_DID_LOGIN);             // also for the guest who follows a sign-out
NOTIFICATION_NAME(Vantor_RAVE_USER_DID_LOGOUT);
NOTIFICATION_NAME(Vantor_RAVE_PROFILE_SUCCEEDED);
NOTIFICATION_NAME(Vantor_RAVE_PROFILE_CANCELLED);
NOTIFICATION_NAME(Vantor_RAVE_PROFILE_FAILED_WITH_ERROR);  // {"error"}
NOTIFICATION_NAME(Vantor_RAVE_CHANGE_DISPLAY_NAME_DID_SUCCEED);
NOTIFICATION_NAME(Vantor_RAVE_CHANGE_DISPLAY_NAME_DID_FAIL_WITH_ERROR);  // {"error"}
NOTIFICATION_NAME(Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED);
NOTIFICATION_NAME(Vantor_RAVE_ACCOUNT_DELETION_REQUEST_FAILED);  // {"result": AccountDeletionRequestResult}

NOTIFICATION_NAME(NOTIFICATION_DEEPLINK_ONDEEPLINKRECEIVED);  // the address
NOTIFICATION_NAME(THIRDPARTYTARGETEDADVERTISING);             // no notification, but the policy that consent is about
#undef NOTIFICATION_NAME

inline constexpr const char* Vantor_RAVE_ID_CHANGED = "RaveIdChanged";
inline constexpr const char* Vantor_NOTIFICATION_SESSION_START = "vantor_session_start";
inline constexpr const char* Vantor_NOTIFICATION_APP_PAUSE = "Vantor_APP_PAUSE";
inline constexpr const char* Vantor_NOTIFICATION_APP_RESUME = "Vantor_APP_RESUME";
inline constexpr const char* Version = "10.8.1";

}  // namespace vantorCommon

using NotificationHandler = base::Delegate<const std::string&>;

// Brings the answers of the publisher's services to whoever observes their names: in the order in which they were
// posted, and never in that same frame.
//
//     _center->AddObserver({this, &Shop::OnFailed}, vantorCommon::NOTIFICATION_PURCHASE_FAILED);
class NotificationCenter : public base::Service {
public:
    NotificationCenter();

    // The same handler counts once for a name, and falls silent with its object.
    void AddObserver(NotificationHandler handler, const std::string& name);
    void RemoveObserver(const NotificationHandler& handler, const std::string& name);
    void RemoveObservers(const base::Object* target);

    // One that nobody observes when its turn comes is dropped.
    void Post(std::string name, std::string argument = {});

private:
    struct Message {
        std::string name, argument;
        uint64_t frame;
    };
    void Flush();

    base::OrderedMap<std::string, base::Event<const std::string&>> _observers;
    std::deque<Message> _queue;
};

}  // namespace Zelk
