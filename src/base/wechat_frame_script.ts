/**
 * Runs in the frame that holds WeChat's code. The login page's content policy admits it by its digest, so the page and
 * the main process read the same text.
 */
export const WECHAT_FRAME_SCRIPT = `
const { script, origin, widget } = JSON.parse(name)
addEventListener('message', (event) => {
  if (event.origin === origin && typeof event.data === 'string') parent.postMessage({ origin, data: event.data }, '*')
})
const element = document.createElement('script')
element.src = script
element.onload = () => new WxLogin(widget)
element.onerror = () => (document.getElementById(widget.id).textContent = '二维码没有读出来，请返回后重试')
document.body.append(element)
`

/** Where WeChat's own script lies on the widget's host. */
export const WECHAT_WIDGET_PATH = '/connect/zh_CN/htmledition/js/wxLogin.js'
