/** Runs in the page's own world before the page's scripts, and waits for the preload script's side. */
import { Crossing } from './crossing.ts'
import { handshake } from './handshake.ts'

const freezeDeep = (value: unknown): void => {
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value) || Object.isFrozen(value))
    return
  Object.freeze(value)
  for (const item of Object.values(value)) freezeDeep(item)
}

const meet = (event: Event) => {
  removeEventListener(handshake, meet, true)
  event.stopImmediatePropagation()
  const wire = (event as MouseEvent).relatedTarget
  if (!(wire instanceof Node)) return
  new Crossing(wire, 'page', (key, api) => {
    if (Object.hasOwn(globalThis, key))
      throw new Error('Cannot bind an API on top of an existing property on the window object')
    freezeDeep(api)
    Object.defineProperty(globalThis, key, {
      value: api,
      enumerable: true,
      writable: false,
      configurable: false,
    })
  })
}
addEventListener(handshake, meet, true)
