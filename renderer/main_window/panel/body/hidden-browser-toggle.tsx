import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { Tooltip } from '#renderer/design-system/kit'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'

/** Shows and hides the browser in which the assistant works. */
export const HiddenBrowserToggle = () => {
  const label = useTranslation().t('common:workspace.browser.showWindow')
  const [isVisible, setIsVisible] = useState(false)
  useEffect(() => {
    invokeFromRenderer('browser-visibility').then(
      ({ visible }) => setIsVisible(visible),
      () => undefined,
    )
    return onRendererEvent('browser-visibility-changed', setIsVisible)
  }, [])
  const toggle = async () => {
    try {
      const { visible } = await invokeFromRenderer('browser-toggle')
      setIsVisible(visible)
    } catch (error) {
      console.error('The browser could neither be shown nor hidden', error)
    }
  }
  return (
    <Tooltip text={label} placement="top">
      <FooterButton
        $borderless
        $isActive={isVisible}
        aria-label={label}
        aria-pressed={isVisible}
        onClick={() => void toggle()}
      >
        <Icon name="globe" size={1.25} />
      </FooterButton>
    </Tooltip>
  )
}
