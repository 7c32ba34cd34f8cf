#pragma once

// Garbage rows that a clear sends to everybody, in rooms with classic line sending.
constexpr int classic_rows(int cleared) { return cleared >= 4 ? 4 : cleared == 3 ? 2 : cleared == 2 ? 1 : 0; }
