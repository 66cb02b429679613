const PREFIX = 'call_'

/** A call as clients of language models know it. Its id leads back to the run that waits for it. */
export const encodeChatToolCallId = (resumeToken: string, callId: string): string =>
  `${PREFIX}${resumeToken}.${callId}`

/** Null for an id that isn't ours. */
export const decodeChatToolCallId = (
  id: unknown,
): { readonly resumeToken: string; readonly callId: string } | null => {
  const [, resumeToken = '', callId = ''] = (typeof id === 'string' && /^call_([^.]+)\.(.*)$/s.exec(id)) || []
  return resumeToken ? { resumeToken, callId } : null
}
