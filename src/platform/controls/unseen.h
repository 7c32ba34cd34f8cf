#pragma once

constexpr int UNSEEN_MS = 600;   // nobody reads what has just come and answers sooner
