/** A context menu as it crosses to the main process: its items without their actions. */
export interface ShownMenuItem {
  label?: string
  role?: string
  accelerator?: string
  type: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio'
  enabled: boolean
  visible: boolean
  checked: boolean
  submenu?: ShownMenuItem[]
}

export interface ShownMenu {
  id: number
  items: ShownMenuItem[]
  /** Where in the page; at the pointer when absent. */
  place?: { x: number; y: number } | undefined
}
