import { expect, test } from 'vitest'
import { unwrapJsonReply } from './response-format.ts'
import { validateRunRequest } from './run-request.ts'

const check = (request: object) => validateRunRequest(request, ['notes'])
const user = (content: unknown) => ({ role: 'user', content })
const tool = (more: object) => ({ prompt: 'Go', clientTools: [{ name: 'a', description: 'b', ...more }] })
const server = (...more: object[]) => ({
  prompt: 'Go',
  mcpServers: more.map((one) => ({
    name: 'mail',
    description: 'Mails',
    transport: 'stdio',
    command: 'x',
    ...one,
  })),
})

test.each<[request: unknown, problem: string]>([
  [[], 'The request body must be a JSON object'],
  [{ prompt: 'Go', mode: 'agent' }, 'mode must be "assistant" or "model"'],
  [{ prompt: ' ' }, 'prompt must be a non-empty string'],
  [{ mode: 'model' }, 'messages must include a user message with text content, or pass prompt'],
  [{ prompt: 'Go', mode: 'model', continuation: true }, 'continuation is not available in model mode'],
  [{ prompt: 'Go', timeoutMs: '5000' }, 'timeoutMs must be at least 1000'],
  [{ prompt: 'Go', include: { steps: 1 } }, 'include.steps must be a boolean'],
  [{ prompt: 'Go', sampling: { temperature: 2.5 } }, 'sampling.temperature must be a number between 0 and 2'],
  [{ prompt: 'Go', responseFormat: { type: 'xml' } }, 'responseFormat.type must be "text"'],
  [{ messages: Array(257).fill(user('Hi')) }, 'messages must contain 256 messages or fewer'],
  [{ messages: [user([{ type: 'image_url' }])] }, 'messages[0].content[0] has type "image_url"'],
  [{ messages: [user('Hi'), { role: 'assistant', content: 'Yes' }] }, 'there is nothing to reply to'],
  [{ messages: [user('Hi'), { role: 'tool', content: '' }] }, 'messages[1].tool_call_id is required'],
  [{ prompt: 'Go', clientTools: Array(33) }, 'clientTools must contain 32 tools or fewer'],
  [tool({ name: 'mcp__a' }), 'must not start with "mcp__"'],
  [tool({ description: '' }), 'clientTools[0].description is required'],
  [tool({ parameters: [] }), 'clientTools[0].parameters must be a JSON Schema object'],
  [server({ name: 'notes' }), 'collides with an MCP server already configured in Norvanta: notes'],
  [server({}, {}), 'mcpServers[1].name is duplicated in this request: mail'],
  [server({ transport: 'http', url: 'ftp://a' }), 'mcpServers[0]: URL must use http'],
  [server({ env: { KEY: 1 } }), 'mcpServers[0].env.KEY must be a string'],
])('%#: %j is refused', (request, problem) => {
  expect(() => check(request as object)).toThrow(problem)
})

test('the assistant works on the last thing that was said, the model gets all of it', () => {
  const messages = [
    { role: 'developer', content: 'S' },
    user('A'),
    { role: 'assistant', tool_calls: [{ id: '1', function: { name: 'f', arguments: '5' } }] },
    { role: 'tool', tool_call_id: '1', content: [{ text: 'x' }, { text: 'y' }] },
    user([{ type: 'text', text: 'B' }]),
  ]
  const request = { prompt: 'P', messages, additionalWorkflowPrompt: 'X' }
  expect(check(request)).toMatchObject({ prompt: 'B', additionalWorkflowPrompt: 'X\n\nS' })
  expect(check({ ...request, mode: 'model' })).toMatchObject({
    prompt: 'P',
    modelSystemPrompt: 'S\n\nX',
    conversation: [
      { content: 'A' },
      { content: '', toolCalls: [{ id: '1', name: 'f', arguments: { value: 5 } }] },
      { role: 'tool', content: 'x\ny', toolCallId: '1' },
      { content: 'B' },
    ],
  })
})

test('what is written for others, or not at all, is left out', () => {
  const request = { ...server({ url: 5, args: ['-a'] }), sampling: { maxTokens: 100.9 }, clientTools: [] }
  expect(check(request)).toEqual({
    mode: 'assistant',
    prompt: 'Go',
    sampling: { maxTokens: 100 },
    mcpServers: [
      {
        name: 'mail',
        description: 'Mails',
        requireApproval: false,
        transport: 'stdio',
        command: 'x',
        args: ['-a'],
      },
    ],
  })
  expect([' ```JSON\n{}\n``` ', 'a ```b```'].map(unwrapJsonReply)).toEqual(['{}', 'a ```b```'])
})
