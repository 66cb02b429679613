/** What the server's log and its end tell, and what is worth a report. */
export { GpuEnvironmentReader } from './gpu-environment.ts'
export { type LaunchReport, LlamaLaunchReportCollector } from './launch-report.ts'
export { describeExitCode, detectLoadStage, isLlamaRuntimeNoise } from './log-lines.ts'
export { reportLlamaDiagnostic } from './report-diagnostic.ts'
export {
  formatLaunchFit,
  formatLaunchReport,
  type LlamaLaunchAttempt,
  launchReportWarnings,
} from './report-text.ts'
export { StartupDiagnostics } from './startup-diagnostics.ts'
