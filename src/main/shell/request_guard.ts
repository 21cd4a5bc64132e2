import type { Protocol } from 'devtools-protocol'
import type { Session } from './cdp.ts'
import { ownFileName, type PagePolicies, type Policy, readDocument, readPage } from './content_policy.ts'
import type { OutsideView } from './outside_view.ts'
import { type PageLink, SYNC_URL } from './page_link.ts'
import type { ViewState } from './window_options.ts'
import { type Served, type ServedAddresses, type Server, toFulfilment, toServedRequest } from './served.ts'

type Paused = Protocol.Fetch.RequestPausedEvent

interface GuardOptions {
  /** The page's own frame. */
  readonly frame: string
  /** Documents below this address are the program's own. */
  readonly pages: string
  readonly policies: PagePolicies
  readonly served: ServedAddresses
  readonly link: PageLink
  readonly view: OutsideView
  onLeave(url: string): void
  onViewLeave(url: string): void
  onViewState(state: ViewState): void
  /** A script or a frame named a local file that is not the program's own. */
  onRefused(url: string): void
}

/**
 * Sees a window's requests before they go out: answers the program's own addresses, gives its pages their content
 * policy, lets no other local file run, keeps the page inside the program, and lets an outside page into its frame
 * although the site forbids framing.
 */
export class RequestGuard {
  /** A local file that the main process has ordered in the place of one of the program's pages. */
  document: { readonly url: string; readonly path: string; readonly policy: Policy } | undefined
  private readonly options: GuardOptions

  constructor(options: GuardOptions) {
    this.options = options
  }

  /** Which requests the browser must show us. */
  get patterns(): Protocol.Fetch.RequestPattern[] {
    return [
      { urlPattern: `${SYNC_URL}*` },
      { urlPattern: '*', resourceType: 'Document' },
      { urlPattern: 'file:*', resourceType: 'Script' },
      ...this.options.served.patterns,
    ]
  }

  /** Requests of the page's process: the page itself and the frames that share its process. */
  async onPageRequest(session: Session, paused: Paused): Promise<void> {
    const { request, requestId, frameId } = paused
    const isPage = frameId === this.options.frame
    if (request.url.startsWith(SYNC_URL)) {
      const answer = isPage
        ? await this.options.link.answerSync(toServedRequest(request).body?.toString() ?? '')
        : undefined
      if (answer === undefined) return refuse(session, requestId)
      await session.send('Fetch.fulfillRequest', toFulfilment(requestId, { type: 'text/plain', body: answer }, request))
      return
    }
    const server = this.options.served.find(request.url)
    // frames may show the program's pictures, but not speak to the cloud in the page's name
    if (server && (isPage || !/^https?:/.test(request.url))) {
      return this.answer(session, paused, server)
    }
    const isDocument = paused.resourceType === 'Document'
    if (isPage && isDocument && request.url === this.document?.url) {
      const { path, policy } = this.document
      return answerWith(session, paused, readDocument(path, policy))
    }
    if (isPage && isDocument && !request.url.startsWith(this.options.pages)) {
      this.options.onLeave(request.url)
      return refuse(session, requestId)
    }
    if (request.url.startsWith('file:')) return this.onLocalFile(session, paused)
    return isDocument ? this.onFrameDocument(session, paused) : proceed(session, requestId)
  }

  /** Scripts and documents: to the policy every file is 'self', and a frame that shows a file does not inherit it. */
  private async onLocalFile(session: Session, { request, requestId, resourceType }: Paused): Promise<void> {
    const { pages, policies } = this.options
    const name = ownFileName(request.url, pages)
    if (name === undefined) {
      this.options.onRefused(request.url)
      return refuse(session, requestId)
    }
    if (resourceType !== 'Document') return proceed(session, requestId)
    return answerWith(session, { request, requestId }, readPage(name, pages, policies))
  }

