/**
 * Some people have nothing but their voice, or nothing but their face. Whatever they do with it, it stays with them: they
 * can bring back by the same way what they have ended, or else it comes back by itself.
 */
export { isFaceAlone, keepCameraControls, tellStaysOn } from './face-alone.ts'
export { useWaysBack } from './use-ways-back.ts'
