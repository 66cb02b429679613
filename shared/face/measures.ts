import type { FacePoint, TrackedFace } from './tracked-face.ts'

type Face = TrackedFace | null | undefined
interface Place {
  readonly x: number
  readonly y: number
}

/** How far two points are apart in the picture, or null when one is missing. */
export const pointDistance = (a: Place | undefined, b: Place | undefined): number | null =>
  a && b ? Math.hypot(a.x - b.x, a.y - b.y) : null

export const medianPointDistance = (points: readonly FacePoint[], to: FacePoint | undefined): number => {
  const distances = points
    .map((point) => pointDistance(point, to))
    .filter((distance) => distance !== null)
    .sort((a, b) => a - b)
  const middle = distances.length / 2
  const upper = distances[Math.floor(middle)] ?? 0
  return Number.isInteger(middle) ? (upper + (distances[middle - 1] ?? 0)) / 2 : upper
}

export const boxCentre = (face: Face): Place => {
  const box = face?.boundingBox
  return box ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : { x: 0, y: 0 }
}
export const boxArea = (face: Face): number =>
  face?.boundingBox ? face.boundingBox.width * face.boundingBox.height : 0

export const eyeDistance = (face: Face): number =>
  pointDistance(face?.leftEyePoints?.[0], face?.rightEyePoints?.[0]) ?? 0
/** How far the mouth is open. */
export const innerLipSpan = (face: Face): number =>
  pointDistance(face?.innerLipPoints?.[4], face?.innerLipPoints?.[14]) ?? 0
/** How wide the mouth is. */
export const outerLipSpan = (face: Face): number =>
  pointDistance(face?.outerLipPoints?.[9], face?.outerLipPoints?.[19]) ?? 0

/** A part of a whole that may not be there. */
const ratio = (part: number, whole: number): number => (whole === 0 ? 0 : part / whole)

// People sit nearer to the camera or further away, so everything is measured against their own face.
export const mouthOpenRatio = (face: Face): number => ratio(innerLipSpan(face), outerLipSpan(face))
export const smileRatio = (face: Face): number => ratio(outerLipSpan(face), eyeDistance(face))

const eyebrowHeight = (face: Face, eyebrow?: readonly FacePoint[], eye?: readonly FacePoint[]): number =>
  eyebrow && eye ? ratio(medianPointDistance(eyebrow, eye[0]), eyeDistance(face)) : 0
export const leftEyebrowHeight = (face: Face): number =>
  eyebrowHeight(face, face?.leftEyebrowPoints, face?.leftEyePoints)
export const rightEyebrowHeight = (face: Face): number =>
  eyebrowHeight(face, face?.rightEyebrowPoints, face?.rightEyePoints)

const difference = (now: number, before: number): number => (Number.isNaN(now - before) ? 0 : now - before)
export const getLeanDistance = (face: TrackedFace, baseline: TrackedFace): number =>
  pointDistance(boxCentre(face), boxCentre(baseline)) ?? 0
export const getTurnDistance = (face: TrackedFace, baseline: TrackedFace): number =>
  difference(face.yawDegrees, baseline.yawDegrees)
export const getPitchDistance = (face: TrackedFace, baseline: TrackedFace): number =>
  difference(face.pitchDegrees, baseline.pitchDegrees)
export const getTiltDistance = (face: TrackedFace, baseline: TrackedFace): number =>
  difference(face.rollDegrees, baseline.rollDegrees)
