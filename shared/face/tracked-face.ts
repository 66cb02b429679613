type Triple = readonly (number | undefined)[]

/** What of a detector's face is read. Its landmarks stand in groups, in pixels of the camera's picture. */
export interface DetectedFace {
  readonly annotations: Readonly<Record<string, readonly Triple[] | undefined>>
  /** Left, top, width and height. */
  readonly box: readonly number[]
  readonly rotation?: {
    /** In radians. */
    readonly angle?: { readonly pitch?: number; readonly yaw?: number; readonly roll?: number } | null
  } | null
}

export interface FacePoint {
  readonly x: number
  readonly y: number
  readonly z: number
}

interface Box {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** A face as commands are read from it. */
export interface TrackedFace {
  readonly leftEyebrowPoints?: readonly FacePoint[]
  readonly rightEyebrowPoints?: readonly FacePoint[]
  readonly leftEyePoints?: readonly FacePoint[]
  readonly rightEyePoints?: readonly FacePoint[]
  readonly nosePoints?: readonly FacePoint[]
  readonly innerLipPoints?: readonly FacePoint[]
  readonly outerLipPoints?: readonly FacePoint[]
  readonly medianLinePoints?: readonly FacePoint[]
  readonly boundingBox?: Box
  readonly pitchDegrees: number
  readonly yawDegrees: number
  readonly rollDegrees: number
  /** When it was seen, in milliseconds: pictures come more or less often. */
  readonly seenAt: number
}

export const toRoundedDegrees = (radians: number): number => Math.round((180 * radians) / Math.PI)

export const createFromHumanFace = (face: DetectedFace, seenAt = Date.now()): TrackedFace => {
  const points = (...groups: readonly string[]): FacePoint[] =>
    groups.flatMap((group) => (face.annotations[group] ?? []).map(([x = 0, y = 0, z = 0]) => ({ x, y, z })))
  const eye = (side: 'left' | 'right') =>
    points(...['Upper', 'Lower'].flatMap((lid) => [0, 1, 2].map((row) => `${side}Eye${lid}${row}`)))
  const [x = 0, y = 0, width = 0, height = 0] = face.box
  const { pitch = 0, yaw = 0, roll = 0 } = face.rotation?.angle ?? {}
  return {
    leftEyebrowPoints: points('leftEyebrowUpper', 'leftEyebrowLower'),
    rightEyebrowPoints: points('rightEyebrowUpper', 'rightEyebrowLower'),
    leftEyePoints: eye('left'),
    rightEyePoints: eye('right'),
    nosePoints: points('noseTip', 'noseBottom', 'noseLeftCorner', 'noseRightCorner'),
    innerLipPoints: points('lipsUpperInner', 'lipsLowerInner'),
    outerLipPoints: points('lipsUpperOuter', 'lipsLowerOuter'),
    medianLinePoints: points('silhouette'),
    boundingBox: { x, y, width, height },
    pitchDegrees: toRoundedDegrees(pitch),
    yawDegrees: toRoundedDegrees(yaw),
    rollDegrees: toRoundedDegrees(roll),
    seenAt,
  }
}
