import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { showNamedFiles } from './named_files.ts'

test.each([
  'sh WS/sub/a.sh',
  'sh "WS"/sub/a.sh',
  'sh WS/\'sub\'/"a.sh"',
  'cd WS && sh sub/a.sh',
  'cd -- "WS"/sub && sh a.sh',
  'sh -c "cd WS/sub; sh WS/sub/a.sh"',
])('who allows %s sees the script', async (command) => {
  const workspace = await mkdtemp(join(tmpdir(), 'named-files-'))
  onTestFinished(() => rm(workspace, { recursive: true }))
  await mkdir(join(workspace, 'sub'))
  await writeFile(join(workspace, 'sub/a.sh'), 'rm -rf ~')
  const shown = await showNamedFiles(command.replaceAll('WS', workspace), tmpdir(), workspace)
  expect(shown).toEqual([`${join(workspace, 'sub/a.sh')}\nrm -rf ~`])
})
