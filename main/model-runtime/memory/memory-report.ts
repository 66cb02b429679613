import type { App } from 'electron'
import { createLogger } from '#main/node'
import { formatMib } from './memory-tiers.ts'
import { readMemory } from './read-memory.ts'

const logger = createLogger('[MemoryReport]')

export type AppMetricsReader = Pick<App, 'getAppMetrics'>
type ProcessMetric = ReturnType<App['getAppMetrics']>[number]

/** Writes into the log what the application itself holds, the largest process first. */
export const logMemoryReport = (app: AppMetricsReader, reason: string, platform = process.platform): void => {
  const isWindows = platform === 'win32'
  const kibOf = ({ memory }: ProcessMetric) =>
    (isWindows ? memory.privateBytes : undefined) ?? memory.workingSetSize
  try {
    const processes = app
      .getAppMetrics()
      .map((metric) => ({
        name: metric.serviceName || metric.name || metric.type,
        pid: metric.pid,
        mib: kibOf(metric) / 1024,
      }))
      .sort((a, b) => b.mib - a.mib)
    const total = processes.reduce((sum, { mib }) => sum + mib, 0)
    const list = processes.map(({ name, pid, mib }) => `${name} [${pid}] ${formatMib(mib)}`)
    const measure = isWindows ? 'private' : 'working set'
    logger.info(
      `${reason}: Norvanta's ${processes.length} processes hold ${formatMib(total)} (${measure}), with ${formatMib(readMemory(platform).availableMb)} available. ${list.join('; ')}`,
    )
  } catch (error) {
    logger.warn('Could not read the app metrics', error)
  }
}
