#pragma once

// Garbage rows that a clear sends to everybody, in rooms where it does.
constexpr int classic_rows(int cleared) { return cleared >= 4 ? 4 : cleared == 3 ? 2 : cleared == 2 ? 1 : 0; }
