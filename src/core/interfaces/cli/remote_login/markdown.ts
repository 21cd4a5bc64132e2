import { toDataURL } from 'qrcode'

/** What an outside tool shows to its user; the comments mark where it begins and ends. */
export const renderCliRemoteLoginMarkdown = (link: string, qrDataUrl: string): string =>
  [
    '<!-- strivo-cli-remote-login:start -->',
    '请在登录链接有效期内完成 Strivo CLI 登录或设置：',
    `[打开登录页面](${link})`,
    `![Strivo CLI 访问二维码](${qrDataUrl})`,
    '完成操作后请告诉我，我会继续确认 CLI 登录状态。',
    '<!-- strivo-cli-remote-login:end -->',
  ].join('\n')

export const createCliLoginQrDataUrl = (link: string): Promise<string> =>
  toDataURL(link, { type: 'image/png', errorCorrectionLevel: 'M', margin: 1, width: 256 })
