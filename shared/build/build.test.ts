import { expect, test } from 'vitest'
import { readBuildFlags } from './flags.ts'
import { flavourNames, getDesktopDeepLinkSchemes, getDesktopEnvironmentIdentity } from './flavours.ts'

test.each([
  [undefined, 'production', ['norvanta', 'tavicor']],
  ['anything', 'production', ['norvanta', 'tavicor']],
  ['constructor', 'production', ['norvanta', 'tavicor']],
  ['dev', 'develop', ['norvanta-develop', 'norvanta-dev']],
  ['beta', 'beta', ['norvanta-beta']],
  ['staging', 'staging', ['norvanta-staging']],
])('the name %s is the %s build with its schemes', (name, environment, schemes) => {
  expect(getDesktopEnvironmentIdentity(name).environment).toBe(environment)
  expect(getDesktopDeepLinkSchemes(name)).toEqual(schemes)
})

test.each([
  [undefined, 'TRUE', true],
  [undefined, 'False', false],
  [undefined, '1', false],
  [undefined, undefined, false],
  [{ DISABLE_AUTO_UPDATER: false }, 'true', false],
  [{ DISABLE_AUTO_UPDATER: 'false' }, 'true', true],
])('a build of %o in an environment of %s has the updater off: %s', (compiled, variable, off) => {
  expect(readBuildFlags(compiled, { DISABLE_AUTO_UPDATER: variable })).toEqual({
    disableAutoUpdater: off,
    disableAnalytics: false,
  })
})

test('builds of all flavours can be installed side by side', () => {
  const identities = flavourNames.map(getDesktopEnvironmentIdentity)
  for (const key of ['displayName', 'appId', 'installerName', 'userDataDirectory'] as const)
    expect(new Set(identities.map((identity) => identity[key])).size).toBe(flavourNames.length)
  const schemes = flavourNames.flatMap(getDesktopDeepLinkSchemes)
  expect(new Set(schemes).size).toBe(schemes.length)
})
