import type {
  AnswerOf,
  ArgumentsOf,
  Channel,
  IpcMessagesToMain,
  IpcMessagesToWindow,
  IpcRequests,
  PayloadOf,
} from '#shared/ipc'
import { bridge } from './bridge.ts'

/** Asks the main process and gives its answer. */
export const invokeFromRenderer = async <Name extends Channel<IpcRequests>>(
  channel: Name,
  ...args: ArgumentsOf<IpcRequests, Name>
): Promise<AnswerOf<IpcRequests, Name>> =>
  (await bridge().invoke(channel, ...args)) as AnswerOf<IpcRequests, Name>

/** A request as a function of its own, for stores that pass it on as it is. */
export const requestTo =
  <Name extends Channel<IpcRequests>>(channel: Name) =>
  (...args: ArgumentsOf<IpcRequests, Name>): Promise<AnswerOf<IpcRequests, Name>> =>
    invokeFromRenderer(channel, ...args)

export const sendFromRenderer = <Name extends Channel<IpcMessagesToMain>>(
  channel: Name,
  ...args: ArgumentsOf<IpcMessagesToMain, Name>
): void => bridge().send(channel, ...args)

/** Calls the handler with the value of each message; returns the function that removes it. */
export const onRendererEvent = <Name extends Channel<IpcMessagesToWindow>>(
  channel: Name,
  handler: (payload: PayloadOf<IpcMessagesToWindow, Name>) => void,
): (() => void) => bridge().on(channel, (payload) => handler(payload as PayloadOf<IpcMessagesToWindow, Name>))

/** Where a dropped file lies; empty when it came without a place of its own, as a picture from a web page does. */
export const filePath = (file: File): string => bridge().pathOf(file)
