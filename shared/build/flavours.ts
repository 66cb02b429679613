/** Who one build of the application is, so that it can run beside another on the same computer. */
export interface DesktopEnvironmentIdentity {
  readonly environment: 'production' | 'beta' | 'staging' | 'develop'
  readonly displayName: string
  readonly appId: string
  readonly installerName: string
  readonly deepLinkScheme: string
  /** Schemes that are registered only for older links. */
  readonly legacyDeepLinkSchemes?: readonly string[]
  /** Marks the windows of a build that isn't the production one. */
  readonly outlineColor?: string
  /** Name of the user-data folder, when it isn't the default one. */
  readonly userDataDirectory?: string
}

const production: DesktopEnvironmentIdentity = {
  environment: 'production',
  displayName: 'Norvanta',
  appId: 'com.tavicor.desktop',
  installerName: 'tavicor',
  deepLinkScheme: 'norvanta',
  legacyDeepLinkSchemes: ['tavicor'],
}

const beta: DesktopEnvironmentIdentity = {
  environment: 'beta',
  displayName: 'Norvanta Beta',
  appId: 'com.tavicor.desktop.beta',
  installerName: 'tavicor_beta',
  deepLinkScheme: 'norvanta-beta',
  outlineColor: '#7553D6',
  userDataDirectory: 'Norvanta Beta',
}

const staging: DesktopEnvironmentIdentity = {
  environment: 'staging',
  displayName: 'Norvanta Staging',
  appId: 'com.tavicor.desktop.staging',
  installerName: 'tavicor_staging',
  deepLinkScheme: 'norvanta-staging',
  outlineColor: '#D66D16',
  userDataDirectory: 'Norvanta Staging',
}

const develop: DesktopEnvironmentIdentity = {
  environment: 'develop',
  displayName: 'Norvanta Develop',
  appId: 'com.tavicor.desktop.develop',
  installerName: 'tavicor_develop',
  deepLinkScheme: 'norvanta-develop',
  legacyDeepLinkSchemes: ['norvanta-dev'],
  outlineColor: '#007F71',
  userDataDirectory: 'Norvanta Develop',
}

const flavours = new Map([
  ['beta', beta],
  ['staging', staging],
  ['develop', develop],
  ['dev', develop],
])

export const flavourNames: readonly string[] = [production, beta, staging, develop].map(
  ({ environment }) => environment,
)

/** Put in the place of this name by the build; missing while the sources run as they are. */
declare const NORVANTA_FLAVOUR: string | undefined

const ownName = typeof NORVANTA_FLAVOUR === 'undefined' ? undefined : NORVANTA_FLAVOUR

/** The flavour of that name, without one that of this build; an unknown name means the production build. */
export const getDesktopEnvironmentIdentity = (name = ownName): DesktopEnvironmentIdentity =>
  flavours.get(name ?? '') ?? production

export const getDesktopDeepLinkScheme = (name?: string): string =>
  getDesktopEnvironmentIdentity(name).deepLinkScheme

/** Every scheme that the build registers with the system, its own first. */
export const getDesktopDeepLinkSchemes = (name?: string): string[] => {
  const { deepLinkScheme, legacyDeepLinkSchemes = [] } = getDesktopEnvironmentIdentity(name)
  return [deepLinkScheme, ...legacyDeepLinkSchemes]
}
