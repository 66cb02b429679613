/** Brings a model to run, with a window that fits the memory of this computer. */
export { type ServerStartParts, startModelServer } from './start-model-server.ts'
