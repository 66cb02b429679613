import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { join } from 'node:path'
import type { ResolvedMcpConnection } from '#shared/extensions'

const root = join(import.meta.dirname, '../../..')
const everything = join(root, 'node_modules/@modelcontextprotocol/server-everything/dist/index.js')
const hostile = join(import.meta.dirname, 'hostile-server.mjs')

/** The protocol's reference server, as a program. */
export const referenceProgram = { command: process.execPath, args: [everything, 'stdio'] }

/** A program that does harm; see there in which ways. */
export const hostileProgram = (...mode: string[]) => ({ command: process.execPath, args: [hostile, ...mode] })

export const freePort = async (): Promise<number> => {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as { port: number }
  server.close()
  await once(server, 'close')
  return port
}

/** The reference server at an address of this computer. */
export const startReferenceServer = async (
  transport: 'http' | 'sse',
): Promise<{ readonly url: string; readonly stop: () => void }> => {
  const port = await freePort()
  const name = transport === 'http' ? 'streamableHttp' : 'sse'
  const server: ChildProcess = spawn(process.execPath, [everything, name], {
    env: { PATH: process.env.PATH, PORT: String(port) },
    stdio: ['ignore', 'ignore', 'pipe'],
  })
  await new Promise<void>((resolve) => {
    server.stderr?.on('data', (line) => {
      if (/port \d/.test(String(line))) resolve()
    })
  })
  return {
    url: `http://127.0.0.1:${port}/${transport === 'http' ? 'mcp' : 'sse'}`,
    stop: () => void server.kill('SIGKILL'),
  }
}

/** How to reach a server, for tests that need no library of them. */
export const connectionTo = (server: Partial<ResolvedMcpConnection>): ResolvedMcpConnection => ({
  serverId: 'server',
  serverKey: 'server',
  serverName: 'server',
  transport: 'stdio',
  requireApproval: true,
  secrets: [],
  ...server,
})

export const isRunning = (pid: number): boolean => {
  try {
    process.kill(pid, 0)
    return true
  } catch {
    return false
  }
}
