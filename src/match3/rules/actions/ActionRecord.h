#pragma once

#include "match3/rules/Grid.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <vector>

namespace Zelk {

class GameSimulation;

// What a recorded action is: a plain value that names cells by Coords and tiles by id, with these operations as far as
// it needs them.
//
//     void Apply(Grid& grid) const;                              what it changes on a board
//     void Apply(Grid& grid, const GameSimulation& turn) const;  the same, with a look at the whole turn
//     void AddAffectedCoords(CellSet& coords) const;             the cells that it holds on the screen until it is done
//     void SelectTarget(int effectId, Coords target);            learns where that flying object goes
//
// Every action stands in AllActions (Actions.h), which gives it its number.
template <class... Actions>
struct ActionList {
    static constexpr int Count = sizeof...(Actions);

    template <class Action>
    static constexpr int IndexOf() {
        const bool matches[] = {std::is_same_v<Action, Actions>...};
        return static_cast<int>(std::find(matches, matches + Count, true) - matches);
    }

    // Calls function(action) with the type that stands at that place.
    template <class Function>
    static void Visit(int type, const void* action, Function&& function) {
        using Call = void (*)(const void*, Function&);
        static constexpr Call calls[] = {
            [](const void* bytes, Function& f) { f(*static_cast<const Actions*>(bytes)); }...};
        calls[type](action, function);
    }
};

// Actions of many types one behind the other, ordered by step and within a step as they came. Its memory stays when it
// is cleared, so recording costs no allocation in a steady trial turn.
template <class List>
class ActionRecord {
public:
    template <class Action>
    void Add(int step, const Action& action) {
        static_assert(std::is_trivially_copyable_v<Action> && alignof(Action) <= alignof(uint64_t));
        static_assert(List::template IndexOf<Action>() < List::Count, "the action is missing in AllActions");
        const size_t words = (sizeof(Action) + sizeof(uint64_t) - 1) / sizeof(uint64_t);
        const Entry entry{step, List::template IndexOf<Action>(), _words.size()};
        _words.resize(_words.size() + words);
        std::memcpy(&_words[entry.place], &action, sizeof action);
        auto after = _entries.end();
        while (after != _entries.begin() && (after - 1)->step > step) --after;
        _entries.insert(after, entry);
    }

    template <class Action>
    void RemoveAll() {
        std::erase_if(_entries, [](const Entry& entry) { return entry.type == List::template IndexOf<Action>(); });
    }

    // Calls modifier(action) on the newest action of the type for which it answers true, and says whether there was
    // one.
    template <class Action, class Modifier>
    bool ModifyNewest(Modifier modifier) {
        for (auto entry = _entries.rbegin(); entry != _entries.rend(); ++entry)
            if (entry->type == List::template IndexOf<Action>() &&
                modifier(*reinterpret_cast<Action*>(&_words[entry->place])))
                return true;
        return false;
    }

    int Count() const { return static_cast<int>(_entries.size()); }
    int StepOf(int place) const { return _entries[place].step; }
    // The action at a place of the record, or nothing when it is of another type.
    template <class Action>
    const Action* As(int place) const {
        const Entry& entry = _entries[place];
        return entry.type == List::template IndexOf<Action>() ? reinterpret_cast<const Action*>(&_words[entry.place])
                                                              : nullptr;
    }
    template <class Action, class Predicate>
    int CountIf(Predicate predicate) const {
        int count = 0;
        for (int place = 0; place < Count(); ++place)
            if (const Action* action = As<Action>(place)) count += predicate(*action);
        return count;
    }
    // Calls function(action) with its own type.
    template <class Function>
    void Visit(int place, Function&& function) const {
        List::Visit(_entries[place].type, &_words[_entries[place].place], function);
    }

    // Calls function(action) on every action, which it may change.
    template <class Function>
    void ForEach(Function&& function) {
        for (const Entry& entry : _entries)
            List::Visit(entry.type, &_words[entry.place],
                        [&]<class Action>(const Action& action) { function(const_cast<Action&>(action)); });
    }

    void Clear() {
        _entries.clear();
        _words.clear();
    }

private:
    struct Entry {
        int step;
        int type;
        size_t place;
    };

    std::vector<Entry> _entries;
    std::vector<uint64_t> _words;
};

}  // namespace Zelk
