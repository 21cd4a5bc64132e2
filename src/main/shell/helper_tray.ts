/*
 * Shows an icon with a menu by running a PowerShell or osascript script as a child process. State
 * goes out through a JSON file in a temporary folder, and events come back as lines on the child's
 * output. setMenu writes the file, which the script reads at its start and again whenever the menu
 * opens. A printed line ends in onLine, which calls onClick or the click of the item at that
 * position. The file is also the sign to stay alive: once destroy deletes it, the script ends at
 * its next check.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { POWERSHELL_UNSEEN_WINDOW, powerShellArguments } from './interpreters.ts'
import { labelOf, type MenuItem } from './menu.ts'
import type { TrayIcon, TrayOptions } from './tray.ts'

/**
 * Both scripts show the icon and tell on their output what the user does: "click", or the number of a menu item. They
 * read the menu anew each time it opens, and end when their file is gone, or the program.
 */
const WINDOWS_SCRIPT = `${POWERSHELL_UNSEEN_WINDOW}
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

/**
 * Here "click" is told when the menu closes, so choosing an item yields both "click" and the
 * item's number. Separators use up a number as well, which keeps the tags equal to the positions
 * in the labels. The doubled backslash leaves an escape for the script itself to read.
 */
const MAC_SCRIPT = `
ObjC.import('AppKit')
ObjC.import('stdlib')
ObjC.import('unistd')
function run([file]) {
  const read = () => JSON.parse($.NSString.stringWithContentsOfFileEncodingError(file, 4, null).js)
  const tell = (text) =>
    $.NSFileHandle.fileHandleWithStandardOutput.writeData($(text + '\\n').dataUsingEncoding(4))
  const method = (implementation) => ({ types: ['void', ['id']], implementation })
  const { title, icon, program } = read()
  ObjC.registerSubclass({
    name: 'StrivoTray',
    superclass: 'NSObject',
    protocols: ['NSMenuDelegate'],
    methods: {
      'menuNeedsUpdate:': method((menu) => {
        menu.removeAllItems
        read().labels.forEach((label, number) => {
          if (label === '-') return menu.addItem($.NSMenuItem.separatorItem)
          const item = menu.addItemWithTitleActionKeyEquivalent(label, 'choose:', '')
          item.setTarget(target)
          item.setTag(number)
        })
      }),
      // a window that comes up earlier would close the menu
      'menuDidClose:': method(() => tell('click')),
      'choose:': method((item) => tell(String(item.tag))),
      'check:': method(() => {
        if ($.getppid() !== program || !$.NSFileManager.defaultManager.fileExistsAtPath(file)) $.exit(0)
      }),
    },
  })
  const target = $.StrivoTray.alloc.init
  const app = $.NSApplication.sharedApplication
  const withoutDockIcon = 1
  app.setActivationPolicy(withoutDockIcon)
  const menu = $.NSMenu.alloc.init
  menu.setDelegate(target)
  const image = $.NSImage.alloc.initWithContentsOfFile(icon)
  image.setSize({ width: 18, height: 18 })
  image.setTemplate(false) // by the file's name it would show as a mere outline
  const status = $.NSStatusBar.systemStatusBar.statusItemWithLength(-1)
  status.button.setImage(image)
  status.button.setToolTip(title)
  status.setMenu(menu)
  $.NSTimer.scheduledTimerWithTimeIntervalTargetSelectorUserInfoRepeats(1, target, 'check:', null, true)
  app.run
}`

/** The program's icon in the notification area of Windows or the menu bar of macOS, with its menu. */
export class HelperTray implements TrayIcon {
  readonly isShown = true
  /**
   * The items as last written to the file, without the hidden ones. The position in this list is
   * the number that the script prints.
   */
  private items: readonly MenuItem[] = []
  private readonly options: TrayOptions
  /**
   * Made before the constructor's body runs, so the first setMenu already has a place to write to.
   * Each instance has a folder of its own.
   */
  private readonly folder = mkdtempSync(join(tmpdir(), 'strivo-tray-'))
  private readonly child: ChildProcess

  constructor(options: TrayOptions, platform: 'win32' | 'darwin') {
    this.options = options
    // The file must exist before the child starts, because both scripts read the title and the
    // icon from it first.
    this.setMenu([])
    const [program, args] =
      platform === 'win32'
        ? ['powershell', powerShellArguments(WINDOWS_SCRIPT)]
        : ['osascript', ['-l', 'JavaScript', '-e', MAC_SCRIPT, this.file]]
    // The Windows script finds the file through STRIVO_INPUT, the macOS one through the argument
    // of its run function.
    this.child = spawn(program, args, {
      env: { ...process.env, STRIVO_INPUT: this.file },
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    })
    this.child.on('error', () => {}) // without it there is no icon
    // Readline takes a carriage return with a line feed as one line end, so lines from Windows
    // compare equal to "click" too.
    if (this.child.stdout) createInterface(this.child.stdout).on('line', (line) => this.onLine(line))
  }

  setMenu(items: readonly MenuItem[]): void {
    // Hidden items must go before the numbering: of A, hidden B and C, the labels are A and C, and
    // a printed 1 means C. An item that leaves `visible` undefined is shown.
    this.items = items.filter((item) => item.visible !== false)
    const { title, icon } = this.options
    // a dash alone becomes a line between items
    const labels = this.items.map((item) => (item.type === 'separator' ? '-' : labelOf(item)))
    // The running script is not told of the change; new labels appear the next time the menu
    // opens. The process id lets the script end by itself when this program is gone.
    writeFileSync(this.file, JSON.stringify({ title, icon, labels, program: process.pid }))
  }

  destroy(): void {
    // Nothing kills the child: it looks for the file once a second and exits when it is missing.
    // Calling this again does no harm, but setMenu would then fail, for want of the folder.
    rmSync(this.folder, { recursive: true, force: true })
  }

  private get file(): string {
    return join(this.folder, 'tray.json')
  }

  private onLine(line: string): void {
    // A line that is neither "click" nor a valid position finds no item and does nothing.
    if (line === 'click') this.options.onClick()
    else this.items[Number(line)]?.click?.({}, undefined)
  }
}
