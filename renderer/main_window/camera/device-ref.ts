import type { UserDevice } from '#shared/devices'

/** The device that the panel controls, as it is now. Its settings count from the next picture on. */
export const deviceRef: { current: UserDevice | undefined } = { current: undefined }
