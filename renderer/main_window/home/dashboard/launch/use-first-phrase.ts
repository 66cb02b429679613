import { useTranslation } from 'react-i18next'
import { useDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { LocalDeviceControlIds } from '#shared/commands'

/** Something to say that works at once, on this page: people press a button by its name, in their own words. */
export const useFirstPhrase = (): string | undefined => {
  const { t } = useTranslation()
  const ownId = useDeviceStore((state) => state.virtualDeviceId)
  const press = useGlobalCustomControlsStore(
    (state) =>
      state.availableCustomControls
        ?.find(({ deviceId }) => deviceId === ownId)
        ?.controls.find(({ id }) => id === LocalDeviceControlIds.NorvantaClickByName)?.commands[0],
  )
  return press && t('common:panel.phrase', { text: `${press} ${t('common:settings.title')}` })
}
