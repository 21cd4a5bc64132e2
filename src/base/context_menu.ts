/** A context menu as it crosses to the main process: its items without their actions. */
export interface ShownMenuItem {
  label: string
  type: 'normal' | 'separator' | 'submenu' | 'checkbox' | 'radio'
  role: string
  enabled: boolean
  visible: boolean
  checked: boolean
  submenu: ShownMenuItem[]
}
