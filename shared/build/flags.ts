export interface BuildFlags {
  readonly disableAutoUpdater: boolean
  readonly disableAnalytics: boolean
}

type FlagName = 'DISABLE_AUTO_UPDATER' | 'DISABLE_ANALYTICS'

/** What the build itself decided; the environment has a say only where this is silent. */
export type CompiledFlags = Partial<Record<FlagName, unknown>>

export const readBuildFlags = (
  compiled: CompiledFlags | undefined,
  environment: Partial<Record<string, string>>,
): BuildFlags => {
  const flag = (name: FlagName): boolean => {
    const decided = compiled?.[name]
    return typeof decided === 'boolean' ? decided : environment[name]?.toLowerCase() === 'true'
  }
  return {
    disableAutoUpdater: flag('DISABLE_AUTO_UPDATER'),
    disableAnalytics: flag('DISABLE_ANALYTICS'),
  }
}
