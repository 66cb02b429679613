/** Where people see and change what works with every profile: the controls of Norvanta and of each device. */
export { CustomControlsPage } from './custom-controls-page.tsx'
