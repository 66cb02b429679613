export { type BuildFlags, type CompiledFlags, readBuildFlags } from './flags.ts'
export {
  getDesktopDeepLinkScheme,
  getDesktopDeepLinkSchemes,
  getDesktopEnvironmentIdentity,
} from './flavours.ts'
export { LIB_VERSION } from './version.ts'
