import type { NativeAccessibility } from '#shared/accessibility'

const MODULE = 'norvanta_accessibility'

/** Null when the native module isn't installed; why it can't be loaded goes to `onFailure`. */
export const loadNativeAccessibility = async (
  onFailure: (error: unknown) => void,
): Promise<NativeAccessibility | null> => {
  try {
    const { default: module } = (await import(MODULE)) as { default: NativeAccessibility }
    return module
  } catch (error) {
    onFailure(error)
    return null
  }
}
