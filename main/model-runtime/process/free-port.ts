import { randomInt } from 'node:crypto'
import { createServer } from 'node:net'

/**
 * Systems give the ports above these to whoever takes any. One of them could be gone before a server uses it. Below
 * them lies 10080, to which browsers refuse to connect.
 */
const own = { first: 10_081, end: 32_000 } as const
const TRIES = 50

const isFree = (port: number): Promise<boolean> =>
  new Promise((resolve) => {
    const server = createServer()
    server.on('error', () => resolve(false))
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)))
  })

/** A port of this computer that nobody uses now, and that nobody gets by chance before it is used. */
export const findFreePort = async (): Promise<number> => {
  for (let tries = 0; tries < TRIES; tries++) {
    const port = randomInt(own.first, own.end)
    if (await isFree(port)) return port
  }
  throw new Error('No port is free')
}
