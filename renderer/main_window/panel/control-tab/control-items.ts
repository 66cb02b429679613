import { GetCommandType, getCommandDisplayName } from '#shared/commands'
import type { CustomControl, Macro } from '#shared/devices'

type Translate = Parameters<typeof getCommandDisplayName>[1]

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

export const macroToItem = (
  { id, name, commands, isFavorite }: Macro,
  translate: Translate,
): PanelControlItem => ({
  kind: 'macro',
  id,
  name: name || nameOf(commands?.[0], translate),
  commands: commands ?? [],
  isFavorite: isFavorite ?? false,
})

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

/** People look for what it is called, for what they say, and for how they give it. */
export const filterPanelControlItems = (
  items: readonly PanelControlItem[],
  query: string,
  favoritesOnly: boolean,
  globalOnly: boolean,
  translate: Translate,
): PanelControlItem[] => {
  const wanted = query.trim().toLowerCase()
  const holds = (text: string) => text.toLowerCase().includes(wanted)
  return items.filter((item) => {
    if (favoritesOnly && !(item.kind === 'macro' && item.isFavorite)) return false
    if (globalOnly && item.kind !== 'global') return false
    return (
      holds(item.name) ||
      item.commands.some((command) => holds(command) || holds(getCommandDisplayName(command, translate)))
    )
  })
}
