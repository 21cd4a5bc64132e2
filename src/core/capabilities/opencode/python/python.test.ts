import { execFileSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { delimiter, dirname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { makeGazetteer } from '../../../../../dev/cloud/seed/material/gazetteer.ts'
import { windowsLacks } from '../../../../../dev/testing/windows_lacks.ts'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { type RunCommand, runPythonCommand } from './python_command.ts'
import { PythonRuntimeManager } from './python_runtime_manager.ts'

const answer = (ok: boolean, stdout = '', stderr = '') => ({ ok, stdout, stderr })

test.skipIf(windowsLacks('signals'))(
  'a hanging program ends at its time limit, with the child that it started',
  async () => {
    const mark = `${process.pid}.5`
    const result = await runPythonCommand('sh', ['-c', `trap '' TERM; sleep ${mark} & wait`], 300)
    expect(result).toEqual(answer(false, '', 'timeout after 300ms'))
    await expect.poll(() => execFileSync('ps', ['-eo', 'args']).toString()).not.toContain(`sleep ${mark}`)
  },
)

test('without Python the status says so', async () => {
  const execCommand: RunCommand = (command, args, ms) => runPythonCommand(`no-${command}`, args, ms)
  expect(await new PythonRuntimeManager({ platform: 'linux', execCommand }).ensureAvailable()).toMatchObject({
    available: false,
    installable: false,
    error: '未找到可用的 Python 运行时',
  })
})

test('missing packages are installed once, pip first; a failure leaves the interpreter usable', async () => {
  const installs: string[] = []
  const execCommand: RunCommand = async (_command, [option, ...rest]) => {
    if (option === '--version') return answer(true, 'Python 3.11\n')
    if (option === '-c') return answer(false, '{"missing": ["docx"]}')
    installs.push(`${rest[0]} ${rest.at(-1)}`)
    return answer(rest[0] === 'ensurepip', '', installs.length === 1 ? 'No module named pip' : 'offline')
  }
  const manager = new PythonRuntimeManager({ platform: 'linux', execCommand })
  const [status] = await Promise.all([manager.ensureAvailable(), manager.ensureAvailable()])
  const error = 'Python 文档解析依赖自动安装失败：offline'
  expect(status).toMatchObject({ available: true, version: 'Python 3.11', missingModules: ['docx'], error })
  expect(installs).toEqual(['pip python-docx', 'ensurepip --upgrade', 'pip python-docx'])
})

test("the program's own Python is unpacked once, and a failed unpacking keeps the former folder", async () => {
  const home = await enterAssistantHome()
  const managed = join(home.home, '.strivo/python-runtime/win32-x64/python.exe')
  await home.writeFile(managed, 'broken')
  await home.writeFile(join(home.cwd, 'platform/win/python-runtime-archives/win32-x64.zip'), '')
  let unpackings = 0
  const execCommand: RunCommand = async (command, args) => {
    if (command !== 'unzip') return answer(command === managed && (await readFile(managed, 'utf8')) === 'new', 'Python')
    const file = join(args.at(-1) ?? '', 'python.exe')
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, 'new')
    return answer(++unpackings > 1, '', 'disk full')
  }
  const env = { PATH: '/bin' }
  const host = { platform: 'win32', arch: 'x64', resourcesPath: home.cwd }
  const manager = new PythonRuntimeManager({ ...host, env, execCommand })
  await expect(manager.ensureAvailable()).rejects.toThrow('disk full')
  expect(await readFile(managed, 'utf8')).toBe('broken')
  expect(await manager.ensureAvailable()).toMatchObject({ source: 'managed', pythonExe: managed })
  expect(env.PATH).toBe(`${dirname(managed)}${delimiter}/bin`)
})

test.skipIf(windowsLacks('python3')).each(['docx', 'xlsx', 'pptx', 'pdf'])(
  'a written %s file is read back whole, page by page',
  async (format) => {
    const path = join((await enterAssistantHome()).cwd, `报告 1.${format}`)
    const run = (name: string, args: string[], input = '') =>
      execFileSync('python3', [`skills/document_scripts/${name}.py`, ...args], { input, stdio: 'pipe' }).toString()
    const rows = Array.from({ length: 1000 }, (_, place) => `| 第${place}座桥的名字 | a<b&c |`)
    const markdown = ['# 清单', '- [ ] 出血', '- [x] 页码', '| 桥 | 注 |', '|---|---|', ...rows].join('\n')
    expect(run('write_document', [path], markdown).trim()).toBe(pathToFileURL(path).href)
    expect(() => run('write_document', [path], '别的')).toThrow('not written')
    const read = (offset = 0) =>
      JSON.parse(run('extract_text', [format, path, `${offset}`])) as { text: string; nextOffset?: number }
    const first = read()
    expect(first.text).toMatch(/清单\s+□ 出血\s+√ 页码[^]*第0座桥的名字.+a<b&c/)
    expect(read(first.nextOffset).text).toContain('第999座桥')
  },
)

test.skipIf(windowsLacks('python3'))('a PDF is read whose Chinese font is not embedded', async () => {
  const path = join((await enterAssistantHome()).cwd, '县志.pdf')
  writeFileSync(path, makeGazetteer())
  expect(execFileSync('python3', ['skills/document_scripts/extract_text.py', 'pdf', path]).toString()).toContain('桥')
})

test.skipIf(windowsLacks('python3'))('a written workbook holds the results of its formulas', async () => {
  const path = join((await enterAssistantHome()).cwd, '预算.xlsx')
  const run = (name: string, args: string[], input = '') =>
    execFileSync('python3', [`skills/document_scripts/${name}.py`, ...args], { input, stdio: 'pipe' }).toString()
  const rows = [
    ['=SUM(B2:B3)', '155'],
    ['=ROUND(AVERAGE(B2:B3)*10%,1)', '7.8'],
    ['=IF(B4>100,"超出"&B4-100,"够")', '超出55'],
    ['=SUMIF(A2:A3,"纸张",B2:B3)-2^3', '112'],
    ['=B2/B20', '#DIV/0!'],
    ['=B9+1', ''],
    ['=TEXT(B2,"[h] \\| [m]")', ''],
    ...['=hyperlink("http://a.example","看")', "='[a.xlsx]一'!A1", "=cmd\\|'/c calc'!A1"].map((one) => [one, one]),
  ]
  const table = [
    '| 项目 | 金额 |',
    '|---|---|',
    '| 纸张 | 120 |',
    '| 封面 | 35 |',
    ...rows.map(([one]) => `| 合计 | ${one} |`),
  ]
  run('write_document', [path], ['# 预算', ...table, '# 汇总', `| 共 | ='预算'!B4 |`].join('\n'))
  const { text } = JSON.parse(run('extract_text', ['xlsx', path])) as { text: string }
  const shown = rows.map(([, result = '']) => `合计\t${result.replace('\\|', '|')}`.trim())
  expect(text.split('\n')).toEqual(expect.arrayContaining([...shown, '共\t155']))
})
