import type { BindToolsInput } from '@langchain/core/language_models/chat_models'
import { convertToOpenAITool } from '@langchain/core/utils/function_calling'
import { z } from 'zod'
import { createLogger } from '#main/node'
import { asObject } from './tool-calls.ts'

const logger = createLogger('[LlamaServerChatProvider]')

type Schema = Readonly<Record<string, unknown>>

/** A tool as the model server takes it. */
export interface OpenAITool {
  readonly type: 'function'
  readonly function: { readonly name: string; readonly description: string; readonly parameters: Schema }
}

/** Takes whatever the model writes. */
const openObject: Schema = { type: 'object', properties: {}, additionalProperties: true }
const knownTypes = ['object', 'array', 'string', 'number', 'integer', 'boolean', 'null']

/**
 * Whether the server can turn the schema into rules for the model. One that it can't would have it refuse every
 * request of the run.
 */
const isUnderstood = (root: Schema): boolean => {
  const seen = new Set<string>()
  const follow = (name: string): boolean => {
    if (!name.startsWith('#')) return true
    const steps = name.slice(2).split('/')
    const target = name.startsWith('#/')
      ? steps.reduce<unknown>((part, step) => asObject(part)?.[step], root)
      : null
    if (!asObject(target) || asObject(target)?.$ref === name) return false
    if (seen.has(name)) return true
    seen.add(name)
    return check(target)
  }
  const check = (part: unknown): boolean => {
    const schema = asObject(part)
    if (!schema) return false
    const { $ref, type, properties, items, anyOf } = schema
    if (typeof $ref === 'string') return follow($ref)
    if (typeof type === 'string' && !knownTypes.includes(type)) return false
    const parts = [...Object.values(asObject(properties) ?? {}), ...(Array.isArray(anyOf) ? anyOf : [])]
    return [...parts, ...(items === undefined ? [] : [items])].every(check)
  }
  return check(root)
}

const parametersOf = (tool: BindToolsInput, verbose: boolean): Schema => {
  try {
    const converted = convertToOpenAITool(tool as Parameters<typeof convertToOpenAITool>[0])
    const parameters = asObject(converted.function.parameters)
    if (parameters) return parameters
  } catch {
    // The schema may still be one that can be told more loosely.
  }
  const { schema, name } = tool as { schema?: unknown; name?: string }
  try {
    return z.toJSONSchema(schema as z.ZodType, { io: 'input', unrepresentable: 'any' })
  } catch (error) {
    if (verbose) logger.warn(`Lenient schema conversion failed for tool "${name}":`, error)
    return openObject
  }
}

/** Never fails: a tool whose arguments can't be described takes any. */
export const toOpenAITool = (tool: BindToolsInput, verbose = false): OpenAITool => {
  const given = tool as Partial<OpenAITool> & { name?: string; description?: string }
  const { name = '', description = '' } = given.function ?? given
  // Both only take room: every request carries all tools.
  const { $schema: _, additionalProperties, ...others } = parametersOf(tool, verbose)
  const parameters = additionalProperties ? { ...others, additionalProperties } : others
  return {
    type: 'function',
    function: { name, description, parameters: isUnderstood(parameters) ? parameters : openObject },
  }
}
