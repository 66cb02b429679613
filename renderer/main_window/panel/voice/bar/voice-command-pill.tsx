import { useEffect, useState } from 'react'
import { styled } from 'styled-components'
import { Pill, PillLabel } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { GetCommandType } from '#shared/commands'
import { subscribe } from '#shared/events'

const SHOWN_MS = 2000

/** All that the composer's buttons leave of their line. What they press stays where it is while the pill comes and goes. */
const Room = styled.div`
  position: relative;
  flex: 1;
  align-self: stretch;
  min-width: 0;
`

/** Where large texts leave no room it covers the mode for a moment, which can still be pressed. */
const Confirmation = styled(Pill)`
  position: absolute;
  inset-block: 0;
  inset-inline-end: 0;
  width: max-content;
  max-width: max(100%, 11rem);
  height: fit-content;
  margin: auto 0;
  pointer-events: none;

  @media (prefers-reduced-motion: no-preference) {
    transition: opacity 0.2s;

    @starting-style {
      opacity: 0;
    }
  }
`

/** Confirms for a moment what was understood, before the buttons at the end of the line. */
export const VoiceCommandPill = () => {
  const [text, setText] = useState('')
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = subscribe('voiceCommandHandled', (handled) => {
      // What a face or a key commands has a name that nobody says.
      if (!handled.text || GetCommandType(handled.text) !== 'voice') return
      clearTimeout(timer)
      setText(handled.text)
      timer = setTimeout(() => setText(''), SHOWN_MS)
    })
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [])
  return (
    <Room>
      {text && (
        <Confirmation as="p" type={undefined} $variant="active">
          <Icon name="sent" />
          <PillLabel $variant="active">{text}</PillLabel>
        </Confirmation>
      )}
    </Room>
  )
}
