import { EventEmitter } from 'node:events'
import type { PageTarget } from '../chromium/chromium.ts'
import type { BrowserEvent, Fields } from '../chromium/connection.ts'
import { runtime } from '../runtime.ts'
import { decode, encode } from '../wire/clone.ts'
import type { FromPage, ToPage } from '../wire/messages.ts'
import { ipcMain } from './ipc-main.ts'
import { preloadTexts } from './preload-text.ts'

const preloadWorld = 'norvanta-preload'

export interface Frame {
  readonly id: string
  readonly parentId: string | undefined
  url: string
  name: string
}

export interface WebPreferences {
  readonly preload?: string
  readonly additionalArguments?: readonly string[]
  readonly nodeIntegrationInSubFrames?: boolean
}

let nextId = 1

export class WebContents extends EventEmitter {
  readonly id = nextId++
  readonly #preferences: WebPreferences
  readonly #frames = new Map<string, Frame>()
  readonly #contexts = new Map<number, string>()
  #preloadContext: number | undefined
  #queued: ToPage[] = []
  #target: PageTarget | undefined
  #mainFrameId = ''
  #attached: Promise<void>
  #setAttached: () => void = () => undefined

  constructor(preferences: WebPreferences) {
    super()
    this.#preferences = preferences
    this.#attached = new Promise((resolve) => {
      this.#setAttached = resolve
    })
  }

  async attach(target: PageTarget): Promise<void> {
    this.#target = target
    this.#mainFrameId = target.targetId
    runtime.chromium.connection.listen(target.sessionId, (event) => this.#handle(event))
    const steps = [
      this.command('Page.enable'),
      this.command('Page.setLifecycleEventsEnabled', { enabled: true }),
      this.command('Runtime.enable'),
      this.command('Runtime.addBinding', { name: 'norvantaHost', executionContextName: preloadWorld }),
    ]
    const { preload } = this.#preferences
    if (preload) {
      const texts = preloadTexts(preload, {
        argv: (this.#preferences.additionalArguments ?? []).map((text) => runtime.addresses.toBrowser(text)),
        platform: 'win32',
        arch: process.arch,
        versions: {},
        inSubFrames: this.#preferences.nodeIntegrationInSubFrames === true,
      })
      steps.push(
        this.command('Page.addScriptToEvaluateOnNewDocument', { source: texts.pageWorld }),
        this.command('Page.addScriptToEvaluateOnNewDocument', {
          source: texts.preloadWorld,
          worldName: preloadWorld,
        }),
      )
    }
    steps.push(this.command('Runtime.runIfWaitingForDebugger'))
    await Promise.all(steps)
    this.#setAttached()
  }

  command(method: string, params: Fields = {}): Promise<Fields> {
    return runtime.chromium.connection.send(method, params, this.#target?.sessionId)
  }

  async loadURL(url: string): Promise<void> {
    await this.#attached
    const done = new Promise<void>((resolve) => this.once('did-finish-load', resolve))
    const answer = await this.command('Page.navigate', { url: runtime.addresses.toBrowser(url) })
    if (answer.errorText) throw new Error(`${answer.errorText} loading '${url}'`)
    await done
  }

  getURL(): string {
    return this.#frames.get(this.#mainFrameId)?.url ?? ''
  }

  send(channel: string, ...args: unknown[]): void {
    this.#deliver({ type: 'message', channel, args: encode(args) })
  }

  async executeJavaScript(code: string): Promise<unknown> {
    await this.#attached
    const answer = await this.command('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    })
    if (answer.exceptionDetails) throw new Error('Script failed to execute')
    return (answer.result as { value: unknown }).value
  }

  #deliver(message: ToPage, context = this.#preloadContext): void {
    if (context === undefined) {
      this.#queued.push(message)
      return
    }
    this.command('Runtime.callFunctionOn', {
      functionDeclaration: 'function (text) { norvantaDeliver(text) }',
      arguments: [{ value: JSON.stringify(message) }],
      executionContextId: context,
      silent: true,
    }).catch(() => undefined)
  }

  #handle({ method, params }: BrowserEvent): void {
    switch (method) {
      case 'Runtime.executionContextCreated': {
        const context = params.context as { id: number; name: string; auxData: { frameId: string } }
        this.#contexts.set(context.id, context.auxData.frameId)
        break
      }
      case 'Runtime.executionContextDestroyed':
        this.#contexts.delete(params.executionContextId as number)
        if (this.#preloadContext === params.executionContextId) this.#preloadContext = undefined
        break
      case 'Runtime.executionContextsCleared':
        this.#contexts.clear()
        this.#preloadContext = undefined
        break
      case 'Runtime.bindingCalled':
        this.#receive(params.executionContextId as number, JSON.parse(params.payload as string) as FromPage)
        break
      case 'Page.frameNavigated': {
        const frame = params.frame as {
          id: string
          parentId?: string
          url: string
          urlFragment?: string
          name?: string
        }
        this.#frames.set(frame.id, {
          id: frame.id,
          parentId: frame.parentId,
          url: runtime.addresses.fromBrowser(frame.url + (frame.urlFragment ?? '')),
          name: frame.name ?? '',
        })
        break
      }
      case 'Page.loadEventFired':
        if (!this.getURL().startsWith('data:text/html,norvanta-')) this.emit('did-finish-load')
        break
      case 'Page.lifecycleEvent':
        if (params.name === 'firstPaint') this.emit('first-paint')
        break
    }
  }

  #receive(context: number, message: FromPage): void {
    const frameId = this.#contexts.get(context)
    const frame = frameId ? this.#frames.get(frameId) : undefined
    if (!frame) return
    if (message.type === 'ready') {
      if (frame.id !== this.#mainFrameId) return
      this.#preloadContext = context
      for (const queued of this.#queued.splice(0)) this.#deliver(queued)
      return
    }
    const args = decode(message.args) as unknown[]
    const event = { sender: this, senderFrame: frame }
    if (message.type === 'send') {
      ipcMain.emit(message.channel, event, ...args)
      return
    }
    const { channel, id } = message
    ipcMain.answer(channel, event, args).then(
      (value) => this.#deliver({ type: 'answer', id, value: encode(value) }, context),
      (error: unknown) =>
        this.#deliver(
          { type: 'failure', id, error: `Error invoking remote method '${channel}': ${error}` },
          context,
        ),
    )
  }
}
