import { z } from 'zod'
import type { ClientToolCall, ClientToolDefinition, ClientToolResult } from '#shared/automation'
import { withPlainRules } from '../connectors/index.ts'
import { type OpenAITool, toOpenAITool } from '../model/index.ts'
import { type ClientToolName, failed, harmless, nothing, type Tool } from '../tools/index.ts'

/** A tool that whoever asked for the run carries out. */
interface ClientTool {
  readonly tool: Tool
  readonly definition: OpenAITool
}

type CallClient = (
  signal: AbortSignal,
  name: string,
  args: ClientToolCall['arguments'],
) => Promise<ClientToolResult>

const textOf = (result: unknown): string => {
  if (typeof result === 'string') return result
  return result === undefined || result === null
    ? 'The tool completed and returned no value.'
    : JSON.stringify(result)
}

/** They get the answer of the run as well, so a call tells them nothing that they wouldn't learn. */
export const createClientTool = (
  { name, description, parameters = { type: 'object', properties: {} } }: ClientToolDefinition,
  call: CallClient,
): ClientTool => {
  const schema = withPlainRules(parameters)
  return {
    tool: {
      name: name as ClientToolName,
      description,
      category: 'interact',
      input: z.looseObject({}),
      schema,
      brings: 'private',
      runsAside: true,
      touches: nothing,
      acts: harmless,
      run: async (args, { signal }) => {
        const { result, error } = await call(signal, name, args)
        return error === undefined ? textOf(result) : failed(`The ${name} tool failed: ${error}`)
      },
    },
    definition: toOpenAITool({ type: 'function', function: { name, description, parameters: schema } }),
  }
}
