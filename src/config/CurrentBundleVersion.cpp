/*
 * Returns the macros VERSION, BUILD_CODE and COMMIT_HASH, which the build must define, as strings.
 */
#include "config/CurrentBundleVersion.h"

namespace Zelk {

std::string CurrentBundleVersion::GetVersion() { return VERSION; }
std::string CurrentBundleVersion::GetBuildCode() { return BUILD_CODE; }
std::string CurrentBundleVersion::GetCommitHash() { return COMMIT_HASH; }

}  // namespace Zelk
