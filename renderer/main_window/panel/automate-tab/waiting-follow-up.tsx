import { BackToText } from '../composer/index.ts'
import { goBackTo, keepFollowUp, useFollowUps } from './follow-ups.ts'

/** Leads back to a text that somebody was writing below another result, when a run took its place. */
export const WaitingFollowUp = () => {
  const { waiting } = useFollowUps()
  return (
    waiting && (
      <BackToText
        text={waiting.text}
        onClick={() => void goBackTo(waiting)}
        onRemove={() => keepFollowUp('', waiting)}
      />
    )
  )
}
