/*
 * Checks that the rows of the device grading table carry the Uids 1, 2 and 3 in that order.
 */
#include "config/rules/TablesCheck.h"

#include "config/tables/Device.h"

namespace Zelk {

static void CheckDeviceGrades(TablesCheck& check) {
    int grades = 0;
    check.Each<DeviceGradingConfig>([&](const DeviceGradingConfig& grade, RowCheck& row) {
        // The counter rises with each row, so Uids 1, 3 fail at the second row, where 2 is
        // expected.
        row.Need(grade.Uid == std::to_string(++grades) && grades <= 3, "",
                 "the grades are 1, 2 and 3, the strictest first");
    });
}
CONTENT_RULE(CheckDeviceGrades);

}  // namespace Zelk
