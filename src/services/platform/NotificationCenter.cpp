/*
 * Queues each posted message with its frame number and delivers it from the frame update.
 * Observers are looked up by name at delivery, so one added after the post but before the flush
 * still hears it.
 */
#include "services/platform/NotificationCenter.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"

namespace Zelk {

SERVICE(NotificationCenter);

NotificationCenter::NotificationCenter() { base::Frame::Update.Add(this, &NotificationCenter::Flush); }

void NotificationCenter::AddObserver(NotificationHandler handler, const std::string& name) {
    _observers[name].Add(std::move(handler));
}

void NotificationCenter::RemoveObserver(const NotificationHandler& handler, const std::string& name) {
    if (auto* observers = _observers.Find(name)) observers->Remove(handler);
}

void NotificationCenter::RemoveObservers(const base::Object* target) {
    for (auto& [name, observers] : _observers) observers.RemoveAll(target);
}

void NotificationCenter::Post(std::string name, std::string argument) {
    _queue.push_back({std::move(name), std::move(argument), base::Clock::Frame()});
}

void NotificationCenter::Flush() {
    // A message posted in frame 10 goes out in frame 11 at the earliest. What a handler posts
    // carries the current frame, so it ends this loop instead of prolonging it.
    while (!_queue.empty() && _queue.front().frame < base::Clock::Frame()) {
        // Taken off the queue before the handlers run, since they may post to it.
        const Message message = std::move(_queue.front());
        _queue.pop_front();
        const auto* observers = _observers.Find(message.name);
        if (observers && !observers->IsEmpty()) {
            observers->Guarded(message.argument);
        } else {
            BDebug::Log(LogCat::General,
                        "Notification: \"{}\" does not have an observer added yet. This notification is going to be "
                        "cleared.",
                        message.name);
        }
    }
}

}  // namespace Zelk
