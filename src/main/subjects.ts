/** The parts of the main process that load while the browser starts. */
export { followCore } from './account/login_events.ts'
export { prepareRelay } from './child_processes/core_link.ts'
export { keepComputerAwake } from './lifecycle/power_source.ts'
export { reportExit } from './lifecycle/report_exit.ts'
export { handleExternalStrivoLink, registerStrivoProtocolClient } from './links/external_links.ts'
export { MAIN_SERVICES } from './services.ts'
export { initWindows, showMain } from './windows/first_windows.ts'
