import type { DetectedIntents } from '#shared/command-engine'
import { LocalDeviceControlIds, RemoteDeviceControlIds } from '#shared/commands'
import type { CustomControl, UserDeviceProfile } from '#shared/devices'

/** By the name that counts, everything that it may be called. */
export type EntityOptions = Readonly<Record<string, readonly string[]>>

/** What a classifier learns: phrases with what they stand for, and the names that may occur in them. */
export interface Corpus {
  /** Two letters. */
  readonly locale: string
  readonly data: readonly { readonly intent: string; readonly utterances: readonly string[] }[]
  readonly entities: Readonly<Record<string, EntityOptions>>
}

/** They are about the recogniser itself, and a guess would change how the next phrase is heard. */
const neverGuessed: readonly string[] = [
  LocalDeviceControlIds.NorvantaStartOptimisticMode,
  LocalDeviceControlIds.NorvantaStopOptimisticMode,
]

/** As somebody would say it. */
const spoken = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[.,/#!$%^&*;:{}=\-_~()`]/g, '')
    .replace(/\s{2,}/g, ' ')
    .trim()
const withoutSystem = (name: string): string => name.replace(/\s*-\s*(?:mac|windows)\s*$/i, '').trim()

const namesOf = (names: readonly string[], formsOf: (name: string) => readonly string[]): EntityOptions =>
  Object.fromEntries(names.filter(Boolean).map((name) => [name, [...new Set(formsOf(name))].filter(Boolean)]))

export const entitiesOf = (appNames: readonly string[], profiles: readonly UserDeviceProfile[]) => ({
  applications: namesOf(appNames, (name) => [name, spoken(name)]),
  profiles: namesOf(
    profiles.map(({ name }) => name),
    (name) => [name, spoken(name), withoutSystem(name)],
  ),
})

export const convertProfileToCorpus = (
  { configuration, defaultLocale }: UserDeviceProfile,
  controls: readonly CustomControl[],
  entities: Corpus['entities'],
): Corpus => {
  const macros = (configuration.macros ?? []).map(({ name, commands }, place) => ({
    intent: `macro.${place}.${name}`,
    // Keys, faces and buttons give the others.
    utterances: (commands ?? []).filter((command) => !command.includes('_')),
  }))
  const own = controls
    .filter(({ id }) => !neverGuessed.includes(id))
    .map(({ id, commands }) => ({ intent: `control.${id}`, utterances: commands }))
  const named = Object.keys(entities).map((name) => ({ intent: `entity.${name}`, utterances: [`@${name}`] }))
  return {
    locale: (defaultLocale ?? 'en').slice(0, 2),
    data: [...macros, ...own, ...named].filter(({ utterances }) => utterances.length > 0),
    entities,
  }
}

const entityOfControl: Readonly<Record<string, string>> = {
  [RemoteDeviceControlIds.NorvantaOpenApp]: 'applications',
  [LocalDeviceControlIds.NorvantaChangeProfile]: 'profiles',
  // A button can have any name, so no list of names belongs to this control.
  [LocalDeviceControlIds.NorvantaClickByName]: 'none',
}

/** Leaves out names that the best guess can do nothing with: no profile is opened like a program. */
export const validateEntityForIntent = ({ classifications, entities }: DetectedIntents): DetectedIntents => {
  const [kind, id = ''] = classifications[0]?.intent.split('.') ?? []
  const wanted = kind === 'control' ? entityOfControl[id] : undefined
  return { classifications, entities: entities.filter(({ entity }) => !wanted || entity === wanted) }
}
