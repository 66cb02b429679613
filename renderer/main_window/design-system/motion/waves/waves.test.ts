import { expect, test } from 'vitest'
import { Ramp } from './ramp.ts'
import { waveLayer } from './wave-layer.ts'

const shape = { width: 640, height: 200, amplitude: 20, layers: 3, strength: 1, phase: 0 }

test('a layer has a point for every 32 pixels, and 25 at least', () => {
  expect(waveLayer(0, shape, 1).points).toHaveLength(25)
  expect(waveLayer(0, { ...shape, width: 3200 }, 1).points).toHaveLength(101)
})

test.each([
  { layers: 1, index: 0, startsAt: 0.35 * 200 - 14, opacity: 0.2 },
  { layers: 3, index: 2, startsAt: 0.85 * 200 + 20 * 0.65 * Math.sin(1.2), opacity: 0.2 * 0.35 },
])('layer $index of $layers stands where its depth puts it', ({ layers, index, startsAt, opacity }) => {
  const layer = waveLayer(index, { ...shape, layers }, 0.2)
  expect(layer.points[0]?.y).toBeCloseTo(startsAt)
  expect(layer.opacity).toBeCloseTo(opacity)
})

test('a ramp that is turned around goes on from where it is, and comes to rest', () => {
  const rest = { strength: 0.12, speed: 0 }
  const ramp = new Ramp(rest)
  expect(ramp.isStill(0)).toBe(true)

  ramp.lead({ strength: 1, speed: 1 }, 0, 800)
  const onTheWay = ramp.at(400)
  expect(onTheWay.speed).toBeCloseTo(0.875)
  ramp.lead(rest, 400, 400)
  expect(ramp.at(400)).toEqual(onTheWay)
  expect(ramp.isStill(799)).toBe(false)
  expect(ramp.at(800)).toEqual(rest)
  expect(ramp.isStill(800)).toBe(true)
})
