import {
  buildGenerationClientConfig,
  type GenerationClient,
  type GenerationRequest,
  LlamaServerProvider,
} from '#main/model-client'
import { LLAMA_SLOT_CONTEXT } from '#shared/models'
import type { WorkflowEndpointUpdate } from '../protocol.ts'
import type { TurnMetrics } from './turn-metrics.ts'

interface GenerationLinks {
  /** As it is at that moment: a server that is lost comes back elsewhere. */
  readonly getServer: () => WorkflowEndpointUpdate & { readonly modelPath: string }
  /** Ends the writing at once. */
  readonly signal: AbortSignal
  readonly metrics: TurnMetrics
}

/**
 * Has the assistant's own model write texts that are no part of the conversation, which the server gets back for
 * the next turn. Half a text is never taken for a whole one: whatever breaks off fails.
 */
export const createGenerationModel = ({ getServer, signal, metrics }: GenerationLinks): GenerationClient => {
  const connect = () => {
    const { llamaEndpoint, slotContextSize, modelPath } = getServer()
    return new LlamaServerProvider({
      ...buildGenerationClientConfig(llamaEndpoint, slotContextSize || LLAMA_SLOT_CONTEXT, { modelPath }),
      preserveAgentSlot: true,
    })
  }
  return {
    getContextLength: () => connect().getContextLength(),
    getMaxOutputTokens: () => connect().getMaxOutputTokens(),
    countTokens: (text) => connect().countTokens(text),
    generate: async (request: GenerationRequest) => {
      signal.throwIfAborted()
      const provider = connect()
      const stop = () => provider.stop()
      signal.addEventListener('abort', stop, { once: true })
      try {
        const result = await provider.generate(request)
        signal.throwIfAborted()
        if (result.interruption !== undefined) throw new Error(result.interruption)
        return result
      } finally {
        signal.removeEventListener('abort', stop)
        metrics.noteText(provider.metrics)
      }
    },
  }
}
