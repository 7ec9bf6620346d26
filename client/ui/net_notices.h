#pragma once
#include "client/core/mem_table.h"

namespace VelGame {

// What every scene does with the network's events once the player is logged in: a lost connection leads back
// to the title, and a refusal is shown.
void AnswerNetEvent(EEventType type, const GEventArg& arg);
// Where the player has time to read: the note that the server is going to close.
void ShowCloseServerNote(EEventType type, const GEventArg& arg);

}  // namespace VelGame
