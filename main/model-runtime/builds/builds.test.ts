import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import type { DeviceCapabilities, LlamaFlavorId } from '#shared/models'
import {
  assessLoadNotices,
  FlavorFailures,
  findExe,
  getGpuDriverKey,
  getRequiredMacOSVersion,
  isGpuDriverCrash,
  isLoadCrashMessage,
  LlamaBuilds,
  LoadHistory,
  sharedMemoryVulkanCandidate,
} from './index.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-builds-'))
})
afterEach(() => removeFolder(folder))

const put = (...path: string[]): string => {
  const file = join(folder, ...path)
  mkdirSync(join(file, '..'), { recursive: true })
  writeFileSync(file, '')
  return file
}

const intel = { vendorId: 0x8086, deviceId: 0x3e92, driverVersion: '31.0' }
const nvidia = { vendorId: 0x10de, deviceId: 0x2504, driverVersion: '551' }

const buildsWith = (gpuDevice: object[] | null, platform: NodeJS.Platform = 'win32') => {
  const getGPUInfo = () => (gpuDevice ? Promise.resolve({ gpuDevice }) : Promise.reject(new Error('no')))
  const places = { isPackaged: true, appPath: '/app', resourcesPath: folder, userData: join(folder, 'data') }
  return { app: { getGPUInfo }, builds: new LlamaBuilds({ getGPUInfo }, places, platform) }
}

const device = (platform: string, architecture: string, gpuAvailable = true) =>
  ({ platform, architecture, gpuAvailable }) as DeviceCapabilities

const nvidiaSet = new Set(['nvidia'] as const)

test.each([
  ['mac', 'arm64', undefined, ['mac-metal-arm64']],
  ['mac', 'x64', undefined, ['mac-x64']],
  ['windows', 'arm64', undefined, ['win-cpu-arm64']],
  ['windows', 'x64', undefined, ['win-vulkan-x64', 'win-cpu-x64']],
  ['windows', 'x64', nvidiaSet, ['win-cuda-x64', 'win-vulkan-x64', 'win-cpu-x64']],
  ['linux', 'x64', nvidiaSet, []],
])('the builds for %s on %s, with %s', (platform, architecture, vendors, ladder) => {
  const { builds } = buildsWith([])
  expect(builds.resolveFlavorLadder(device(platform, architecture), vendors)).toEqual(ladder)
  expect(builds.selectLlamaFlavor(device(platform, architecture), vendors)).toBe(ladder.at(-1) ?? null)
})

test('only what is installed can be started, and Intel’s graphics get what they need', async () => {
  const vulkan = put('llama', 'win-vulkan-x64', 'build', 'bin', 'llama-server.exe')
  const cpu = put('llama', 'win-cpu-x64', 'llama-server.exe')
  const windows = device('windows', 'x64')
  const candidatesWith = async (gpus: object[] | null) => {
    const { builds } = buildsWith(gpus)
    return builds.resolveLaunchCandidates(windows, await builds.detectGpuVendors())
  }
  const plain = {
    flavorId: 'win-vulkan-x64',
    serverBinaryPath: vulkan,
    accelerator: 'vulkan',
    gpuLayers: 'auto',
  }
  const last = { flavorId: 'win-cpu-x64', serverBinaryPath: cpu, accelerator: 'cpu', gpuLayers: 0 }
  expect(await candidatesWith([intel, nvidia])).toEqual([plain, last])
  expect(await candidatesWith(null)).toEqual([plain, last])
  const [onIntel, ...rest] = await candidatesWith([intel])
  expect(onIntel).toMatchObject({ ...plain, env: expect.anything(), args: expect.anything() })
  expect(rest).toEqual([last])
  // A part of a processor that only calls itself graphics.
  expect(await candidatesWith([{ vendorId: 0x8086, deviceId: 0x7d1d }])).toEqual([plain, last])

  const cuda = put('data', 'storage', 'llama', 'win-cuda-x64', 'llama-server.exe')
  expect((await candidatesWith([nvidia]))[0]).toMatchObject({ serverBinaryPath: cuda, accelerator: 'cuda' })

  const shared = { id: 'Vulkan1', description: 'Intel(R) Iris(R) Xe' }
  const candidate = sharedMemoryVulkanCandidate({ ...(onIntel ?? last), env: { A: '1' } } as never, shared)
  expect(candidate).toMatchObject({ deviceId: 'Vulkan1', env: { GGML_VK_MAX_NODES_PER_SUBMIT: '32' } })
  expect(candidate.args?.slice(0, 2)).toEqual(['--device', 'Vulkan1'])
})

