export { signIn, signOut, signUp } from './account.ts'
export {
  type Assistant,
  type ObedientAssistant,
  openAssistant,
  playAssistant,
  say,
  sendFromPanel,
  startAssistant,
  startObedientAssistant,
  use,
} from './assistant.ts'
export { Camera } from './camera.ts'
export { CloudPage } from './cloud-page.ts'
export { takesKeysInPanel } from './keyboard.ts'
export { goToItem } from './lists.ts'
export { Microphone } from './microphone.ts'
export { offerModels, serveModels } from './models.ts'
export { eventually, Norvanta, type StartOptions } from './norvanta.ts'
export { convertDocuments } from './office.ts'
export { Phone } from './phone.ts'
export { PhonePage } from './phone-page.ts'
export { ScreenReader } from './screen-reader.ts'
export { ada, connectedComputer, installSignedIn } from './signed-in.ts'
export { Speaker } from './speaker.ts'
