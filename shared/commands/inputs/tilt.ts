import { described } from './description.ts'

/** Movements of a phone or tablet. */
export const TiltControls = ['shake', 'tiltup', 'tiltdown', 'tiltright', 'tiltleft'] as const

export const TiltControlDescription = [
  described('tiltup', 'motion.up'),
  described('tiltdown', 'motion.down'),
  described('tiltleft', 'motion.left'),
  described('tiltright', 'motion.right'),
  described('shake', 'motion.shake'),
]
