import { EventEmitter } from 'node:events'
import type { PageTarget } from '../chromium/chromium.ts'
import type { Fields } from '../chromium/connection.ts'
import { netErrorOf } from '../chromium/net-errors.ts'
import { eventWith } from '../lib/event.ts'
import { NativeImage } from '../lib/native-image.ts'
import { runtime } from '../runtime.ts'
import type { Begun, Downloads } from '../session/downloads.ts'
import { fromPartition, type Session } from '../session/session.ts'
import { encode } from '../wire/clone.ts'
import type { KeyInput } from '../wire/helper.ts'
import { type ConsoleCall, consoleMessage } from './console-message.ts'
import { Frames, type WebFrameMain } from './frames.ts'
import { Keys } from './keys.ts'
import { MediaPlayers } from './media-players.ts'
import { Messages } from './messages.ts'
import { Departures } from './navigation/departures.ts'
import { EventOrder } from './navigation/event-order.ts'
import { NavigationHistory } from './navigation/history.ts'
import { followLoad } from './navigation/load-url.ts'
import { Navigation } from './navigation/navigation.ts'
import { type HelperHost, PageHelper } from './page-helper.ts'
import { type PageEvent, PageLink } from './page-link.ts'
import { PageProcess } from './page-process.ts'
import { PageScripts } from './page-scripts.ts'
import {
  helperWorld,
  inEveryDocument,
  pageSettings,
  themeSetting,
  type WebPreferences,
} from './page-settings.ts'
import { Requests } from './requests.ts'
import { OpenedWindows, type OpenHandler } from './window-open.ts'
import { Zoom, type ZoomMode } from './zoom.ts'

/** A world of scripts in which the layer looks at a page. */
const userActivationWorld = 0

const all = new Map<number, WebContents>()
let nextId = 1

/** The services of the window around a page. */
export interface ContentsHost extends HelperHost {
  activate(): void
  setZoom(factor: number): void
  setAlwaysSeen(isAlwaysSeen: boolean): void
  /** Set where people go back and forward: whoever hears of a new page may ask at once whether they can. */
  readonly hasHistory?: true
  /** Without force the page may refuse. */
  close(force: boolean): void
}

export type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'delete' | 'selectAll'

interface PrintOptions {
  readonly printBackground?: boolean
  readonly preferCSSPageSize?: boolean
  readonly landscape?: boolean
  readonly generateTaggedPDF?: boolean
  readonly generateDocumentOutline?: boolean
}

interface Parts {
  readonly link: PageLink
  readonly frames: Frames
  readonly navigation: Navigation
  readonly departures: Departures
  readonly messages: Messages
  readonly requests: Requests
  readonly keys: Keys
  readonly scripts: PageScripts
  readonly helper: PageHelper
  readonly process: PageProcess
}

/** A page in a window, and everything that the main process does with it. */
export class WebContents extends EventEmitter {
  readonly id = nextId++
  readonly session: Session
  readonly #preferences: WebPreferences
  readonly #host: ContentsHost
  readonly #opened = new OpenedWindows(this)
  readonly #attached: Promise<Parts>
  readonly #players = new MediaPlayers(this)
  readonly navigationHistory = new NavigationHistory((method, params) => this.command(method, params))
  #setAttached: (parts: Parts) => void = () => undefined
  #parts: Parts | undefined
  #wantedUrl = ''
  readonly #zoom: Zoom
  #isDestroyed = false
  #isCrashed = false
  #isMuted = false

