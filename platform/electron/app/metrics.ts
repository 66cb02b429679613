import { readdirSync, readFileSync } from 'node:fs'

const ticksPerSecond = 100
const types: Readonly<Record<string, string>> = {
  'gpu-process': 'GPU',
  renderer: 'Tab',
  utility: 'Utility',
  zygote: 'Zygote',
}

interface ProcessFacts {
  readonly pid: number
  readonly parent: number
  readonly cpuSeconds: number
  readonly startedAfterBoot: number
}

const factsOf = (pid: number): ProcessFacts | undefined => {
  try {
    const stat = readFileSync(`/proc/${pid}/stat`, 'latin1')
    const fields = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
    return {
      pid,
      parent: Number(fields[1]),
      cpuSeconds: (Number(fields[11]) + Number(fields[12])) / ticksPerSecond,
      startedAfterBoot: Number(fields[19]) / ticksPerSecond,
    }
  } catch {
    return undefined
  }
}

const memoryOf = (pid: number) => {
  const status = readFileSync(`/proc/${pid}/status`, 'latin1')
  const kilobytes = (name: string) => Number(new RegExp(`^${name}:\\s+(\\d+)`, 'm').exec(status)?.[1] ?? 0)
  return { workingSetSize: kilobytes('VmRSS'), peakWorkingSetSize: kilobytes('VmHWM') }
}

const typeOf = (pid: number): string => {
  if (pid === process.pid) return 'Browser'
  const type = /--type=([\w-]+)/.exec(readFileSync(`/proc/${pid}/cmdline`, 'latin1'))?.[1]
  return type ? (types[type] ?? 'Unknown') : 'Utility'
}

/** Reads what every process of the application uses; processor time is measured since the last reading. */
export class Metrics {
  #last = new Map<number, { readonly at: number; readonly cpuSeconds: number }>()

  read(serviceNames: ReadonlyMap<number, string>) {
    const uptime = Number.parseFloat(readFileSync('/proc/uptime', 'latin1'))
    const facts = readdirSync('/proc')
      .filter((name) => /^\d+$/.test(name))
      .flatMap((name) => factsOf(Number(name)) ?? [])
    const family = new Set([process.pid])
    for (let size = 0; size !== family.size; ) {
      size = family.size
      for (const { pid, parent } of facts) if (family.has(parent)) family.add(pid)
    }
    const now = new Map<number, { at: number; cpuSeconds: number }>()
    const metrics = facts.flatMap(({ pid, cpuSeconds, startedAfterBoot }) => {
      if (!family.has(pid)) return []
      try {
        const before = this.#last.get(pid) ?? { at: startedAfterBoot, cpuSeconds: 0 }
        now.set(pid, { at: uptime, cpuSeconds })
        const percentCPUUsage = ((cpuSeconds - before.cpuSeconds) / Math.max(0.01, uptime - before.at)) * 100
        return {
          pid,
          type: typeOf(pid),
          ...(serviceNames.has(pid) ? { name: serviceNames.get(pid) } : {}),
          creationTime: Date.now() - (uptime - startedAfterBoot) * 1000,
          cpu: { percentCPUUsage, cumulativeCPUUsage: cpuSeconds, idleWakeupsPerSecond: 0 },
          memory: memoryOf(pid),
        }
      } catch {
        return []
      }
    })
    this.#last = now
    return metrics
  }
}
