import { type BuildFlags, type CompiledFlags, readBuildFlags } from '#shared/build'

/** Put in the place of this name by the build; missing while the sources run as they are. */
declare const NORVANTA_BUILD_FLAGS: CompiledFlags | undefined

export const buildFlags: BuildFlags = readBuildFlags(
  typeof NORVANTA_BUILD_FLAGS === 'undefined' ? undefined : NORVANTA_BUILD_FLAGS,
  process.env,
)
