/**
 * Runs in the preload script's own world, before it: gives it `require('electron')` and a small `process`.
 * The main process puts this script, its values and the preload script together into one text.
 */
import { decode, encode } from '../wire/clone.ts'
import type { FromPage, PreloadValues, ToPage } from '../wire/messages.ts'
import { Crossing } from './crossing.ts'
import { followDroppedFiles } from './dropped-files.ts'
import { Emitter } from './emitter.ts'
import { handshake } from './handshake.ts'

type Preload = (
  require: (name: string) => unknown,
  process: object,
  module: { exports: object },
  exports: object,
) => void

declare global {
  /** Added by the browser to this world alone; carries a text to the main process. */
  var norvantaHost: (text: string) => void
  var norvantaDeliver: (text: string) => void
  /** Files that the main process is asked about. */
  var norvantaFiles: readonly File[]
}

const toHost = globalThis.norvantaHost

const createHostLink = () => {
  const emitter = new Emitter()
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  let nextId = 1
  const say = (message: FromPage) => toHost(JSON.stringify(message))

  const ask = (messageWith: (id: number) => FromPage) =>
    new Promise<unknown>((resolve, reject) => {
      const id = nextId++
      waiting.set(id, { resolve, reject })
      say(messageWith(id))
    })

  const ipcRenderer = Object.assign(emitter, {
    send: (channel: string, ...args: unknown[]) => say({ type: 'send', channel, args: encode(args) }),
    invoke: async (channel: string, ...args: unknown[]) => {
      const text = encode(args)
      return ask((id) => ({ type: 'invoke', id, channel, args: text }))
    },
  })
  const findPaths = async (files: readonly File[]) => {
    globalThis.norvantaFiles = files
    return (await ask((id) => ({ type: 'find-files', id, count: files.length }))) as string[]
  }

  const receive = (message: ToPage) => {
    if (message.type === 'message') {
      const event = {
        sender: ipcRenderer,
        ports: [],
        preventDefault: () => undefined,
        defaultPrevented: false,
      }
      emitter.emit(message.channel, event, ...(decode(message.args) as unknown[]))
      return
    }
    const waiter = waiting.get(message.id)
    waiting.delete(message.id)
    if (message.type === 'answer') waiter?.resolve(decode(message.value))
    else waiter?.reject(new Error(message.error))
  }
  // The host is heard also while the browser holds the page back, as it does for as long as the page opens a
  // window. No listener of the page is called then, so what comes waits its turn among the page's own tasks.
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = ({ data }) => receive(JSON.parse(data))
  globalThis.norvantaDeliver = (text) => port2.postMessage(text)
  return { ipcRenderer, findPaths }
}

const createContextBridge = () => {
  const wire = document.createComment('')
  let crossing: Crossing | undefined
  const meet = () => {
    const found = new Crossing(wire, 'preload')
    window.dispatchEvent(new MouseEvent(handshake, { relatedTarget: wire }))
    return found
  }
  crossing = meet()
  return {
    exposeInMainWorld: (key: string, api: unknown) => crossing.expose(key, api),
  }
}

export const start = (values: PreloadValues, preload: Preload): void => {
  if (window !== window.top && !values.inSubFrames) return
  const { ipcRenderer, findPaths } = createHostLink()
  const electron = {
    contextBridge: createContextBridge(),
    ipcRenderer,
    webUtils: { getPathForFile: followDroppedFiles(findPaths) },
  }
  const process = {
    type: 'renderer',
    sandboxed: true,
    contextIsolated: true,
    platform: values.platform,
    arch: values.arch,
    versions: values.versions,
    env: {},
    argv: values.argv,
  }
  const require = (name: string): unknown => {
    if (name === 'electron' || name === 'electron/renderer') return electron
    throw new Error(`module not found: ${name}`)
  }
  const module = { exports: {} }
  toHost(JSON.stringify({ type: 'ready' } satisfies FromPage))
  preload(require, process, module, module.exports)
}
