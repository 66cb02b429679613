import { create } from 'zustand'
import { invokeFromRenderer, requestTo, useAnswer } from '#renderer/messaging'
import { useStoredPage } from '#renderer/navigation'
import type { SignOutStep } from '#renderer/session'
import { latestPage } from '#shared/lib'
import type { ScheduledSessionLink, ScheduledTask, ScheduledTaskFilter } from '#shared/schedule'

export const SCHEDULED_TASKS_PAGE_SIZE = 20

interface PageChoice {
  readonly offset?: number
  readonly query?: string
  readonly filter?: ScheduledTaskFilter
}

/** They change the tasks alone; the list comes anew once the main process says so. */
const requests = {
  setEnabled: requestTo('scheduled-tasks-set-enabled'),
  deleteTask: requestTo('scheduled-tasks-delete'),
  runNow: requestTo('scheduled-tasks-run-now'),
  ignoreMissed: requestTo('scheduled-tasks-ignore-missed'),
  ignoreInterrupted: requestTo('scheduled-tasks-ignore-interrupted'),
  createTask: requestTo('scheduled-tasks-create'),
  updateTask: requestTo('scheduled-tasks-update'),
  checkOverlap: requestTo('scheduled-tasks-overlap'),
}

interface ShownPage extends Required<PageChoice> {
  readonly items: readonly ScheduledTask[]
  /** How many pass the query and the filter. */
  readonly total: number
  /** A page has arrived. */
  readonly isLoaded: boolean
  /** There are no tasks at all: what is shown was asked for without a query or a filter. */
  readonly isEmpty: boolean

  /** Loads a page of the list. Choices that are left out stay as they are. */
  loadPage(choice?: PageChoice): Promise<void>
}

type ScheduledTasksState = typeof requests & ShownPage

const nothingYet = {
  items: [],
  total: 0,
  offset: 0,
  query: '',
  filter: 'all',
  isLoaded: false,
  isEmpty: false,
} satisfies Partial<ShownPage>

/** The page of the person's scheduled tasks that this window shows. */
export const useScheduledTasksStore = create<ScheduledTasksState>()((set, get) => {
  const askForPage = latestPage(
    (offset, choice: Pick<ShownPage, 'query' | 'filter'>) =>
      invokeFromRenderer('scheduled-tasks-page', { ...choice, offset, limit: SCHEDULED_TASKS_PAGE_SIZE }),
    SCHEDULED_TASKS_PAGE_SIZE,
  )
  return {
    ...requests,
    ...nothingYet,

    async loadPage(choice = {}) {
      const { offset, query, filter } = { ...get(), ...choice }
      set({ query, filter })
      const page = await askForPage(offset, { query, filter })
      const isLimited = query.trim() !== '' || filter !== 'all'
      if (page) set({ ...page, isLoaded: true, isEmpty: page.total === 0 && !isLimited })
    },
  }
})

/** The next user's tasks are others. */
export const scheduleSignOut: SignOutStep = {
  name: 'scheduled tasks',
  forget: () => useScheduledTasksStore.setState(nothingYet),
}

const CHANGED = 'scheduled-tasks-changed'

export const useScheduledTasksSync = (): void => useStoredPage(useScheduledTasksStore, CHANGED)

/** The task as it is now; undefined until it is known, null when there is none. */
export const useScheduledTask = (id: string): ScheduledTask | null | undefined =>
  useAnswer(CHANGED, () => invokeFromRenderer('scheduled-tasks-get', id), id)

const noTasks: readonly ScheduledTask[] = []

/** The first tasks of the list, for the first page, which is about more than them. */
export const useRecentScheduledTasks = (
  count: number,
): { readonly items: readonly ScheduledTask[]; readonly isLoaded: boolean } => {
  const page = useAnswer(
    CHANGED,
    () => invokeFromRenderer('scheduled-tasks-page', { offset: 0, limit: count, filter: 'all' }),
    count,
  )
  return { items: page?.items ?? noTasks, isLoaded: page !== undefined }
}

const noLinks: Readonly<Record<string, ScheduledSessionLink>> = {}

/** The tasks to which sessions of the history belong, by the ids of the sessions. */
export const useScheduledSessionLinks = (): Readonly<Record<string, ScheduledSessionLink>> =>
  useAnswer(CHANGED, () => invokeFromRenderer('scheduled-tasks-session-links')) ?? noLinks

/** The task to which one session of the history belongs, if any. */
export const useScheduledTaskOfSession = (sessionId: string): ScheduledSessionLink | null =>
  useAnswer(CHANGED, () => invokeFromRenderer('scheduled-tasks-of-session', sessionId), sessionId) ?? null
