import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { findFreePort } from '#main/model-runtime/process'
import { removeFolder } from '#shared/lib/testing'
import { type PracticeModel, practiceModel } from '../practice-model.ts'

export const program = fileURLToPath(
  new URL('../../resources/llama/win-cpu-x64/llama-server.exe', import.meta.url),
)

/** Model servers that end with the test, and a folder for their files. */
export const modelServers = () => {
  const state = { folder: '', servers: [] as ChildProcess[] }
  beforeEach(() => {
    state.folder = mkdtempSync(join(tmpdir(), 'norvanta-llama-'))
    state.servers = []
  })
  afterEach(async () => {
    for (const server of state.servers) {
      if (server.exitCode === null && server.signalCode === null) {
        server.kill('SIGKILL')
        await once(server, 'exit')
      }
    }
    removeFolder(state.folder)
  })

  /** A path in a folder that the test has for itself. */
  const inFolder = (name = ''): string => join(state.folder, name)

  const start = async (model: string, ...options: string[]) => {
    const port = await findFreePort()
    const args = ['-m', model, '--host', '127.0.0.1', '--port', String(port), '--jinja', ...options]
    const server = spawn(program, args, { env: { ...process.env, LLAMA_API_KEY: 'key' } })
    state.servers.push(server)
    let log = ''
    server.stderr.on('data', (chunk) => {
      log += chunk
    })
    const ask = (path: string, body?: object, key = 'key') =>
      fetch(`http://127.0.0.1:${port}${path}`, {
        method: body ? 'POST' : 'GET',
        headers: { authorization: `Bearer ${key}`, 'content-type': 'application/json' },
        ...(body && { body: JSON.stringify(body) }),
      })
    const ready = () =>
      vi.waitFor(async () => expect((await ask('/health')).status).toBe(200), {
        timeout: 60_000,
        interval: 50,
      })
    return { server, port, ask, ready, log: () => log }
  }

  /** Families of models are known by the names of their files. */
  const practice = (model: Omit<PracticeModel, 'name'>, name = 'model'): string => {
    const path = inFolder(`${name}.gguf`)
    writeFileSync(path, practiceModel({ name: 'Practice', ...model }))
    return path
  }
  return { start, practice, inFolder }
}
