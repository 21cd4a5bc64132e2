/** The tab that the settings window shows once its page listens. */
let pendingTab: string | undefined

export function openSettingsTab(tabName: string): void {
  pendingTab = tabName
  shell.send('new_window', { name: 'personalCenter' })
}

export function sendPendingTab(): void {
  if (!pendingTab) return
  shell.send('notify_person', { event: 'navigate-to-tab', data: { tabName: pendingTab } })
  pendingTab = undefined
}
