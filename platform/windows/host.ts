/** Loaded before one of our programs for Windows: gives it what Electron gives a worker, and what Wine lacks. */
import { connect } from 'node:net'
import { createInterface } from 'node:readline'
import { isMainThread } from 'node:worker_threads'
import { offerAutomation } from './controls.ts'

// The threads of that program load this, too.
if (isMainThread) {
  const socket = connect(Number(process.env.NORVANTA_PORT), '127.0.0.1')
  const end = () => process.exit(0)
  socket.on('close', end).on('error', end)
  const lines = createInterface(socket)
  const parentPort = {
    postMessage: (message: unknown) => void socket.write(`${JSON.stringify(message)}\n`),
    on: (_: 'message', listener: (event: { readonly data: unknown }) => void) =>
      void lines.on('line', (line) => listener({ data: JSON.parse(line) })),
  }
  Object.assign(process, { parentPort })
  offerAutomation()
}