  constructor(preferences: WebPreferences, host: ContentsHost) {
    super()
    this.#preferences = preferences
    this.session = fromPartition(preferences.partition ?? '')
    this.#host = host
    this.#attached = new Promise((resolve) => {
      this.#setAttached = resolve
    })
    const { partition = '', zoomFactor = 1, zoomMode } = preferences
    const siteOf = (url: string) => `${partition} ${URL.canParse(url) ? new URL(url).host : ''}`
    const contents = this
    this.#zoom = new Zoom({
      get site() {
        return siteOf(contents.getURL())
      },
      usualFactor: zoomFactor,
      zoomTo: (factor) => host.setZoom(factor),
    })
    if (zoomMode) this.#zoom.mode = zoomMode as ZoomMode
    this.on('did-navigate', () => this.#zoom.follow())
    all.set(this.id, this)
    this.on('newListener', (name) => {
      if (name === 'before-input-event') {
        setImmediate(() => this.#parts?.keys.follow())
        // Asked only once a document has come, the first keys for it would be the page's alone.
        this.set('keys', ...inEveryDocument('norvantaAskKeys(true)', helperWorld))
      }
      if (name === 'media-started-playing') this.set('media', 'Media.enable', {})
    })
    runtime.events.emit('contents', this)
  }

  static getAllWebContents(): WebContents[] {
    return [...all.values()]
  }

  static fromId(id: number): WebContents | undefined {
    return all.get(id)
  }

  get mainFrame(): WebFrameMain {
    if (!this.#parts) throw new Error('The page is still being created')
    return this.#parts.frames.main
  }

  /** Takes over a page of the browser that waits for its first instruction. */
  async attach(target: PageTarget): Promise<void> {
    const { addresses, chromium } = runtime
    const handle = (event: PageEvent) => this.#handle(event)
    const hear = (event: PageEvent) => {
      process.handle(event)
      if (this.#host.hasHistory) order.hear(event)
      else handle(event)
    }
    const link = new PageLink(chromium.connection, target.sessionId, hear)
    const process = new PageProcess(
      link,
      target.targetId,
      this.#host.hasHistory === true,
      this.session.profile,
    )
    const order = new EventOrder(this.navigationHistory, handle)
    const owner = {
      send: (frame: WebFrameMain, channel: string, args: readonly unknown[]) =>
        messages.send(frame, channel, encode(args)),
      evaluate: (frame: WebFrameMain, code: string) => this.#attached.then(() => scripts.run(code, frame)),
    }
    const frames = new Frames(owner, addresses, target.targetId, target.sessionId)
    const scripts = new PageScripts(link, frames)
    const messages = new Messages(link, frames, this)
    const navigation = new Navigation(this, frames, addresses)
    const departures = new Departures(this, link, frames, navigation)
    const requests = new Requests(link, frames, this, {
      mayNavigate: (frame, url) => departures.mayNavigate(frame, url),
      mayRedirect: (frame, url) => navigation.redirect(frame, url),
      answered: (frame, status, text) => {
        if (frame === frames.main) navigation.setStatus(status, text)
      },
      leaves: (url, frame) => void departures.leave(url, frame),
      grant: (origin, permissions) => chromium.grantPermissions(target, origin, permissions),
      ask: (text) => (keys.isTaken(JSON.parse(text) as KeyInput) ? 'taken' : ''),
    })
    const keys = new Keys(this, link, frames)
    const helper = new PageHelper(this, this.#host, { link, frames, keys, departures })
    this.#parts = { link, frames, navigation, departures, messages, requests, keys, scripts, helper, process }
    this.session.on('filters', this.#followFilters)
    await link.start(pageSettings(this.#preferences, this.session))
    this.#zoom.follow()
    this.#setAttached(this.#parts)
  }

  /** Something that must hold for the page now and in every document to come. */
  set(name: string, method: string, params: Fields): void {
    this.#attached.then(({ link }) => link.set(name, method, params))
  }

  command(method: string, params: Fields = {}): Promise<Fields> {
    return this.#attached.then(({ link }) => link.command(method, params))
  }

  loadURL(url: string, options: { httpReferrer?: string } = {}): Promise<void> {
    this.#wantedUrl = url
    const loaded = this.#attached.then(({ navigation, link }) => {
      if (this.#wantedUrl === url) this.#wantedUrl = ''
      navigation.expect(url)
      const load = followLoad(this, url, navigation.takeTurn())
      const { httpReferrer: referrer } = options
      const fields = { url: runtime.addresses.toBrowser(url), ...(referrer ? { referrer } : {}) }
      link.command('Page.navigate', fields).catch(() => {
        navigation.giveTurnBack()
        load.fail(netErrorOf(this.#isDestroyed ? 'ERR_FAILED' : 'ERR_INVALID_URL'))
      })
      return load
    })
    // A caller that doesn't care about the outcome causes no unhandled rejection.
    loaded.catch(() => undefined)
    return loaded
  }

  loadFile(path: string): Promise<void> {
    return this.loadURL(new URL(path, 'file:///').href)
  }

  getURL(): string {
    return this.#wantedUrl || (this.#parts?.navigation.url ?? '')
  }

  /** Without a title it is the address, in short. */
  getTitle(): string {
    return (
      this.#parts?.helper.title ||
      (this.#parts?.navigation.url ?? '').replace(/^http:\/\//, '').replace(/^([^/]+)\/$/, '$1')
    )
  }

  isLoading(): boolean {
    return this.#wantedUrl !== '' || (this.#parts?.navigation.isLoading ?? false)
  }

  isLoadingMainFrame(): boolean {
    return this.isLoading()
  }

  isDestroyed(): boolean {
    return this.#isDestroyed
  }

  isCrashed(): boolean {
    return this.#isCrashed
  }

  stop(): void {
    this.#tell('Page.stopLoading')
  }

  reload(): void {
    this.#tell('Page.reload')
  }

  reloadIgnoringCache(): void {
    this.#tell('Page.reload', { ignoreCache: true })
  }

  forcefullyCrashRenderer(): void {
    this.#tell('Page.crash')
  }

  /** Only known of a page that lies over a window. */
  getOSProcessId(): number {
    return this.#parts?.process.id ?? 0
  }

  focus(): void {
    this.#host.activate()
  }

  close({ waitForBeforeUnload = false }: { readonly waitForBeforeUnload?: boolean } = {}): void {
    if (!this.#isDestroyed) this.#host.close(!waitForBeforeUnload)
  }

  send(channel: string, ...args: unknown[]): void {
    const text = encode(args)
    this.#attached.then(({ messages, frames }) => {
      if (!this.#isDestroyed) messages.send(frames.main, channel, text)
    })
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    const { scripts, frames } = await this.#attached
    return scripts.run(code, frames.main, userGesture)
  }

  async executeJavaScriptInIsolatedWorld(
    worldId: number,
    scripts: readonly { readonly code: string }[],
    userGesture = false,
  ): Promise<unknown> {
    const codes = scripts.map(({ code }) => code)
    return (await this.#attached).scripts.runApart(worldId, codes, userGesture)
  }

  /** Does to the text where the cursor is what an item of a menu says. */
  edit(command: EditCommand): void {
    this.#tell('Input.dispatchKeyEvent', { type: 'char', commands: [command] })
  }

  async insertText(text: string): Promise<void> {
    await this.command('Input.insertText', { text })
  }

  async capturePage(area?: { x: number; y: number; width: number; height: number }): Promise<NativeImage> {
    const clip = area ? { clip: { ...area, scale: 1 } } : {}
    const { data } = await this.command('Page.captureScreenshot', { format: 'png', ...clip })
    return new NativeImage(Buffer.from(data as string, 'base64'))
  }

  /** On the paper that the page asks for, or on A4. */
  async printToPDF(options: PrintOptions): Promise<Buffer> {
    const { data } = await this.command('Page.printToPDF', {
      paperWidth: 8.27,
      paperHeight: 11.69,
      ...options,
      preferCSSPageSize: options.preferCSSPageSize ?? false,
    })
    return Buffer.from(data as string, 'base64')
  }

  setBackgroundThrottling(allowed: boolean): void {
    this.#host.setAlwaysSeen(!allowed)
  }

  /** Nobody listens to the screen here, so this is only remembered. */
  setAudioMuted(muted: boolean): void {
    this.#isMuted = muted
  }

  isAudioMuted(): boolean {
    return this.#isMuted
  }

  setWindowOpenHandler(handler: OpenHandler): void {
    this.#opened.handler = handler
  }

  getUserAgent(): string {
    return runtime.userAgent.userAgent
  }

  getZoomLevel(): number {
    return this.#zoom.level
  }

  getZoomFactor(): number {
    return this.#zoom.factor
  }

  setZoomLevel(level: number): void {
    this.#zoom.level = level
  }

  getZoomMode(): ZoomMode {
    return this.#zoom.mode
  }

  setZoomMode(mode: ZoomMode): void {
    this.#zoom.mode = mode
  }

  setZoomFactor(factor: number): void {
    this.#zoom.factor = factor
  }

  get zoomLevel(): number {
    return this.getZoomLevel()
  }

  set zoomLevel(level: number) {
    this.setZoomLevel(level)
  }

  get zoomFactor(): number {
    return this.getZoomFactor()
  }

  set zoomFactor(factor: number) {
    this.setZoomFactor(factor)
  }

  /** Called when the browser has closed the page, however that came. */
  destroy(): void {
    if (this.#isDestroyed) return
    this.#isDestroyed = true
    all.delete(this.id)
    this.#zoom.end()
    this.session.off('filters', this.#followFilters)
    this.#parts?.process.end()
    this.#parts?.link.end()
    this.emit('destroyed')
  }

  readonly #followFilters = (): void => {
    this.set('requests', 'Fetch.enable', Requests.patterns(this.session))
  }

  #tell(method: string, params: Fields = {}): void {
    this.command(method, params).catch(() => undefined)
  }

  #handle(event: PageEvent): void {
    const parts = this.#parts
    if (!parts) return
    const { method, params, session } = event
    if (method === 'Page.frameNavigated' && !(params.frame as Fields).parentId) {
      parts.helper.forget()
      this.#players.forget()
    }
    this.#players.handle(event)
    parts.frames.handle(event)
    parts.navigation.handle(event)
    parts.requests.handle(event)
    switch (method) {
      case 'Runtime.bindingCalled': {
        const receiver = params.name === 'norvantaHost' ? parts.messages : parts.helper
        receiver.receive(params.executionContextId, session, params.payload as string)
        break
      }
      case 'Runtime.consoleAPICalled':
        this.emit('console-message', eventWith(consoleMessage(params as unknown as ConsoleCall)))
        break
      case 'Page.downloadWillBegin':
        void this.#beginDownload(params as unknown as Begun, parts)
        break
      case 'Page.downloadProgress':
        this.session.downloads.follow(params as unknown as Parameters<Downloads['follow']>[0])
        break
      case 'Page.windowOpen':
        this.#opened.ask(params)
        break
      case 'Page.frameRequestedNavigation':
        if (/^new/.test(params.disposition as string)) this.#opened.ask(params)
        break
      case 'Page.frameStoppedLoading':
        if (params.frameId === parts.frames.main.frameToken && parts.navigation.hasPage)
          parts.messages.dropEarly()
        break
      case 'Page.lifecycleEvent':
        if (params.name === 'firstPaint' && parts.navigation.hasPage) this.emit('-painted')
        break
      case 'Page.javascriptDialogOpening':
        if (params.type === 'beforeunload') parts.departures.decideUnload()
        else if (this.#preferences.disableDialogs)
          this.#tell('Page.handleJavaScriptDialog', { accept: false })
        break
      case 'Inspector.targetCrashed':
        if (session === parts.link.session) this.#crash()
        break
    }
  }

  async #beginDownload(begun: Begun, { scripts }: Parts): Promise<void> {
    const { downloads } = this.session
    downloads.expect(begun)
    const code = 'navigator.userActivation.isActive'
    const hasUserGesture = await scripts.runApart(userActivationWorld, [code], false).catch(() => false)
    downloads.begin(begun, hasUserGesture === true, this)
  }

  #crash(): void {
    this.#isCrashed = true
    this.#parts?.process.end()
    this.#parts?.link.abandon()
    this.emit('render-process-gone', eventWith({}), { reason: 'crashed', exitCode: 139 })
    this.once('did-start-navigation', () => {
      this.#isCrashed = false
    })
  }
}

export const setTheme = (theme: 'light' | 'dark'): void => {
  const [method, params] = themeSetting(theme)
  for (const contents of all.values()) contents.set('theme', method, params)
}
