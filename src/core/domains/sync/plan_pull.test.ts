import { expect, test } from 'vitest'
import { planPull } from './plan_pull.ts'

const here = (fields: object) => ({ noteId: 'n', isDel: 0, localActionV2: 0, syntime: 5, protime: 7, ...fields })
const cloud = (fields: object) => ({ noteId: 'n', type: '10', syntime: 5, protime: 7, ...fields })

test.each([
  ['new in the cloud', undefined, cloud({}), 'create'],
  ['deleted before this computer saw it', undefined, cloud({ isDel: 1 }), 'skip'],
  ['as the cloud has it', here({}), cloud({}), 'skip'],
  ['a newer text, its time as text', here({}), cloud({ syntime: '9' }), 'update'],
  ['a newer name', here({}), cloud({ protime: 9 }), 'update'],
  ['never synced', here({ syntime: 0, protime: 0 }), cloud({}), 'update'],
  ['changed here too', here({ localActionV2: 4 }), cloud({ syntime: 9 }), 'wait'],
  ['written on here since it went up', here({ localActionV2: 4 }), cloud({}), 'skip'],
  ['deleted there, changed here', here({ localActionV2: 4 }), cloud({ isDel: 1, protime: 9 }), 'wait'],
  ['deleted there after a new name from here', here({ protime: 9 }), cloud({ isDel: 1, protime: 9 }), 'delete'],
  ['deleted there before a newer text from here', here({ syntime: 9 }), cloud({ isDel: 1, protime: 7 }), 'skip'],
  ['deleted on both sides', here({ isDel: 1, localActionV2: 8 }), cloud({ isDel: 1 }), 'skip'],
])('%s', (_case, local, entry, step) => {
  expect(planPull(local, entry)).toBe(step)
})
