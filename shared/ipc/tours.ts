import type { TopicPayload } from '#shared/events'

/** Where a tour is, as each window that shows it has to know. */
export interface RunningTour {
  readonly tourKey: string
  readonly stepIndex: number
}

/** What a window announces of a tour; the main process tells the other one, under the same name. */
interface TourAnnouncements {
  tourStarted: (step: TopicPayload<'tourStarted'>) => void
  tourStepChanged: (step: TopicPayload<'tourStepChanged'>) => void
  tourEnded: (end: TopicPayload<'tourEnded'>) => void
}

export interface TourChannels {
  requests: {
    /** For a window that loads in the middle of a tour. */
    'tour-running': () => RunningTour | null
  }
  toMain: TourAnnouncements
  toWindows: TourAnnouncements
}
