import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { POWERSHELL_UNSEEN_WINDOW, powerShellArguments } from './interpreters.ts'
import { labelOf, type MenuItem } from './menu.ts'
import type { TrayIcon, TrayOptions } from './tray.ts'

/**
 * Shows the icon and tells on its output what the user does: "click", or the number of a menu item. The menu is read
 * anew each time it opens. The script ends when its input is gone, or the program.
 */
const SCRIPT = `${POWERSHELL_UNSEEN_WINDOW}
$read = { [IO.File]::ReadAllText($env:STRIVO_INPUT) | ConvertFrom-Json }
$request = & $read
$menu = New-Object Windows.Forms.ContextMenuStrip
$menu.add_Opening({
  $menu.Items.Clear()
  $number = 0
  foreach ($label in (& $read).labels) {
    $item = $menu.Items.Add($label)
    $item.Tag = $number
    $item.add_Click({ [Console]::Out.WriteLine($this.Tag) })
    $number = $number + 1
  }
  $_.Cancel = $false
})
$icon = New-Object Windows.Forms.NotifyIcon
$icon.Icon = [Drawing.Icon]::FromHandle([Drawing.Bitmap]::FromFile($request.icon).GetHicon())
$icon.Text = $request.title
$icon.ContextMenuStrip = $menu
$icon.add_MouseClick({ if ($_.Button -eq 'Left') { [Console]::Out.WriteLine('click') } })
$icon.Visible = $true
$timer = New-Object Windows.Forms.Timer -Property @{ Interval = 1000 }
$timer.add_Tick({
  $program = Get-Process -Id $request.program -ErrorAction SilentlyContinue
  if (-not $program -or -not [IO.File]::Exists($env:STRIVO_INPUT)) { [Windows.Forms.Application]::Exit() }
})
$timer.Start()
[Windows.Forms.Application]::Run()
$icon.Dispose()`

/** The program's icon in the notification area of Windows, with its menu. */
export class WindowsTray implements TrayIcon {
  private items: readonly MenuItem[] = []
  private readonly options: TrayOptions
  private readonly folder = mkdtempSync(join(tmpdir(), 'strivo-tray-'))
  private readonly child: ChildProcess

  constructor(options: TrayOptions) {
    this.options = options
    this.setMenu([])
    this.child = spawn('powershell', powerShellArguments(SCRIPT), {
      env: { ...process.env, STRIVO_INPUT: this.file },
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    })
    this.child.on('error', () => {}) // a Windows without it shows no icon
    if (this.child.stdout) createInterface(this.child.stdout).on('line', (line) => this.onLine(line))
  }

  setMenu(items: readonly MenuItem[]): void {
    this.items = items.filter((item) => item.visible !== false)
    const { title, icon } = this.options
    // a dash alone becomes a line between items
    const labels = this.items.map((item) => (item.type === 'separator' ? '-' : labelOf(item)))
    writeFileSync(this.file, JSON.stringify({ title, icon, labels, program: process.pid }))
  }

  destroy(): void {
    rmSync(this.folder, { recursive: true, force: true })
  }

  private get file(): string {
    return join(this.folder, 'tray.json')
  }

  private onLine(line: string): void {
    if (line === 'click') this.options.onClick()
    else this.items[Number(line)]?.click?.({}, undefined)
  }
}
