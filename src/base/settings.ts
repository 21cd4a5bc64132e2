/**
 * Every value that the maker of the cloud issues or chooses. These are made-up development values, which the
 * development cloud shares; a build for the real cloud replaces this file and the hosts in `env-urls.json`.
 */

/** Signs the desktop client's cloud calls ("gad-tn"); 28 hexadecimal digits. Never sent. */
export const APP_SECRET = '5e1f0c7a92b4d86f3307ac18e5b2'
/** Signs the command-line tool's cloud calls ("jmq-cli"); 32 letters and digits. Never sent. */
export const CLI_APP_SECRET = 'q7Lw2ZkTn4Xb9RsVd1Jm6HcYp3GfUe8A'
/** Names the service behind the editor's panels, and signs its calls. */
export const WS_API_KEY = 'alqb-temwkq'
export const WS_API_SECRET = 'Vb3Kq8Zt1Nw6Jx9Rm4Ys7Pd2Hf5Lc0Ga'
/** Signs calls to the reading service; 32 hexadecimal digits. */
export const READER_SECRET = '8d41f6b20c9e73a5d2184be76f09c35a'

/** Key and initialisation vector of the encrypted store files, 16 characters each. */
export const AES_KEY = 'strivo-dev-key-1'
export const AES_IV = 'strivo-dev-iv-01'
/** Key of `encrypt`, which covers the login password on its way to the cloud; 8 characters. */
export const DES_KEY = 'dev-des1'

/** The index from which pip installs the document packages, unless `PIP_INDEX_URL` names another. */
export const PYPI_MIRROR_URL = 'https://pypi.org/simple'

/** Where the providers answer whose models the user can take with a key of their own. */
export const MODEL_PROVIDER_URLS = {
  glint: 'https://models.strivo.example/v2',
  openai: 'https://api.openai.com/v1',
  gemini: 'https://generativelanguage.googleapis.com/v1beta',
  deepseek: 'https://api.deepseek.com/v1',
  kimi: 'https://api.moonshot.cn/v1',
  minimax: 'https://api.minimaxi.com/v1',
  volcengine: 'https://ark.cn-beijing.volces.com/api/v3',
} as const
/** The skills package for outside agents, below the download server. */
export const SKILLS_PACKAGE_URL = 'https://download.strivo.example/apk/strivo_skills.zip'

export const QQ_CLIENT_ID = '101000001'
export const QQ_STATE = 'strivo'
export const WEIXIN_APP_ID = 'wx0000000000000001'
/** Shown as a QR code: the maker's service account in WeChat. */
export const WEIXIN_SERVICE_ACCOUNT_URL = 'https://weixin.example/r/strivo-service'
/** The application id under which the account web service knows this program; 8 characters. */
export const ACCOUNT_WEB_APP_ID = 'dev01001'
/** Stands under the feedback form. */
export const SERVICE_PHONE = '400-000-0000'
/** The cloud user that receives log archives. */
export const LOG_UPLOAD_USER_ID = '5915160759'

/** Origins outside the endpoint profiles. The `test` profile serves all of them from the development cloud. */
export const HOSTS = {
  /** Web server whose page "successPc.action" ends a sign-in with QQ or WeChat. */
  redirect: 'https://web.strivo.example',
  /** Agreements, home page and downloads. */
  website: 'https://www.strivo.example',
  /** Website of the notebooks. */
  deviceWebsite: 'https://notebook.strivo.example',
  /** Serves objects made public, below "/public/image/". */
  publicObjects: 'https://objects.strivo.example',
  /** Serves WeChat's sign-in widget. */
  weixinWidget: 'https://res.weixin.example',
  /** Serves the files that WeChat users share, enciphered. */
  weixinFiles: 'https://files.weixin.example',
  /** WeChat's bot service, through which the assistant is reached from there. */
  weixinBot: 'https://bot.weixin.example',
} as const

/** Stands in the field for a note's link until there is one. */
export const SHARE_SITE = 'https://share.strivo.example/'

/**
 * The maker's usage collector: its configuration host, the digest of its entry script ("sha384-…") and the id of this
 * program. Without a host nothing is collected.
 */
export const ANALYTICS: { readonly host: string; readonly integrity: string; readonly appId: string } = {
  host: '',
  integrity: '',
  appId: '',
}

/** Names the maker in the notice that documents with generated text carry; 27 characters. */
export const AIGC_CONTENT_PRODUCER = '001191110000000000000STRIVO'
export const AIGC_REGION = 'china'
