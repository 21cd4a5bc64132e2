/**
 * Stands in for the helpers that Windows and macOS bring along: `node stand_ins.mjs osascript -l JavaScript -e …`. The
 * folder `STAND_INS` holds what they know, and what they were asked. Plain JavaScript, because each call starts it anew.
 */
import { appendFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { runInNewContext } from 'node:vm'

const [, , tool, ...args] = process.argv
const file = (name) => join(process.env.STAND_INS ?? '', name)
const read = (name, none) => (existsSync(file(name)) ? JSON.parse(readFileSync(file(name), 'utf8')) : none)
const write = (name, value) => writeFileSync(file(name), JSON.stringify(value))

if (tool === 'powershell') powershell()
else if (tool === 'reg') reg()
else osascript()

/** Nothing here can run its scripts; it answers what the test has laid ready. */
function powershell() {
  const input = readFileSync(process.env.STRIVO_INPUT ?? '', 'utf8')
  appendFileSync(file('asked'), `${JSON.stringify({ args, input })}\n`)
  if (existsSync(file('answer'))) process.stdout.write(readFileSync(file('answer')))
}

function reg() {
  const values = read('registry', {})
  const [action, key = '', ...rest] = args
  const after = (option) => (rest.includes(option) ? rest[rest.indexOf(option) + 1] : undefined)
  const name = [key, after('/v') ?? '(Default)'].join(' > ')
  if (action !== 'add' && !(name in values)) process.exit(1)
  if (action === 'query') console.log(`\r\n${key}\r\n    ${after('/v')}    REG_SZ    ${values[name]}\r\n`)
  if (action === 'add') values[name] = after('/d') ?? ''
  if (action === 'delete') delete values[name]
  write('registry', values)
}

/** Runs the script, with as much of the system as the scripts use. */
function osascript() {
  const wrapped = (js) => (js === undefined ? undefined : { js })
  const picture = (base64) => ({
    isNil: () => base64 === undefined,
    base64EncodedStringWithOptions: () => wrapped(base64),
  })
  const urlOf = (js) => ({ filePathURL: { absoluteString: { js } } })
  let board = read('board', {})
  const set = (type, value) => write('board', (board = { ...board, [type]: value }))
  const pasteboard = {
    get clearContents() {
      return write('board', (board = {}))
    },
    get pasteboardItems() {
      return { js: board.files?.map((address) => ({ stringForType: () => wrapped(address) })) }
    },
    stringForType: (type) => wrapped(board[type]),
    dataForType: (type) => picture(board[type]),
    setStringForType: (text, type) => set(type, text),
    setDataForType: (data, type) => set(type, data),
    writeObjects: (urls) =>
      set(
        'files',
        urls.map((url) => url.filePathURL.absoluteString.js),
      ),
  }
  const bridge = Object.assign((value) => value, {
    NSFileHandle: { fileHandleWithStandardInput: { readDataToEndOfFile: readFileSync(0, 'utf8') } },
    NSString: { alloc: { initWithDataEncoding: wrapped } },
    NSData: { alloc: { initWithBase64EncodedStringOptions: (base64) => base64 } },
    NSPasteboard: { generalPasteboard: pasteboard },
    NSURL: { URLWithString: urlOf },
  })
  const choose = (dialog) => (options) => {
    appendFileSync(file('asked'), `${JSON.stringify({ args, dialog, options })}\n`)
    const answer = read('answer', undefined)
    if (answer === undefined) throw Object.assign(new Error('User canceled.'), { errorNumber: -128 })
    return answer
  }
  const application = {
    activate() {},
    chooseFile: choose('file'),
    chooseFolder: choose('folder'),
    chooseFileName: choose('name'),
  }
  const script = args[args.indexOf('-e') + 1]
  if (script.includes('NSStatusBar')) return menuBar(script, args.at(-1))
  const output = runInNewContext(`${script}\nrun()`, {
    $: bridge,
    ObjC: { import() {}, unwrap: (value) => value?.js },
    Application: { currentApplication: () => application },
    Path: (path) => path,
  })
  console.log(output)
}

/** A menu bar in which the user opens the menu once and takes the item that the test has laid ready. */
function menuBar(script, path) {
  const nothing = () => {}
  const items = []
  let methods = {}
  const menu = {
    get removeAllItems() {
      return items.splice(0)
    },
    addItem: (item) => items.push(item),
    addItemWithTitleActionKeyEquivalent(label, action) {
      const item = { label, action, setTarget: nothing, setTag: (tag) => (item.tag = tag) }
      items.push(item)
      return item
    },
    setDelegate: nothing,
  }
  const call = (name, argument) => methods[name].implementation(argument)
  const application = {
    setActivationPolicy: nothing,
    get run() {
      call('check:')
      call('menuNeedsUpdate:', menu)
      call('menuDidClose:', menu)
      const chosen = items.find(({ label }) => label === read('answer', ''))
      return call(chosen.action, chosen)
    },
  }
  const image = { setSize: nothing, setTemplate: nothing }
  const status = { button: { setImage: nothing, setToolTip: nothing }, setMenu: nothing }
  const bridge = Object.assign((text) => ({ dataUsingEncoding: () => text }), {
    NSString: { stringWithContentsOfFileEncodingError: (name) => ({ js: readFileSync(name, 'utf8') }) },
    NSFileHandle: { fileHandleWithStandardOutput: { writeData: (text) => process.stdout.write(text) } },
    NSFileManager: { defaultManager: { fileExistsAtPath: existsSync } },
    NSMenuItem: { separatorItem: {} },
    NSMenu: { alloc: { init: menu } },
    NSImage: { alloc: { initWithContentsOfFile: () => image } },
    NSStatusBar: { systemStatusBar: { statusItemWithLength: () => status } },
    NSTimer: { scheduledTimerWithTimeIntervalTargetSelectorUserInfoRepeats: nothing },
    NSApplication: { sharedApplication: application },
    StrivoTray: { alloc: { init: {} } },
    getppid: () => process.ppid,
    exit: (code) => process.exit(code),
  })
  const ObjC = { import: nothing, registerSubclass: (subclass) => (methods = subclass.methods) }
  runInNewContext(`${script}\nrun`, { $: bridge, ObjC })([path])
}
