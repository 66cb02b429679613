import { useEffect, useState } from 'react'
import { withoutSpelled } from '#renderer/controls/landing'
import { GetCommandType } from '#shared/commands'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'

export interface Heard {
  /** The words that were said last, or so far. */
  readonly text: string
  /** Something was done for it. */
  readonly hasActed: boolean
  /** Nothing is to come of it. */
  readonly isUnknown: boolean
}

const nothing: Heard = { text: '', hasActed: false, isUnknown: false }

/** Follows what people say, and whether it was understood, until they say something else. */
export const useHeardText = (): Heard => {
  const [heard, setHeard] = useState(nothing)
  useEffect(() => {
    let isOver = true
    /** Whether the last thing was done for a text that somebody wrote. */
    let isWritten = false
    /** Whether it isn't known yet what came of the phrase. */
    let isWaiting = false
    const hear = (text: string, isEnd: boolean) => {
      const isNew = isOver
      if (isNew) isWaiting = false
      isOver = isEnd
      isWritten = false
      setHeard((before) => ({
        ...nothing,
        text: withoutSpelled(text),
        hasActed: before.hasActed && !isNew,
      }))
    }
    return together(
      subscribe('voiceCommandPartial', ({ text }) => hear(text, false)),
      subscribe('voiceCommandDictation', ({ text }) => hear(text, true)),
      subscribe('voiceCommandFinal', ({ text, isVoice = true }) => {
        if (isVoice) hear(text, true)
        else isWritten = true
      }),
      subscribe('voiceCommandUnknown', ({ text }) => {
        // It takes a while to be sure, and the next sentence may have begun.
        const isLatest = ({ text: last }: Heard) => (text ? last === withoutSpelled(text) : isOver)
        setHeard((before) =>
          isLatest(before) && !(text && before.hasActed)
            ? { ...nothing, text: text && before.text, isUnknown: true }
            : before,
        )
      }),
      subscribe('voiceUtteranceEnded', () => {
        isOver = true
      }),
      subscribe('voiceCommandHandled', ({ text, hasResult = false }) => {
        // What a face or a key commands has a name that nobody says.
        if (!text || GetCommandType(text) !== 'voice') return
        // It may be done before all others have been told of the phrase.
        queueMicrotask(() => {
          if (isWritten) return
          // The phrase itself is told of as well, before or after what it does.
          isWaiting ||= hasResult
          setHeard((before) => ({ ...before, hasActed: !isWaiting }))
        })
      }),
      subscribe('voiceCommandResult', ({ isSuccess }) => {
        if (isWaiting || !isSuccess) setHeard((before) => ({ ...before, hasActed: isSuccess }))
        isWaiting = false
      }),
    )
  }, [])
  return heard
}
