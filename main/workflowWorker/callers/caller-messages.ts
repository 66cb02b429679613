import { AIMessage, type BaseMessage, HumanMessage, ToolMessage } from '@langchain/core/messages'
import type { CallerMessage } from '#shared/automation'
import type { SavedContent } from '../content/index.ts'

/** A conversation that another program leads, as the model gets it. Long texts are kept, if the run can read them. */
export const buildModelModeMessages = (
  conversation: readonly CallerMessage[],
  saved: SavedContent | null,
): readonly BaseMessage[] => {
  const store = (label: string, text: string) => saved?.storeConversationTurn(label, text) ?? text
  const names = new Map<string, string>()
  return conversation.map(({ role, content, toolCalls = [], toolCallId = '', name }, index) => {
    if (role === 'assistant') {
      for (const call of toolCalls) names.set(call.id, call.name)
      return new AIMessage({
        content: store(`Assistant message ${index + 1}`, content),
        tool_calls: toolCalls.map((call) => ({
          id: call.id,
          name: call.name,
          args: call.arguments,
          type: 'tool_call' as const,
        })),
      })
    }
    if (role === 'user') return new HumanMessage(store(`User message ${index + 1}`, content))
    const tool = name ?? names.get(toolCallId) ?? 'tool'
    return new ToolMessage({
      tool_call_id: toolCallId,
      name: tool,
      content: store(`Tool result: ${tool}`, content),
    })
  })
}
