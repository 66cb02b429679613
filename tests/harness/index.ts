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
export {
  Camera,
  CloudPage,
  drawFace,
  type Look,
  Microphone,
  Phone,
  PhonePage,
  Speaker,
} from './devices/index.ts'
export { countDictations } from './dictations.ts'
export { takesKeysIn, takesKeysInPanel } from './keyboard.ts'
export { goToItem } from './lists.ts'
export { offerModels, serveModels } from './models.ts'
export { eventually, Norvanta, type StartOptions } from './norvanta.ts'
export { convertDocuments } from './office.ts'
export { PanelPointer } from './panel-pointer.ts'
export { ScreenReader } from './screen-reader.ts'
export { ada, connectedComputer, installSignedIn } from './signed-in.ts'
