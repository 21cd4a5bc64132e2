import { autorun } from './autorun.ts'
import { clipboardChannels } from './clipboard_channels.ts'
import { coreLink } from './core_link.ts'
import { featureSwitch } from './feature_switch.ts'
import { fontSize } from './font_size.ts'
import { formerName } from './former_name.ts'
import { historyPictures } from './history_pictures.ts'
import { lastSave } from './last_save.ts'
import { loginEvents } from './login_events.ts'
import type { MainService } from './main_context.ts'
import { pageServices } from './page_services.ts'
import { powerSource } from './power_source.ts'
import { proxyChannels } from './proxy_channels.ts'
import { pushService } from './push_hooks.ts'
import { quitConfirmation } from './quit_confirmation.ts'
import { relays } from './relays.ts'
import { selftestBridge } from './selftest/index.ts'
import { settingChannels } from './setting_channels.ts'
import { tray } from './tray.ts'
import { windowOperations } from './window_operations.ts'
import { secondaryWindows } from './windows/open_new_window.ts'

/** Registered in this order, and stopped in it. A new subject adds its line here. */
export const MAIN_SERVICES: readonly MainService[] = [
  selftestBridge,
  historyPictures,
  pageServices,
  windowOperations,
  clipboardChannels,
  settingChannels,
  fontSize,
  featureSwitch,
  relays,
  secondaryWindows,
  proxyChannels,
  powerSource,
  tray,
  quitConfirmation,
  lastSave,
  autorun,
  formerName,
  loginEvents,
  pushService,
  coreLink,
]
