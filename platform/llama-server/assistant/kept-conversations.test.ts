import { AIMessage, type BaseMessage, HumanMessage, ToolMessage } from '@langchain/core/messages'
import { expect, test } from 'vitest'
import { imageBlock } from '#shared/text-tasks'
import { toOpenAIChatMessages } from '../../../main/workflowWorker/model/chat-messages.ts'
import { offeredTools } from '../../../main/workflowWorker/offered-tools.ts'
import { detectProfile } from '../../../main/workflowWorker/prompts/index.ts'
import { closeMessages } from '../../../main/workflowWorker/run/agent-conversation.ts'
import { HistoryTrimming } from '../../../main/workflowWorker/run/history-trimming.ts'
import { checkRequest } from '../refusals.ts'

const long = 'A line of the notes. '.repeat(20)
let ids = 0
const turn = (...names: string[]): BaseMessage[] => {
  const calls = names.map((name) => ({ id: `call_${++ids}`, name, args: { filePath: 'a' } }))
  return [
    new AIMessage({ content: '', tool_calls: calls }),
    ...calls.map(({ id, name }) => new ToolMessage({ tool_call_id: id, name, content: long })),
  ]
}
const picture = (): BaseMessage[] => {
  const id = `call_${++ids}`
  const content = [{ ...imageBlock('picture:1', 'a.png') }]
  return [
    new AIMessage({ content: '', tool_calls: [{ id, name: 'read_user_file', args: {} }] }),
    new ToolMessage({ tool_call_id: id, content }),
  ]
}

const pictures = { urlOf: () => 'data:image/png;base64,AA==' }

/** Three goals, with several calls at once, a picture and an answer without a tool. */
const conversation = [
  new HumanMessage('First'),
  ...turn('read_user_file', 'list_directory'),
  ...turn('write_user_file'),
  ...turn('respond_to_user'),
  new AIMessage('Answer'),
  new HumanMessage('Second'),
  ...picture(),
  ...turn('read_user_file'),
  new AIMessage('Seen'),
  new HumanMessage('Third'),
  ...Array.from({ length: 4 }, () => turn('read_user_file', 'read_user_file')).flat(),
  new AIMessage('Done'),
]

test.each(['gemma', 'qwen', 'mistral'])(
  '%s takes what follows, wherever a run broke off and however little of it is kept',
  (family) => {
    const path = `${family}.gguf`
    for (let end = 1; end <= conversation.length; end++) {
      const closed = closeMessages(conversation.slice(0, end), 'Stopped')
      const next = [...closed, new HumanMessage('Go on')]
      const later = [...next, ...turn('read_user_file')]
      const trimming = new HistoryTrimming()
      for (const messages of [next, later])
        for (const budget of [100_000, 3000, 1000, 100]) {
          const shown = trimming.fit(messages, budget, offeredTools)
          const request = { messages: toOpenAIChatMessages(shown, detectProfile(path), pictures) }
          const about = `${end} messages, ${budget} characters: ${request.messages.map(({ role }) => role)}`
          expect(() => checkRequest(request as never, path, true), about).not.toThrow()
          expect(JSON.stringify(request), about).toContain('Go on')
        }
    }
  },
)
