/** Pages have a real core make text notes out of the sample notes. */
import { readFile } from 'node:fs/promises'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../../dev/cloud/cloud.ts'
import { NOTE_ACTION_V2, NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { NOTE_SOURCE } from '../../../base/model/note_relations_model.ts'
import { type GenRichRequest, MIXTURE_ARRANGEMENT } from '../../../base/note_generation.ts'
import { type CoreProcess, startCore } from '../../testing/core_process.ts'
import { HistoryPage } from '../../testing/history_page.ts'

let cloud: RunningCloud
let core: CoreProcess
let userId: string
let notes: readonly StoredNote[]

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
  await cloud.control.seedSample({ userId })
  core = await startCore({ userId, cloud: cloud.url, session: cloud.control.logIn({ userId }) })
  core.send('sync_all', { event: 'all', source: 'manual' })
  await core.waitFor('sync_done_all')
  notes = (await core.call('/list/list')).data ?? []
})
afterAll(async () => {
  await core.stop()
  await cloud.close()
})
beforeEach(() => {
  core.events.length = 0
  cloud.control.clearFaults()
})

const idOf = (name: string) => notes.find((note) => note.noteName === name)?.noteId ?? ''
async function detail(noteId: string) {
  const { note, prop } = (await core.call('/note/getDetail', { noteId })).data ?? {}
  if (!note || !prop) throw new Error(`no note ${noteId}`)
  return { ...note, ...prop, html: String(note.html) }
}
const ask = (request: Partial<GenRichRequest> & { noteId: string }) =>
  core.send('gen_rich', { type: NOTE_TYPE.COMPLEX, ...request })
const written = async () => detail((await core.waitFor('gen_rich_success')).noteId)
const writing = { params: { textNoteSource: NOTE_SOURCE.WRITING_OCR, text: true } }

test('handwriting becomes a text note, which is made anew in its place and sent again', async () => {
  const noteId = idOf('五月想读的书')
  ask({ noteId, ...writing })
  const first = await written()
  expect(first).toMatchObject({ noteName: '转文字_五月想读的书', localActionV2: 0 })
  expect(first.html).toMatch(/^<h1>五月想读的书<\/h1><p>.+<br>.+<\/p>$/)
  const textNoteId = first.noteId
  const relation = await core.call('/note/getNoteRelationDetail', { noteId, textNoteSource: NOTE_SOURCE.WRITING_OCR })
  expect(relation.data?.richId).toBe(textNoteId)

  await core.call('/note/saveRichNote', { noteId: textNoteId, contentText: '改过', html: '<p>改过</p>' })
  await core.call('/sync/pushOneNote', { noteId: textNoteId })
  core.events.length = 0
  ask({ noteId, ...writing })
  const again = await written()
  // the next sync sends it
  expect(again).toMatchObject({ noteId: textNoteId, html: first.html })
  expect((again.localActionV2 ?? 0) & NOTE_ACTION_V2.UPDATE).not.toBe(0)
  const history = new HistoryPage(core, textNoteId, NOTE_TYPE.RICH)
  const [kept] = (await history.list()).data ?? []
  const former = await history.read(kept?.versionId ?? '')
  expect(former.data?.payload).toMatchObject({ html: '<p>改过</p>' })
})

test('a run that is left half-way keeps what was written in the text note', async () => {
  const noteId = idOf('读《考工记》札记')
  const linked = { noteId, textNoteSource: NOTE_SOURCE.WRITING_OCR }
  const before = (await core.call('/note/getNoteRelationDetail', linked)).data
  let go = () => {}
  cloud.faults.add({ path: 'thrid/getOcrResult', until: new Promise<void>((resolve) => (go = resolve)) })
  ask({ noteId, ...writing })
  await core.waitFor('gen_progress')
  core.send('cancel_aigc_module', { noteId })
  go()
  // by then the first run has ended too
  ask({ noteId: idOf('五月想读的书'), ...writing })
  await core.waitFor('gen_rich_success')
  expect((await core.call('/note/getNoteRelationDetail', linked)).data?.richDetail).toEqual(before?.richDetail)
})

