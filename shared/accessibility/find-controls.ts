import { QueryType } from './native-module.ts'

/** The properties of a control that a search compares, whatever its system tells. */
export interface Control {
  readonly name: string
  readonly controlType: string
  readonly isEnabled: boolean
  readonly isShowing: boolean
  readonly isInteractive: boolean
  readonly isFocusable: boolean
  /** Its numbers, joined by full stops. */
  readonly runtimeIds: string
}

/**
 * Nobody says brackets, quotation marks and other signs of a sentence, nor the dots of buttons that open something, the
 * one before a kind of file or the colon behind the label of a field.
 */
const spoken = (name: string): string =>
  name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/["“”„«»()[\]]|(?<!\p{L})['‘’]|['‘’](?!\p{L})|(?<!\S)\.(?=\p{L})/gu, '')
    .replace(/(?<=\p{L}\p{M}*)[!?,;、。](?=\s|$)|[¡¿](?=\p{L})/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/[\s.…:]+$/, '')
    .trim()

/** People who see "Keywords (optional)" call it "keywords". */
export const withoutBrackets = (name: string): string => name.replace(/[(（][^()（）]*[)）]/gu, ' ')
const spokenShort = (name: string): string => spoken(withoutBrackets(name))

const isNamed = ({ name }: Control, value: string): boolean => {
  const wanted = spoken(value)
  return wanted !== '' && (spoken(name) === wanted || spokenShort(name) === wanted)
}

/** Finds the first of many that is called by one of these names, as a press by name does. */
export const indexOfNamed = <Entry>(
  entries: readonly Entry[],
  nameOf: (entry: Entry) => string,
  names: readonly string[],
): number => {
  const wanted = new Set(names.map(spoken).filter((name) => name !== ''))
  return entries.findIndex((entry) => {
    const name = nameOf(entry)
    return wanted.has(spoken(name)) || wanted.has(spokenShort(name))
  })
}

/** Leaves out controls that have one of these names only without what stands in brackets, if another has it whole. */
export const wholeNamesFirst = <Named extends { readonly name: string }>(
  controls: readonly Named[],
  names: readonly string[],
): readonly Named[] => {
  const wanted = new Set(names.map(spoken))
  const whole = controls.filter(({ name }) => wanted.has(spoken(name)) || !wanted.has(spokenShort(name)))
  return whole.length > 0 ? whole : controls
}

const modifier = '(?:(?:alt|cmd|command|control|ctrl|maj|option|shift|strg|umschalt)\\s?[-+]\\s?|[⌘⌃⌥⇧])'
/** Keys that do the same as a control, as many a program adds them to its name: "Bold (Ctrl+B)". */
const shortcut = new RegExp(`[(（](?:${modifier}+[^\\s()（）]{1,9}|\\p{L}|F\\d{1,2})[)）]`, 'giu')

/**
 * Leaves out controls that have one of these names only without the words in their brackets. Whoever has read "Continue
 * (delete account)" doesn't mean it by "Continue"; the number in "Inbox (3)" may have changed since.
 */
export const wholeNamesOnly = <Named extends { readonly name: string }>(
  controls: readonly Named[],
  names: readonly string[],
): readonly Named[] => {
  const wanted = new Set(names.map(spoken))
  const hasWords = (name: string) => /[([（［][^)\]）］]*\p{L}/u.test(name.replace(shortcut, ''))
  return controls.filter(({ name }) => wanted.has(spoken(name)) || !hasWords(name))
}

const isTrue = (value: string): boolean => value.toLowerCase() === 'true'

const tests: Record<QueryType, (control: Control, value: string) => boolean> = {
  [QueryType.ControlType]: ({ controlType }, value) => controlType === value,
  [QueryType.IsEnabled]: ({ isEnabled }, value) => isEnabled === isTrue(value),
  [QueryType.Name]: isNamed,
  [QueryType.RuntimeIds]: ({ runtimeIds }, value) => runtimeIds === value,
  [QueryType.IsKeyboardFocusable]: ({ isFocusable }, value) => isFocusable === isTrue(value),
  [QueryType.ExcludeIsOffScreen]: ({ isShowing }, value) => !isTrue(value) || isShowing,
}

export interface ControlQuery {
  readonly onlyShowing: boolean
  matches(control: Control): boolean
}

/**
 * Values of one type are alternatives, and of every type one must hold. What is disabled can't be clicked and
 * is left out unless it is asked for.
 */
export const readQuery = (types: readonly QueryType[], values: readonly string[]): ControlQuery => {
  const groups = new Map<QueryType, string[]>()
  types.forEach((type, at) => {
    groups.set(type, [...(groups.get(type) ?? []), values[at] ?? ''])
  })
  if (!groups.has(QueryType.IsEnabled)) groups.set(QueryType.IsEnabled, ['true'])
  return {
    onlyShowing: groups.get(QueryType.ExcludeIsOffScreen)?.some(isTrue) ?? false,
    matches: (control) =>
      [...groups].every(([type, wanted]) => wanted.some((value) => tests[type](control, value))),
  }
}

/**
 * The controls that match, from top to bottom. A table's cell that has its name from the button inside it is
 * left out: the button is meant.
 */
export const findControls = <Node extends { readonly children: readonly Node[] }>(
  node: Node,
  query: ControlQuery,
  controlOf: (node: Node) => Control,
): readonly Node[] => {
  const inside = node.children.flatMap((child) => findControls(child, query, controlOf))
  const control = controlOf(node)
  const isMeant =
    control.isInteractive &&
    query.matches(control) &&
    !inside.some((other) => {
      const { name } = controlOf(other)
      return name !== '' && spoken(name) === spoken(control.name)
    })
  return isMeant ? [node, ...inside] : inside
}
