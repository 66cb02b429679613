import type { UserAccount } from '#shared/cloud'
import { alwaysOnFeatures, type FeatureSwitch, optInFeatures } from '#shared/features'

const isIn = (features: readonly string[], name: string): name is FeatureSwitch => features.includes(name)

/** The features that are on for this account, those of everybody first. */
export const featuresOf = (account: UserAccount | null): FeatureSwitch[] => {
  const chosen = account?.userPreferences.featureFlags.filter((name) => isIn(optInFeatures, name)) ?? []
  return [...new Set([...alwaysOnFeatures, ...(chosen as FeatureSwitch[])])]
}
