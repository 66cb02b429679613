import { create } from 'zustand'
import { publish } from '#shared/events'
import { createUUID } from '#shared/lib'
import { getTourStepsForKey, type TourStep, type TourWindow } from '../steps/index.ts'

/** Marks what this window begins, so that it doesn't take it for news when it comes back. */
export const initiatorRef = { current: createUUID() }

export type Direction = 'next' | 'prev'

/** What is said in the place of a step's own words, as translation keys. */
export interface TourTrouble {
  readonly title?: string
  readonly texts: readonly string[]
}

interface TourState {
  /** The window that this store lives in. */
  readonly source: TourWindow
  /** Empty while no tour runs. */
  readonly tourKey: string
  readonly steps: readonly TourStep[]
  readonly stepIndex: number
  readonly lastDirection: Direction
  /** The step that asks for something which is as it should be already, such as a microphone that is on. */
  readonly doneStep: TourStep | null
  /** Keeps people from doing what the step is about. */
  readonly trouble: TourTrouble | null

  /** Begins a tour in both windows. A key that isn't known changes nothing. */
  startTourFromKey(initiator: string, tourKey: string, stepIndex?: number): void
  /** Goes one step on or back; after the last one the tour ends. */
  handleStepChange(direction: Direction): void
  handleStopTour(initiator: string, skipped: boolean): void
  /** Goes where the other window is. */
  updateStepIndex(initiator: string, stepIndex: number, tourKey: string): void
}

const noTour = { tourKey: '', steps: [], stepIndex: 0, lastDirection: 'next' } as const

/** The guided tour that runs, which the main window and the panel show together. */
export const useTourStore = create<TourState>()((set, get) => ({
  ...noTour,
  doneStep: null,
  trouble: null,
  source: document.documentElement.dataset.desktopWindowKind === 'overlay' ? 'panel' : 'main',

  startTourFromKey(initiator, tourKey, stepIndex = 0) {
    const steps = getTourStepsForKey(tourKey)?.steps
    if (!steps?.[stepIndex]) return
    set({ tourKey, steps, stepIndex, lastDirection: 'next' })
    if (initiator === initiatorRef.current) publish('tourStarted', { initiator, tourKey, stepIndex })
  },
  handleStepChange(direction) {
    const { tourKey, steps, stepIndex: current, handleStopTour } = get()
    if (!tourKey) return
    const initiator = initiatorRef.current
    const stepIndex = current + (direction === 'next' ? 1 : -1)
    if (stepIndex === steps.length) return handleStopTour(initiator, false)
    if (stepIndex < 0) return
    set({ stepIndex, lastDirection: direction })
    publish('tourStepChanged', { initiator, tourKey, stepIndex })
  },
  handleStopTour(initiator, skipped) {
    const { tourKey, stepIndex } = get()
    if (!tourKey) return
    set(noTour)
    if (initiator === initiatorRef.current) publish('tourEnded', { initiator, tourKey, stepIndex, skipped })
  },
  updateStepIndex(initiator, stepIndex, tourKey) {
    const state = get()
    if (state.tourKey !== tourKey) return state.startTourFromKey(initiator, tourKey, stepIndex)
    if (!state.steps[stepIndex]) return
    set({ stepIndex, lastDirection: stepIndex < state.stepIndex ? 'prev' : 'next' })
  },
}))
