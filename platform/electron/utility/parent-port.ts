import { EventEmitter } from 'node:events'

/** A utility process's way to the process that started it. Messages wait until somebody listens. */
export class ParentPort extends EventEmitter {
  readonly #early: unknown[] = []

  constructor() {
    super()
    process.on('message', (data) => {
      if (!this.emit('message', { data, ports: [] })) this.#early.push(data)
    })
    this.on('newListener', (name) => {
      if (name !== 'message') return
      setImmediate(() => {
        for (const data of this.#early.splice(0)) this.emit('message', { data, ports: [] })
      })
    })
  }

  postMessage(message: unknown): void {
    process.send?.(structuredClone(message))
  }
}
