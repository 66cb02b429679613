import type { ZodType } from 'zod'
import type { HubEventArguments } from '#shared/cloud'
import {
  MAX_REMOTE_MESSAGE_LENGTH,
  type PeerMessage,
  peerMessage,
  type RemoteEvent,
  remoteArguments,
} from './schemas.ts'

/** A message that was let through, or why not: in words that hold nothing of what it said. */
export type RemoteMessage<Content> =
  | { readonly isAccepted: true; readonly content: Content }
  | { readonly isAccepted: false; readonly refusal: string }

/** The arguments of a hub event that acts on this computer, as far as they are what they should be. */
export const readRemoteEvent = <Name extends RemoteEvent>(
  name: Name,
  args: readonly unknown[],
): RemoteMessage<HubEventArguments<Name>> => {
  const schema = remoteArguments[name] as unknown as ZodType<HubEventArguments<Name>>
  return readArguments(name, schema, args)
}

/** The arguments of any other message, held to a schema in the same way. */
export const readArguments = <Arguments>(
  name: string,
  schema: ZodType<Arguments>,
  args: readonly unknown[],
  maxLength?: number,
): RemoteMessage<Arguments> => checked(name, schema, args, lengthOf(args), maxLength)

/** A text from the data channel of a peer. */
export const readPeerMessage = (text: unknown): RemoteMessage<PeerMessage> => {
  if (typeof text !== 'string') return refused('Peer message', typeof text, 0)
  let value: unknown
  try {
    // Anything longer isn't worth the time that reading it would take.
    value = text.length <= MAX_REMOTE_MESSAGE_LENGTH ? JSON.parse(text) : null
  } catch {
    return refused('Peer message', 'text that is not JSON', text.length)
  }
  return checked('Peer message', peerMessage, value, text.length)
}

const checked = <Content>(
  name: string,
  schema: ZodType<Content>,
  value: unknown,
  length: number,
  maxLength = MAX_REMOTE_MESSAGE_LENGTH,
): RemoteMessage<Content> => {
  const result = length <= maxLength ? schema.safeParse(value) : null
  return result?.success ? { isAccepted: true, content: result.data } : refused(name, kindOf(value), length)
}

const refused = (name: string, kind: string, length: number) =>
  ({ isAccepted: false, refusal: `${name} refused: ${kind}, ${length} characters` }) as const

const lengthOf = (value: unknown): number => {
  try {
    return JSON.stringify(value).length
  } catch {
    // Nested so deeply that nobody could write it again.
    return Number.POSITIVE_INFINITY
  }
}

const kindOf = (value: unknown): string =>
  Array.isArray(value) ? `[${value.slice(0, 5).map(simpleKindOf).join(', ')}]` : simpleKindOf(value)

const simpleKindOf = (value: unknown): string => {
  if (Array.isArray(value)) return 'list'
  return value === null ? 'null' : typeof value
}
