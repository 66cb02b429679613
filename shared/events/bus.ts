import { type Handler, type Registration, registry, type Topic, type TopicPayload } from './topics.ts'

/** A topic outside the table can still arrive in a message of another process. */
const registrationsOf = <Name extends Topic>(topic: Name) =>
  Object.hasOwn(registry, topic) ? (registry[topic] as Registration<TopicPayload<Name>>[]) : null

/**
 * Calls the handler on every later publish of the topic. The function that comes back removes the
 * earliest subscription of this handler, whichever call made it.
 */
export const subscribe = <Name extends Topic>(
  topic: Name,
  handler: Handler<TopicPayload<Name>>,
): (() => void) => {
  const registrations = registrationsOf(topic)
  if (!registrations) throw new Error(`There is no topic "${topic}"`)
  registrations.push({ handler })
  return () => {
    const index = registrations.findIndex((registration) => registration.handler === handler)
    if (index >= 0) registrations.splice(index, 1)
  }
}

type PayloadArguments<Payload> = [Payload] extends [undefined] ? [] : [payload: Payload]

/** Calls the topic's handlers one after another. A handler that throws ends the delivery. */
export const publish = <Name extends Topic>(
  topic: Name,
  ...[payload]: PayloadArguments<TopicPayload<Name>>
): void => {
  const registrations = registrationsOf(topic)
  for (const registration of [...(registrations ?? [])])
    if (registrations?.includes(registration)) registration.handler(payload as TopicPayload<Name>)
}

/** The bus for those who know only some of its topics. */
export interface Bus<Known extends Topic> {
  readonly subscribe: <Name extends Known>(topic: Name, handler: Handler<TopicPayload<Name>>) => () => void
  readonly publish: <Name extends Known>(
    topic: Name,
    ...payload: PayloadArguments<TopicPayload<Name>>
  ) => void
}

/** What other windows may hear too carries the identifier of the window that started it. */
export interface InitiatedPayload {
  readonly initiator: string
}

export const isInitiated = (payload: unknown): payload is InitiatedPayload =>
  typeof payload === 'object' && payload !== null && 'initiator' in payload

/**
 * Hands this window's own events on to `send`. Events that came from another window carry that
 * window's identifier and stay here, so none of them echoes.
 */
export const relayLocalEventsToRendererBus = <Name extends Topic>(
  topics: readonly Name[],
  initiatorRef: { readonly current: string },
  send: (topic: Name, payload: TopicPayload<Name> & InitiatedPayload) => void,
): (() => void) => {
  const undo = topics.map((topic) =>
    subscribe(topic, (payload) => {
      if (isInitiated(payload) && payload.initiator === initiatorRef.current) send(topic, payload)
    }),
  )
  return () => {
    for (const unsubscribe of undo) unsubscribe()
  }
}
