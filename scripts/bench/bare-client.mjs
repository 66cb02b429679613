/**
 * The least that a device needs to hear the hub, for comparison: it says a line for every command. The
 * hub's address and the device's token come from the environment.
 */
import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr'

const { HUB_URL = '', DEVICE_TOKEN = '' } = process.env
const connection = new HubConnectionBuilder()
  .withUrl(HUB_URL, { accessTokenFactory: () => DEVICE_TOKEN })
  .configureLogging(LogLevel.None)
  .build()
connection.on('Command', () => console.info('command'))
await connection.start()
console.info('ready')
