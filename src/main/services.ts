import { autorun } from './settings/autorun.ts'
import { clipboardChannels } from './messaging/clipboard_channels.ts'
import { coreLink } from './child_processes/core_link.ts'
import { externalLinks } from './links/external_links.ts'
import { featureSwitch } from './settings/feature_switch.ts'
import { fontSize } from './settings/font_size.ts'
import { formerName } from './lifecycle/former_name.ts'
import { historyPictures } from './messaging/history_pictures.ts'
import { lastSave } from './lifecycle/last_save.ts'
import { loginEvents } from './account/login_events.ts'
import type { MainService } from './main_context.ts'
import { mirrorWindow } from './windows/mirror_window.ts'
import { pageServices } from './messaging/page_services.ts'
import { powerSource } from './lifecycle/power_source.ts'
import { printRequests } from './export/print_requests.ts'
import { proxyChannels } from './network/proxy_channels.ts'
import { pushService } from './push/push_hooks.ts'
import { quitConfirmation } from './lifecycle/quit_confirmation.ts'
import { renderWindows } from './windows/render_windows.ts'
import { desktopNotes } from './windows/desktop_notes.ts'
import { articleWindows } from './windows/article_window.ts'
import { readerWindows } from './windows/reader_manager.ts'
import { reminderNotices } from './windows/msg_manager.ts'
import { relays } from './messaging/relays.ts'
import { selftestBridge } from './selftest/index.ts'
import { settingChannels } from './settings/setting_channels.ts'
import { tray } from './lifecycle/tray.ts'
import { liveReload } from './windows/live_reload.ts'
import { unsavedTexts } from './lifecycle/unsaved_texts.ts'
import { windowBackgrounds } from './windows/window_backgrounds.ts'
import { windowOperations } from './windows/window_operations.ts'
import { secondaryWindows } from './windows/open_new_window.ts'
import { silentUpdater } from './updater/index.ts'

/** Registered in this order, and stopped in it. A new subject adds its line here. */
export const MAIN_SERVICES: readonly MainService[] = [
  selftestBridge,
  historyPictures,
  pageServices,
  unsavedTexts,
  windowOperations,
  windowBackgrounds,
  clipboardChannels,
  settingChannels,
  fontSize,
  featureSwitch,
  relays,
  externalLinks,
  secondaryWindows,
  readerWindows,
  mirrorWindow,
  articleWindows,
  reminderNotices,
  renderWindows,
  printRequests,
  desktopNotes,
  liveReload,
  proxyChannels,
  powerSource,
  tray,
  quitConfirmation,
  lastSave,
  autorun,
  formerName,
  loginEvents,
  pushService,
  silentUpdater,
  coreLink,
]
