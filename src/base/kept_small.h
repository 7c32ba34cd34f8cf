// For lists with an entry for each name or room that a server tells: one may make them up without end.
#pragma once
#include <cstddef>

// The list itself. A full one begins anew: nobody meets so many by playing.
template <class T> T& kept_small(T& list, size_t most = 1000) {
    if (list.size() >= most) list.clear();
    return list;
}
