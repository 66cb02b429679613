import { expect, test } from 'vitest'
import { type ComputerFacts, describeComputer } from './capabilities.ts'
import { workflowCapabilityOf } from './workflow-capability.ts'

const describe = (platform: string, arch: string, cpuName: string, more: Partial<ComputerFacts> = {}) =>
  describeComputer({
    platform,
    arch,
    cpuName,
    cpuCores: 8,
    memoryBytes: 16 * 1024 ** 3,
    env: {},
    run: async () => 'Metal Support: Metal 3',
    ...more,
  })

const directMl = { gpuType: 'DirectML', primaryProvider: 'DirectMLExecutionProvider' }
const ryzen = 'AMD Ryzen AI 9 HX 370 NPU (Strix Point)'

test.each([
  ['win32', 'x64', 'Intel(R) Core(TM) i5-8250U', { cpuVendor: 'intel', ...directMl, npuAvailable: false }],
  ['win32', 'x64', 'Core i7', { cpuVendor: 'intel', npuName: '' }],
  ['win32', 'x64', 'AMD with a core', { cpuVendor: 'amd' }],
  ['win32', 'x64', 'Intel(R) Core(TM) Ultra 7 155H', { ...directMl, npuName: 'DirectML NPU', npuTops: 10 }],
  ['win32', 'x64', 'AMD Ryzen AI 9 HX 370', { cpuVendor: 'amd', ...directMl, npuName: ryzen, npuTops: 50 }],
  [
    'win32',
    'arm64',
    'Snapdragon(R) X Elite - X1E80100',
    { cpuVendor: 'qualcomm', npuName: 'Snapdragon X Elite NPU', primaryProvider: 'QNNExecutionProvider' },
  ],
  [
    'darwin',
    'arm64',
    'Apple M2',
    { cpuVendor: 'apple', gpuType: 'Metal', npuTops: 15.8, primaryProvider: 'CoreMLExecutionProvider' },
  ],
  ['linux', 'x64', 'AMD EPYC', { gpuAvailable: false, primaryProvider: 'CPUExecutionProvider' }],
  ['freebsd', 'mips', '', { platform: 'unknown', architecture: 'unknown', cpuVendor: 'unknown' }],
])('%s on %s with "%s"', async (platform, arch, name, expected) => {
  const device = await describe(platform, arch, name)
  expect(device).toMatchObject({ cpuName: name, ramMb: 16384, ...expected })
  expect(device.availableProviders).toContain(device.primaryProvider)
})

test('a Mac without Metal says so; one that says nothing has it', async () => {
  const fail = () => Promise.reject(new Error('timeout'))
  expect(await describe('darwin', 'x64', 'Intel', { run: async () => 'none' })).toMatchObject({ gpuType: '' })
  expect(await describe('darwin', 'x64', 'Intel', { run: fail })).toMatchObject({ gpuType: 'Metal' })
})

test.each([
  [6144, false],
  [7168, true],
  [0, true],
])('with %i MiB of memory workflows run: %s', (ramMb, supported) => {
  expect(workflowCapabilityOf({ ramMb }).supported).toBe(supported)
})
