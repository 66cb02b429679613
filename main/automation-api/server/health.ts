import { cpus, release, totalmem } from 'node:os'
import type { LlamaBackendInfo } from '#shared/models'

interface HealthParts {
  readonly appVersion: string
  readonly workspace: string
  readonly runtimeInfo: () => {
    readonly status: string
    readonly activeRequestId: string | null
    readonly modelName: string | undefined
    readonly workerRunning: boolean
  }
  readonly runs: { readonly isBusy: boolean; readonly isAwaitingToolResults: boolean }
  readonly backend: () => LlamaBackendInfo | null
  readonly contextSize: () => number | null
}

/** How the server, the assistant and this computer are. */
export const healthOf = ({ appVersion, workspace, runtimeInfo, runs, backend, contextSize }: HealthParts) => {
  const { status, activeRequestId, modelName, workerRunning } = runtimeInfo()
  const processors = cpus()
  return {
    status: 'ok',
    service: 'norvanta-agent',
    appVersion,
    platform: process.platform,
    architecture: process.arch,
    osRelease: release(),
    cpu: processors[0]?.model ?? 'unknown',
    logicalCpuCount: processors.length,
    totalMemoryBytes: totalmem(),
    workflowStatus: status,
    activeRequestId,
    modelName: modelName ?? null,
    workerRunning,
    busy: runs.isBusy,
    awaitingToolResults: runs.isAwaitingToolResults,
    workspace,
    backend: backend(),
    contextSize: contextSize(),
  }
}
