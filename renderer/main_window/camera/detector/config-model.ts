import type { Config } from '@vladmandic/human'

const off = { enabled: false }

/** How faces are looked for. Only what commands are read from, since it happens for every picture. */
export const HUMAN_CONFIG_MODEL = {
  debug: false,
  warmup: 'none',
  filter: off,
  face: {
    enabled: true,
    detector: { rotation: true, maxDetected: 1, minSize: 50, iouThreshold: 0.01, minConfidence: 0.2 },
    mesh: { enabled: true },
    iris: off,
    description: off,
    emotion: off,
  },
  body: off,
  hand: off,
  object: off,
  gesture: off,
} satisfies Partial<Config>
