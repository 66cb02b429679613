import type { NativeAccessibility } from '#shared/accessibility'

const MODULE = 'norvanta_accessibility'

const isMissing = (error: unknown): boolean =>
  error instanceof Error && 'code' in error && error.code === 'ERR_MODULE_NOT_FOUND'

/**
 * The native module that is installed on this computer, else what we bring along for its system. Null when there is
 * neither; why one can't be loaded goes to `onFailure`.
 */
export const loadNativeAccessibility = async (
  openOwn: () => Promise<NativeAccessibility>,
  onFailure: (error: unknown) => void,
): Promise<NativeAccessibility | null> => {
  try {
    const { default: module } = (await import(MODULE)) as { default: NativeAccessibility }
    return module
  } catch (error) {
    if (!isMissing(error)) onFailure(error)
  }
  try {
    return await openOwn()
  } catch (error) {
    onFailure(error)
    return null
  }
}
