// For lists with an entry for each name or room of a server, which may make up names and rooms without end.
#pragma once
#include <cstddef>

// Returns the list with room for the key: a full list that lacks the key is emptied first. Nobody meets so many names by
// playing.
template <class T> T& kept_small(T& list, const typename T::key_type& key, size_t most = 1000) {
    if (list.size() >= most && !list.contains(key)) list.clear();
    return list;
}
