import type { ClientToolResult } from '#shared/automation'
import { isRecord } from '#shared/lib'
import type { AutomateRuns } from '../runs/index.ts'
import { jsonRoute, type RouteHandler, readJsonBody, route } from '../server/index.ts'
import { chatFormat } from './chat-format.ts'
import { chatOptionsOf, modelIds, readChatRequest } from './chat-request.ts'
import { decodeChatToolCallId } from './tool-call-ids.ts'

/** Seconds since 1970; clients only want to see one. */
const MODELS_SINCE = 1_767_225_600

const listModels = () => ({
  object: 'list',
  data: (['assistant', 'model'] as const).map((mode) => ({
    id: modelIds[mode],
    object: 'model',
    created: MODELS_SINCE,
    owned_by: 'norvanta',
    mode,
  })),
})

/** Finds the run that waits for the results among these messages. Those of earlier turns lead nowhere. */
const matchChatCompletionResume = (runs: AutomateRuns, body: Readonly<Record<string, unknown>>) => {
  const messages = Array.isArray(body.messages) ? body.messages : []
  const answers = messages.flatMap((message: unknown) => {
    const { role, tool_call_id: id, content = null } = isRecord(message) ? message : {}
    const { resumeToken = '', callId = '' } = (role === 'tool' && decodeChatToolCallId(id)) || {}
    const session = runs.findSuspended(resumeToken)
    if (!session?.pendingCalls.some((call) => call.id === callId)) return []
    const result: ClientToolResult = {
      id: callId,
      result: typeof content === 'string' ? content : JSON.stringify(content),
    }
    return [{ session, result }]
  })
  const session = answers.at(-1)?.session
  return session ? { session, results: answers.map(({ result }) => result) } : null
}

/** For programs that talk to language models already. */
export const chatRoutes = (runs: AutomateRuns): readonly RouteHandler[] => [
  jsonRoute('GET', '/v1/models', listModels),
  route('POST', '/v1/chat/completions', async ({ request, response }) => {
    const body = await readJsonBody(request)
    const resumed = isRecord(body) ? matchChatCompletionResume(runs, body) : null
    if (resumed && isRecord(body)) {
      const { session, results } = resumed
      const format = chatFormat(chatOptionsOf(body, session.request.mode))
      return runs.goOn(response, body, session, results, format)
    }
    return runs.begin({ request, response }, body, (given) => {
      const { wish, options } = readChatRequest(given)
      return { wish, format: chatFormat(options) }
    })
  }),
]
