import type { FeatureUse } from '#shared/ipc'
import type { LlamaBackendInfo } from '#shared/models'
import type { RunReport } from '../run/index.ts'

interface Origin {
  readonly backend: Pick<LlamaBackendInfo, 'accelerator'>
  readonly platform: string
  readonly architecture: string
}

/** A finished run as the usage statistics count it: how it went, never what it was about. */
export const usageOfRun = (
  { end, steps, usage, durationMs, modelName = 'unknown', ...counts }: RunReport,
  { backend, platform, architecture }: Origin,
): FeatureUse => ({
  featureName: 'automate_workflow',
  additionalMetrics: {
    outcome: end.status,
    errorCode: end.errorCode ?? '',
    totalSteps: String(steps.length),
    toolNames: steps.map(({ toolName = 'unknown' }) => toolName).join(','),
    inputTokens: String(usage?.inputTokens ?? 0),
    outputTokens: String(usage?.outputTokens ?? 0),
    generationMs: String(usage?.generationMs ?? 0),
    ttftMs: String(usage?.ttftMs ?? 0),
    tokensPerSecond: (usage?.tps ?? 0).toFixed(2),
    totalTimeMs: String(Math.round(durationMs)),
    continuationLoops: String(counts.continuationLoops),
    hitlQuestions: String(counts.questions),
    toolApprovals: String(counts.approvals),
    modelName,
    platform,
    architecture,
    accelerator: backend.accelerator,
  },
})
