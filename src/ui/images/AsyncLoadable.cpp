/*
 * Ends a load that is dropped or has failed, and runs its indicator. Both ends clear _name,
 * because derived classes skip a Show whose name equals LoadedName().
 */
#include "ui/images/AsyncLoadable.h"

#include "core/log/BDebug.h"

namespace Zelk {

DESCRIBE(AsyncLoadable, BASE(engine::Component), FIELD(_indicatorHolder), FIELD(_loadingIndicatorEnabled));

void AsyncLoadable::Release() {
    _loading.Stop();
    _indicator.Hide();
    _name.clear();
}

void AsyncLoadable::ShowIndicator() {
    if (_loadingIndicatorEnabled) _indicator.Show(_indicatorHolder ? *_indicatorHolder : Owner());
}

void AsyncLoadable::Fail(const base::Error& error) {
    // Logged before _name is cleared, since the message quotes it.
    BDebug::LogError(LogCat::Resources, "{} cannot show '{}': {}", Owner().Path(), _name, error.what());
    _indicator.Hide();
    _name.clear();  // it may be asked for again
}

}  // namespace Zelk
