export {
  type DesktopEnvironmentIdentity,
  getDesktopDeepLinkScheme,
  getDesktopDeepLinkSchemes,
  getDesktopEnvironmentIdentity,
} from './flavours.ts'
