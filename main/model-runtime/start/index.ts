/**
 * Brings a model to run, with a window that fits the memory of this computer.
 *
 * For others:
 * - `startModelServer`: a server that holds a model
 */

export { type ServerStartParts, startModelServer } from './start-model-server.ts'
