import { buildGenerationClientConfig, getGeneratePromptBudget, LlamaServerProvider } from '#main/model-client'
import { firstCharacters } from '#shared/lib'
import { LLAMA_SLOT_CONTEXT, type LlamaEndpoint } from '#shared/models'

export interface DraftModel {
  /** Has the server run, and tells where. */
  readonly ensureLlamaEndpoint: () => Promise<LlamaEndpoint>
  /** How much it holds, in tokens. */
  readonly getSlotContextSize: () => number | null
}

export interface ModelQuestion {
  readonly system: string
  /** What the model is to read. Its end is left out when there is no room for it. */
  readonly record: string
  readonly promptOf: (record: string) => string
  readonly maxNewTokens: number
}

/** Estimates are never exact. */
const SAFE_SHARE = 0.9

/** Has the model answer. Half an answer is never taken for a whole one: whatever breaks off fails. */
export const askModel = async (
  { ensureLlamaEndpoint, getSlotContextSize }: DraftModel,
  { system, record, promptOf, maxNewTokens }: ModelQuestion,
): Promise<string> => {
  const endpoint = await ensureLlamaEndpoint()
  const client = new LlamaServerProvider({
    ...buildGenerationClientConfig(endpoint, getSlotContextSize() || LLAMA_SLOT_CONTEXT),
    // The conversation that the skill comes from may go on.
    preserveAgentSlot: true,
  })
  const room = getGeneratePromptBudget(client, maxNewTokens)
  const wanted = await client.countTokens(system + promptOf(record))
  const share = wanted > room ? (room / wanted) * SAFE_SHARE : 1
  const { text, interruption } = await client.generate({
    systemPrompt: system,
    prompt: promptOf(firstCharacters(record, Math.floor(record.length * share))),
    genConfig: { maxNewTokens },
    enableThinking: false,
    callbacks: {},
  })
  if (interruption !== undefined) throw new Error(interruption)
  return text.trim()
}