test('a program is found up to four folders below, however its name is written', () => {
  const found = put('a', 'b', 'c', 'd', 'LLAMA-Server.EXE')
  expect(findExe(folder, 'llama-server', 4, 'win32')).toBe(found)
  expect(findExe(folder, 'llama-server', 4, 'darwin')).toBeNull()
  expect(findExe(folder, 'llama-server', 3, 'win32')).toBeNull()
  expect(findExe(join(folder, 'missing'), 'llama-server', 4, 'win32')).toBeNull()
})

test('two crashes while loading block a build until the driver changes', async () => {
  const vulkan: LlamaFlavorId = 'win-vulkan-x64'
  const key = await getGpuDriverKey(buildsWith([nvidia, intel]).app)
  expect(key).toBe('32902:16018:31.0|4318:9476:551')
  expect(await getGpuDriverKey(buildsWith([intel, nvidia]).app)).toBe(key)
  const file = put('flavor-failures.json')
  writeFileSync(file, '{"broken')
  await new FlavorFailures(folder).recordFlavorLoadCrash(vulkan, key)
  expect(await new FlavorFailures(folder).isFlavorBlocked(vulkan, key)).toBe(false)
  await new FlavorFailures(folder).recordFlavorLoadCrash(vulkan, key)
  expect(await new FlavorFailures(folder).isFlavorBlocked(vulkan, key)).toBe(true)
  expect(await new FlavorFailures(folder).isFlavorBlocked(vulkan, `${key}1`)).toBe(false)
  expect(readFileSync(file, 'utf8')).toBe(`{\n  "${vulkan}@${key}": 2\n}`)
})

test.each([
  [isGpuDriverCrash, 'vk::DeviceLostError: vkQueueSubmit: ErrorDeviceLost', true],
  [isGpuDriverCrash, 'the device-lost event', true],
  [isGpuDriverCrash, 'DXGI_ERROR_DEVICE_HUNG', true],
  [isGpuDriverCrash, 'device was lost', false],
  [isLoadCrashMessage, 'llama-server exited before becoming ready — 3221225781 (0xC0000135 …)', true],
  [isLoadCrashMessage, 'llama-server exited before becoming ready — 1, last stage: ready.', false],
  [isLoadCrashMessage, 'decode probe HTTP 3221225781', false],
])('%s reads "%s" as %s', (reads, text, is) => {
  expect(reads(text)).toBe(is)
})

test('the log of a build that is too new names the version that it needs', () => {
  const line = 'dyld: libllama.dylib was built for macOS 14.0 which is newer than running OS (13.6)'
  expect(getRequiredMacOSVersion(line)).toBe('14.0')
  expect(getRequiredMacOSVersion('all is well')).toBeNull()
})

test('it is remembered how long a model took to load, and the person is told before the next time', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const history = new LoadHistory(folder)
  const path = '/models/gemma/gemma.gguf'
  const about = { modelSizeBytes: 7 * 1024 ** 3, modelName: 'Gemma', driverIssue: false }
  const large = { kind: 'largeModel', modelName: 'Gemma', modelSizeGb: 7 }
  const record = await history.getLoadRecord('win-cpu-x64', path)
  expect(assessLoadNotices({ ...about, record })).toEqual([{ kind: 'firstRunSetup' }, large])
  await history.recordLoad('win-cpu-x64', path, 10)
  await history.recordLoad('win-cpu-x64', path, 50_000.4)
  const known = await new LoadHistory(folder).getLoadRecord('win-cpu-x64', '/moved/gemma.gguf')
  expect(known).toMatchObject({ loads: 2, lastLoadMs: 50_000 })
  const small = { ...about, modelSizeBytes: 1024 ** 3, driverIssue: true }
  expect(assessLoadNotices({ ...small, record: known })).toEqual([
    { ...large, modelSizeGb: 1 },
    { kind: 'driverIssue' },
  ])
})
