import { createHash } from 'node:crypto'
import { mkdir, readFile, rmdir, stat, utimes } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { listLocalMemoryEntries } from './local_memory_entries.ts'
import { refreshLocalMemorySystemPromptSnapshot } from './local_memory_system_prompt.ts'
import { splitLocalMemoryEntries, withoutMemoryEntry } from './memory_text.ts'
import { clearLocalMemory, deleteLocalMemoryEntry } from './opencode_local_memory_management.ts'

const GONE = '本地记忆条目不存在或已刷新，请重新打开设置页'

test.each([
  ['paragraphs', '甲\r\n续\r\n\r\n \n乙\n\n丙', ['甲\n续', '乙', '丙'], '甲\n续\n\n丙\n'],
  ['lines', '甲\n乙\n丙\n', ['甲', '乙', '丙'], '甲\n\n丙\n'],
  ['rules and fences', '---\n\n```\n甲\n```\n\n😀\n\n乙', ['甲', '乙'], '---\n\n```\n甲\n```\n\n😀\n'],
])('a file of %s, and the same without its second entry', (_case, content, texts, rest) => {
  expect(splitLocalMemoryEntries('user', '', content).map(({ text }) => text)).toEqual(texts)
  expect(withoutMemoryEntry(content, 1)).toBe(rest)
})

test.each([
  [100, 10, 80],
  [100, 1500, 54],
])('of %i entries of %i characters %i are listed, and a deletion keeps all others whole', (count, length, listed) => {
  const entries = Array.from({ length: count }, (_, place) => String(place).padEnd(length, '字'))
  const items = splitLocalMemoryEntries('user', '', entries.join('\n\n'))
  expect([items.length, items[3]?.text]).toEqual([listed, entries[3]?.slice(0, 1000)])
  expect(withoutMemoryEntry(entries.join('\n\n'), 3)).toBe(`${entries.toSpliced(3, 1).join('\n\n')}\n`)
})

test('only the entry that the user saw is deleted', async () => {
  const home = await enterAssistantHome()
  await home.writeFile(join(home.runtimeRoot, 'memories/USER.md'), '甲\n\n乙\n\n丙')
  const request = { id: 'user-1', digest: createHash('sha256').update('乙').digest('hex') }
  const twice = await Promise.allSettled([deleteLocalMemoryEntry(request), deleteLocalMemoryEntry(request)])
  expect(twice.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected'])
  for (const id of ['user-01', 'user-2', 'general-0', 'note-1', ''])
    await expect(deleteLocalMemoryEntry({ id })).rejects.toThrow(GONE)
  expect((await listLocalMemoryEntries()).items.map(({ id, text }) => id + text)).toEqual(['user-0甲', 'user-1丙'])
})

test("clearing waits for another writer's lock, but not for a stale one", async () => {
  const home = await enterAssistantHome()
  const [general, user] = [join(home.runtimeRoot, 'memories/MEMORY.md'), join(home.runtimeRoot, 'memories/USER.md')]
  await mkdir(`${general}.lock`, { recursive: true })
  await utimes(`${general}.lock`, 1, 1)
  await mkdir(`${user}.lock`)
  const clearing = clearLocalMemory()
  await expect.poll(async () => (await stat(`${general}.lock`)).mtimeMs).toBeGreaterThan(1000)
  await home.writeFile(user, '锁内写入')
  await rmdir(`${user}.lock`)
  expect(await clearing).toEqual({ success: true, clearedFiles: 1, files: ['MEMORY.md', 'USER.md'] })
  expect([await readFile(general, 'utf8'), await readFile(user, 'utf8')]).toEqual(['', ''])
})

test('nobody sees what another account on this computer has told, and finds his own again', async () => {
  const home = await enterAssistantHome()
  const memories = join(home.runtimeRoot, 'memories')
  await home.writeSettings({ memory: { enabled: true } })
  /** What the prompts of this user hold. */
  const promptOf = async (userId: string) => {
    await home.signIn(userId)
    return refreshLocalMemorySystemPromptSnapshot()
  }
  await home.writeFile(join(memories, 'USER.md'), '女儿叫小雨')
  expect(await promptOf('1')).toContain('女儿叫小雨')
  expect(await promptOf('2')).toContain('No existing local memory entries')
  await home.writeFile(join(memories, 'USER.md'), '喝茶')
  expect(await promptOf('1')).toContain('女儿叫小雨')
  expect(await promptOf('2')).toContain('喝茶')

  // In its way the memory cannot be put aside.
  await home.writeFile(`${memories}-of-2/notes.md`, '')
  expect(await promptOf('1')).toBe('')
  expect(await listLocalMemoryEntries()).toMatchObject({ enabled: false, items: [] })
  await expect(clearLocalMemory()).rejects.toThrow('暂时无法使用')
  expect(await promptOf('2')).toContain('喝茶')
})
