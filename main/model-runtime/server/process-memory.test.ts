import { writeFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { measureProcessMemory } from './process-memory.ts'

const MIB = 1024 ** 2

test('on Windows it is the working set, with what the process holds of graphics cards', async () => {
  const counters = (gpu: object | null) =>
    JSON.stringify({ process: { WorkingSet: 700 * MIB, WorkingSetPrivate: 600 * MIB }, gpu })
  const gpu = [
    { Name: 'pid_7_luid_0x1', DedicatedUsage: 1000 * MIB, SharedUsage: 50 * MIB },
    { Name: 'pid_7_luid_0x2', SharedUsage: 50 * MIB },
    { Name: 'pid_77_luid_0x1', DedicatedUsage: 9000 * MIB },
  ]
  const own = { source: 'Windows', workingSetMiB: 700, privateWorkingSetMiB: 600 }
  expect(await measureProcessMemory(7, 'win32', async () => counters(gpu))).toEqual({
    ...own,
    gpu: { dedicatedMiB: 1000, sharedMiB: 100 },
  })
  expect(await measureProcessMemory(7, 'win32', async () => counters(null))).toEqual(own)
})

test('without PowerShell the list of processes tells less', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const run = async (program: string) => {
    if (program !== 'tasklist.exe') throw new Error('forbidden')
    return '"llama-server.exe","7","Console","1","1.234.567 K"\r\n'
  }
  expect(await measureProcessMemory(7, 'win32', run)).toEqual({
    source: 'Windows',
    workingSetMiB: 1234567 / 1024,
  })
  expect(await measureProcessMemory(8, 'win32', run)).toBeNull()
})

test('on macOS it is the footprint, with the files that are mapped', async () => {
  const run = async (_program: string, args: readonly string[]) => {
    const entry = {
      pid: 7,
      auxiliary: { phys_footprint: 2 },
      categories: { 'mapped file': { dirty: 1, clean: 2 } },
    }
    writeFileSync(args.at(-1) ?? '', JSON.stringify({ 'bytes per unit': MIB, processes: [entry] }))
    return ''
  }
  expect(await measureProcessMemory(7, 'darwin', run)).toEqual({
    source: 'macOS',
    ownedMiB: 2,
    mappedFilesResidentMiB: 3,
  })
  expect(await measureProcessMemory(8, 'darwin', run)).toBeNull()
  expect(await measureProcessMemory(undefined, 'darwin', run)).toBeNull()
})
