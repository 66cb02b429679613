import type { AgentMode, AutomateRunRequest, SamplingOverrides } from '#shared/automation'
import { given, isRecord } from '#shared/lib'
import { asFlag, asNumber, asObject, asText, asTexts, isMissing } from './checks.ts'
import { joinTexts, latestUserText, normalizeConversation } from './conversation.ts'
import { validateResponseFormat } from './response-format.ts'
import { validateClientToolDefinitions, validateInlineMcpServers, validateToolPolicy } from './tool-checks.ts'

const SHORTEST_TIMEOUT_MS = 1000
const MOST_TOKENS = 32_768

/** Names under which a program knows the fields. */
type SamplingNames = Readonly<Record<keyof SamplingOverrides, string>>

export const checkSampling = (
  wanted: Readonly<Partial<Record<keyof SamplingOverrides, unknown>>>,
  names: SamplingNames,
): SamplingOverrides | undefined => {
  const maxTokens = asNumber(wanted.maxTokens, names.maxTokens, [1, MOST_TOKENS])
  const found = given({
    temperature: asNumber(wanted.temperature, names.temperature, [0, 2]),
    topP: asNumber(wanted.topP, names.topP, [0, 1]),
    maxTokens: maxTokens && Math.floor(maxTokens),
  })
  return Object.keys(found).length > 0 ? found : undefined
}

export const validateSampling = (value: unknown, label = 'sampling'): SamplingOverrides | undefined => {
  if (isMissing(value)) return undefined
  return checkSampling(asObject(value, label), {
    temperature: `${label}.temperature`,
    topP: `${label}.topP`,
    maxTokens: `${label}.maxTokens`,
  })
}

const isSaid = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''

type Asked = Pick<
  AutomateRunRequest,
  'prompt' | 'conversation' | 'modelSystemPrompt' | 'additionalWorkflowPrompt'
>

/** The assistant works on the last thing that was said; the model alone gets the whole conversation. */
const askedIn = (body: Readonly<Record<string, unknown>>, mode: AgentMode): Asked => {
  const { prompt: written, messages: conversation } = body
  const instructions = asText(body.additionalWorkflowPrompt, 'additionalWorkflowPrompt')
  const prompt = isSaid(written) ? written : ''
  if (conversation === undefined)
    return mode === 'model' && prompt
      ? {
          prompt,
          conversation: [{ role: 'user', content: prompt }],
          ...given({ modelSystemPrompt: instructions }),
        }
      : { prompt, ...given({ additionalWorkflowPrompt: instructions }) }
  const { systemPrompt, messages } = normalizeConversation(conversation)
  const said = latestUserText(messages) ?? ''
  if (mode === 'assistant')
    return { prompt: said, additionalWorkflowPrompt: joinTexts(instructions, systemPrompt) }
  return {
    prompt: prompt || said,
    conversation: messages,
    modelSystemPrompt: joinTexts(systemPrompt, instructions),
  }
}

const includeOf = (value: unknown): AutomateRunRequest['include'] => {
  if (value === undefined) return undefined
  const { steps, trace, events } = asObject(value, 'include')
  return given({
    steps: asFlag(steps, 'include.steps'),
    trace: asFlag(trace, 'include.trace'),
    events: asFlag(events, 'include.events'),
  })
}

/** Answers are texts or lists of them, whatever a program writes. */
const answersOf = (value: unknown): AutomateRunRequest['hitlAnswers'] => {
  if (value === undefined) return undefined
  const answers = Object.entries(asObject(value, 'hitlAnswers')).filter(([, answer]) => !isMissing(answer))
  return Object.fromEntries(
    answers.map(([id, answer]) => [id, Array.isArray(answer) ? answer.map(String) : String(answer)]),
  )
}

/** Checks what another program asks for. Fails with the first mistake, in words for whoever wrote the request. */
export const validateRunRequest = (
  value: unknown,
  registeredServers: readonly string[],
): AutomateRunRequest => {
  if (!isRecord(value)) throw new Error('The request body must be a JSON object')
  const { mode = 'assistant', timeoutMs, continuation } = value
  if (mode !== 'assistant' && mode !== 'model') throw new Error('mode must be "assistant" or "model"')
  const asked = askedIn(value, mode)
  if (!isSaid(asked.prompt))
    throw new Error(
      mode === 'model'
        ? 'messages must include a user message with text content, or pass prompt'
        : 'prompt must be a non-empty string',
    )
  if (mode === 'model' && continuation)
    throw new Error('continuation is not available in model mode — send the whole conversation in messages')
  const isSoundLimit =
    typeof timeoutMs === 'number' && Number.isFinite(timeoutMs) && timeoutMs >= SHORTEST_TIMEOUT_MS
  if (timeoutMs !== undefined && !isSoundLimit)
    throw new Error(`timeoutMs must be at least ${SHORTEST_TIMEOUT_MS}`)
  const checked = {
    timeoutMs: isSoundLimit ? timeoutMs : undefined,
    answerContract: asText(value.answerContract, 'answerContract'),
    continuation: asFlag(continuation, 'continuation'),
    stream: asFlag(value.stream, 'stream'),
    include: includeOf(value.include),
  }
  const mcpServers = validateInlineMcpServers(value.mcpServers, registeredServers)
  const clientTools = validateClientToolDefinitions(value.clientTools)
  return {
    ...asked,
    mode,
    ...given({
      ...checked,
      mcpServers: mcpServers.length > 0 ? mcpServers : undefined,
      clientTools: clientTools.length > 0 ? clientTools : undefined,
      builtInTools: validateToolPolicy(value.builtInTools),
      sampling: validateSampling(value.sampling),
      responseFormat: validateResponseFormat(value.responseFormat, 'responseFormat'),
      thinkingLevel: asText(value.thinkingLevel, 'thinkingLevel'),
      selectedSkillIds: asTexts(value.selectedSkillIds, 'selectedSkillIds'),
      selectedMcpServerIds: asTexts(value.selectedMcpServerIds, 'selectedMcpServerIds'),
      blockedControls: asTexts(value.blockedControls, 'blockedControls'),
      restrictToWorkspace: asFlag(value.restrictToWorkspace, 'restrictToWorkspace'),
      hitlAnswers: answersOf(value.hitlAnswers),
      taskId: value.taskId,
    }),
  }
}
