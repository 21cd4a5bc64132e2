import { existsSync } from 'node:fs'
import { symlink } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { windowsLacks } from '../../../../../dev/testing/windows_lacks.ts'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { WorkspaceUse } from './completion_hooks.ts'
import { ensureOrvelWorkspaceInfo, isPathInsideDirectory, normalizeWorkspacePath } from './orvel_workspace.ts'

const HELPERS = ['make.py', 'deep/tool.SH', 'package.json', 'node_modules/x/index.js']
const OTHERS = ['old.py', '报告.docx', 'data.csv', '脚本.js', 'named.ts', 'deep/package.json']
if (!windowsLacks('links')) OTHERS.push('link/behind.py')

test.each([
  ['hands over a result', '见 named.ts\nURL/%E8%84%9A%E6%9C%AC.js\nURL/%E6%8A%A5%E5%91%8A.docx', false, []],
  ['hands over only a script', 'URL/named.ts', false, HELPERS],
  ['names its result within a sentence', '见 URL/data.csv', false, HELPERS],
  ['ran beside another', 'URL/data.csv', true, HELPERS],
])('what is left after a turn that %s', async (_case, reply, isShared, helpers) => {
  const home = await enterAssistantHome()
  await home.writeFile(join(home.cwd, 'old.py'), '')
  await symlink(home.home, join(home.cwd, 'link'))
  const [turn, other] = [new AbortController(), new AbortController()]
  const use = new WorkspaceUse(turn.signal)
  await use.runOpencodeCompletionHooksBefore(home.cwd)
  if (isShared) await new WorkspaceUse(other.signal).runOpencodeCompletionHooksBefore(home.cwd)
  other.abort()
  for (const name of [...HELPERS, ...OTHERS]) await home.writeFile(join(home.cwd, name), 'new')
  await use.runOpencodeCompletionHooksAfter(reply.replaceAll('URL', pathToFileURL(home.cwd).href))
  turn.abort()
  expect([...HELPERS, ...OTHERS].filter((name) => existsSync(join(home.cwd, name)))).toEqual([...helpers, ...OTHERS])
})

test('where the documents folder cannot be made, the workspace lies in the home folder', async () => {
  const home = await enterAssistantHome()
  await home.writeFile(join(home.home, 'Documents'), 'a file')
  const { dailyPath } = await ensureOrvelWorkspaceInfo()
  expect(dailyPath).toBe(normalizeWorkspacePath(join(home.home, '.strivo', 'workspace')))
  expect(['/a', '2'].map((rest) => isPathInsideDirectory(dailyPath + rest, `${dailyPath}/**`))).toEqual([true, false])
})
