import type { BaseMessage } from '@langchain/core/messages'
import type { SavedContent } from '../content/index.ts'
import { buildModelModeSystemPrompt, canReadSavedTexts } from '../prompts/index.ts'
import type { WorkflowRunParams } from '../protocol.ts'
import type { Tool } from '../tools/index.ts'
import { buildModelModeMessages } from './caller-messages.ts'

interface LedConversation {
  readonly systemPrompt: string
  readonly messages: readonly BaseMessage[]
}

/** What the model gets when another program leads the conversation; null for a run that works on a goal. */
export const ledConversationOf = (
  {
    agentMode,
    modelSystemPrompt,
    clientToolDefinitions,
    outputContract,
    callerConversation,
  }: WorkflowRunParams,
  ownTools: readonly Tool[],
  saved: SavedContent,
): LedConversation | null => {
  if (agentMode !== 'model') return null
  const enabledTools = new Set<string>(ownTools.map(({ name }) => name))
  return {
    systemPrompt: buildModelModeSystemPrompt({
      callerSystemPrompt: modelSystemPrompt ?? '',
      enabledTools,
      hasCallerTools: Boolean(clientToolDefinitions?.length),
      outputContract: outputContract ?? '',
    }),
    messages: buildModelModeMessages(
      callerConversation ?? [],
      canReadSavedTexts(enabledTools) ? saved : null,
    ),
  }
}