test('a text note that is written in while the pages are read stays, beside a new one', async () => {
  const noteId = idOf('五月想读的书')
  ask({ noteId, ...writing })
  const former = await written()
  core.events.length = 0
  let go = () => {}
  cloud.faults.add({ path: 'thrid/getOcrResult', until: new Promise<void>((resolve) => (go = resolve)) })
  ask({ noteId, ...writing })
  await core.waitFor('gen_progress')
  await core.call('/note/saveRichNote', { noteId: former.noteId, contentText: '添了', html: '<p>添了</p>' })
  go()
  const { noteId: newId, html } = await written()
  expect([newId === former.noteId, html]).toEqual([false, former.html])
  expect((await detail(former.noteId)).html).toBe('<p>添了</p>')
})

test('the text of a locked note is locked, also one that was made before', async () => {
  const noteId = idOf('五月想读的书')
  const make = async (request: Partial<GenRichRequest>) => {
    core.events.length = 0
    ask({ noteId, ...request })
    return written()
  }
  const open = await make(writing)
  await core.call('/list/setEncrypt', { noteId })
  const locked = [await make(writing), await make({ text: true })]
  await core.call('/list/cancelEncrypt', { noteId })
  expect(locked.map(({ isEncrypt }) => isEncrypt)).toEqual([1, 1])
  expect([open.isEncrypt, open.noteId]).toEqual([0, locked[0]?.noteId])
})

test('a run that finds nothing leaves the text note as it was', async () => {
  const noteId = idOf('读《考工记》札记')
  const linked = { noteId, textNoteSource: NOTE_SOURCE.WRITING_OCR }
  const before = (await core.call('/note/getNoteRelationDetail', linked)).data
  ask({ noteId, params: { textNoteSource: NOTE_SOURCE.WRITING_OCR, text: false } })
  expect(await core.waitFor('gen_failure')).toMatchObject({ originalNoteId: noteId })
  expect((await core.call('/note/getNoteRelationDetail', linked)).data?.richDetail).toEqual(before?.richDetail)
})

test('a recording becomes a text note of its words, and its minutes another one', async () => {
  const noteId = idOf('周三编前会')
  ask({ noteId, type: NOTE_TYPE.RECORD, text: true, img: true })
  const spoken = await written()
  expect(spoken.html).toMatch(/<p><strong>.+<\/strong><\/p><p>.+<\/p>/)
  expect(spoken.attachments?.length).toBeGreaterThan(0)

  core.events.length = 0
  const imgs = spoken.attachments?.map(({ objectName }) => objectName)
  ask({ noteId, type: NOTE_TYPE.RECORD, params: { textNoteSource: NOTE_SOURCE.MEETING_EXTRACT, imgs: imgs ?? [] } })
  const { reqId } = await core.waitFor('gen_start_task')
  const modules = ['keywords', 'meetingSummary', 'senseAggregate', 'attention', 'speechSummary']
  for (const module of modules)
    core.send('AIGC-task', { reqId, noteId, allModules: modules.join(','), completeModules: module })
  const minutes = await written()
  expect(minutes.noteName).toBe('会议纪要_周三编前会')
  expect(minutes.html).toMatch(/<h2>关键词<\/h2>.*<h2>会议总结（全文\d+字，摘要\d+字）<\/h2>.*<h2>会议待办<\/h2><ul/)
})

