#pragma once

#include "base/OrderedMap.h"

#include <functional>

namespace Zelk {

// Makes things by a key, such as controllers by the type of their screen:
//
//     KeyedFactory<Shape, std::shared_ptr<Tile>, int> tiles;
//     tiles.Register(Shape::Round, [](int size) { return std::make_shared<RoundTile>(size); });
template <class Key, class Result, class... Arguments>
class KeyedFactory {
public:
    using Constructor = std::function<Result(Arguments...)>;

    // In place of the one that had this key.
    void Register(Key key, Constructor constructor) {
        _constructors.insert_or_assign(std::move(key), std::move(constructor));
    }
    bool IsRegistered(const Key& key) const { return _constructors.contains(key); }
    // Empty if nothing has this key.
    Result Create(const Key& key, Arguments... arguments) const {
        const Constructor* constructor = _constructors.Find(key);
        return constructor ? (*constructor)(std::forward<Arguments>(arguments)...) : Result{};
    }

private:
    base::OrderedMap<Key, Constructor> _constructors;
};

}  // namespace Zelk
