#pragma once

constexpr int UNSEEN_MS = 1000;   // a press that comes sooner can't be an answer to what has just come
