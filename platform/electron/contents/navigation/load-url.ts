import type { EventEmitter } from 'node:events'
import { aborted, type NetError, netErrorOf } from '../../chromium/net-errors.ts'

type Listener = Parameters<EventEmitter['on']>[1]

const failureOf = ({ code, name }: NetError, url: string): Error =>
  Object.assign(new Error(`${name} (${code}) loading '${url.slice(0, 2048)}'`), {
    errno: code,
    code: name,
    url,
  })

/**
 * Settles when the page has loaded or failed. A second navigation of the main frame ends the first, and a
 * load that stops without either counts as failed. `earlier` loads were asked for and have yet to start.
 */
export const followLoad = (
  emitter: EventEmitter,
  url: string,
  earlier: number,
): Promise<void> & { fail(error: NetError): void } => {
  let settle: (error?: NetError, at?: string) => void = () => undefined
  const promise = new Promise<void>((resolve, reject) => {
    let hasStarted = false
    let others = earlier
    const ours =
      (listener: Listener) =>
      (...args: unknown[]) => {
        if (hasStarted) listener(...args)
      }
    const listeners: Record<string, Listener> = {
      'did-start-navigation': (
        _event: object,
        _url: string,
        isSameDocument: boolean,
        isMainFrame: boolean,
      ) => {
        if (!isMainFrame) return
        if (others > 0) others--
        else if (hasStarted && !isSameDocument) settle(aborted)
        else hasStarted = !isSameDocument
      },
      'did-navigate-in-page': (_event: object, _url: string, isMainFrame: boolean) => {
        if (isMainFrame && !hasStarted && others === 0) settle()
      },
      'did-finish-load': ours(() => settle()),
      'did-fail-load': ours(
        (_event: object, code: number, name: string, failed: string, isMainFrame: boolean) => {
          if (isMainFrame) settle({ code, name }, failed)
        },
      ),
      'did-fail-provisional-load': ours((_event: object, code: number, name: string) => {
        if (code === aborted.code) settle({ code, name })
      }),
      'did-stop-loading': ours(() => settle(netErrorOf('ERR_FAILED'))),
      destroyed: () => settle(netErrorOf('ERR_FAILED')),
    }
    settle = (error, at = url) => {
      for (const [name, listener] of Object.entries(listeners)) emitter.off(name, listener)
      if (error) reject(failureOf(error, at))
      else resolve()
    }
    for (const [name, listener] of Object.entries(listeners)) emitter.on(name, listener)
  })
  // A caller that doesn't care about the outcome causes no unhandled rejection.
  promise.catch(() => undefined)
  return Object.assign(promise, { fail: (error: NetError) => settle(error) })
}
