const QUOTED_LINES = 4
/** The browser's own prefix: process, time, level and source line. */
const LOG_PREFIX = /^\[[^\]]*\]\s*/

const ADVICE: readonly (readonly [said: RegExp, advice: string])[] = [
  [
    /sandbox|namespace/i,
    '浏览器的沙箱不可用。请安装它（例如：sudo apt-get install chromium-sandbox），或允许普通用户使用用户命名空间。',
  ],
  [/X server|\$DISPLAY/, '请在图形桌面中启动墨笺笔记，或检查环境变量 DISPLAY。'],
  [/shared libraries/, '浏览器缺少系统库，请重新安装浏览器。'],
  [/ProcessSingleton|SingletonLock|profile appears to be in use/, '请结束仍在运行的墨笺笔记后重试。'],
]
const OTHER_ADVICE = '请确认该浏览器可以单独启动，或用环境变量 CHROMIUM 指定另一个浏览器。'

/** Why the browser ended at its start, in its own words, and what the user can do. */
export function explainFailedStart(program: string, errorOutput: string): string {
  const lines = errorOutput.split('\n').filter((line) => line.trim())
  // a browser that starts well complains too, about the bus or the graphics card
  const telling = lines.filter((line) => line.includes('FATAL') || ADVICE.some(([said]) => said.test(line)))
  const quoted = (telling.length ? telling : lines).slice(0, QUOTED_LINES).map((line) => line.replace(LOG_PREFIX, ''))
  const advice = ADVICE.find(([said]) => quoted.some((line) => said.test(line)))?.[1] ?? OTHER_ADVICE
  return [`浏览器 ${program} 无法启动。${advice}`, ...quoted].join('\n')
}
