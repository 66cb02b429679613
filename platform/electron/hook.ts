/** Module hooks of an application's process: `electron` is this layer. */
import type { ResolveHook } from 'node:module'

const layer = new URL('./index.js', import.meta.url).href

export const resolve: ResolveHook = (specifier, context, next) =>
  specifier === 'electron' || specifier === 'electron/main'
    ? { url: layer, format: 'module', shortCircuit: true }
    : next(specifier, context)
