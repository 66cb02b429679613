/**
 * Parts a system prompt in two: what stays the same, which the server needn't read again, and what changes
 * with every request.
 */
export const DYNAMIC_PROMPT_MARKER = '\n\n<!--norvanta:dynamic-prompt-->\n\n'

export const splitDynamicPrompt = (prompt: string): [stable: string, dynamic: string | null] => {
  const at = prompt.indexOf(DYNAMIC_PROMPT_MARKER)
  if (at < 0) return [prompt, null]
  const dynamic = prompt.slice(at + DYNAMIC_PROMPT_MARKER.length)
  return [prompt.slice(0, at), dynamic.trim() ? dynamic : null]
}

/** Adds a text to what changes. */
export const appendDynamicPrompt = (prompt: string, text: string): string =>
  prompt + (prompt.includes(DYNAMIC_PROMPT_MARKER) ? '\n\n' : DYNAMIC_PROMPT_MARKER) + text

export const stripDynamicPromptMarker = (prompt: string): string =>
  prompt.replace(DYNAMIC_PROMPT_MARKER, '\n\n')
