// What nearly every test includes.
#pragma once
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <mutex>
#include <random>
#include <source_location>
#include <thread>

#include "client/precompiled.h"
#include "server/account.pb.h"
#include "tests/support/log_watch.h"
