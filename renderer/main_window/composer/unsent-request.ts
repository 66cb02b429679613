import { type SetStateAction, useMemo, useState } from 'react'
import { create } from 'zustand'
import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import type { ChosenMentions } from '#renderer/extensions/mentions'
import { attachmentActions } from './attachment-list.ts'

/** What somebody has begun to ask of the assistant, with all that goes with it. */
interface UnsentRequest {
  readonly text: string
  readonly context: PanelContextValue | null
  readonly attachments: readonly PanelAttachment[]
  readonly chosen: ChosenMentions
}

const nothing: UnsentRequest = { text: '', context: null, attachments: [], chosen: {} }

/** By the ids of the chats and projects for which they are meant. */
const useUnsentRequests = create<Readonly<Record<string, UnsentRequest>>>()(() => ({}))

interface BegunText {
  readonly requestId: string
  /** What stood in its field at first: where something else does, somebody is writing another one. */
  readonly first: string
  readonly text: string
}

/** A text for a context that was neither added nor given up. */
const useBegunText = create<{ readonly begun: BegunText | null }>()(() => ({ begun: null }))

/** Kept beyond its field, which an Escape, a press beside it or a folded panel closes as well. */
export const keepContextText = (begun: BegunText | null): void => useBegunText.setState({ begun })

export const begunContextText = (requestId: string, first: string): string => {
  const { begun } = useBegunText.getState()
  return begun?.requestId === requestId && begun.first === first ? begun.text : first
}

/** The next person finds none of them. */
export const forgetUnsentRequests = (): void => {
  useUnsentRequests.setState({}, true)
  keepContextText(null)
}

export const changeUnsentRequest = (id: string, change: Partial<UnsentRequest>): void =>
  useUnsentRequests.setState((requests) => ({ [id]: { ...(requests[id] ?? nothing), ...change } }))

/** Once it is sent, its field is empty. */
export const emptyUnsentRequest = (id: string): void => changeUnsentRequest(id, nothing)

const unsentRequest = (id: string): UnsentRequest => useUnsentRequests.getState()[id] ?? nothing

/**
 * The request of one chat or project, for as long as its field is shown. Whoever leaves the page in the middle of it
 * finds it there again.
 */
export const useUnsentRequest = (id: string) => {
  // A field that only followed the store could miss what is written as soon as it shows.
  const [request, setRequest] = useState(() => unsentRequest(id))
  const actions = useMemo(() => {
    const setterOf =
      <Part extends keyof UnsentRequest>(part: Part) =>
      (next: SetStateAction<UnsentRequest[Part]>) => {
        const before = unsentRequest(id)[part]
        changeUnsentRequest(id, { [part]: typeof next === 'function' ? next(before) : next })
        setRequest(unsentRequest(id))
      }
    return {
      setText: setterOf('text'),
      setContext: setterOf('context'),
      setChosen: setterOf('chosen'),
      ...attachmentActions(setterOf('attachments')),
    }
  }, [id])
  return { ...request, ...actions }
}
