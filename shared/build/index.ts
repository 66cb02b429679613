export { type BuildFlags, type CompiledFlags, readBuildFlags } from './flags.ts'
export {
  type DesktopEnvironmentIdentity,
  /** @public Installed builds are made for each of them. */
  flavourNames,
  getDesktopDeepLinkScheme,
  getDesktopDeepLinkSchemes,
  getDesktopEnvironmentIdentity,
} from './flavours.ts'
export { LIB_VERSION } from './version.ts'