  private async answer(session: Session, { request, requestId }: Paused, server: Server): Promise<void> {
    if (request.method === 'OPTIONS') {
      // the browser's own question, before a request with headers of the page's
      await session.send('Fetch.fulfillRequest', toFulfilment(requestId, { type: 'text/plain', body: '' }, request))
      return
    }
    let served: Served
    try {
      served = await server(toServedRequest(request))
    } catch (error) {
      await session.send('Fetch.failRequest', { requestId, errorReason: 'Failed' })
      // a host out of reach is the page's to handle; an own address that cannot be answered is a fault
      if (/^https?:/.test(request.url)) return
      throw error
    }
    await session.send('Fetch.fulfillRequest', toFulfilment(requestId, served, request))
  }

  /** Documents of frames: the outside page, and the program's own previews. */
  async onFrameDocument(session: Session, paused: Paused): Promise<void> {
    const { request, requestId, frameId, responseStatusCode } = paused
    const { view } = this.options
    if (request.url.startsWith('file:')) return this.onLocalFile(session, paused)
    if (responseStatusCode === undefined && isDownload(request)) return proceed(session, requestId)
    const isOrdered = request.url === view.url
    if (!/^https?:/.test(request.url) || (frameId !== view.frame && !isOrdered)) return proceed(session, requestId)
    if (paused.responseErrorReason) {
      this.options.onViewState('failed')
      return proceed(session, requestId)
    }
    if (responseStatusCode === undefined) {
      if (isOrdered || paused.redirectedRequestId || view.follows) {
        this.options.onViewState('loading')
        await session.send('Fetch.continueRequest', { requestId, interceptResponse: true })
        return
      }
      this.options.onViewLeave(request.url)
      return refuse(session, requestId)
    }
    this.options.onViewState('shown')
    const headers = paused.responseHeaders ?? []
    const isRedirect = responseStatusCode >= 300 && responseStatusCode < 400
    if (isRedirect || !headers.some(forbidsFraming)) return proceed(session, requestId)
    // the browser judges the headers that it received, so only a whole new answer helps
    const { body, base64Encoded } = await session.send('Fetch.getResponseBody', { requestId })
    await session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: responseStatusCode,
      responseHeaders: framingAllowed(headers),
      body: base64Encoded ? body : Buffer.from(body).toString('base64'),
    })
  }
}

/** The browser waits for an answer, also when the file cannot be read. */
async function answerWith(
  session: Session,
  { request, requestId }: Pick<Paused, 'request' | 'requestId'>,
  reading: Promise<Served | undefined>,
): Promise<void> {
  let page: Served | undefined
  try {
    page = await reading
  } finally {
    if (page) await session.send('Fetch.fulfillRequest', toFulfilment(requestId, page, request))
    else await session.send('Fetch.failRequest', { requestId, errorReason: 'Failed' })
  }
}

/** A file to save arrives like a document, but only what is to be shown asks for safe addresses inside it. */
function isDownload({ headers }: Protocol.Network.Request): boolean {
  return !Object.keys(headers).some((name) => /^upgrade-insecure-requests$/i.test(name))
}

function forbidsFraming({ name, value }: Protocol.Fetch.HeaderEntry): boolean {
  return /^x-frame-options$/i.test(name) || (/^content-security-policy$/i.test(name) && /frame-ancestors/i.test(value))
}

function framingAllowed(headers: readonly Protocol.Fetch.HeaderEntry[]): Protocol.Fetch.HeaderEntry[] {
  return headers
    .filter(({ name }) => !/^(x-frame-options|content-encoding|content-length|transfer-encoding)$/i.test(name))
    .map(({ name, value }) => ({
      name,
      value: /^content-security-policy$/i.test(name) ? value.replace(/frame-ancestors[^;,]*;?/gi, '') : value,
    }))
}

async function proceed(session: Session, requestId: string): Promise<void> {
  await session.send('Fetch.continueRequest', { requestId })
}

async function refuse(session: Session, requestId: string): Promise<void> {
  await session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
}
