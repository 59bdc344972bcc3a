#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"

namespace Zelk {

static void CheckNotifications(TablesCheck& check) {
    check.Refers<LocalNotificationsConfig>({{"Message", Named::Text}, {"Title", Named::Text}});
}
CONTENT_RULE(CheckNotifications);

}  // namespace Zelk
