import { type KeyboardEvent, lazy, Suspense } from 'react'
import { styled } from 'styled-components'
import { useSolidWindow } from '#renderer/composer'
import { TourLayer, useTourStore } from '#renderer/tour'
import { focusField, isLetter } from '../focus/index.ts'
import { keyboardReturn } from '../voice/index.ts'

const TourHost = lazy(async () => ({ default: (await import('#renderer/tour/kit')).TourHost }))

/** Hears what is pressed in the tip, wherever that is drawn. */
const Frame = styled.div.attrs({ role: 'presentation' })`
  display: contents;
`

/** Whoever writes means the panel's field. */
const followLetter = ({ nativeEvent }: KeyboardEvent) => {
  if (isLetter(nativeEvent)) focusField()
}

/** The panel's part of a tour. Its buttons give the keyboard back to the program that people work in. */
export const PanelTour = () => {
  const isShown = useTourStore(({ steps, stepIndex, source }) => steps[stepIndex]?.targetWindow === source)
  useSolidWindow(isShown)
  return (
    <Frame {...keyboardReturn} onKeyDown={followLetter}>
      <TourLayer />
      <Suspense fallback={null}>{isShown && <TourHost />}</Suspense>
    </Frame>
  )
}
