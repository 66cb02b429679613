/** Stands in for the native module "norvanta_accessibility" on Linux. */
import type { AccessibilityWorkerMessage } from '#main/accessibilityWorker'
import { createModule } from './module.ts'

/** The worker that loads this module has no windows, and its owner shows the marks of the other systems, too. */
export default createModule(process.env, (corners) =>
  process.parentPort.postMessage({
    type: 'event',
    data: { type: 'marks', params: { corners } },
  } satisfies AccessibilityWorkerMessage),
)
