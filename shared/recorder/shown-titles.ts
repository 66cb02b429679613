import type { Translate } from '#shared/localization'
import { recordedActions } from './records.ts'
import { nameIn, shortened } from './steps.ts'

/** A step as it was stored, perhaps by another version. */
interface StoredStep {
  readonly toolName?: string | undefined
  readonly toolArgs?: Readonly<Record<string, unknown>> | undefined
}

/** What a title may leave out, with the names that it has in steps of the assistant. */
const details: Readonly<Record<string, string>> = { app: 'appName', url: 'url', query: 'query', text: 'text' }

/** Whether a person did it. The assistant's tool for opening programs has the same name, and other arguments. */
const isRecorded = ({ toolName = '', toolArgs = {} }: StoredStep): boolean =>
  recordedActions.some((action) => action === toolName) && (toolName !== 'open_app' || 'app' in toolArgs)

/** Says in the person's language what they did in a step; undefined for steps that no recording has. */
export const recordedTitle = (
  t: Translate,
  { toolName = '', toolArgs = {} }: StoredStep,
): string | undefined => {
  const read = (name: string) => String(toolArgs[name] ?? '').trim()
  const say = (key: string, values: Record<string, unknown> = {}) =>
    t(`common:recordWorkflow.steps.${key}`, values)
  const quote = (text: string) => text && say('name', { name: shortened(text) })
  const sayWhat = (key: string, what: string) => (what ? say(key, { what }) : undefined)
  const control = (description: string) => {
    const what = quote(nameIn(read(description)))
    const section = read('section')
    return what && section ? say('place', { what, section }) : what
  }
  switch (toolName) {
    case 'open_app':
      return sayWhat('open', read('app'))
    case 'open_url':
      return sayWhat('open', read('url'))
    case 'search':
      return sayWhat('search', quote(read('query')))
    case 'navigate':
      return sayWhat('navigate', quote(read('to')))
    case 'press':
      return sayWhat('press', read('key'))
    case 'shortcut':
      return sayWhat('press', read('keys'))
    case 'scroll':
      return read('direction') ? say(`scroll.${read('direction')}`) : undefined
    case 'click': {
      const way = read('clicks') === '2' ? 'double' : read('button') || 'left'
      return say(`click.${way}`, { what: control('target') || say('unnamed') })
    }
    case 'type': {
      const what = control('into')
      const kind = read('text') ? 'type' : 'password'
      return say(what ? `${kind}Into` : kind, { what, text: quote(read('text')) })
    }
    default:
      return undefined
  }
}

/** What is worth reading beside that title; undefined for the same steps. */
export const recordedDetails = (step: StoredStep): Record<string, unknown> | undefined =>
  isRecorded(step)
    ? Object.fromEntries(
        Object.entries(details).flatMap(([name, known]) => {
          const value = step.toolArgs?.[name]
          return value === undefined ? [] : [[known, value]]
        }),
      )
    : undefined
