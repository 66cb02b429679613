import { spawn } from 'node:child_process'
import type { Microphone } from '../../tests/harness/index.ts'
import { now } from './heard-keys.ts'

export const SAMPLES_PER_MS = 16
/** Of 32,768: more than that is speech. */
export const QUIET = 300
const options = '--device=room.monitor --rate=16000 --format=s16le --channels=1 --latency-msec=10 --raw'

/** Hears what is said in the microphone's room, and notes when there was a sound last. */
export const hearSound = (microphone: Microphone) => {
  const recorder = spawn('parec', options.split(' '), { env: { ...process.env, ...microphone.env } })
  const heard: { samples: number[]; lastSoundAt: number } = { samples: [], lastSoundAt: 0 }
  recorder.stdout.on('data', (bytes: Buffer) => {
    const samples = Array.from({ length: bytes.length >> 1 }, (_, at) => bytes.readInt16LE(2 * at))
    const last = samples.findLastIndex((sample) => Math.abs(sample) > QUIET)
    if (last >= 0) heard.lastSoundAt = now() - (samples.length - last) / SAMPLES_PER_MS
    heard.samples.push(...samples)
  })
  return { heard, stop: () => recorder.kill() }
}
