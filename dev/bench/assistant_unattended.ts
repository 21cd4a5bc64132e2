/**
 * Measures how soon a question from the notebook is taken up, and a tick over 1,000 timed tasks.
 *
 *   npx node dev/bench/assistant_unattended.ts
 */
import { makeTimetable } from '../../src/core/testing/timetable.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { script } from '../model/scripted_model.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

/**
 * Times ten ticks of a timetable with 1,000 tasks while the program is not yet running, then
 * starts it and measures how long a question from the notebook takes to reach the model. Both ends
 * of a round are found by polling what the cloud has recorded. The rounds run strictly one after
 * another, so a new model request belongs to the question just asked.
 */
const ROUNDS = 10
const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1] ?? NaN

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  await table.calibrate()
  const timetable = await makeTimetable(program.folders.appData, 1000)
  const ticks = []
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now()
    await timetable.tick()
    ticks.push(performance.now() - start)
  }

  program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  program.start()
  await signIn(program, cloud, userId)
  // A question asked before the link is up would measure the connecting as well.
  while (!cloud.gateway.isLinked(userId)) await new Promise((done) => setTimeout(done, 50))
  const steps = []
  // the first question starts the agent server
  for (let round = 0; round <= ROUNDS; round++) {
    // Counted before the question is asked, so that even an immediate call shows as a change.
    const called = cloud.control.requests({ path: 'chat/completions' }).length
    const start = performance.now()
    const { chatId } = cloud.control.askFromNotebook({ userId, text: script({ say: '好' }) })
    while (cloud.control.requests({ path: 'chat/completions' }).length === called)
      await new Promise((done) => setTimeout(done, 5))
    steps.push(performance.now() - start)
    // The round ends with a frame for this chat. Going on earlier could let a late model call of
    // this question count for the next.
    const isEnded = () => cloud.control.linkFrames({ userId }).some((frame) => frame.chatId === chatId)
    while (!isEnded()) await new Promise((done) => setTimeout(done, 50))
  }
  // Eleven rounds ran; without the cold one, ten are left.
  table.add("from the notebook's frame to the model's first call", median(steps.slice(1)), 1000)
  table.add('the first tick over 1,000 tasks, which draws their delays', ticks[0] ?? NaN, 20)
  table.add('a tick over 1,000 tasks', median(ticks), 20)
  console.log({ cold: steps[0] })
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
