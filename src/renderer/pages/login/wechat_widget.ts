import rendererConfig, { OUTSIDE_HOSTS } from '../../../base/config.ts'
import { WEIXIN_APP_ID } from '../../../base/settings.ts'
import { WECHAT_FRAME_SCRIPT, WECHAT_WIDGET_PATH } from '../../../base/wechat_frame_script.ts'
import frameMarkup from './wechat_frame.html?raw'

const SCRIPT = OUTSIDE_HOSTS.weixinWidget + WECHAT_WIDGET_PATH
const FRAME_DOCUMENT = `${frameMarkup}<script>${WECHAT_FRAME_SCRIPT}</script>`

/** How the widget shows its code: nothing but the picture and one centred line. */
const WIDGET_STYLE = `.impowerBox .qrcode { width: 180px; }
.impowerBox .title { display: none; }
.impowerBox .info { width: 200px; }
.status_icon { display: none !important; }
.impowerBox .status { text-align: center; }`

/** The frame with WeChat's code; whoever scans it comes to the page at `redirect`. */
export function makeWidgetFrame(redirect: URL): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  const widget = {
    self_redirect: true,
    id: 'weixin_login_container',
    appid: WEIXIN_APP_ID,
    scope: 'snsapi_login',
    redirect_uri: encodeURI(redirect.href),
    state: 'STATE',
    style: 'black',
    href: `data:text/css;base64,${btoa(WIDGET_STYLE)}`,
  }
  frame.title = '微信扫码登录'
  frame.name = JSON.stringify({ script: SCRIPT, origin: redirect.origin, widget })
  frame.src = `data:text/html;charset=utf-8,${encodeURIComponent(FRAME_DOCUMENT)}`
  return frame
}

/** The address that the cloud names, or the configured one, which is stored percent-encoded. */
export function redirectOf(address: unknown): URL {
  return URL.parse(String(address)) ?? new URL(decodeURIComponent(rendererConfig.weixin_redirect_uri))
}

/** Waits for the redirect page to hand over its code, by way of the frame or directly. */
export function receiveCode(frame: HTMLIFrameElement, redirect: URL, signal: AbortSignal): Promise<string> {
  return new Promise((resolve) => {
    const listen = (message: MessageEvent<unknown>) => {
      // the frame passes a message on with its origin; what WeChat's script says there itself has none
      const { origin, data } = message.source === frame.contentWindow ? Object(message.data) : message
      if (origin === redirect.origin && isCode(data)) resolve(data)
    }
    window.addEventListener('message', listen, { signal })
  })
}

/** Scripts of the widget talk in JSON; a code is plain text. */
function isCode(data: unknown): data is string {
  if (typeof data !== 'string' || !data) return false
  try {
    JSON.parse(data)
    return false
  } catch {
    return true
  }
}
