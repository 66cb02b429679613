import type { ResponseFormat } from '#shared/automation'
import { isRecord } from '#shared/lib'
import { asObject, isMissing } from './checks.ts'

export const validateResponseFormat = (
  value: unknown,
  label = 'response_format',
): ResponseFormat | undefined => {
  if (isMissing(value)) return undefined
  const { type, json_schema: nested, schema: direct } = asObject(value, label)
  if (type === 'text' || type === 'json_object') return { type }
  if (type !== 'json_schema') throw new Error(`${label}.type must be "text", "json_object" or "json_schema"`)
  const { schema = direct, name } = isRecord(nested) ? nested : {}
  return {
    type,
    schema: asObject(schema, `${label}.json_schema.schema`, 'a JSON Schema object'),
    ...(typeof name === 'string' && { name }),
  }
}

/** What the assistant is told, so that a program can read its answer. */
export const responseFormatInstruction = (format: ResponseFormat | undefined): string | undefined => {
  if (!format || format.type === 'text') return undefined
  const rule =
    'Your final reply must be ONLY a single JSON value — no prose before or after it and no Markdown code fences.'
  return format.type === 'json_object'
    ? `${rule} It must be a JSON object.`
    : `${rule} It must validate against this JSON Schema:\n${JSON.stringify(format.schema)}`
}

/** What the server of models can hold an answer to. */
export const answerSchemaOf = (
  format: ResponseFormat | undefined,
): Readonly<Record<string, unknown>> | undefined => {
  if (!format || format.type === 'text') return undefined
  return format.type === 'json_object' ? { type: 'object' } : format.schema
}

/** Models like to put a fence around JSON, whatever they are told. */
export const unwrapJsonReply = (text: string): string =>
  (/^\s*```(?:json)?[ \t]*\n([\s\S]*?)\n?```\s*$/i.exec(text)?.[1] ?? text).trim()
