import { expect, test } from 'vitest'
import { delay, KeyedQueue, limitConcurrency, onceDone } from './async.ts'

test('tasks of one key run in order, also after a failure; other keys do not wait; a pair waits for both', async () => {
  const queue = new KeyedQueue()
  const gate = Promise.withResolvers<void>()
  const ran: string[] = []
  const task = (name: string) => async () => ran.push(name)
  const failing = queue.run('a', () => gate.promise)
  void queue.run('a', task('a'))
  const other = queue.run('b', task('b'))
  void queue.run(['a', 'b'], task('pair'))
  void queue.run('b', task('b after the pair'))
  await other
  await delay(0)
  expect(ran).toEqual(['b'])

  gate.reject(new Error('broken'))
  await expect(failing).rejects.toThrow('broken')
  await queue.drain()
  expect(ran).toEqual(['b', 'a', 'pair', 'b after the pair'])
})

test('work that is done once is tried again after a failure only', async () => {
  let runs = 0
  const read = onceDone(async () => {
    if (++runs === 1) throw new Error('busy')
    return runs
  })
  await Promise.all([1, 2].map(() => expect(read()).rejects.toThrow('busy')))
  expect([await read(), await read()]).toEqual([2, 2])
})

test('no more than the limit run at once; a failure starts no more and is thrown when the others have ended', async () => {
  const log: string[] = []
  const run = limitConcurrency([1, 2, 3, 4, 5], 2, async (item) => {
    log.push(`start ${item}`)
    await delay(0)
    if (item === 3) throw new Error('third')
    log.push(`end ${item}`)
  })
  await expect(run).rejects.toThrow('third')
  expect(log).toEqual(['start 1', 'start 2', 'end 1', 'start 3', 'end 2', 'start 4', 'end 4'])
})
