/**
 * Measures the assistant's page in the main window: 5,000 chats, one of 500 messages, an answer of 4,000 pieces, one of
 * 50 code blocks, and a note that an answer has written.
 *
 *   npx node dev/bench/assistant_page.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { script } from '../model/scripted_model.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

/**
 * Fills an account with chats, signs the program in and runs one script inside its main window,
 * which clicks and types as a user would and returns its times for the goal table. The script
 * finds its way by the titles and texts written here, such as the table in each block, so the
 * chats and the script's conditions must change together.
 */
const BLOCKS = `三天能走完**四座桥**，先后按山路的远近排。\n\n| 日期 | 桥 |\n| --- | --- |\n| 周六 | 济川桥 |\n\n\`\`\`py\nroute(days=3)\n\`\`\`\n\n`
/**
 * The size is counted in UTF-8 bytes: a block has 143, so 1,399 repeats make about 200 KB. The
 * script also takes this number as the count of tables in a whole answer.
 */
const REPEAT = Math.round(200_000 / Buffer.byteLength(BLOCKS))
/**
 * The pieces are counted in characters: 89 × 1,399 / 4,000 is 31.1, rounded up to 32, so there are
 * about 3,900 pieces and never more than 4,000.
 */
const QUESTION = script({ say: BLOCKS, repeat: REPEAT, pieceLength: Math.ceil((BLOCKS.length * REPEAT) / 4000) })
const CODE =
  `\`\`\`py\ndef route(days):\n    return [bridge for bridge in BRIDGES if bridge.day <= days]\n\`\`\`\n\n`.repeat(50)
/**
 * Each card's text is its name followed by 里有风, which the script looks for in the editor to know
 * that the right note is open.
 */
const CARDS = ['桥屋', '石阶']
  .map((name) => `@@@{"noteName":"${name}","createTime":1700000000000,"type":"writer"}\n${name}里有风。\n@@@`)
  .join('\n\n')

/**
 * `timed` acts, then checks once a frame; the timeout inside `frame` lets that frame be drawn
 * first. The long chat is opened six times: the first run and its pauses are dropped, and `open`
 * is the median of the other five. `pauses` collects long tasks and is emptied again before the
 * question is sent, so `drawing` and `pause` don't mix. While the answer streams, keys are typed
 * one after another, and `key` is their 90th percentile. The code chat and the editor are each
 * opened once untimed, so that `code` and `card` leave out their first loading.
 */
