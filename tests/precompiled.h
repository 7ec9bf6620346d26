// What nearly every test includes.
#pragma once
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "client/precompiled.h"
