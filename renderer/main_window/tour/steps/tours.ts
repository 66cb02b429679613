import type { IconName } from '#shared/theme'
import { isTourKey, type TourKey } from '#shared/tours'
import { congrats } from './builders.ts'
import { dictationWarmup, microphoneIntro, pauseResumeStop, stopListeningInfo, tryOpen } from './step-sets.ts'
import type { TourStep } from './tour-step.ts'

export interface TourEntry {
  readonly key: TourKey
  /** Translation keys. */
  readonly label: string
  readonly description: string
  readonly icon: IconName
  readonly steps: readonly TourStep[]
}

const stepsOf = (key: TourKey): readonly TourStep[] => {
  if (key === 'dictation')
    return [
      ...dictationWarmup({ welcomeAsDialog: true }),
      ...pauseResumeStop(),
      congrats('tour:dictation.complete.description'),
    ]
  return [microphoneIntro(), tryOpen('tour:microphone.tryOpen.title'), stopListeningInfo()]
}

/** The tour with its steps; nothing for a key that it doesn't know. */
export const getTourStepsForKey = (key: string): TourEntry | undefined =>
  isTourKey(key)
    ? {
        key,
        label: `tour:${key}.tourLabel`,
        description: `tour:${key}.learn`,
        icon: 'microphone',
        steps: stepsOf(key),
      }
    : undefined
