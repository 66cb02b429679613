import { createLogger } from '#main/node'
import { LLAMA_SLOT_CONTEXT_MAX, MIN_WORKFLOW_RAM_MB } from '#shared/models'
import {
  compareMemoryTiers,
  describeMemoryTier,
  formatMib,
  LLAMA_WINDOW_GROW_MARGIN_MIB,
  LLAMA_WORKFLOW_MIN_CONTEXT,
} from '../memory/index.ts'
import {
  LLAMA_CONTEXT_RAM_FRACTION,
  LLAMA_CONTEXT_WORKFLOW_MEMORY_FRACTION,
  resolveContextTokensPerRamGb,
} from './context-estimates.ts'
import type { SlotContextDecision } from './slot-contexts.ts'

const logger = createLogger('[SlotContext]')

const percent = (fraction: number): string => `${Math.round(fraction * 100)}%`

const describePool = (decision: SlotContextDecision, label: string): string => {
  const { pool, modelSizeMb, lazyReadMb, visionReserveMb, estimatedKBContextCostPerToken } = decision
  const kibPerToken = 1024 ** 2 / resolveContextTokensPerRamGb(estimatedKBContextCostPerToken)
  return [
    `${label}: pool=${pool.kind}${pool.unified ? '/unified' : ''} "${pool.label}" total=${formatMib(pool.totalMb)}`,
    pool.freeMb === null ? '' : ` free=${formatMib(pool.freeMb)}`,
    ` (source=${pool.source}) model=${formatMib(modelSizeMb)}`,
    lazyReadMb > 0
      ? ` (+${formatMib(lazyReadMb)} of embedding tables mapped from the file, not counted)`
      : '',
    ` visionReserve=${formatMib(visionReserveMb)} KV estimate=${kibPerToken.toFixed(2)} KiB/token`,
  ].join('')
}

const describeDeviceFit = ({ fitMinTokens, tokens, promptCacheRamMiB }: SlotContextDecision): string => {
  const promptCache =
    promptCacheRamMiB === undefined
      ? ''
      : ` Prompt cache: ${formatMib(promptCacheRamMiB)} of host RAM, held to available memory.`
  return `GPU launch: -c left to the memory fitter (at least ${fitMinTokens} tokens); CPU fallback: -c ${tokens}. Why: AI Workflows are enabled on a discrete GPU, so the fitter picks the largest window that keeps every layer in VRAM; the server reports the window it chose.${promptCache}`
}

const describeTextWindow = ({ policy, baselineTokens }: SlotContextDecision, shown: number): string => {
  const why =
    policy === 'low-ram'
      ? `this device is below the ${Math.round(MIN_WORKFLOW_RAM_MB / 1024)} GB AI Workflows bar, so it keeps the small fixed window that leaves room for the user's other apps`
      : `AI Workflows are not enabled for this user, so the slot keeps the ${percent(LLAMA_CONTEXT_RAM_FRACTION)}-of-system-RAM heuristic (Intelligent Tasks send short prompts; a workflow-sized KV cache would be allocated up front and never used)`
  return `initial=${baselineTokens} tokens -> using ${shown} tokens. Why: ${why}.`
}

const describeWorkflowWindow = (decision: SlotContextDecision, shown: number): readonly string[] => {
  const { baselineTokens, pool, poolEstimateTokens, maxContextTokens = LLAMA_SLOT_CONTEXT_MAX } = decision
  const difference = shown - baselineTokens
  const tokensPerGib = Math.round(resolveContextTokensPerRamGb(decision.estimatedKBContextCostPerToken))
  const held =
    poolEstimateTokens === shown
      ? '.'
      : `, held to ${shown} by the AI Workflows floor/cap (${LLAMA_WORKFLOW_MIN_CONTEXT}-${maxContextTokens}).`
  const ceiling = decision.memoryTier
    ? ' That is the ceiling; the launch is sized from available memory.'
    : ''
  return [
    `initial=${baselineTokens} tokens (${percent(LLAMA_CONTEXT_RAM_FRACTION)} of system RAM) -> new=${shown} tokens (${difference < 0 ? '' : '+'}${difference}).`,
    `Why: AI Workflows are enabled, so the slot is budgeted at ${percent(LLAMA_CONTEXT_WORKFLOW_MEMORY_FRACTION)} of the ${pool.kind === 'gpu' ? 'shared GPU' : 'system'} pool the backend allocates from: ${formatMib(pool.totalMb)} total - ${formatMib(decision.reservedMb)} reserved (including ${formatMib(decision.visionReserveMb)} for vision) = ${formatMib(decision.footprintBudgetMb)} for weights + KV, - ${formatMib(decision.modelSizeMb)} of model weights = ${formatMib(decision.kvBudgetMb)} of KV cache, which is ${poolEstimateTokens} tokens at ${tokensPerGib} tokens/GiB${held}${ceiling}`,
  ]
}

const describeChange = ({ windowChange }: SlotContextDecision): string => {
  if (!windowChange?.change || !windowChange.last) return ''
  const { change, last, fresh } = windowChange
  const window = `${last.tokens} tokens at ${last.cacheType}`
  const asTier = ({ tokens, cacheType: cacheTypeK }: typeof last) => ({ tokens, cacheTypeK })
  const larger =
    compareMemoryTiers(asTier(fresh), asTier(last)) > 0
      ? ` A launch without it would take ${fresh.tokens} tokens at ${fresh.cacheType}; growing needs a larger window to fit with ${formatMib(LLAMA_WINDOW_GROW_MARGIN_MIB)} to spare, or what fits to be at least twice the last window.`
      : ''
  const texts = {
    kept: ` Kept the model's last window (${window}), which still fits.${larger}`,
    grew: ` Grew from the last window (${window}), with room to spare.`,
    'caught-up': ` Grew from the last window (${window}), which was half or less of what fits now.`,
    shrank: ` Shrank from the last window (${window}), which no longer fits.`,
  }
  return texts[change]
}

export const describeSlotContextDecision = (
  decision: SlotContextDecision,
  label: string,
): readonly string[] => {
  const { policy, memoryTier, tokens, capacityTokens = tokens } = decision
  const pool = describePool(decision, label)
  if (policy === 'workflow-device-fit') return [pool, describeDeviceFit(decision)]
  return [
    pool,
    ...(policy === 'workflow-memory-pool'
      ? describeWorkflowWindow(decision, capacityTokens)
      : [describeTextWindow(decision, capacityTokens)]),
    ...(memoryTier ? [`Launching at ${describeMemoryTier(memoryTier)}.${describeChange(decision)}`] : []),
  ]
}

/** Explains in the log why the model gets the window that it gets. */
export const logSlotContextDecision = (decision: SlotContextDecision, label: string): void => {
  for (const line of describeSlotContextDecision(decision, label)) logger.info(line)
}
