import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LeftoverServer, startedWith } from '#main/model-runtime/process'
import { SharedWhisperServer, WhisperBuilds, WhisperServerManager } from '#main/speech/whisper'
import { WhisperServerProvider } from '#main/whisperWorker/server'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities } from '#shared/models'
import { practiceModel } from './practice-model.ts'

/** The application's own code starts what plays the server, as it starts the real one. */

const resourcesPath = fileURLToPath(new URL('../resources', import.meta.url))
const device = { platform: 'windows', architecture: 'x64', cpuCores: 8, ramMb: 16_384 }

let folder: string
let leftover: LeftoverServer
let manager: WhisperServerManager

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-whisper-'))
  writeFileSync(join(folder, 'base.bin'), practiceModel())
  leftover = new LeftoverServer(join(folder, 'running.json'), startedWith('linux'))
  manager = new WhisperServerManager({ leftover, platform: 'win32', env: process.env })
})
afterEach(async () => {
  await manager.quit()
  removeFolder(folder)
})

const start = (gpuAvailable = false) =>
  new SharedWhisperServer({
    builds: new WhisperBuilds({ isPackaged: true, appPath: '', resourcesPath, userData: folder }, 'win32'),
    assets: {
      isModelDownloaded: () => true,
      ensureModel: async () => join(folder, 'base.bin'),
      prefetchModel: () => undefined,
    },
    server: manager,
    detectDevice: async () => ({ ...device, gpuAvailable }) as DeviceCapabilities,
    detectGpuVendors: async () => new Set(),
    detectVramMb: async () => null,
  }).ensureSharedWhisperServer()

/** What a voice says, as a microphone gives it. */
const speech = (text: string): Float32Array => {
  const file = join(folder, 'speech.wav')
  execFileSync('flite', ['-voice', 'rms', '-t', text, '-o', file])
  const wav = readFileSync(file).subarray(44)
  return Float32Array.from({ length: wav.length / 2 }, (_, index) => wav.readInt16LE(2 * index) / 0x8000)
}

const serversOf = (run: string): string[] => {
  try {
    return execFileSync('pgrep', ['-f', `whisper-server.*${run}`])
      .toString()
      .trim()
      .split('\n')
  } catch {
    return []
  }
}

test('a real server gets its own model, but no practice file that tells speech from silence', () => {
  const real = join(folder, 'real')
  writeFileSync(real, '#!/bin/sh\necho "$@"\n', { mode: 0o755 })
  writeFileSync(join(folder, 'model.bin'), 'ggml')
  const ask = (model: string, speechFinder: string) =>
    execFileSync(
      join(resourcesPath, 'practice-or-real'),
      ['whisper-server', real, '-m', model, '--vad', '-vm', speechFinder, '-vt', '0.5', '-sns'],
      { cwd: folder },
    )
      .toString()
      .trim()
  expect(ask('model.bin', 'base.bin')).toBe('-m model.bin -sns')
  expect(ask('model.bin', 'model.bin')).toBe('-m model.bin --vad -vm model.bin -vt 0.5 -sns')
})

test('the next build takes over where the graphics card can’t listen, and writes down what is said', async () => {
  const { endpoint, backendInfo } = await start(true)
  expect(backendInfo).toMatchObject({ flavorId: 'win-cpu-x64', cpuFallback: true })
  const server = new WhisperServerProvider(endpoint)
  const sentence = speech('please send the letter to my mother tomorrow morning')
  const { text } = await server.transcribe(sentence)
  expect(text).toMatch(/^ Please send .*letter to my mother tomorrow morning\.$/)
  expect((await server.transcribe(new Float32Array(16_000))).text).toBe('')

  const { segments, language } = await server.transcribeWithSegments(sentence)
  expect([language, segments.at(-1)?.end]).toEqual(['english', sentence.length / 16_000])
  await manager.quit()
  expect(serversOf(folder)).toEqual([])
})

test('a server that is lost comes again, and what a killed run of Norvanta left behind is ended', async () => {
  const first = await start()
  const [pid] = serversOf(folder)
  process.kill(Number(pid), 'SIGKILL')
  // It is told once the last words of the server have come.
  const loss = await vi.waitUntil(() => manager.takeLastCrashInfo(), { timeout: 30_000 })
  expect(loss).toMatchObject({ exitSignal: 'SIGKILL', likelyOOM: true })
  const next = await start()
  expect(next.endpoint).not.toEqual(first.endpoint)

  await leftover.end()
  await expect.poll(() => manager.isRunning).toBe(false)
  expect(serversOf(folder)).toEqual([])
})

test('a server that hangs is replaced when somebody speaks, and doesn’t outlive the application', async () => {
  const { endpoint } = await start()
  const [hanging] = serversOf(folder)
  process.kill(Number(hanging), 'SIGSTOP')
  const next = await start()
  expect(next.endpoint).not.toEqual(endpoint)
  const [pid = '', ...others] = serversOf(folder)
  expect([pid === hanging, others]).toEqual([false, []])

  process.kill(Number(pid), 'SIGSTOP')
  void manager.stop()
  await manager.quit()
  expect(serversOf(folder)).toEqual([])
})
