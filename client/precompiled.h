// What nearly every file of the game includes, and what is slow to read: the engine's and the schemas'
// classes.
#pragma once
#include <chrono>
#include <deque>
#include <random>
#include <ranges>
#include <set>

#include "client/config/config.pb.h"
#include "client/proto/msg.pb.h"
#include "client/proto/msg_type.pb.h"
#include "engine/precompiled.h"
