import { readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createLogger, runTool, type ToolRunner } from '#main/node'

const logger = createLogger('[ProcessMemory]')

/** What a process holds, as its system counts it. */
export type ProcessMemoryMeasurement =
  | { readonly source: 'macOS'; readonly ownedMiB: number; readonly mappedFilesResidentMiB: number }
  | {
      readonly source: 'Windows'
      readonly workingSetMiB: number
      readonly privateWorkingSetMiB?: number
      readonly gpu?: { readonly dedicatedMiB: number; readonly sharedMiB: number }
    }

const MIB = 1024 ** 2
const FOOTPRINT_TIMEOUT_MS = 5000
/** The first question for these counters takes Windows long. */
const COUNTERS_TIMEOUT_MS = 30_000

const isNumber = (value: unknown): value is number => typeof value === 'number'

interface Footprint {
  readonly 'bytes per unit'?: number
  readonly processes?: readonly {
    readonly pid: number
    readonly auxiliary?: { readonly phys_footprint?: unknown }
    readonly categories?: Readonly<Record<string, { readonly dirty?: number; readonly clean?: number }>>
  }[]
}

/** Reads what macOS' `footprint` wrote. */
export const parseFootprintJson = (json: string, pid: number): ProcessMemoryMeasurement | null => {
  const { 'bytes per unit': unit = 1, processes = [] } = JSON.parse(json) as Footprint
  const found = processes.find((entry) => entry.pid === pid)
  const footprint = found?.auxiliary?.phys_footprint
  if (!isNumber(footprint)) return null
  const { dirty = 0, clean = 0 } = found?.categories?.['mapped file'] ?? {}
  return {
    source: 'macOS',
    ownedMiB: (footprint * unit) / MIB,
    mappedFilesResidentMiB: ((dirty + clean) * unit) / MIB,
  }
}

const measureOnMac = async (pid: number, run: ToolRunner): Promise<ProcessMemoryMeasurement | null> => {
  const file = join(tmpdir(), `norvanta-footprint-${pid}-${Date.now()}.json`)
  try {
    await run('/usr/bin/footprint', ['-p', String(pid), '-j', file], FOOTPRINT_TIMEOUT_MS)
    return parseFootprintJson(await readFile(file, 'utf8'), pid)
  } finally {
    await rm(file, { force: true }).catch(() => undefined)
  }
}

/** Asks Windows for the counters of one process, and for what it holds of graphics cards. */
export const windowsMemoryScript = (pid: number): string =>
  [
    `$process = Get-CimInstance Win32_PerfFormattedData_PerfProc_Process -Filter "IDProcess = ${pid}" | Select-Object -First 1 WorkingSet, WorkingSetPrivate`,
    '$gpu = $null',
    // The underscore stands for any letter in this language, unless it is in brackets.
    `try { $gpu = @(Get-CimInstance Win32_PerfFormattedData_GPUPerformanceCounters_GPUProcessMemory -Filter "Name LIKE 'pid[_]${pid}[_]%'" -ErrorAction Stop | Select-Object Name, DedicatedUsage, SharedUsage) } catch { $gpu = $null }`,
    '@{ process = $process; gpu = $gpu } | ConvertTo-Json -Compress -Depth 3',
  ].join('; ')

interface WindowsCounters {
  readonly process?: { readonly WorkingSet?: unknown; readonly WorkingSetPrivate?: unknown } | null
  readonly gpu?:
    | readonly { readonly Name: string; readonly DedicatedUsage?: number; readonly SharedUsage?: number }[]
    | null
}

export const parseWindowsMemoryJson = (json: string, pid: number): ProcessMemoryMeasurement | null => {
  const { process, gpu } = JSON.parse(json) as WindowsCounters
  const { WorkingSet: workingSet, WorkingSetPrivate: own } = process ?? {}
  if (!isNumber(workingSet) || !isNumber(own)) return null
  const counters = Array.isArray(gpu) ? gpu.filter(({ Name }) => Name.startsWith(`pid_${pid}_`)) : null
  const sum = (read: (counter: NonNullable<WindowsCounters['gpu']>[number]) => number | undefined) =>
    (counters ?? []).reduce((total, counter) => total + (read(counter) ?? 0), 0) / MIB
  return {
    source: 'Windows',
    workingSetMiB: workingSet / MIB,
    privateWorkingSetMiB: own / MIB,
    ...(counters && {
      gpu: {
        dedicatedMiB: sum(({ DedicatedUsage }) => DedicatedUsage),
        sharedMiB: sum(({ SharedUsage }) => SharedUsage),
      },
    }),
  }
}

/** Reads the list of `tasklist`; how it writes numbers depends on the language. */
export const parseTasklistCsv = (text: string, pid: number): ProcessMemoryMeasurement | null => {
  for (const line of text.split(/\r?\n/)) {
    const fields = [...line.matchAll(/"([^"]*)"/g)].map(([, field = '']) => field)
    if (fields.length < 5 || fields[1] !== String(pid)) continue
    const kib = Number(fields[4]?.replace(/\D/g, ''))
    return kib > 0 ? { source: 'Windows', workingSetMiB: kib / 1024 } : null
  }
  return null
}

const measureOnWindows = async (pid: number, run: ToolRunner): Promise<ProcessMemoryMeasurement | null> => {
  try {
    const args = ['-NoProfile', '-NonInteractive', '-Command', windowsMemoryScript(pid)]
    const found = parseWindowsMemoryJson(await run('powershell.exe', args, COUNTERS_TIMEOUT_MS), pid)
    if (found) return found
  } catch {
    logger.warn(`PowerShell could not measure process ${pid}; trying tasklist`)
  }
  const args = ['/FI', `PID eq ${pid}`, '/FO', 'CSV', '/NH']
  return parseTasklistCsv(await run('tasklist.exe', args, FOOTPRINT_TIMEOUT_MS), pid)
}

/** What the process holds now; null where nobody can tell. */
export const measureProcessMemory = async (
  pid: number | undefined,
  platform: NodeJS.Platform,
  run = runTool,
): Promise<ProcessMemoryMeasurement | null> => {
  if (!pid) return null
  try {
    if (platform === 'darwin') return await measureOnMac(pid, run)
    return platform === 'win32' ? await measureOnWindows(pid, run) : null
  } catch {
    return null
  }
}
