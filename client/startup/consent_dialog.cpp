#include "client/startup/consent_dialog.h"

#include "engine/system/files.h"

namespace VelGame {

static std::string ConsentFile() { return engine::Files::DataFolder() + "/consent"; }

void ConsentDialog::Ask() {
  if (engine::Files::Exists(ConsentFile())) return answered(true);
  question->Show();
  afterRefusal->Hide();
}
void ConsentDialog::Agree() {
  engine::Files::WriteSafely(ConsentFile(), "yes\n");
  question->Hide();
  answered(true);
}
void ConsentDialog::Refuse() {
  question->Hide();
  afterRefusal->Show();
  answered(false);
}

FIELDS(ConsentDialog, question, afterRefusal, Ask, Agree, Refuse)

}  // namespace VelGame
