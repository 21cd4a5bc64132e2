/** Random changes through the API, against a plain model of what they should leave. `SEED=7` repeats a run. */
import assert from 'node:assert/strict'
import { expect, onTestFinished, test } from 'vitest'
import { Random } from '../../../dev/bench/random.ts'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { RANDOM_WALK } from '../../../dev/time_limits.ts'
import type { OpenModelNoteContent, OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { OutsideTool } from '../testing/outside_tool.ts'
import { SyncDevice } from '../testing/sync_device.ts'
import type { OpenModelScheduleEventItem, OpenModelScheduleTaskItem } from './schedule/items.ts'

const CHANGES = 1000
const SEED = Number(process.env.SEED) || Date.now() % 1e6

interface Folder {
  readonly id: string
  name: string
  parent: Folder | undefined
}
type Note = Folder & { readonly text: string }

const pathOf = ({ name, parent }: Folder): string => `${parent ? pathOf(parent) : ''}/${name}`
const isWithin = (item: Folder | undefined, top: Folder): boolean =>
  !!item && (item === top || isWithin(item.parent, top))

class Walk {
  private folders: Folder[] = []
  private notes: Note[] = []
  private readonly events = new Map<string, { title: string; startTime: number }>()
  private readonly tasks = new Map<string, { title: string; expireTime: number; doneFlag: number }>()
  private readonly random = new Random(SEED)
  private readonly tool: OutsideTool

  constructor(tool: OutsideTool) {
    this.tool = tool
  }

  /** `name` is new at each step. */
  step(name: string): Promise<void> {
    const kind = this.random.pick(['folder', 'note', 'note', 'event', 'task'] as const)
    return this[kind](this.random.pick(['create', 'create', 'rename', 'move', 'move', 'delete']), name)
  }

  expected(): string[] {
    return [
      ...this.folders.map(pathOf),
      ...this.notes.map((note) => `${pathOf(note)}: ${note.text}`),
      ...[...this.events.values()].map(({ title, startTime }) => `${title} at ${startTime}, 600000 before`),
      ...[...this.tasks.values()].map(({ title, expireTime, doneFlag }) => `${title} until ${expireTime}, ${doneFlag}`),
    ].toSorted()
  }

  async folder(action: string, name: string): Promise<void> {
    const [parent, folder] = [this.place(), this.some(this.folders)]
    const params = { id: folder?.id, parentId: parent?.id ?? '0', name }
    if (action === 'create' || !folder) {
      const { tempId } = await this.tool.ask<{ tempId: string }>('/open-model-note/folder/create', params)
      return void this.folders.push({ id: tempId, name, parent })
    }
    const { code } = await this.tool.call(`/open-model-note/folder/${action}`, params)
    assert.equal(code, action === 'move' && isWithin(parent, folder) ? 500 : 200)
    if (action === 'rename') folder.name = name
    if (action === 'move' && code === 200) folder.parent = parent
    if (action !== 'delete') return
    this.folders = this.folders.filter((one) => !isWithin(one, folder))
    this.notes = this.notes.filter((one) => !isWithin(one, folder))
  }

  async note(action: string, name: string): Promise<void> {
    const [parent, note, text] = [this.place(), this.some(this.notes), `## ${name}\n\n- **正文**`]
    const params = { id: note?.id, parentId: parent?.id ?? '0', name, markdown: text }
    if (action === 'create' || !note) {
      const { id } = await this.tool.ask<{ id: string }>('/open-model-note/file/create', params)
      return void this.notes.push({ id, name, parent, text })
    }
    await this.tool.ask(`/open-model-note/file/${action}`, params)
    if (action === 'rename') note.name = name
    if (action === 'move') note.parent = parent
    if (action === 'delete') this.notes = this.notes.filter((one) => one !== note)
  }

  async event(action: string, title: string): Promise<void> {
    const [uuid = '', event] = this.some([...this.events]) ?? []
    const startTime = this.time()
    if (action === 'create' || !event) {
      const { item } = await this.calendar('create', { title, startTime, endTime: startTime + 3e6, advanceTime: 10 })
      return void this.events.set(item.uuid, { title, startTime })
    }
    this.events.delete(uuid)
    if (action === 'delete') {
      await this.calendar('delete', { type: 'event', uuid })
      return
    }
    const change = action === 'move' ? { startTime } : { title }
    this.events.set((await this.calendar('update', { uuid, ...change })).item.uuid, { ...event, ...change })
  }

  async task(action: string, title: string): Promise<void> {
    const [id = '', task] = this.some([...this.tasks]) ?? []
    const [type, expireTime] = ['task', this.time()]
    if (action === 'create' || !task) {
      const { item } = await this.calendar('create', { type, title, expireTime })
      this.tasks.set(item.id, { title, expireTime, doneFlag: 0 })
    } else if (action === 'delete') {
      await this.calendar('delete', { type, id })
      this.tasks.delete(id)
    } else if (action === 'move') {
      await this.calendar('operate', { id, action: task.doneFlag ? 'uncomplete' : 'complete' })
      task.doneFlag = 1 - task.doneFlag
    } else {
      await this.calendar('update', { type, id, title, expireTime })
      Object.assign(task, { title, expireTime })
    }
  }

  private calendar(route: string, params: object) {
    return this.tool.ask<{ item: { id: string; uuid: string } }>(`/open-model-schedule/${route}`, params)
  }

  private some = <T>(items: readonly T[]): T | undefined => items[this.random.below(items.length)]
  private place = () => (this.random.below(3) ? this.some(this.folders) : undefined)
  private time = () => new Date(2030, 4, 2 + this.random.below(6), 8 + this.random.below(10)).getTime()
}

async function readBack(device: SyncDevice): Promise<string[]> {
  const tool = new OutsideTool(() => device.core.port)
  const list = (params: object) => tool.ask<OpenModelNoteItem[]>('/open-model-note/list', params)
  const linesOf = async (items: readonly OpenModelNoteItem[], path: string): Promise<string[]> => {
    const lines = items.map(async ({ id, name, type }) => {
      if (type === 'folder')
        return [`${path}/${name}`, ...(await linesOf(await list({ parentId: id }), `${path}/${name}`))]
      const { content } = await tool.ask<OpenModelNoteContent>('/open-model-note/file/content', { id })
      return [`${path}/${name}: ${content}`]
    })
    return (await Promise.all(lines)).flat()
  }
  const atTop = new Set((await device.folders()).filter(({ pid }) => pid === '0').map(({ dirName }) => dirName))
  const folders = (await list({})).filter(({ type, name }) => type === 'folder' && atTop.has(name))
  const { events, tasks } = await tool.ask<{
    events: OpenModelScheduleEventItem[]
    tasks: OpenModelScheduleTaskItem[]
  }>('/open-model-schedule/overview', { startDay: '2030-05-01', endDay: '2030-05-31' })
  return [
    ...(await linesOf([...folders, ...(await list({ parentId: '0' }))], '')),
    ...events.map(({ title, startTime, advanceTime }) => `${title} at ${startTime}, ${advanceTime} before`),
    ...new Set(tasks.map(({ title, expireTime, doneFlag }) => `${title} until ${expireTime}, ${doneFlag}`)),
  ].toSorted()
}

test(`${CHANGES} changes read back equal, here and on a second computer (seed ${SEED})`, RANDOM_WALK, async () => {
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const open = () => SyncDevice.open(cloud, userId, undefined, undefined, { isOpenModelOn: true })
  const [here, there] = await Promise.all([open(), open()])
  onTestFinished(async () => {
    await Promise.all([here.close(), there.close()])
    await cloud.close()
  })
  const tool = new OutsideTool(() => here.core.port)
  const walk = new Walk(tool)
  for (let step = 1; step <= CHANGES; step++) {
    await walk.step(`名${step}`)
    if (step % 70 === 0) await tool.ask('/open-model/sync')
  }
  expect(await readBack(here)).toEqual(walk.expected())
  for (const device of [here, there]) {
    for (const event of ['notes', 'calendar', 'things']) await device.sync({ event })
    expect(await readBack(device)).toEqual(walk.expected())
  }
})
