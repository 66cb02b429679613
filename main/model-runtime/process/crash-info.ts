import { isGpuDriverCrash } from '../builds/index.ts'
import type { ServerEnd, ServerProcess } from './server-process.ts'

/** How a server ended that nobody had asked to. */
export interface ServerCrashInfo {
  readonly exitCode: number | null
  readonly exitSignal: string | null
  readonly backend: 'cpu' | 'gpu'
  readonly likelyOOM: boolean
  readonly likelyDriverCrash: boolean
  readonly stderrTail: string
  readonly timestamp: number
}

const TOLD_LINES = 20

export const describeCrash = (
  { lines }: Pick<ServerProcess, 'lines'>,
  { code, signal }: ServerEnd,
  isOnCpu: boolean,
): ServerCrashInfo => {
  const stderrTail = lines.slice(-TOLD_LINES).join('\n')
  return {
    exitCode: code,
    exitSignal: signal,
    backend: isOnCpu ? 'cpu' : 'gpu',
    likelyOOM: signal === 'SIGKILL' && code === null,
    likelyDriverCrash: !isOnCpu && isGpuDriverCrash(stderrTail),
    stderrTail,
    timestamp: Date.now(),
  }
}
