/** From the face that the camera sees to the commands that it gives. */
export { detectCommandsFromFace, type FaceCommandEntry } from './detect-commands.ts'
export * from './head-mouse.ts'
export * from './measures.ts'
export * from './mouse-movement.ts'
export * from './postures.ts'
export { createFromHumanFace, type DetectedFace, type TrackedFace } from './tracked-face.ts'
export * from './trigger-values.ts'

/** Where the host of downloads keeps the models that find faces. */
export const VISION_MODELS_PATH = '/vision'