const MEASURE = `(async () => {
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const all = (selector) => document.querySelectorAll(selector)
  const timed = async (act, isDone) => {
    const start = performance.now()
    act()
    do {
      await frame()
      if (performance.now() - start > 60_000) throw new Error('never came: ' + isDone)
    } while (!isDone())
    return performance.now() - start
  }
  const write = (field, text) => {
    field.focus()
    document.execCommand('selectAll')
    document.execCommand('insertText', false, text)
  }
  // an open dialog would fight for the keyboard
  for (const button of all('.el-dialog button')) if (button.innerText === '我知道了') button.click()
  await timed(() => {}, () => all('.history-item').length && !all('.is-turning').length)
  await timed(() => all('[title="搜索会话"]')[0].click(), () => all('.chat-history input').length)
  const search = await timed(() => write(all('.chat-history input')[0], '长谈'), () => all('.history-item').length === 1)
  const isEndShown = () => all('.message-row:last-child table').length && !all('.to-bottom').length
  const openLong = async () => {
    const time = await timed(() => all('.history-item > .cut')[0].click(), isEndShown)
    await timed(() => {}, () => all('.message-row').length === 500)
    return time
  }
  const pauses = []
  new PerformanceObserver((list) => pauses.push(...list.getEntries().map((one) => one.duration))).observe({ type: 'longtask' })
  const opening = []
  for (let run = 0; run < 6; run++) {
    opening.push(await openLong())
    if (!run) pauses.length = 0 // the first one starts the page
    if (run < 5) await timed(() => all('.chat-header .mentra-name')[0].click(), () => all('.quick-card').length)
  }
  const open = opening.slice(1).sort((a, b) => a - b)[2]
  const drawing = Math.max(0, ...pauses)

  const composer = all('.mentra-rich-composer')[0]
  write(composer, '${QUESTION}')
  await frame()
  pauses.length = 0
  await timed(() => all('.send')[0].click(), () => !composer.textContent.includes('script'))
  const keys = []
  const isWhole = () => !all('.is-pending').length && all('.message-row:last-child table').length === ${REPEAT}
  while (!isWhole()) keys.push(await timed(() => document.execCommand('insertText', false, '字'), () => true))
  await frame()
  const pause = Math.max(0, ...pauses)

  const choose = async (title, isDone) => {
    await timed(() => write(all('.chat-history input')[0], title), () => all('.history-item')[0]?.textContent.startsWith(title))
    return timed(() => all('.history-item > .cut')[0].click(), isDone)
  }
  const isCodeShown = () => all('.answer .hljs-keyword').length >= 50
  await choose('程序', isCodeShown)
  await choose('卡片', () => all('.note-item').length === 2)
  const code = await choose('程序', isCodeShown)
  await choose('卡片', () => all('.note-item').length === 2)
  const openCard = (place, text) =>
    timed(() => all('.note-item')[place].click(), () => all('#editor_ifr')[0]?.contentDocument.body.textContent.includes(text))
  await openCard(0, '桥屋里有风')
  await timed(() => all('.note-workspace [title="返回"]')[0].click(), () => !all('.note-workspace').length)
  const card = await openCard(1, '石阶里有风')
  return { code, card, search, open, drawing, pause, key: keys.sort((a, b) => a - b)[Math.floor(keys.length * 0.9)] }
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  const chat = (title: string, length: number) => {
    // Even places are questions and odd ones answers; `at >> 1` gives both the same uid, so 0 and
    // 1 are `turn0`. An even length therefore ends with an answer, whose table the script awaits
    // in the last row.
    const messages = Array.from({ length }, (_none, at) => ({
      ...(at % 2 ? { role: 'assistant', content: BLOCKS } : { role: 'user', content: `${title} ${at}` }),
      uid: `turn${at >> 1}`,
      createTime: 1.7e12 + at * 1000,
    }))
    cloud.control.writeChat({ userId, messages, readFlag: 1 })
  }
  for (let at = 0; at < 5000; at++) chat(`第 ${at} 次对话`, 2)
  // The search for this title must leave exactly one chat in the list, so no other chat may match
  // it.
  chat('长谈', 500)
  // The keys are the texts that the script types into the search field, and it waits for a first
  // entry that starts with them.
  for (const [title, content] of Object.entries({ 程序: CODE, 卡片: CARDS })) {
    const messages = [
      { role: 'user', content: title, createTime: 1.7e12 },
      { role: 'assistant', content, createTime: 1.7e12 + 1 },
    ]
    cloud.control.writeChat({ userId, messages, readFlag: 1 })
  }
  program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
  program.start()
  await signIn(program, cloud, userId)
  await table.calibrate()
  const times = (await program.evaluate('main', MEASURE)) as Record<
    'search' | 'open' | 'drawing' | 'pause' | 'key' | 'code' | 'card',
    number
  >
  table.add('open a chat of 500 messages', times.open, 1000)
  table.add('longest pause in 4,000 pieces', times.pause, 100)
  table.add('a key meanwhile, 90th percentile', times.key, 50)
  table.add('longest pause while the messages of a chat join', times.drawing, 100)
  table.add('search in 5,000 titles', times.search, 300)
  table.add('open a chat with 50 code blocks', times.code, 500)
  table.add('open a note that an answer has written', times.card, 300)
  console.log(times)
} finally {
  await program.remove()
  await cloud.close()
}
// Reached only if nothing above has thrown, so a run that broke off prints no table.
table.print()
