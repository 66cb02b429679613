import type { useCameraControlsStore } from '#renderer/camera'

type Camera = Pick<ReturnType<typeof useCameraControlsStore.getState>, 'checkVideoPermissions' | 'failure'>

const failures = { noCamera: 'common:camera.empty', failed: 'common:camera.failed' } as const

/** The key of the text that says why nobody is seen although the camera is switched on; null while nothing is wrong. */
export const cameraTrouble = ({ checkVideoPermissions, failure }: Camera) => {
  if (checkVideoPermissions === 'denied') return 'common:camera.permission.no'
  return failure && failures[failure]
}
