import { type NotificationMaker, notify } from '#main/shell/windows'
import { i18n } from '#shared/localization'
import type { ScheduledTask } from '#shared/schedule'

const TEXTS = 'common:scheduledTasks.notify'

interface NotifierParts {
  readonly Notification: NotificationMaker
  /** Brings the main window forward with the person's tasks. */
  readonly openScheduledTasksPage: () => void
}

type Named = Pick<ScheduledTask, 'name'>

/** Has the system tell people of their scheduled tasks. */
export class ScheduledTaskNotifier {
  readonly #parts: NotifierParts

  constructor(parts: NotifierParts) {
    this.#parts = parts
  }

  notifyRunStarted({ name }: Named): void {
    this.#show('runStarted.title', i18n.t(`${TEXTS}.runStarted.body`, { name }))
  }

  /** Once for all of them, which were missed because the assistant was busy, or because the application wasn't there. */
  notifyMissed(tasks: readonly Named[], wasBusy: boolean): void {
    const [first, ...others] = tasks
    if (!first) return
    const one = wasBusy ? 'missed.busyOne' : 'missed.bodyOne'
    const many = wasBusy ? 'missed.busyMany' : 'missed.bodyMany'
    const text =
      others.length === 0
        ? i18n.t(`${TEXTS}.${one}`, { name: first.name })
        : i18n.t(`${TEXTS}.${many}`, { count: tasks.length })
    this.#show('missed.title', text)
  }

  #show(titleKey: string, text: string): void {
    const { Notification, openScheduledTasksPage } = this.#parts
    const title = i18n.t(`${TEXTS}.${titleKey}`)
    notify(Notification, { title, text, isSilent: false, onClick: openScheduledTasksPage })
  }
}
