export { typeControls } from './device-types.ts'
export { controlList, Devices, overrideList } from './devices.ts'
export { addDeviceRoutes } from './routes.ts'
export { DeviceTokens } from './tokens.ts'
