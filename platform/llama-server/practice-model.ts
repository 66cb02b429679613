import { type Metadata, writeMetadata } from './gguf.ts'

/** How the server ends in the middle of something. */
interface End {
  readonly exits?: number
  readonly killed?: NodeJS.Signals
  /** What it says before. */
  readonly logs?: readonly string[]
}

/** What the model does with a request. The first rule that fits it holds. */
export interface PracticeRule extends End {
  /** Stands in the request's last message. Without it the rule fits every request. */
  readonly when?: string
  /** Only for requests that bring tools, as those of the assistant do. */
  readonly withTools?: boolean
  /** Comes before the text, where the request lets the model think. */
  readonly thinks?: string
  /** "{request}" stands for the request's last message, also in the arguments of calls. */
  readonly says?: string
  /** Arguments that are a text are sent as they are, however broken. */
  readonly calls?: readonly { readonly name: string; readonly arguments: object | string }[]
  /** The request goes on to this port of the computer, which answers with the rule that holds for it. */
  readonly askPort?: number
  /** Before the first word. */
  readonly delayMs?: number
  /** Between two words. */
  readonly wordDelayMs?: number
  /** After so many words the rest waits until this file is there. */
  readonly pause?: { readonly after: number; readonly until: string }
  /** The connection breaks after so many words, or the server ends if the rule says so. */
  readonly breaksAfter?: number
  readonly fails?: { readonly status: number; readonly message: string }
}

/** What happens while the model is loaded. The first that fits holds; without one it is loaded at once. */
export interface PracticeStart extends End {
  /** Only on a graphics card, or only without one. */
  readonly on?: 'gpu' | 'cpu'
  /** Only with caches of this type. */
  readonly cacheType?: string
  /** It is never ready. */
  readonly hangs?: boolean
  /** It is ready, but writes nothing. */
  readonly isMute?: boolean
}

export interface PracticeModel {
  readonly name: string
  readonly rules: readonly PracticeRule[]
  readonly start?: readonly PracticeStart[]
  /** The longest that it was made for, in tokens. */
  readonly contextLength?: number
  /** What a token takes of the memory, and the memory that there is for them. */
  readonly kibPerToken?: number
  readonly memoryMib?: number
  readonly readsImages?: boolean
}

const DESCRIPTION = 'norvanta.practice'

/**
 * The file of a model that only plays its part: it holds what it says, and how it fails. It is downloaded
 * and loaded like any other, so a test brings along how the model is to behave.
 */
export const practiceModel = (model: PracticeModel): Uint8Array =>
  writeMetadata({
    'general.architecture': 'practice',
    'general.name': model.name,
    'practice.context_length': model.contextLength ?? 32_768,
    [DESCRIPTION]: JSON.stringify(model),
  })

export const modelOf = (metadata: Metadata | null): PracticeModel | null => {
  const description = metadata?.[DESCRIPTION]
  return typeof description === 'string' ? (JSON.parse(description) as PracticeModel) : null
}
