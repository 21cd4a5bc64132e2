import type { TransferAccess } from '../../base/node/transfer_client.ts'
import type { FontSizeLevel } from '../../base/page_records.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'

/** What the page bridges' calls need of the rest of the main process. */
export interface BridgeServices {
  readonly shell: Shell
  /** The folder of the program's scripts, from which the version record is found. */
  readonly programFolder: string
  readonly corePort: () => number | undefined
  readonly fontSize: () => FontSizeLevel | undefined
  /** Builds in which the assistant must not run. */
  readonly isAssistantBlocked: () => boolean
  /** Asks the user before an address other than a web page is opened. */
  readonly openOutside: (url: string, window: ShellWindow) => Promise<void>
  /** Says where the file is when no program shows its folder. */
  readonly showInFolder: (path: string, window: ShellWindow) => Promise<void>
  /** Goes the way out that the user has set, such as a proxy. */
  readonly fetch: typeof fetch
  /** What the user has typed and not sent. */
  readonly unsavedTexts: (userId: string) => Promise<Readonly<Record<string, string>>>
  /** Of the running transfer server. */
  readonly transferAccess: () => TransferAccess | Promise<TransferAccess>
}
