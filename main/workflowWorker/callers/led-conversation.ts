import type { BaseMessage } from '@langchain/core/messages'
import { AVG_CHARS_PER_TOKEN } from '#shared/models'
import type { SavedContent } from '../content/index.ts'
import { buildModelModeSystemPrompt, canReadSavedTexts } from '../prompts/index.ts'
import type { WorkflowRunParams } from '../protocol.ts'
import type { Tool } from '../tools/index.ts'
import { buildModelModeMessages } from './caller-messages.ts'

interface LedConversation {
  readonly systemPrompt: string
  readonly messages: readonly BaseMessage[]
}

/**
 * The schema to which the server holds the model. A model that is held to one can call no tool, so this is for
 * conversations that need none: the program has brought none, and the model can read all texts at once.
 */
export const enforcedSchemaOf = (
  {
    agentMode,
    answerSchema,
    clientToolDefinitions = [],
    connectors,
    callerConversation = [],
    modelSystemPrompt = '',
  }: WorkflowRunParams,
  contextTokens: number,
): WorkflowRunParams['answerSchema'] => {
  const hasTools = clientToolDefinitions.length > 0 || Boolean(connectors?.offered.length)
  const characters = [modelSystemPrompt, ...callerConversation.map(({ content }) => content)].join('').length
  // The rest of its window is for the answer, and the thoughts before it.
  const isLong = characters > (contextTokens * AVG_CHARS_PER_TOKEN) / 2
  return agentMode === 'model' && !hasTools && !isLong ? answerSchema : undefined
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
