import { coreLink } from './core_link.ts'
import { loginEvents } from './login_events.ts'
import type { MainService } from './main_context.ts'
import { pageServices } from './page_services.ts'
import { powerSource } from './power_source.ts'
import { proxyChannels } from './proxy_channels.ts'
import { pushService } from './push_hooks.ts'
import { selftestBridge } from './selftest/index.ts'
import { secondaryWindows } from './windows/open_new_window.ts'

/** Registered in this order, and stopped in it. A new subject adds its line here. */
export const MAIN_SERVICES: readonly MainService[] = [
  selftestBridge,
  pageServices,
  secondaryWindows,
  proxyChannels,
  powerSource,
  loginEvents,
  pushService,
  coreLink,
]
