import { localClient, localCloudConfig } from '#shared/config'
import type { Bridge, IpcRequests } from '#shared/ipc'
import { defaultLocalAppSettings } from '#shared/settings'

type Answers = { [Name in keyof IpcRequests]?: (...args: Parameters<IpcRequests[Name]>) => unknown }

/** A main process for tests of the windows: it answers by the given table and keeps what it is told. */
export class FakeBridge implements Bridge {
  readonly sent: { channel: string; args: unknown[] }[] = []
  readonly page: Bridge['page']
  readonly #answers: Answers
  readonly #listeners = new Map<string, Set<(payload: unknown) => void>>()

  constructor(answers: Answers = {}) {
    const { clientSecret, ...config } = localCloudConfig('http://cloud.test')
    this.#answers = {
      'session-kept-tokens': () => null,
      'session-seal-refresh-token': (token) => `sealed:${token}`,
      'session-open-refresh-token': (sealed) => ({
        refreshToken: sealed.replace(/^sealed:/, ''),
        clientSecret,
      }),
      'devices-seal-token': (token) => `sealed:${token}`,
      'devices-open-token': (sealed) => sealed.replace(/^sealed:/, ''),
      'settings-get': () => defaultLocalAppSettings,
      'shell-get-zoom-factor': () => 1,
      'hub-is-connected': () => false,
      'computer-get-hardware-id': () => 'hardware',
      'computer-get-name': () => 'Desk',
      'computer-get-system-info': () => ({}),
      'computer-get-graphics-memory': () => null,
      'models-capabilities': () => ({}),
      'panel-device': () => 'computer',
      'begun-recall': () => ({}),
      'begun-is-unstored': () => false,
      'panel-last-hands-free': () => null,
      ...answers,
    }
    this.page = {
      config: { ...config, clientId: localClient.clientId },
      IsPackaged: false,
      IsDebugMode: false,
      isAnalyticsDisabled: false,
      processOS: 'Windows',
      pathSeparator: '\\',
      macOSMajorVersion: null,
    }
  }

  async invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    const answer = this.#answers[channel as keyof IpcRequests] as
      | ((...args: unknown[]) => unknown)
      | undefined
    if (!answer) throw new Error(`Nobody answers ${channel}`)
    return answer(...args)
  }

  send(channel: string, ...args: unknown[]): void {
    this.sent.push({ channel, args })
  }

  on(channel: string, listener: (payload: unknown) => void): () => void {
    const listeners = this.#listeners.get(channel) ?? new Set()
    this.#listeners.set(channel, listeners.add(listener))
    return () => listeners.delete(listener)
  }

  /** Files of tests are called by their whole path. */
  pathOf(file: unknown): string {
    return (file as File).name
  }

  /** A message of the main process. */
  emit(channel: string, payload?: unknown): void {
    for (const listener of [...(this.#listeners.get(channel) ?? [])]) listener(payload)
  }
}
