import { randomBytes } from 'node:crypto'
import { siteHtml, sitePage } from '../articles/sample_site.ts'

/** Where WeChat's page asks, as soon as it is seen, whether its code has been scanned. */
export const WECHAT_SCAN_PATH = '/connect/l/qrconnect'

/** The few web pages that the program shows or opens: WeChat's widget, agreements, downloads, shares. */
export function webPage(url: URL): { type: string; body: string } | undefined {
  const { pathname, searchParams } = url
  if (pathname === '/connect/zh_CN/htmledition/js/wxLogin.js') return { type: 'text/javascript', body: WIDGET }
  if (pathname === '/weixin/qrconnect') return htmlPage('微信登录', qrPage(searchParams.get('redirect_uri') ?? ''))
  if (pathname === WECHAT_SCAN_PATH) return { type: 'text/javascript', body: 'wx_errcode = 408' }
  if (pathname === '/tavik-webserver/successPc.action')
    return htmlPage('登录成功', postCodeScript(searchParams.get('code') ?? ''))
  const site = sitePage(pathname)
  if (site) return { type: 'text/html; charset=utf-8', body: siteHtml(site) }
  const title = PAGES[pathname]
  return title ? htmlPage(title, `<h1>${title}</h1><p>开发云端的示例页面。</p>`) : undefined
}

const PAGES: Record<string, string> = {
  '/': '墨笺笔记',
  '/agreement/services.html': '用户协议',
  '/agreement/jmq-privacy-policy.html': '隐私政策',
  '/agreement/disclaimer.html': '免责声明',
  '/agreement/ai-function-usage-en.html': 'AI功能使用协议',
  '/account-test/del': '注销账户',
}

/** Offers the constructor that WeChat's script defines: it puts the page with the code into the given element. */
const WIDGET = `function WxLogin(options) {
  const frame = document.createElement('iframe')
  const source = new URL(document.currentScript?.src ?? WxLogin.source)
  frame.src = source.origin + '/weixin/qrconnect?redirect_uri=' + options.redirect_uri + '&state=' + options.state
  Object.assign(frame.style, { border: '0', width: '300px', height: '400px' })
  document.getElementById(options.id).replaceChildren(frame)
}
WxLogin.source = document.currentScript.src
`

/** Stands for scanning with the phone: one button is a known person's WeChat, the other somebody new. */
function qrPage(redirect: string): string {
  const target = URL.canParse(redirect) && new URL(redirect).pathname === '/tavik-webserver/successPc.action'
  if (!target) return '<p>回调地址无效</p>'
  const button = (id: string, label: string) =>
    `<p><a href="${escape(`${redirect}?code=wx-${id}`)}"><button>${label}</button></a></p>`
  const buttons = button('demo', '以“演示微信”确认') + button(randomBytes(6).toString('hex'), '以新微信确认')
  return `<h3>微信扫码登录</h3>${buttons}<script>${ASK_ONCE_SEEN}</script>`
}

/** The second frame begins when the first one has been drawn. */
const ASK_ONCE_SEEN = `requestAnimationFrame(() => requestAnimationFrame(() => fetch('${WECHAT_SCAN_PATH}')))`

/** The page behind the redirect hands the code to the window around the widget. */
const postCodeScript = (code: string) =>
  /^[\w-]+$/.test(code)
    ? `<p>正在登录…</p><script>window.parent.postMessage('${code}', '*')</script>`
    : '<p>授权码无效</p>'

export const htmlPage = (title: string, body: string) => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><meta charset="utf-8"><title>${title}</title><body style="font-family:sans-serif;text-align:center">${body}</body>`,
})

const escape = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;')
