import type { TFunction } from 'i18next'
import type { Weight } from '#renderer/design-system/progress'
import { connectorOf } from '#shared/consent'
import type { WorkflowActionRequest, WorkflowConsent } from '#shared/workflow'

const APPROVAL = 'common:smartTasks.aiWorkflows.approval'

interface Question {
  readonly text: string
  readonly weight: Weight
  /** On the button that agrees, where it isn't the usual one. */
  readonly confirm?: string
}

/** How people are asked, by what they would agree to. */
const questions: Readonly<Record<WorkflowConsent['to'], Question>> = {
  run: { text: 'runCommand', weight: 'caution', confirm: 'confirmRun' },
  script: { text: 'runScript', weight: 'caution', confirm: 'confirmScript' },
  guarded: { text: 'guarded', weight: 'caution' },
  delete: { text: 'deletePath', weight: 'caution', confirm: 'confirmDelete' },
  lose: { text: 'lose', weight: 'danger', confirm: 'confirmDelete' },
  agree: { text: 'agree', weight: 'caution' },
  send: { text: 'send', weight: 'caution' },
  press: { text: 'press', weight: 'caution' },
  overwrite: { text: 'overwrite', weight: 'caution' },
  program: { text: 'program', weight: 'caution' },
  tell: { text: 'tell', weight: 'caution' },
  connect: { text: 'connect', weight: 'caution' },
}

const questionsOf = ({ consents = [] }: WorkflowActionRequest) =>
  consents.flatMap(({ to }) => questions[to] ?? [])

/** How much is at stake with a call. */
export const weightOf = (call: WorkflowActionRequest): Weight => {
  const weights = questionsOf(call).map(({ weight }) => weight)
  return (['danger', 'caution'] as const).find((weight) => weights.includes(weight)) ?? 'calm'
}

/** The words of the button that agrees to all calls. One consent to different things bears the name of none. */
export const confirmText = (t: TFunction, calls: readonly WorkflowActionRequest[]): string => {
  const names = calls.flatMap((call) => {
    const asked = questionsOf(call)
    return asked.length > 0 ? asked.map(({ confirm = 'approve' }) => confirm) : ['approve']
  })
  const [name = 'approve', ...others] = new Set(names)
  return t(`${APPROVAL}.${others.length > 0 ? 'approve' : name}`)
}

/** A connector may be called like anything else. */
const targetName = (t: TFunction, target: string): string => {
  const name = connectorOf(target)
  return name === null ? target : t(`${APPROVAL}.connector`, { name })
}

/** Some places have no name of their own. */
const placeName = (t: TFunction, place: string): string =>
  ['files', 'selection', 'unknown'].includes(place) ? t(`${APPROVAL}.${place}`) : targetName(t, place)

/** Describes a call on its card: what a yes would mean, why it is asked, and how long the yes holds. */
export const describeCall = (t: TFunction, call: WorkflowActionRequest): readonly string[] => {
  const { consents = [], description = '' } = call
  if (consents.length === 0) return description ? [description] : []
  const lines = consents.flatMap(({ to, target: place, isLasting, readBefore = [] }) => {
    const target = targetName(t, place)
    const places = readBefore.map((place) => placeName(t, place)).join(', ')
    const question = questions[to]
    return [
      ...(question ? [t(`${APPROVAL}.${question.text}`, { target })] : []),
      ...(places ? [t(`${APPROVAL}.readBefore`, { places })] : []),
      ...(isLasting ? [t(`${APPROVAL}.holds`, { target })] : []),
    ]
  })
  return [...new Set(lines)]
}
