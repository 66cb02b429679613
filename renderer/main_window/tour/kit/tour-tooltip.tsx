import { useEffect, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius, boxShadow, color } from '#shared/theme'
import type { TourStep } from '../steps/index.ts'
import { useStepWords, useTourStore } from '../store/index.ts'
import { StepTexts } from './step-texts.tsx'
import { TourButtons } from './tour-buttons.tsx'
import { TourProgressHeader } from './tour-progress-header.tsx'

const Tip = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  width: 22.5rem;
  max-width: calc(100vw - 1.5rem);
  padding: 0.5rem 1rem 1rem;
  border: 3px solid ${color.tertiary};
  border-radius: ${borderRadius.choice};
  background: ${({ theme }) => theme.color.background};
  box-shadow: ${boxShadow.overlay};
  color: ${({ theme }) => theme.color.text};
  font-size: 0.9375rem;
  line-height: 1.5;
  outline: none;

  h2 {
    margin: 0;
    font-size: 1.125rem;
    font-weight: 700;
    line-height: 1.35;
  }
`

/** A dialog that closes for the step puts the keyboard back to where it was before. */
const DIALOG_CLOSES_MS = 300

/** Somebody has begun a text there, and goes on with it when they come back. */
const isWriting = (element: Element | null): boolean =>
  (element instanceof HTMLTextAreaElement || element instanceof HTMLInputElement) && element.value !== ''

/** What tells that somebody looks for their own place on the page. */
const ownMoves = ['wheel', 'pointerdown', 'keydown'] as const

/** Keeps what the step is about in sight, also while its page still scrolls to a place of its own. */
const useSight = (target: unknown) =>
  useEffect(() => {
    const element = typeof target === 'string' ? document.querySelector(target) : null
    if (!element || element === document.body) return
    const sight = new IntersectionObserver((changes) => {
      if (!changes.at(-1)?.isIntersecting) element.scrollIntoView({ block: 'nearest' })
    })
    sight.observe(element)
    const stop = () => sight.disconnect()
    for (const move of ownMoves) window.addEventListener(move, stop, true)
    return () => {
      stop()
      for (const move of ownMoves) window.removeEventListener(move, stop, true)
    }
  }, [target])

/** Gives the keyboard to the tip whenever its window has it, and never takes it from another program. */
const useKeyboard = () => {
  const tip = useRef<HTMLElement>(null)
  useEffect(() => {
    const focus = () => {
      if (!isWriting(document.activeElement)) tip.current?.focus({ preventScroll: true })
    }
    const timer = setTimeout(() => {
      if (document.hasFocus() && !tip.current?.contains(document.activeElement)) focus()
    }, DIALOG_CLOSES_MS)
    window.addEventListener('focus', focus)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('focus', focus)
    }
  }, [])
  return tip
}

/** A step beside what it is about. */
export const TourTooltip = ({ step }: { step: TourStep }) => {
  const { title, texts } = useStepWords(step)
  const { t } = useTranslation()
  const [titleId, contentId] = [useId(), useId()]
  const isDone = useTourStore(({ steps, stepIndex, doneStep }) => steps[stepIndex] === doneStep)
  useSight(step.target)
  return (
    <Tip
      ref={useKeyboard()}
      role="dialog"
      tabIndex={-1}
      aria-labelledby={titleId}
      aria-describedby={contentId}
    >
      <TourProgressHeader />
      <h2 id={titleId}>{title}</h2>
      <StepTexts
        id={contentId}
        texts={isDone ? [t('tour:tour.isDone', { next: t('common:next') })] : texts}
      />
      <TourButtons />
    </Tip>
  )
}
