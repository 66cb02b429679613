/** Where the server listens. */
export interface WhisperEndpoint {
  readonly host: string
  readonly port: number
}

/** What a request says beside its sound, in the order in which it is sent. What is missing isn't sent. */
export type InferenceFields = Readonly<Record<string, string | undefined>>

/** Sends sound to the server, which answers with what was said. */
export const postInference = (
  { host, port }: WhisperEndpoint,
  wav: Uint8Array<ArrayBuffer>,
  fileName: string,
  fields: InferenceFields,
  signal: AbortSignal,
): Promise<Response> => {
  const form = new FormData()
  form.append('file', new Blob([wav], { type: 'audio/wav' }), fileName)
  for (const [name, value] of Object.entries(fields)) if (value !== undefined) form.append(name, value)
  return fetch(`http://${host}:${port}/inference`, { method: 'POST', body: form, signal })
}

/** The server reports some failures in an answer that is a success by its status. */
export const describeServerError = (error: unknown): string =>
  typeof error === 'string' ? error : JSON.stringify(error)
