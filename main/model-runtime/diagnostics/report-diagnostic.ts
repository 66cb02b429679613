import { createLogger, reportProblem } from '#main/node'
import { type GpuEnvironmentReader, summarizeGpuEnvironment } from './gpu-environment.ts'

const logger = createLogger('[LlamaDiagnostics]')

const messages = {
  'llama-launch-fallback': '[LlamaDiagnostics] llama-server candidate failed to start; falling back',
  'llama-gpu-runtime-crash': '[LlamaDiagnostics] llama-server crashed on the GPU',
} as const

const LONGEST_TAG = 200

/** Tells the crash reporter what happened to the server, and on what computer. Nobody waits for it. */
export const reportLlamaDiagnostic = (
  reader: Pick<GpuEnvironmentReader, 'collectGpuEnvironment'>,
  event: keyof typeof messages,
  tags: Readonly<Record<string, string>>,
  extra: Readonly<Record<string, string>>,
): void => {
  const report = async () => {
    const environment = await reader.collectGpuEnvironment().catch(() => null)
    const gpu = environment?.gpus.find(({ active }) => active) ?? environment?.gpus[0]
    const all = {
      llama_event: event,
      gpu_vendor: gpu?.vendor,
      gpu_device: gpu?.deviceId,
      driver: gpu?.driverVersion,
      displays: environment?.displays.count,
      external_displays: environment?.displays.external,
      ...tags,
    }
    const told = Object.entries(all).flatMap(([name, value]) =>
      value === undefined || value === '' ? [] : [[name, String(value).slice(0, LONGEST_TAG)] as const],
    )
    reportProblem({
      message: messages[event],
      level: 'warning',
      extra: {
        ...Object.fromEntries(told),
        ...extra,
        ...(environment && { environment: summarizeGpuEnvironment(environment) }),
      },
    })
  }
  report().catch((error: unknown) => logger.debug('Could not report', error))
}
