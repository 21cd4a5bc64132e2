/**
 * Makes a user's data folder as the core keeps it, full of notes, in a few seconds:
 *
 *   npx node dev/bench/make_data_folder.ts <application-data folder> [--notes 10000] [--folders 500] [--user u1]
 *
 * The same seed makes the same notes.
 */
import { link, mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import sharp from 'sharp'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import type { NoteFolder } from '../../src/base/model/folder_model.ts'
import type { NoteJson, StoredNote } from '../../src/base/model/note_model.ts'
import { encryptBytes } from '../../src/base/node/aes_codec.ts'
import { Random } from './random.ts'

export interface DataFolderPlan {
  /** What `APPDATA` names when the core runs. */
  readonly appData: string
  readonly userId?: string
  readonly notes?: number
  readonly folders?: number
  readonly seed?: number
  /** This share of the notes is handwritten, with a small picture each; otherwise there is none. */
  readonly handwritten?: number
}

const DAY_MS = 86_400_000
/** The newest note's time; fixed, so that runs can be compared. */
const NOW = Date.UTC(2026, 10, 30, 8)
const WRITES_AT_ONCE = 64

/** Returns the path of the user's data folder. */
export async function makeDataFolder(plan: DataFolderPlan): Promise<string> {
  const { appData, userId = 'u1', notes = 10_000, folders = 500, seed = 1, handwritten = 0 } = plan
  const random = new Random(seed)
  const data = join(appData, 'strivo', 'data', userId)
  await mkdir(data, { recursive: true })
  const dirs = makeFolders(random, folders)
  const made = Array.from({ length: notes }, (_, place) => makeNote(random, place, userId, random.pick(dirs)))
  if (handwritten) await drawThumbnails(data, made.slice(0, notes * handwritten))
  for (let start = 0; start < made.length; start += WRITES_AT_ONCE)
    await Promise.all(
      made.slice(start, start + WRITES_AT_ONCE).map(({ record, note }) => writeNote(data, record, note)),
    )
  const list = made.map(({ record }) => record)
  await writeFile(join(data, 'db.json'), JSON.stringify({ list, version: 3 }, null, 2))
  await writeFile(join(data, 'dir.json'), JSON.stringify({ list: dirs }, null, 2))
  return data
}

/** One picture lies in every note: a page thinks that they are as many. */
async function drawThumbnails(data: string, made: readonly { record: StoredNote }[]): Promise<void> {
  const lines = Array.from({ length: 14 }, (_, place) => `M30 ${60 + place * 34}q40 -30 80 0t80 0t80 0t80 0`)
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="420" height="560"><rect width="100%" height="100%" fill="#fff"/><path d="${lines.join('')}" fill="none" stroke="#223" stroke-width="3"/></svg>`
  const picture = join(data, 'thumbnail.jpg')
  await sharp(Buffer.from(drawing)).jpeg({ quality: 75 }).toFile(picture)
  await Promise.all(
    made.map(async ({ record }) => {
      const folder = join(data, record.noteId, 'res')
      await mkdir(folder, { recursive: true })
      await link(picture, join(folder, 'thumbnail.jpg'))
      Object.assign(record, { type: NOTE_TYPE.COMPLEX, thumbInfo: { thumbnail: 'thumbnail.jpg' } })
    }),
  )
}

async function writeNote(data: string, record: StoredNote, note: NoteJson): Promise<void> {
  const folder = join(data, record.noteId)
  await mkdir(folder, { recursive: true })
  await writeFile(join(folder, 'note_json'), encryptBytes(Buffer.from(JSON.stringify(note), 'utf8')))
}

function makeFolders(random: Random, count: number): NoteFolder[] {
  const first = folderRecord('0', '默认', '0')
  const folders = [first]
  while (folders.length < count) {
    const place = folders.length
    // Most folders stand at the top or below one that does.
    const pid = random.next() < 0.3 ? '0' : random.pick(folders.slice(0, Math.ceil(place / 3))).dirId
    folders.push(folderRecord(`d${place}`, `${random.pick(SUBJECTS)} ${place}`, pid))
  }
  return folders
}

const folderRecord = (dirId: string, dirName: string, pid: string): NoteFolder => ({
  dirId,
  tempId: dirId,
  createTime: NOW - 400 * DAY_MS,
  updateTime: NOW - 400 * DAY_MS,
  dirName,
  pid,
  userId: '',
  sort: 0,
  encrypt: 0,
  isDel: 0,
  localAction: 0,
})

function makeNote(random: Random, place: number, userId: string, folder: NoteFolder) {
  const sentences = Array.from({ length: 3 + random.below(40) }, () => sentence(random))
  const text = sentences.join('')
  const html = sentences.map((one) => `<p>${one}</p>`).join('')
  const isMind = random.next() < 0.1
  const createTime = NOW - random.below(900 * DAY_MS)
  const record: StoredNote = {
    noteId: `n${String(place).padStart(7, '0')}`,
    noteName: `${random.pick(SUBJECTS)}：${random.pick(THINGS)} ${place}`,
    summary: text.slice(0, 100),
    createTime,
    updateTime: createTime + random.below(30 * DAY_MS),
    syntime: createTime,
    protime: 0,
    userId,
    version: 'gad-tn',
    tagIds: '',
    dirName: folder.dirName,
    dir: folder.dirId,
    isTop: random.next() < 0.01 ? 1 : 0,
    topTime: 0,
    type: isMind ? NOTE_TYPE.MIND : NOTE_TYPE.RICH,
    isDel: 0,
    appDel: random.next() < 0.02 ? 1 : 0,
    localActionV2: 0,
    thumbInfo: isMind ? {} : { summaryHtml: html.slice(0, 1500) },
    isEncrypt: 0,
  }
  const note: NoteJson = isMind
    ? { type: NOTE_TYPE.MIND, content: { source: 'jmq_pc', version: 1, src: {} }, extContent: null }
    : {
        type: NOTE_TYPE.RICH,
        contentText: text,
        html,
        attachments: [],
        noteVersion: '2',
        extContent: '{"mceStyle":"2"}',
      }
  return { record, note }
}

const SUBJECTS = ['周会', '读书', '项目', '采购', '客户', '旅行', '健康', '家庭', '课程', '灵感', '财务', '设计']
const THINGS = ['记录', '计划', '总结', '清单', '想法', '问题', '安排', '对比', '摘录', '复盘']
const WHO = ['我们', '小组', '老师', '客户', '同事', '家人', '供应商', '医生']
const DID = ['讨论了', '确认了', '推迟了', '完成了', '重新安排了', '提出了', '写下了', '比较了']
const WHAT = [
  '下个月的预算',
  '第三章的要点',
  '新的接口方案',
  '周末的行程',
  '合同里的两处修改',
  '孩子的作业',
  '体检结果',
  '样品的颜色',
]

const sentence = (random: Random): string => `${random.pick(WHO)}${random.pick(DID)}${random.pick(WHAT)}。`

if (import.meta.main) {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      notes: { type: 'string' },
      folders: { type: 'string' },
      seed: { type: 'string' },
      user: { type: 'string' },
    },
  })
  const [appData] = positionals
  if (!appData) throw new Error('name the application-data folder to fill')
  const number = (text: string | undefined, otherwise: number) => (text ? Number(text) : otherwise)
  const data = await makeDataFolder({
    appData,
    userId: values.user ?? 'u1',
    notes: number(values.notes, 10_000),
    folders: number(values.folders, 500),
    seed: number(values.seed, 1),
  })
  console.log(data)
}
