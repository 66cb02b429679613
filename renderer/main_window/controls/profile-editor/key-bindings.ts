import type { CommandKeyMapping, KeybindingViewModel } from '#shared/devices'

const withoutCommands = (binding: KeybindingViewModel): KeybindingViewModel => ({ ...binding, commands: [] })

/** Every key that there is, with the profile's inputs; without any of these no key has inputs. */
export const getAggregateKeybindings = (
  defaults: readonly KeybindingViewModel[],
  bindings: readonly KeybindingViewModel[] | null | undefined,
): KeybindingViewModel[] => {
  const own = new Map((bindings ?? []).map((binding) => [binding.key, binding]))
  const all = defaults.map((binding) => own.get(binding.key) ?? binding)
  const isBound = all.some(({ key, commands }) => own.has(key) && commands.length > 0)
  return isBound ? all : all.map(withoutCommands)
}

/** Back to the form in which profiles are stored. */
export const keybindsFromDisplayModel = (bindings: readonly KeybindingViewModel[]): CommandKeyMapping[] =>
  bindings.map(({ key, commands }) => ({ key, commands: commands.map(({ command }) => command) }))