test("a recording's overview is stored once the cloud has it, and a cancelled one never", async () => {
  const tasks = () => cloud.store.table<{ id: string; noteId: string; module: string }>('aiTasks').all(userId)
  const [first, second] = notes.filter(({ type }) => type === NOTE_TYPE.RECORD).map(({ noteId }) => noteId)
  const start = async (noteId = '') => {
    core.send('create_aigc_module', { noteId, cid: '', noteType: NOTE_TYPE.RECORD, module: 'quickLook' })
    const mine = () => tasks().find((task) => task.noteId === noteId && task.module === 'quickLook')
    await expect.poll(mine).toBeDefined()
    const reqId = mine()?.id ?? ''
    return { reqId, finish: () => core.send('aimodule', { reqId, noteId, completeModules: 'quickLook' }) }
  }
  const cancelled = await start(first)
  core.send('cancel_aigc_module', { noteId: first ?? '' })
  cancelled.finish()
  ;(await start(second)).finish()
  const { noteId, data } = await core.waitFor('aimodule_success')
  expect(data).toEqual(expect.arrayContaining([expect.objectContaining({ title: expect.any(String) as string })]))
  expect((await core.call('/note/getNoteQuickLookById', { noteId })).data).toEqual(data)
  const asked = cloud.control.requests({ path: 'ai/getNoteModuleTask' }).map(({ fields }) => fields['reqId'])
  expect(asked).not.toContain(cancelled.reqId)
})

test('a page gets the handwriting as sentences, and what it makes of a note becomes a text note', async () => {
  const noteId = idOf('五月想读的书')
  const textNoteSource = NOTE_SOURCE.WRITING_AI_ORGANIZE
  ask({ noteId, params: { textNoteSource, isOcrPrompt: true } })
  const { ocrInfoPath } = await core.waitFor('gen_ocr_success')
  const { sentenceList } = JSON.parse(await readFile(ocrInfoPath, 'utf8')) as { sentenceList: { content: string }[] }
  expect(sentenceList.map(({ content }) => content).slice(0, 3)).toEqual([
    '第1页 【五月想读的书】',
    '先把案头这三本读完，',
    '再开新的。',
  ])

  const made = { html: '<p>a &lt; b</p>', contentText: 'a < b' }
  ask({ noteId, params: { textNoteSource, ...made, sourceDirId: ' 12 ', sourceDirName: '' } })
  await core.waitFor('gen_success')
  expect(await written()).toMatchObject({
    noteName: '转文字_规整_五月想读的书',
    dir: '12',
    dirName: '默认',
    html: made.html,
  })

  core.events.length = 0
  const recording = { noteId: idOf('周三编前会'), type: NOTE_TYPE.RECORD }
  ask({ ...recording, params: { textNoteSource: NOTE_SOURCE.MEETING_SUMMARY, ...made } })
  expect(await written()).toMatchObject({ noteName: '会议纪要_周三编前会', html: made.html })
})

test('the pages of a mixture note are organised for a model, and what it made of them is kept', async () => {
  const noteId = idOf('封面纸样对比')
  const params = { textNoteSource: MIXTURE_ARRANGEMENT, isOcrPrompt: true }
  ask({ noteId, type: NOTE_TYPE.MIXTURE, params })
  const { data } = await core.waitFor('mixture_ocr_success')
  const { sentenceList } = JSON.parse(await readFile(data.filepath ?? '', 'utf8')) as {
    sentenceList: { content: string; rectList: { top: number; bottom: number }[] }[]
  }
  const middles = sentenceList.map(({ rectList: [place] }) => ((place?.top ?? 0) + (place?.bottom ?? 0)) / 2)
  const [first, second] = sentenceList.flatMap(({ content }, place) => (/^第\d页$/.test(content) ? place : []))
  expect([first, second]).toEqual([0, expect.any(Number)])
  expect(middles.slice(1, second)).toEqual(middles.slice(1, second).toSorted((a, b) => a - b))

  ask({ noteId, type: NOTE_TYPE.MIXTURE, params: { textNoteSource: MIXTURE_ARRANGEMENT, contentText: '# 纸样' } })
  await core.waitFor('gen_mixture_success')
  const { noteSrc } = (await detail(noteId)).content as { noteSrc: Record<string, string> }
  expect(noteSrc['note_ocr_regular.json']).toMatch(/\.json$/)
})
