import { expect, test } from 'vitest'
import { mergeRuntimeConfigArgs, validateCliArgs } from './command_line.ts'

const PORT = '--port 必须是 1 到 65535 之间的整数。'

test.each<[string, string | undefined]>([
  ['', undefined],
  ['--stop --port 5000', undefined],
  ['--username a --password b --port 65535', undefined],
  ['--port', '--port 缺少参数值。'],
  ['--port --login', '--port 缺少参数值。'],
  ['--bogus --username a', '不支持的 CLI 命令：--bogus。请运行 strivo-cli --help。'],
  ['--strivo-cli-restart-owner 5', '不支持的 CLI 命令：--strivo-cli-restart-owner。请运行 strivo-cli --help。'],
  ['login', '无法识别的 CLI 参数：login。请运行 strivo-cli --help。'],
  ['--username a', '--username 与 --password 必须同时提供。'],
  ['--login-browser --username a --password b', '--login-browser 不能与 --login、--username 或 --password 同时使用。'],
  ['--upload-logs --stop', '--upload-logs 不能与其他参数同时使用。'],
  ['--port 0', PORT],
  ['--port 65536', PORT],
  ['--port 80.5', PORT],
  ['--port 8o', PORT],
])('"%s" is judged', (line, complaint) => {
  expect(validateCliArgs(line.split(' ').filter(Boolean))).toBe(complaint)
})

test('a successor keeps the settings that a command does not name', () => {
  const current = ['--port', '5000', '--ctx-path', '/a']
  expect(mergeRuntimeConfigArgs(current, ['--ctx-path', '/b', '--logout'])).toEqual([
    '--port',
    '5000',
    '--ctx-path',
    '/b',
  ])
})
