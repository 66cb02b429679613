import { createCommandNames, GetCommandType, getCommandDisplayName } from '#shared/commands'
import type { CustomControl, Macro } from '#shared/devices'
import { DefaultDisplayLocale, i18n, type Translate } from '#shared/localization'

interface MacroItem {
  readonly kind: 'macro'
  readonly isFavorite: boolean
}

interface ControlItem {
  readonly kind: 'global'
  /** The phrase is followed by what to do it with. */
  readonly isPrefix: boolean
}

/** Something that can be said, or pressed in the panel. */
export type PanelControlItem = (MacroItem | ControlItem) & {
  readonly id: string | undefined
  readonly name: string
  readonly commands: readonly string[]
}

/** Finds a name for a command. A spoken one needs no other. */
const nameOf = (command: string | undefined, translate: Translate): string =>
  command && GetCommandType(command) === 'voice' ? command : getCommandDisplayName(command, translate)

/**
 * Whether a name tells no more than its phrase. A new macro is called "Say 'my address'", and keeps that when people
 * change from English to another language.
 */
const isOnlyPhrase = (name: string, command: string | undefined, translate: Translate): boolean =>
  command !== undefined &&
  name.includes(command) &&
  [translate, i18n.getFixedT(DefaultDisplayLocale)].some((t) => name === getCommandDisplayName(command, t))

export const macroToItem = (
  { id, name, commands, isFavorite }: Macro,
  translate: Translate,
): PanelControlItem => {
  const [first] = commands ?? []
  const hasOwnName = name && !isOnlyPhrase(name, first, translate)
  return {
    kind: 'macro',
    id,
    name: hasOwnName ? name : nameOf(first, translate),
    commands: commands ?? [],
    isFavorite: isFavorite ?? false,
  }
}

export const customControlToItem = ({
  id,
  name,
  commands,
  isPrefixVoiceCommand,
}: CustomControl): PanelControlItem => ({
  kind: 'global',
  id,
  name,
  commands: commands ?? [],
  isPrefix: isPrefixVoiceCommand ?? false,
})

/** By which people find an item. Put together once: somebody with thousands of them types letter after letter. */
const searched = new WeakMap<PanelControlItem, string>()
const textOf = (item: PanelControlItem, displayNameOf: (command: string) => string): string => {
  const known = searched.get(item)
  if (known !== undefined) return known
  const commands = item.commands.flatMap((command) => [command, displayNameOf(command)])
  const text = [item.name, ...commands].join('\n').toLowerCase()
  searched.set(item, text)
  return text
}

/** People look for what it is called, for what they say, and for how they give it. */
export const filterPanelControlItems = (
  items: readonly PanelControlItem[],
  query: string,
  favoritesOnly: boolean,
  globalOnly: boolean,
  translate: Translate,
): PanelControlItem[] => {
  const wanted = query.trim().toLowerCase()
  const displayNameOf = createCommandNames(translate)
  return items.filter((item) => {
    if (favoritesOnly && !(item.kind === 'macro' && item.isFavorite)) return false
    if (globalOnly && item.kind !== 'global') return false
    return wanted === '' || textOf(item, displayNameOf).includes(wanted)
  })
}
