/** What the shell draws into pages: the records that cross over. */
export interface DrawnItem {
  readonly number: number
  readonly label: string
  /** Shown behind the label; empty for none. */
  readonly keys: string
  readonly isSeparator: boolean
  readonly isEnabled: boolean
  readonly isChecked: boolean
  readonly items?: readonly DrawnItem[]
}

export interface DrawnMessage {
  /** It has the window to itself. */
  readonly isAlone: boolean
  /** Address of the program's picture, for the taskbar when the window is the message's own. */
  readonly icon: string
  readonly isWarning: boolean
  readonly title: string
  readonly message: string
  readonly detail: string
  readonly buttons: readonly string[]
  /** The button that Enter presses. */
  readonly defaultId: number
  /** What Escape means. */
  readonly cancelId: number
}
