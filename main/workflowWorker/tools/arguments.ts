import { z } from 'zod'

/** Models write "true" as well as true. */
export const flag = () =>
  z.preprocess(
    (value) => (typeof value === 'string' ? /^(true|yes|1)$/i.test(value.trim()) : value),
    z.boolean().optional(),
  )

/** A whole number from 0 on; it may come as a text or with a fraction. */
export const count = () =>
  z.preprocess(
    (value) => (value === undefined ? value : Math.max(0, Math.floor(Number(value)))),
    z.number().optional(),
  )

/** Models write a single text where several may stand. */
export const texts = () =>
  z.preprocess((value) => (typeof value === 'string' ? [value] : value), z.array(z.string()).optional())
