// Opens, runs and closes every dialog of every scene, with a new and with a rich account. It finds them by
// itself. tools/look.sh runs it for its pictures.
#include "tests/play/dialog_tour.h"
#include "tests/support/settings.h"

namespace VelGame {
namespace {

using engine::Scenes;

// DIALOGS="DlgNote DlgShop" leaves all others out.
bool IsWanted(const std::string& dialog) {
  const std::string wanted = Setting("DIALOGS");
  return wanted.empty() || (" " + wanted + " ").find(" " + dialog + " ") != std::string::npos;
}

class EveryDialog : public DialogTour,
                    public testing::WithParamInterface<std::tuple<std::string, std::string>> {
 protected:
  const std::string account = std::get<1>(GetParam());

  EveryDialog() : DialogTour(std::get<0>(GetParam())) {
    if (account == "rich") BeRich();
    std::erase_if(dialogs, std::not_fn(IsWanted));
  }

  engine::Ref<DialogCommon> Open(const std::string& name) {
    const auto dialog = DialogTour::Open(name);
    Frame();
    Settle();
    return dialog;
  }

  void ExpectNoRawText(engine::Ref<DialogCommon> dialog) {
    if (!Sees(dialog)) return;
    for (const char* raw : {"TEXT_", "{0}", "{1}"})
      EXPECT_THAT(Text(dialog), testing::Not(testing::HasSubstr(raw)));
  }

  void Close(engine::Ref<DialogCommon> dialog) {
    const bool hearsBackKey = dialog && dialog->isUserCanClose;
    for (int tries = 0; hearsBackKey && Sees(dialog) && tries < 5; ++tries) {
      Back();
      if (Sees(dialog)) Run(0.5f);
    }
    if (!hearsBackKey && Sees(dialog)) dialog->Close();
    EXPECT_FALSE(Sees(dialog)) << "it doesn't close";
    Frame();
    HideDialogs();  // that it opened
  }
};

TEST_P(EveryDialog, OpensRunsAndCloses) {
  if (!dialogs.empty()) EnterScene();
  for (auto& name : dialogs) {
    SCOPED_TRACE(name);
    const auto dialog = Open(name);
    Look(name + "." + account + "." + file);
    ExpectNoRawText(dialog);
    Run(0.6f);  // whatever it does each second
    Close(dialog);
    Close(Open(name));  // the second time, its parts are there already
    ReportErrors();
  }
}

INSTANTIATE_TEST_SUITE_P(, EveryDialog,
                         testing::Combine(testing::ValuesIn(Scenes::Names()), testing::Values("new", "rich")),
                         [](auto& test) { return std::get<0>(test.param) + "_" + std::get<1>(test.param); });

}  // namespace
}  // namespace VelGame
