export type Content = string | null | readonly { readonly type?: string; readonly text?: string }[]

export interface Message {
  readonly role: string
  readonly content?: Content
  readonly tool_calls?: readonly {
    readonly id?: string
    readonly function: { readonly name: string; readonly arguments: string }
  }[]
  readonly tool_call_id?: string
}

export interface ChatRequest {
  readonly messages?: readonly Message[]
  readonly tools?: readonly { readonly function: { readonly name: string; readonly parameters?: unknown } }[]
  readonly tool_choice?: string
  readonly stream?: boolean
  readonly stream_options?: { readonly include_usage?: boolean }
  readonly cache_prompt?: boolean
  readonly max_tokens?: number
  readonly response_format?: unknown
  readonly chat_template_kwargs?: { readonly enable_thinking?: boolean }
}

export class RequestError extends Error {
  readonly status: number
  /** What the answer says beside the message. */
  readonly details: object

  constructor(status: number, message: string, details: object = { type: 'invalid_request_error' }) {
    super(message)
    this.status = status
    this.details = details
  }
}
