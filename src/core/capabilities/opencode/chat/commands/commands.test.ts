/*
 * Checks local command prompts against files on disk: a test saves a prompt or writes a markdown
 * file by hand, then lists the menu and runs a slash message to see what comes out. `home` and
 * `folder` are shared by the tests and set again before each one. Names are the common thread: the
 * name given to a save, the name listed and the name typed after the slash have to lead to the
 * same command.
 */
import { mkdir, readFile, readdir, symlink } from 'node:fs/promises'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { windowsLacks } from '../../../../../../dev/testing/windows_lacks.ts'
import type { AssistantHome } from '../../../../testing/assistant_home.ts'
import { enterAssistantHome } from '../../../../testing/enter_assistant_home.ts'
import { listLocalCommandPrompts, saveLocalCommandPrompt as save } from './command_files.ts'
import { resolveCommandPromptForInput as run } from './command_prompt.ts'

let home: AssistantHome
let folder: string
beforeEach(async () => {
  home = await enterAssistantHome()
  folder = join(home.runtimeRoot, 'commands')
})

test('a saved command is listed and runs with its arguments as typed; it is replaced only on request', async () => {
  expect(await save({ name: 'Team:Review', body: '检查 $ARGUMENTS', displayName: '评审' })).toMatchObject({
    command: { id: 'cache:team/review.md', name: 'team:review', displayName: '评审', description: 'Local command' },
  })
  // `$&` has a special meaning in a JavaScript replacement string, and `$ARGUMENTS` is the
  // placeholder itself. Both must come out as typed, so arguments are neither interpreted nor
  // expanded a second time.
  expect((await run('/Team:review $& $ARGUMENTS'))?.expandedBody).toBe('检查 $& $ARGUMENTS')
  for (const message of ['/team/review', '/team:review, 请看', '/other']) expect(await run(message)).toBeUndefined()
  const content = '---\ndisplay_name: 旧\nhidden: yes\n---\n新的'
  expect(await save({ name: 'team:review', content })).toEqual({ success: false, error: 'command already exists' })
  await save({ name: 'team:review', content, displayName: '新', overwrite: true })
  expect(await readFile(join(folder, 'team/review.md'), 'utf8')).toBe(
    '---\ndisplay_name: "新"\nhidden: yes\n---\n\n新的\n',
  )
})

test.each([
  ['Weekly.md', '本周', 'weekly'],
  ['team/周报.md', '本周', 'team:周报'],
  ['Plan B.md', '本周', 'plan-b'],
  ['x.md', '---\nname: 团队/Ежедневно\n---\n本周', '团队:ежедневно'],
])('the file %s runs under the name that the menu shows', async (file, content, name) => {
  await home.writeFile(join(folder, file), content)
  expect(await listLocalCommandPrompts()).toMatchObject([{ name }])
  expect((await run(`/${name} 二`))?.expandedBody).toBe('本周')
  // Saving under the listed name has to replace the command that the name came from, such as `Plan
  // B.md` for `plan-b`. A second listed command would break the match, which expects exactly one
  // element.
  await save({ name, body: '下周', overwrite: true })
  expect([(await run(`/${name}`))?.expandedBody, await listLocalCommandPrompts()]).toMatchObject(['下周', [{ name }]])
})

test('a command also runs under the name of its file, unless the menu has another one of that name', async () => {
  await home.writeFile(join(folder, 'a.md'), '---\nname: b\n---\n甲')
  expect((await run('/a'))?.expandedBody).toBe('甲')
  await home.writeFile(join(folder, 'c.md'), '---\nname: a\n---\n乙')
  expect((await run('/a'))?.expandedBody).toBe('乙')
})

test('a card of the cloud keeps the command of the user that has its name', async () => {
  // The first save sets the user's prompt aside, the second repeats the same card and must not
  // leave a further file, and the third is a plain overwrite with new text.
  const card = { name: 'plan', content: '云端的', overwrite: true, setsOtherAside: true }
  await save({ name: 'plan', body: '我的' })
  for (const request of [card, card, { ...card, content: '新的', setsOtherAside: false }]) await save(request)
  expect((await run('/plan'))?.expandedBody).toBe('新的')
  const [kept = '', ...others] = (await readdir(folder)).filter((name) => name !== 'plan.md')
  expect(others).toEqual([])
  expect(await readFile(join(folder, kept), 'utf8')).toContain('我的')
  expect(await listLocalCommandPrompts()).toHaveLength(1)
})

test('broken front matter is part of the body, and a long body is cut', async () => {
  // The front matter never closes, so its 12 characters (4 for the first line, 8 for the second)
  // count along with the 9000: 9012 in total, cut to 8000.
  await home.writeFile(join(folder, 'open.md'), `---\nname: [\n${'长'.repeat(9000)}`)
  await home.writeFile(join(folder, 'README.md'), '说明')
  expect(await listLocalCommandPrompts()).toMatchObject([{ name: 'open' }])
  const command = await run('/open')
  expect(command).toMatchObject({ bodyLength: 9012, bodyTruncated: true })
  expect(command?.expandedBody).toHaveLength(8000)
})

test.for(['../x', '..:..:home:x', 'out:x', 'linked', 'readme'])(
  '"%s" is neither saved nor run',
  async (name, { skip }) => {
    skip(['out:x', 'linked'].includes(name) && windowsLacks('links'), 'no links')
    await home.writeFile(join(home.cwd, 'x.md'), '外面的')
    await mkdir(folder)
    await symlink(home.cwd, join(folder, 'out'))
    // The link's target does not exist. A save that followed the link would create `new.md`, and
    // the directory listing at the end would show it.
    await symlink(join(home.cwd, 'new.md'), join(folder, 'linked.md'))
    expect(await save({ name, body: '文', overwrite: true })).toEqual({
      success: false,
      error: 'command path is invalid',
    })
    expect(await run(`/${name}`)).toBeUndefined()
    expect(await readdir(home.cwd)).toEqual(['x.md'])
  },
)
