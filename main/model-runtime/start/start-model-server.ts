import { stat } from 'node:fs/promises'
import type { LlamaEndpoint } from '#shared/models'
import type { LlamaLaunchCandidate } from '../builds/index.ts'
import {
  logSlotContextDecision,
  memoryTierLaunchSettings,
  type SlotContextDecision,
  type SlotContextRequest,
  type SlotContexts,
} from '../context/index.ts'
import type { LlamaLaunchConfig, LlamaServerManager } from '../server/index.ts'

export interface ServerStartParts {
  readonly slotContexts: SlotContexts
  readonly server: LlamaServerManager
  /** Writes into the log what this application's processes hold. */
  readonly noteMemory: (reason: string) => void
}

/** A model that was measured and is about to be loaded. */
interface SizedModel {
  readonly decision: SlotContextDecision
  readonly modelSizeMb: number
  /** The server doesn't hold it yet. */
  readonly isNew: boolean
}

interface ServerStart {
  /** Whom the model works for, as the log calls it. */
  readonly purpose: string
  readonly candidates: readonly LlamaLaunchCandidate[]
  readonly modelPath: string
  readonly sizing: Pick<
    SlotContextRequest,
    'ramMb' | 'workflowsEnabled' | 'visionEnabled' | 'projectorPath' | 'estimatedKBContextCostPerToken'
  >
  /** What its work needs beside a window that fits. */
  readonly settingsFor: (
    model: SizedModel,
  ) => Partial<LlamaLaunchConfig> | Promise<Partial<LlamaLaunchConfig>>
  readonly signal: AbortSignal
}

interface StartedServer {
  readonly endpoint: LlamaEndpoint
  readonly decision: SlotContextDecision
  readonly modelSizeMb: number
  /** How much one conversation can hold, in tokens. */
  readonly contextSize: number
}

const fileSizeMb = async (path: string): Promise<number> => {
  const file = await stat(path).catch(() => null)
  return file ? file.size / 1024 ** 2 : 0
}

/** Has a server run that holds this model. Null when nobody wants it any more. */
export const startModelServer = async (
  { slotContexts, server, noteMemory }: ServerStartParts,
  { purpose, candidates, modelPath, sizing, settingsFor, signal }: ServerStart,
): Promise<StartedServer | null> => {
  const [candidate] = candidates
  if (!candidate) throw new Error('No build of the model server runs on this device')
  await server.stopForModel(modelPath)
  const isNew = server.getActiveModelPath() !== modelPath
  if (isNew) noteMemory('Before sizing llama-server')
  const modelSizeMb = await fileSizeMb(modelPath)
  const decision = await slotContexts.resolveSlotContextDecision({
    ...sizing,
    candidate,
    modelPath,
    modelSizeMb,
    currentFootprintMb: server.getEstimatedFootprintMb(),
    lastWindow: await slotContexts.lastWindows.get(modelPath),
  })
  logSlotContextDecision(decision, purpose)
  const settings = await settingsFor({ decision, modelSizeMb, isNew })
  if (signal.aborted) return null
  const endpoint = await server.ensureStarted({
    candidates,
    modelPath,
    contextSize: decision.tokens,
    ...(decision.fitMinTokens !== undefined && { fitMinContextSize: decision.fitMinTokens }),
    ...memoryTierLaunchSettings(decision),
    parallel: 1,
    ...settings,
  })
  if (isNew) await slotContexts.recordLaunchedWindow(decision, modelPath, server)
  return { endpoint, decision, modelSizeMb, contextSize: server.getActiveContextSize() ?? decision.tokens }
}
