import { createLogger } from '#main/node'
import {
  formatLaunchFit,
  formatLaunchReport,
  type LlamaLaunchAttempt,
  launchReportWarnings,
} from '../diagnostics/index.ts'
import type { RunningServer } from './launch.ts'
import { measureProcessMemory } from './process-memory.ts'

const logger = createLogger('[LlamaServerManager]')

/** Tells in debug mode what the server allocated. Nobody waits for it: the measurement takes its time. */
export const logLaunchReport = (
  { report, process, plan }: RunningServer,
  elapsedMs: number,
  attempts: readonly LlamaLaunchAttempt[],
  platform: NodeJS.Platform,
): void => {
  if (!report) return
  const log = async () => {
    const complete = { ...report, measured: await measureProcessMemory(process.pid, platform) }
    const fit = formatLaunchFit(complete)
    logger.info(formatLaunchReport(complete, elapsedMs, attempts))
    if (fit) logger.info(fit)
    for (const warning of launchReportWarnings(complete, plan.forceCpu))
      logger.warn(`[LlamaLaunchReport] ${warning}`)
  }
  log().catch((error: unknown) => logger.debug('No launch report', error))
}
