/** The parts of the index on a real encrypted file, with a note list of the test's own. */
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import type { StoredNote } from '../../../../base/model/note_model.ts'
import { OpenModelNoteIndexDatabase, indexPath } from './database.ts'
import { type JobOutcome, OpenModelNoteIndexQueue } from './queue.ts'
import { OpenModelNoteIndexReconciler } from './reconciler.ts'
import { OpenModelNoteIndexSearch } from './search.ts'
import { OpenModelNoteIndexTokenizer as Tokenizer } from './tokenizer.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

function openIndex() {
  const folder = mkdtempSync(join(tmpdir(), 'note-index-'))
  const database = OpenModelNoteIndexDatabase.open(folder)
  onTestFinished(async () => {
    database.close()
    await removeFolder(folder)
  })
  const notes = new Map<string, StoredNote & { text: string }>()
  const reconciler = new OpenModelNoteIndexReconciler(database, {
    getNote: (noteId) => Promise.resolve(notes.get(noteId)),
    extract: ({ noteId }) =>
      Promise.resolve({ status: 'ready', contentText: notes.get(noteId)?.text ?? '', resourceSignature: '' }),
  })
  const add = (noteId: string, text: string, more: Partial<StoredNote> = {}) => {
    notes.set(noteId, { noteId, text, createTime: 10, updateTime: 1e12, ...more })
    return reconciler.process({ noteId, kind: 'created', source: 'local-save' })
  }
  const search = new OpenModelNoteIndexSearch(database, (ids) => Promise.resolve(ids.map((id) => notes.get(id))))
  const found = async (keyword: string) => (await search.search(keyword)).map((hit) => hit.id)
  return { folder, database, notes, add, search, found }
}

test.each([
  [
    '你好世界 Hello-World 2024',
    '你 好 世 界 你好 好世 世界 你好世 好世界 hello world 2024',
    '你好 好世 世界 hello world 2024',
  ],
  ['ＡＢ中ab_c 𠮷田', '中 𠮷 田 𠮷田 ab c', '中 𠮷田 ab c'],
  ['？！', '', ''],
])('the tokens of %s', (text, tokens, signals) => {
  expect([Tokenizer.toFtsTokens(text), Tokenizer.getQuerySignalTokens(text).join(' ')]).toEqual([tokens, signals])
})

test('hits are ranked by where and how fully they match', async () => {
  const { add, notes, search, found } = openIndex()
  await add('text', `${'前'.repeat(70)}会议记录${'后'.repeat(120)} the end`)
  await add('title', '', { noteName: '会议记录 the' })
  await add('part', '', { summary: '昨天的会议' })
  await add('characters', '议会录 theory', { noteName: 'friend' })
  await add('locked later', '会议记录')
  await add('recycled later', '会议记录')
  notes.set('locked later', { noteId: 'locked later', text: '', isEncrypt: 1 })
  notes.set('recycled later', { noteId: 'recycled later', text: '', appDel: 1 })
  const hits = await search.search('会议记录')
  expect(hits.map((hit) => [hit.id, hit.matchSource, Math.round(hit.relevanceScore ?? 0)])).toEqual([
    ['title', 'title', 245],
    ['text', 'content', 155],
    ['part', 'summary', 98],
  ])
  expect(hits[1]?.matchSnippet).toBe(`…${'前'.repeat(60)}会议记录${'后'.repeat(100)}…`)
  expect([await found('THE'), await found('"end" OR'), await found('？')]).toEqual([['title'], ['text'], []])
  expect(await search.search('会议记录', { startTime: 11 })).toEqual([])
  const old = await search.search('会议记录', {}, 20, { enabled: true, userId: 'u1', now: 20, cutoff: 11 })
  expect(old).toEqual([expect.objectContaining({ id: 'title', summary: '', isOutOfRange: true, matchSource: 'title' })])
  expect(old[0]).not.toHaveProperty('matchSnippet')
})

test('a sentence with Chinese signs is found as it is written, before notes with the same words', async () => {
  const { add, search, found } = openIndex()
  await add('sentence', '他说，明天一起去！', { updateTime: 1 })
  await add('words', '明天他说一起去')
  expect(await found('他说，明天一起去！')).toEqual(['sentence', 'words'])
  expect((await search.search('他说，明天'))[0]?.matchSnippet).toContain('他说，明天')
})

