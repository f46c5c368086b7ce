#include "client/dialogs/settings.h"

#include "client/dialogs/credits.h"
#include "client/dialogs/linkdevice.h"
#include "client/player/gamesservice.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/ui/commondialogs.h"
#include "client/ui/layer.h"
#include "client/ui/messages.h"
#include "client/ui/sounds.h"
#include "client/view/music.h"
#include "client/view/shownstar.h"
#include "engine/platform/address.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"

static GamesService& Games() { return *TheOnly<GamesService>(); }

static std::string GetCurrentResolution() {
  const Display::Mode mode = TheOnly<Display>()->GetMode();
  return Loc("TID_CURRENT_RESOLUTION", mode.Width, mode.Height);
}

static constexpr float c_rowHeight = 96;

/// Where there is no games service, nothing tells of one.
N SettingsDialog::View() {
  const auto signInOrOut = [] {
    if (Games().IsSignedIn()) GooglePlayServicesManager::Instance->LogOut();
    else GooglePlayServicesManager::Instance->StartAuthenticate(true);
  };
  N account = btn(
      signInOrOut,
      row(img("icons/person", 56),
          col(txt("", "strong").fit(28).as(m_accountName), txt("", "small").fit(28).as(m_accountDescription)).grow())
          .gap(20)
          .pad(24, 14));
  if (!Games().IsAvailable()) account.off();
  return Window("TID_UI_SETTINGS", account.frame("frame/row").tint("edge").name("account"),
                List(m_rows).h(1344).grow());
}

void SettingsDialog::OnUpdate() {
  Dialog::OnUpdate();
  const auto& account = ClientApplication::Instance->m_loggedInAccount;
  const bool isIn = Games().IsSignedIn(), isSynced = isIn && account && account->GooglePlayId == Games().GetId();
  m_accountName.SetText(isIn ? Escape(Games().GetName()) : Loc("TID_SETTINGS_DLG_NOT_SIGNED_IN"));
  m_accountName.SetInk(FindColour(isIn ? "BluePreset_Light" : "RedPreset_Light"));
  m_accountDescription.SetText(isSynced ? Loc("TID_SETTINGS_DLG_ACCOUNT_STATUS_SYNCED")
                               : isIn   ? ""
                                        : Loc("TID_SETTINGS_DLG_NOT_SIGNED_IN_GOOGLE"));
  m_landscape->SetChecked(IsLandscape());
  if (m_resolution) m_resolution.SetText(GetCurrentResolution());
}

Widget SettingsDialog::AddButton(std::string_view picture, std::string_view label, std::function<void()> click) const {
  Widget text;
  N face = row(txt(label, "strong").fit(28).as(text).grow()).gap(20).h(c_rowHeight).pad(24, 0);
  face.add(picture.empty() ? img("icons/next", 40).tint("cyan") : img(picture, 56));
  Add(m_rows->Container, btn(std::move(click), std::move(face)).frame("frame/row").tint("edge"));
  return text;
}

Checkbox& SettingsDialog::AddToggle(std::string_view label, bool isOn, std::function<void(bool)> change) const {
  Ref<Checkbox> checkbox;
  Add(m_rows->Container, WithSwitch(txt(label, "strong").fit(28), checkbox).h(c_rowHeight));
  checkbox->SetChecked(isOn, true);
  checkbox->OnToggleChanged = [change = std::move(change)](bool on) {
    change(on);
    SaveSettings();
  };
  return *checkbox.Get();
}

static std::function<void()> OpenPage(const std::string& address) {
  return [page = Format(address, {LogicConfig::LanguageCode})] { OpenAddress(page); };
}

static void OnLinkDeviceButtonClicked() {
  if (Games().IsAvailable() && !Games().IsSignedIn()) Refuse("TID_LINK_DEVICE_ERR_SIGN_GP");
  else Toggle<LinkDeviceDialog>();
}

/// Where nobody counts what players do, the privacy policy tells all.
static void OnManagePersonalDataClicked() {
  TheOnly<AnalyticsService>()->FindPersonalDataPage([](const std::string& address, const std::string& error) {
    if (!error.empty()) AddHUDMessage(Escape(error), true);
    else OpenAddress(address.empty() ? Format(Globals().PrivacyPolicyURL, {LogicConfig::LanguageCode}) : address);
  });
}

void SettingsDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  ClientSettingsManager::Settings& values = ClientSettingsManager::Instance->Values;
  const LogicGlobals& globals = Globals();
  AddToggle("TID_SETTINGS_DLG_MUSIC", values.MusicEnabled, [&values](bool on) {
    values.MusicEnabled = on;
    on ? MusicPlayer::Instance->StartMusic() : MusicPlayer::Instance->StopMusic();
  });
  AddToggle("TID_SETTINGS_DLG_SFX", values.SFXEnabled,
            [&values](bool on) { values.SFXEnabled = SFXManager::SFXEnabled = on; });
  AddToggle("TID_SETTINGS_DLG_BATTERY_SAVER", values.BatterySaverMode,
            [&values](bool on) { values.BatterySaverMode = on; });
  AddToggle("TID_HIGH_QUALITY_RENDERING", values.HighQualityRendering,
            [&values](bool on) { values.HighQualityRendering = on; });
  m_landscape =
      &AddToggle("TID_SETTINGS_DLG_LANDSCAPE", IsLandscape(), [](bool on) { TheOnly<Display>()->SetPortrait(!on); });
  AddButton("languages/" + LogicConfig::LanguageCode, "TID_SETTINGS_DLG_LANGUAGE", [] { Toggle<LanguageDialog>(); });
  if (!TheOnly<Display>()->Modes().empty())
    m_resolution = AddButton("settings/resolution", GetCurrentResolution(), [] { Toggle<ResolutionsDialog>(); });

  AddButton("settings/icon2_round_in_game", "TID_SETTINGS_DLG_RATE_US", OpenPage(globals.GooglePlayDownloadURL));
  AddButton("", "TID_SETTINGS_DLG_LINK_DEVICE", OnLinkDeviceButtonClicked);
  AddButton("", "TID_SETTINGS_DLG_CONTACT_SUPPORT", SendContactSupportEmail);
  AddButton("", "TID_SETTINGS_DLG_CREDITS",
            [] { UILayers::Instance->GetDialogLayer().AddObject<CreditsScreenDialog>(); });
  AddButton("", "TID_SETTINGS_DLG_BTN_TERMS", OpenPage(globals.TermsOfServiceURL));
  AddButton("", "TID_SETTINGS_DLG_BTN_PRIVACY", OpenPage(globals.PrivacyPolicyURL));
  AddButton("", "TID_PERSONAL_DATA_PREF", OnManagePersonalDataClicked);

  const struct {
    const char *Picture, *Name;
    const std::string& Address;
  } pages[] = {{"settings/facebook", "Facebook", globals.FacebookURL},
               {"settings/instagram", "Instagram", globals.InstagramURL},
               {"settings/twitter", "Twitter", globals.TwitterURL},
               {"settings/twitch_tv", "Twitch TV", globals.TwitchTVURL},
               {"settings/discord", "Discord", globals.DiscordURL}};
  for (const auto& page : pages)
    if (!page.Address.empty()) AddButton(page.Picture, page.Name, OpenPage(page.Address));
}

// Support

std::string SettingsDialog::GetCurrentPlayerSupportCode() {
  const int bought = LocalPlayer() ? LocalPlayer()->PCBought : 0;
  return bought < 1 ? "QJF2K" : bought < 2500 ? "6FL02" : bought < 10000 ? "M9DQW" : bought < 50000 ? "7QLLF" : "82LLP";
}

/// For an address: all but letters and digits by their bytes.
static std::string EscapeForAddress(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    if (std::isalnum(uint8_t(c))) escaped += c;
    else {
      char code[4];
      std::snprintf(code, sizeof code, "%%%02X", uint8_t(c));
      escaped += code;
    }
  }
  return escaped;
}

void SettingsDialog::SendContactSupportEmail() {
  const std::string player = std::to_string(LocalPlayer() ? LocalPlayer()->Id : 0),
                    code = GetCurrentPlayerSupportCode();
  if (Globals().SupportViaWebPage) {
    OpenAddress(Format(Globals().SupportWebURL, {LogicConfig::LanguageCode, player, code}));
    return;
  }
  const std::string body = Loc("TID_SETTINGS_SUPPORT_EMAIL_BODY1") + "\r\n\r\n\r\n\r\n\r\n" +
                           Loc("TID_SETTINGS_SUPPORT_EMAIL_BODY2") + "\r\n" + std::string(55, '-') + "\r\nUID: #" +
                           player + " - " + code + "\r\n";
  OpenAddress("mailto:" + Globals().SupportURL + "?subject=" +
              EscapeForAddress(Loc("TID_SETTINGS_SUPPORT_EMAIL_HEADER")) + "&body=" + EscapeForAddress(body));
}

// Languages

N LanguageDialog::View() { return Window("TID_SETTINGS_DLG_LANGUAGE", List(m_languages, 12).h(1100).grow()); }

void LanguageDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  for (const LogicLanguageData& language : LogicDataTables::Instance->m_lstLanguages) {
    const bool isUsed = language.Code == LogicConfig::LanguageCode;
    N face = row(img("languages/" + language.Code, 64), txt(language.m_name, "strong").grow()).gap(24).pad(24, 12);
    Add(m_languages->Container, btn([this, code = language.Code] { OnLanguageSelected(code); }, std::move(face))
                                    .frame("frame/row")
                                    .tint(isUsed ? "own" : "edge"));
  }
}

void LanguageDialog::OnLanguageSelected(const std::string& code) {
  if (code == LogicConfig::LanguageCode) return OnCancelled();
  ShowConfirmDialog(Loc("TID_CHANGE_LANGUAGE_CONFIRM"), [code](std::string_view) {
    ClientSettingsManager::Instance->Values.LanguageCode = code;
    LogicCallbacks::Instance->ReloadGame();
  });
}

// Resolutions

N ResolutionsDialog::View() { return Window("", List(m_rows, 12).h(1100).grow()); }

void ResolutionsDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  for (const Display::Mode& mode : TheOnly<Display>()->Modes()) {
    const bool isListed = std::ranges::any_of(m_modes, [&](const auto& listed) { return listed.HasSizeOf(mode); });
    if (mode.Width < 800 || isListed) continue;
    m_modes.push_back(mode);
    Add(m_rows->Container, btn([mode] { TheOnly<Display>()->SetMode(mode); },
                               row(txt(Text(mode.Width, " x ", mode.Height), "strong").grow()).pad(24, 20))
                               .frame("frame/row"));
  }
}

void ResolutionsDialog::OnUpdate() {
  Dialog::OnUpdate();
  TitleField.SetText(GetCurrentResolution());
  const Display::Mode current = TheOnly<Display>()->GetMode();
  for (size_t i = 0; i < m_modes.size(); ++i)
    m_rows->Container.Item(i).SetTint(FindColour(m_modes[i].HasSizeOf(current) ? "own" : "edge"));
}
