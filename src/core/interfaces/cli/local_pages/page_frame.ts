/** What the local pages share: the card with its brand column, its style, and the calls to the page's own server. */
import { CLI_DEVICE_IMAGE_SRC } from './device_image.ts'

interface PageParts {
  readonly title: string
  /** Read out for the card. */
  readonly label: string
  readonly nonce: string
  /** The request header that carries the page's token. */
  readonly tokenHeader: string
  readonly token: string
  readonly style: string
  readonly content: string
  /** Runs in a function of its own, where `call` and `$` are known. */
  readonly script: string
}

export const renderPage = (page: PageParts): string => `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${page.title}</title>
<style nonce="${page.nonce}">${FRAME_STYLE}${page.style}</style>
</head>
<body>
<main class="card" aria-label="${page.label}">
<section class="brand" aria-label="霁砚墨屏本">
<h1>霁砚墨屏本</h1>
<p>写在纸上的，都在手边</p>
<span class="rule"></span>
<img src="${CLI_DEVICE_IMAGE_SRC}" alt="霁砚墨屏本设备">
</section>
<section class="content">
${page.content}
</section>
</main>
<script nonce="${page.nonce}">(() => {
const $ = (id) => document.getElementById(id)
const headers = { 'Content-Type': 'application/json', ${inScript(page.tokenHeader)}: ${inScript(page.token)} }
const call = async (path, body = {}) => {
  const response = await fetch('.' + path, { method: 'POST', headers, body: JSON.stringify(body) })
  const answer = await response.json().catch(() => ({ message: '服务响应异常' }))
  if (!response.ok || answer.ok !== true) throw new Error(answer.message || '操作失败')
  return answer
}
${page.script}
})()</script>
</body>
</html>
`

/** A value within the page's script, which it can neither end nor leave. */
export const inScript = (value: unknown): string => JSON.stringify(value).replaceAll('<', String.raw`\u003c`)

export const escapeHtml = (text: string): string =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;')

/** By day only, in the program's own colours. */
const FRAME_STYLE = `
:root {
  color-scheme: light;
  --desk: #e5e7e4; --tray: #f2f4f1; --paper: #ffffff; --line: #d5d8d5; --line-control: #b4b8bb;
  --ink-1: #1f232a; --ink-2: #41454d; --ink-3: #575b62; --ink-4: #969aa1; --ink-hint: #6b6f76;
  --accent: #284d83; --accent-hover: #1c3b69; --accent-soft: #e0e8f4; --seal: #ab3326; --good: #2c6a4a;
  font: 14px/22px 'PingFang SC', 'HarmonyOS Sans SC', 'Microsoft YaHei UI', 'Microsoft YaHei', 'Noto Sans CJK SC',
    system-ui, sans-serif;
}
* { box-sizing: border-box; }
[hidden] { display: none !important; }
body { margin: 0; min-height: 100vh; display: grid; place-items: center; padding: 24px; background: var(--tray); color: var(--ink-1); }
h1, h2, p { margin: 0; }
.card { display: flex; width: 100%; max-width: 860px; border-radius: 10px; overflow: hidden; background: var(--paper);
  box-shadow: 0 0 0 1px #1f232a14, 0 2px 6px #1f232a14, 0 12px 32px #1f232a1f; }
.brand { flex: none; width: 272px; padding: 48px 24px; background: var(--desk); display: flex; flex-direction: column; align-items: center; text-align: center; }
.brand h1 { font-size: 24px; line-height: 36px; font-weight: 600; letter-spacing: 2px; }
.brand p { color: var(--ink-2); }
.brand .rule { width: 32px; height: 3px; margin: 16px 0 32px; border-radius: 2px; background: var(--accent); }
.brand img { width: 184px; height: 184px; object-fit: contain; }
.content { flex: 1; min-width: 0; padding: 40px; }
h2 { font-size: 20px; line-height: 30px; font-weight: 600; }
button, input, select { font: inherit; color: inherit; }
button { height: 36px; padding: 0 16px; border: 1px solid var(--line-control); border-radius: 6px; background: var(--paper); cursor: pointer; }
button:hover { background: var(--tray); }
button.primary { border-color: var(--accent); background: var(--accent); color: #fff; }
button.primary:hover { border-color: var(--accent-hover); background: var(--accent-hover); }
button:disabled, button.primary:disabled { border-color: var(--line); background: var(--tray); color: var(--ink-4); cursor: default; }
:focus-visible { outline: 2px solid var(--accent); outline-offset: 2px; }
a { color: var(--accent); text-decoration: none; }
a:hover { text-decoration: underline; }
.avatar { flex: none; display: grid; place-items: center; width: 40px; height: 40px; border-radius: 50%; background: var(--ink-1); color: #fff; font-size: 18px; }
.hint { color: var(--ink-3); font-size: 13px; line-height: 20px; text-wrap: pretty; }
`