test('a note has one full-text row, also in a file whose rows an earlier program numbered', async () => {
  const { add, database, found } = openIndex()
  await add('a', 'apple')
  await add('b', 'berry')
  database.exec('UPDATE open_model_note_documents SET rowid = rowid + 10')
  database.exec('UPDATE open_model_note_documents SET rowid = 13 - rowid')
  await add('a', 'apricot')
  await add('a', 'avocado')
  expect(database.all('SELECT note_id AS id, content_tokens AS text FROM open_model_note_fts')).toEqual([
    { id: 'b', text: 'berry' },
    { id: 'a', text: 'avocado' },
  ])
  expect(await found('berry avocado')).toHaveLength(2)
})

test('the file is encrypted; an older one has its stale documents queued, a newer one is left alone', async () => {
  const { add, database, folder } = openIndex()
  await add('a', 'apple')
  database.exec('UPDATE open_model_note_documents SET tokenizer_version = 0; PRAGMA user_version = 1')
  database.close()
  const upgraded = OpenModelNoteIndexDatabase.open(folder)
  expect(upgraded.all('SELECT note_id, source FROM open_model_note_jobs')).toEqual([
    { note_id: 'a', source: 'open-model' },
  ])
  upgraded.exec('PRAGMA user_version = 3')
  upgraded.close()
  const bytes = readFileSync(indexPath(folder))
  expect([bytes.includes('apple'), bytes.includes('SQLite')]).toEqual([false, false])
  expect(() => OpenModelNoteIndexDatabase.open(folder)).toThrow('OpenModel 笔记索引版本过高：3')
  expect(readFileSync(indexPath(folder)).equals(bytes)).toBe(true)
})

describe('the queue', () => {
  function startQueue() {
    const { database } = openIndex()
    const taken: (PromiseWithResolvers<JobOutcome> & { noteId: string })[] = []
    const process = ({ noteId }: { noteId: string }) => {
      const job = { noteId, ...Promise.withResolvers<JobOutcome>() }
      taken.push(job)
      return job.promise
    }
    const warnings: string[] = []
    const queue = new OpenModelNoteIndexQueue(database, process, (text) => warnings.push(text))
    queue.start()
    onTestFinished(() => queue.stop())
    const next = () => vi.waitUntil(() => taken.shift())
    const jobs = () => database.all('SELECT state, error_code AS error, retry_count AS n FROM open_model_note_jobs')
    const change = (noteId: string, source: 'sync' | 'local-save' = 'sync') =>
      queue.onNoteChanged({ noteId, kind: 'metadata-updated', source })
    return { database, queue, next, jobs, change, warnings }
  }

  test('runs a job again that changed while it ran, after the saves of the user and older jobs', async () => {
    const { next, jobs, change } = startQueue()
    change('a')
    const first = await next()
    change('b')
    change('a')
    change('saved', 'local-save')
    first.resolve('done')
    for (const noteId of ['saved', 'b', 'a']) {
      const job = await next()
      expect(job.noteId).toBe(noteId)
      job.resolve('done')
    }
    await expect.poll(jobs).toEqual([])
  })

  test('loses no job to a failure, to missing files or to a stop', async () => {
    const { database, queue, next, jobs, change, warnings } = startQueue()
    change('a')
    ;(await next()).reject(new Error('busy'))
    await expect.poll(() => warnings).toEqual([expect.stringContaining('任务处理失败')])
    const retried = await next()
    database.exec('PRAGMA query_only = 1')
    retried.resolve('done')
    await expect.poll(() => warnings.join()).toContain('中断任务恢复失败')
    database.exec('PRAGMA query_only = 0')
    ;(await next()).resolve('pending-resources')
    await expect.poll(jobs).toEqual([{ state: 'pending-resources', error: 'pending-resources', n: 1 }])
    queue.enqueue({ noteId: 'a', kind: 'synced', source: 'sync' })
    const cutOff = await next()
    queue.stop()
    cutOff.resolve('done')
    await queue.whenStopped()
    queue.start()
    expect(jobs()).toEqual([{ state: 'pending', error: 'interrupted', n: 1 }])
    expect((await next()).noteId).toBe('a')
  })
})
