// The machine's speakers, through SDL's mixer.
#pragma once

namespace engine {

// Lets every SoundSource be heard. Without a sound card it logs so and returns false; all goes on in silence.
bool OpenSpeakers();
void CloseSpeakers();  // before SDL ends

}  // namespace engine
