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
  const output = runInNewContext(`${args[args.indexOf('-e') + 1]}\nrun()`, {
    $: bridge,
    ObjC: { import() {}, unwrap: (value) => value?.js },
    Application: { currentApplication: () => application },
    Path: (path) => path,
  })
  console.log(output)
}
