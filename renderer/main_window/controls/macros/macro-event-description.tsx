import { Fragment } from 'react'
import { styled } from 'styled-components'
import type { MacroEvent } from '#shared/devices'
import { useStepSentences } from './use-step-sentences.ts'

const Words = styled.span`
  min-width: 0;
  white-space: pre-wrap;
  overflow-wrap: anywhere;

  strong {
    font-weight: 600;
  }
`

/** One step in words. */
export const MacroEventDescription = ({ event }: { event: MacroEvent }) => {
  const sentences = useStepSentences()(event)
  return (
    <Words>
      {sentences.map((parts, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place
        <Fragment key={line}>
          {line > 0 && <br />}
          {parts.map(({ text, isStrong }, index) => {
            const Piece = isStrong ? 'strong' : 'span'
            // biome-ignore lint/suspicious/noArrayIndexKey: a piece is its place
            return <Piece key={index}>{text}</Piece>
          })}
        </Fragment>
      ))}
    </Words>
  )
}
