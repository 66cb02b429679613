export {
  getDesktopDeepLinkScheme,
  getDesktopDeepLinkSchemes,
  getDesktopEnvironmentIdentity,
} from './flavours.ts'
export { LIB_VERSION } from './version.ts'
