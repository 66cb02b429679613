import { execFileSync } from 'node:child_process'
import { freemem, totalmem } from 'node:os'

const MIB = 1024 ** 2
const VM_STAT_TIMEOUT_MS = 2000

export const toMib = (bytes: number): number => Math.round(bytes / MIB)

export interface MemoryReading {
  readonly totalMb: number
  /** What programs can still get. */
  readonly availableMb: number
}

const readVmStat = (): string =>
  execFileSync('/usr/bin/vm_stat', { timeout: VM_STAT_TIMEOUT_MS, encoding: 'utf8' })

/** What macOS can take back for programs: it lets little memory lie idle, and calls only that free. */
export const macReclaimableMb = (vmStatText?: string): number | null => {
  try {
    const text = vmStatText ?? readVmStat()
    const pageSize = Number(/page size of (\d+) bytes/.exec(text)?.[1])
    const pages = (name: string) => Number(new RegExp(`^${name}:\\s*(\\d+)`, 'm').exec(text)?.[1])
    const unused = Math.max(pages('Pages inactive') + pages('Pages speculative'), pages('File-backed pages'))
    const sum = pages('Pages free') + pages('Pages purgeable') + unused
    return Number.isFinite(sum) && pageSize > 0 ? toMib(sum * pageSize) : null
  } catch {
    return null
  }
}

/** What the computer has now. */
export const readMemory = (platform = process.platform): MemoryReading => {
  const availableMb = toMib(process.availableMemory() || freemem())
  return {
    totalMb: toMib(totalmem()),
    availableMb: platform === 'darwin' ? Math.max(availableMb, macReclaimableMb() ?? 0) : availableMb,
  }
}
