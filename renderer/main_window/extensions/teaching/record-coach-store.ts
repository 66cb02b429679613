import { useEffect } from 'react'
import { create } from 'zustand'
import { isRecord } from '#shared/lib'
import { RECORD_WORKFLOW_COACH } from '#shared/session'

interface CoachMarks {
  /** The person has seen the tips, or skipped them. */
  hasSeenCoach: boolean
  /** A recording of theirs has become a skill. */
  hasRecorded: boolean
  /** Nobody needs to tell them any more that they can record. */
  calloutDismissed: boolean
}

interface RecordCoachState extends CoachMarks {
  markCoachSeen(): void
  markRecorded(): void
  dismissCallout(): void
  /** Takes over what another window has stored. */
  refresh(): void
}

const unmarked: CoachMarks = { hasSeenCoach: false, hasRecorded: false, calloutDismissed: false }

const readMarks = (): CoachMarks => {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(RECORD_WORKFLOW_COACH) ?? '{}')
    return isRecord(stored) ? { ...unmarked, ...stored } : unmarked
  } catch {
    return unmarked
  }
}

/** Remembers on this computer how well the person knows recordings. */
export const useRecordCoachStore = create<RecordCoachState>()((set) => {
  const mark = (marks: Partial<CoachMarks>) => {
    const all = { ...readMarks(), ...marks }
    set(all)
    localStorage.setItem(RECORD_WORKFLOW_COACH, JSON.stringify(all))
  }
  return {
    ...readMarks(),
    markCoachSeen: () => mark({ hasSeenCoach: true }),
    markRecorded: () => mark({ hasRecorded: true, calloutDismissed: true }),
    dismissCallout: () => mark({ calloutDismissed: true }),
    refresh: () => set(readMarks()),
  }
})

/** Whether the person should be told at length that they can record. */
export const useShowRecordCallout = (): boolean =>
  useRecordCoachStore(({ hasRecorded, calloutDismissed }) => !hasRecorded && !calloutDismissed)

/** Another window may have shown the tips, or made a skill. */
export const useRecordCoachSync = (): void =>
  useEffect(() => {
    const follow = ({ key }: StorageEvent) => {
      if (key === RECORD_WORKFLOW_COACH) useRecordCoachStore.getState().refresh()
    }
    window.addEventListener('storage', follow)
    return () => window.removeEventListener('storage', follow)
  }, [])
