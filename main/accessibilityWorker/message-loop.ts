import { createLogger } from '#main/node'
import { getRelevantScope, type NativeAccessibility, Scope } from '#shared/accessibility'
import { type Clock, initializeQueue, messageOf, systemClock } from '#shared/lib'
import { AccessibilityService } from './accessibility-service.ts'
import type {
  AccessibilityWorkerMessage,
  AccessibilityWorkerRequest,
  WorkerEvent,
  WorkerStatus,
} from './protocol.ts'
import { answerRequest, createRequestHandlers } from './requests.ts'

const SLOW_REQUEST_MS = 1500
const logger = createLogger('[AccessibilityWorker]')
const serviceLogger = createLogger('[AccessibilityService]')

interface LoopOptions {
  readonly post: (message: AccessibilityWorkerMessage) => void
  /** Called once, with the first message. */
  readonly loadModule: () => Promise<NativeAccessibility>
  readonly clock?: Clock
}

type MessageWith<Type extends AccessibilityWorkerRequest['type']> = Extract<
  AccessibilityWorkerRequest,
  { type: Type }
>

const assemble = async (
  { loadModule }: LoopOptions,
  callbacks: ConstructorParameters<typeof AccessibilityService>[1],
) => {
  const native = await loadModule()
  const service = new AccessibilityService(native, callbacks)
  return { service, handlers: createRequestHandlers(native, service) }
}
type Parts = Awaited<ReturnType<typeof assemble>>

/** Takes the owner's messages one after another, each to its end. Nothing that fails leaves this process. */
export class MessageLoop {
  readonly #options: LoopOptions
  readonly #clock: Clock
  readonly #queue = initializeQueue()
  #parts: Promise<Parts> | null = null
  /** Ends the presses that have been asked for since the last stop. */
  #presses = new AbortController()
  /** Names of the programs in front, as of the last change. */
  #current = ''
  #previous = ''

  constructor(options: LoopOptions) {
    this.#options = options
    this.#clock = options.clock ?? systemClock
  }

  async receive(message: AccessibilityWorkerRequest): Promise<void> {
    // It concerns messages that are under way or wait for their turn, so it can't wait for its own.
    if (message.type === 'cancel') {
      this.#presses.abort()
      this.#presses = new AbortController()
      return
    }
    const { signal } = this.#presses
    try {
      await this.#queue.run(() => this.#handle(message, signal))
    } catch (error) {
      const stack = error instanceof Error ? error.stack : undefined
      this.#postStatus({
        status: 'error',
        errorCode: 'Worker',
        message: messageOf(error, 'Unknown error in accessibility worker'),
        ...(stack && { stack }),
      })
    }
  }

  #use(): Promise<Parts> {
    this.#parts ??= assemble(this.#options, {
      statusCallback: (status) => this.#postStatus(status),
      eventCallback: (event) => this.#postEvent(event),
      warn: serviceLogger.warn,
    })
    return this.#parts
  }

  async #handle(
    message: Exclude<AccessibilityWorkerRequest, MessageWith<'cancel'>>,
    signal: AbortSignal,
  ): Promise<void> {
    const { service } = await this.#use()
    const { panelProcess = null } = message
    service.followPanel(panelProcess)
    switch (message.type) {
      case 'initialize':
        if (await service.initialize(message.params.verbose ?? false)) await service.startListeners()
        break
      case 'terminate':
        await service.terminate()
        break
      case 'start-input-tracking':
        service.startInputTracking()
        break
      case 'stop-input-tracking':
        service.stopInputTracking()
        break
      case 'click': {
        const { names, highlightOnConflict } = message.params
        const result = await service.tryClickElements(Scope.CurrentWindow, names, highlightOnConflict, signal)
        if (result !== 'stopped' && result.element) service.tellPersonPress(result.element)
        break
      }
      case 'find-text':
        await service.findAllText(message.params.scope, message.params.query)
        break
      case 'request':
        await this.#answer(message.params, this.#scopeOfWork(panelProcess !== null), signal)
        break
    }
  }

  /** Where the person's own work is: while they write in our panel, in the program before. */
  #scopeOfWork(isPanelInFront: boolean): Scope {
    return isPanelInFront ? Scope.PreviousApp : getRelevantScope(this.#current, this.#previous)
  }

  async #answer(
    { callbackId, method, args }: MessageWith<'request'>['params'],
    scopeOfWork: Scope,
    signal: AbortSignal,
  ): Promise<void> {
    const { handlers } = await this.#use()
    const began = this.#clock.now()
    try {
      const result = await answerRequest(handlers, method, args, scopeOfWork, signal)
      const duration = this.#clock.now() - began
      if (duration > SLOW_REQUEST_MS)
        logger.warn(`"${method}" took ${duration} ms: the native call is slow or blocking`)
      this.#options.post({ type: 'response', data: { callbackId, success: true, result } })
    } catch (error) {
      const message = messageOf(error, 'Accessibility request failed')
      logger.error(`"${method}" failed after ${this.#clock.now() - began} ms:`, message)
      this.#options.post({ type: 'response', data: { callbackId, success: false, error: message } })
    }
  }

  #postStatus(status: WorkerStatus): void {
    this.#options.post({ type: 'status', data: status })
  }

  #postEvent(event: WorkerEvent): void {
    if (event.type === 'app-change') {
      this.#current = event.params.currentApp?.appName ?? ''
      this.#previous = event.params.previousApp?.appName ?? ''
    }
    this.#options.post({ type: 'event', data: event })
  }
}
