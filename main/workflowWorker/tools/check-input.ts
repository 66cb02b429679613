import type { z } from 'zod'
import type { Tool } from './tool.ts'

const MOST_TOLD = 4

const describeIssue = ({ path, message }: z.core.$ZodIssue): string =>
  `${path.join('.') || '(root)'}: ${message}`

/** The arguments as the tool takes them, or what the model is told of those that don't fit. */
export const checkInput = (
  { name, input }: Tool,
  values: Readonly<Record<string, unknown>>,
): { readonly values: Readonly<Record<string, unknown>> } | { readonly problem: string } => {
  const { success, data, error } = input.safeParse(values)
  if (success) return { values: data }
  const details = error.issues.slice(0, MOST_TOLD).map(describeIssue).join('; ')
  return {
    problem: `Tool error: "${name}" rejected these arguments — ${details}. Call it again with those fields corrected; do not repeat the same arguments.`,
  }
}
