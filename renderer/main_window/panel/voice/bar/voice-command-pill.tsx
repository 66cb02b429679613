import { useEffect, useState } from 'react'
import { styled } from 'styled-components'
import { Pill, PillLabel } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { GetCommandType } from '#shared/commands'
import { subscribe } from '#shared/events'

const SHOWN_MS = 2000

/**
 * It stands between the composer's buttons and takes no room of its own: all that people press stays where it is
 * while it comes and goes.
 */
const Confirmation = styled(Pill)<{ $buttons: number }>`
  --buttons: calc(${({ $buttons }) => $buttons} * 2.75rem);

  position: absolute;
  inset-block-end: 0.875rem;
  inset-inline-end: calc(0.5rem + var(--buttons));
  max-width: calc(100% - 11rem - var(--buttons));
  margin: 0;
  pointer-events: none;

  @media (prefers-reduced-motion: no-preference) {
    transition: opacity 0.2s;

    @starting-style {
      opacity: 0;
    }
  }
`

/** Confirms for a moment what was understood, before so many buttons at the end of the line. */
export const VoiceCommandPill = ({ buttons }: { buttons: number }) => {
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
  if (!text) return null
  return (
    <Confirmation as="p" type={undefined} $variant="active" $buttons={buttons}>
      <Icon name="sent" />
      <PillLabel $variant="active">{text}</PillLabel>
    </Confirmation>
  )
}
