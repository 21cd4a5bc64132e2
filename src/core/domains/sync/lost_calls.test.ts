/** Two computers of one account against a cloud that refuses, or answers without its data. */
import { describe, expect, test } from 'vitest'
import { RANDOM_WALK } from '../../../../dev/time_limits.ts'
import { runRandomFields } from '../../testing/random_fields.ts'

const fresh = Number(process.env['VITE_FRESH_SEED'])

/** The first one finds a deleted folder that comes back with the new order of its neighbours. `npx node dev/bench/walks.ts fields FIRST COUNT` tries more, and with `notebook` the notes of a notebook. */
describe.concurrent('nothing that was changed elsewhere is taken back, and no success is told that is none', () => {
  test.each([207, fresh])('seed %i', RANDOM_WALK, async (seed) => {
    const { faults, isSettled, story } = await runRandomFields(seed, seed === fresh && fresh % 2 ? ['notebook'] : [])
    expect({ faults, isSettled }, story.join('\n')).toEqual({ faults: [], isSettled: true })
  })
})
