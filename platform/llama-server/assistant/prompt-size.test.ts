import { readdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { toOpenAITool } from '../../../main/workflowWorker/model/index.ts'
import { offeredTools } from '../../../main/workflowWorker/offered-tools.ts'
import { buildSystemPrompt } from '../../../main/workflowWorker/prompts/index.ts'
import { modelServers } from '../testing/model-servers.ts'

const { start } = modelServers()
const real = process.env.NORVANTA_LLAMA_SERVER
const folder = real ? dirname(real) : ''

/** Of the 16,384 tokens that every model holds at least, half is for what people ask and what tools find. */
test.runIf(real)('instructions and tools leave half of the smallest window free', async () => {
  const model = readdirSync(folder).find((name) => name.endsWith('.gguf')) ?? ''
  const template = readdirSync(join(folder, 'templates')).find((name) => name.includes('gemma')) ?? ''
  const options = ['-c', '32768', '-t', '4', '--chat-template-file', join(folder, 'templates', template)]
  const { ask, ready } = await start(join(folder, model), ...options)
  await ready()
  // Some are only for goals that name what they are for.
  const offered = offeredTools.filter(({ isOffered }) => isOffered?.({ words: 'Hello', skills: [] }) ?? true)
  const content = buildSystemPrompt(offered, {
    workspaceScope: '',
    additionalWorkflowPrompt: '',
    system: 'Windows',
    today: new Date(),
  })
  const tools = offered.map(({ name, description, input: schema }) =>
    toOpenAITool({ name, description, schema }),
  )
  const messages = [
    { role: 'system', content },
    { role: 'user', content: 'Hello' },
  ]
  const { usage } = await (await ask('/v1/chat/completions', { messages, tools, max_tokens: 1 })).json()
  expect(usage.prompt_tokens).toBeLessThan(8000)
})
