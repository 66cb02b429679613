import { i18n } from '#shared/localization'

/** Names of pointer moves, in the language of the moment. */
export const mouseMoveCommand = (): string => i18n.t('common:event.mouseMove.commandLabel')
export const mouseMoveStartCommand = (): string => i18n.t('common:event.mouseMove.startCommand')
export const mouseMoveStopCommand = (): string => i18n.t('common:event.mouseMove.stopCommand')
