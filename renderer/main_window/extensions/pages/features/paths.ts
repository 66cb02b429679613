export const FEATURES_PATH = '/extensions/features'

export const featurePath = (id: string): string => `${FEATURES_PATH}/open/${encodeURIComponent(id)}`
