#pragma once

constexpr int UNSEEN_MS = 1000;   // nobody reads what has just come and answers sooner
