// For lists with an entry for each name or room of a server, which may make up names and rooms without end.
#pragma once
#include <cstddef>

// The list itself, with room for the key. A full one that doesn't have the key begins anew: nobody meets so many by
// playing.
template <class T> T& kept_small(T& list, const typename T::key_type& key, size_t most = 1000) {
    if (list.size() >= most && !list.contains(key)) list.clear();
    return list;
}
