import { type KeyboardEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { MixinTruncate } from '#renderer/design-system/type'
import { sendFromRenderer } from '#renderer/messaging'
import type { BrowserTabState } from '#shared/browser'
import type { IconName } from '#shared/theme'

/** Below this width only the active tab has room for buttons. */
const NARROW = '100px'
/** Below this one there is just the icon. */
const ICON_ONLY = '60px'

const Shape = styled.div<{ $isActive: boolean }>`
  container: tab / inline-size;
  position: relative;
  isolation: isolate;
  display: flex;
  flex: 1 1 160px;
  align-items: center;
  align-self: stretch;
  min-width: 0;
  max-width: 200px;
  color: ${({ theme }) => theme.titleBar.textBody};
  app-region: no-drag;

  /* What is seen of it. It can be pressed on the whole height of the row. */
  &::before {
    position: absolute;
    z-index: -1;
    inset: 6px 1px 0;
    border-radius: 8px 8px 0 0;
    content: '';
  }

  &:hover::before {
    background: color-mix(in srgb, currentcolor 12%, transparent);
  }

  /* Parts it from the next. */
  &::after {
    position: absolute;
    inset: 15px 0 9px auto;
    width: 1px;
    background: currentcolor;
    opacity: 0.3;
    content: '';

    @container tab (max-width: ${ICON_ONLY}) {
      content: none;
    }
  }

  &[data-is-active='true']::after,
  &:has(+ [data-is-active='true'])::after {
    content: none;
  }

  ${({ $isActive, theme }) =>
    $isActive &&
    css`
      min-width: 104px;
      color: ${theme.color.text};

      &&::before {
        background: ${theme.color.card};
      }
    `}

  @media (prefers-reduced-motion: no-preference) {
    &::before {
      transition: background-color 0.1s;
    }
  }
`

const Title = styled.button`
  display: flex;
  flex: 1;
  align-items: center;
  align-self: stretch;
  gap: 8px;
  min-width: 0;
  padding: 6px 0 0 10px;
  border: 0;
  background: none;
  color: inherit;
  font-size: 0.8125rem;
  text-align: start;
  overflow: hidden;
  cursor: default;

  &&:focus {
    outline: none;
  }

  &&:focus-visible {
    outline: 2px solid currentcolor;
    outline-offset: -4px;
    border-radius: 8px;
  }

  span:last-child {
    ${MixinTruncate}
  }

  @container tab (max-width: ${ICON_ONLY}) {
    gap: 0;
    justify-content: center;
    padding-inline: 0;
  }
`

const PageIcon = styled.img`
  flex-shrink: 0;
  width: 14px;
  height: 14px;
  object-fit: contain;
`

const Small = styled.button`
  position: relative;
  display: flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 24px;
  height: 24px;
  margin-top: 6px;
  padding: 0;
  border: 0;
  border-radius: 6px;
  background: none;
  color: inherit;
  cursor: default;

  &:last-child {
    margin-inline-end: 5px;
  }

  &::after {
    position: absolute;
    inset: -11px 0 -5px;
    content: '';
  }

  &:hover {
    background: color-mix(in srgb, currentcolor 18%, transparent);
  }

  &&:focus {
    outline: none;
  }

  &&:focus-visible {
    outline: 2px solid currentcolor;
    outline-offset: -1px;
  }

  @container tab (max-width: ${NARROW}) {
    [data-is-active='false'] > & {
      display: none;
    }
  }
`

const Stroke = styled.span`
  position: absolute;
  width: 18px;
  height: 2px;
  border-radius: 1px;
  background: currentcolor;
  rotate: 45deg;
`

interface TabProps {
  tab: BrowserTabState
  isActive: boolean
  /** By the Tab key; the arrow keys lead to all. */
  isReached: boolean
  onFocus(): void
  onKeyDown(event: KeyboardEvent): void
  onActivate(): void
  onClose(): void
}

export const Tab = ({ tab, isActive, isReached, onFocus, onKeyDown, onActivate, onClose }: TabProps) => {
  const { t } = useTranslation()
  const texts = 'common:workspace.browser'
  const { tabId, favicon, isMuted } = tab
  const title = tab.title || tab.url || t(`${texts}.newTab`)
  const [brokenIcon, setBrokenIcon] = useState<string>()
  const id = `tab-${tabId}`
  const button = (icon: IconName, label: string, act: () => void, isStruck = false) => (
    <Small
      type="button"
      aria-label={label}
      aria-describedby={id}
      title={label}
      tabIndex={isReached ? 0 : -1}
      onClick={act}
    >
      <Icon name={icon} sizeInPx={12} weight="bold" />
      {isStruck && <Stroke />}
    </Small>
  )
  return (
    <Shape
      $isActive={isActive}
      data-is-active={isActive}
      onFocus={onFocus}
      onAuxClick={({ button }) => button === 1 && onClose()}
      onContextMenu={(event) => {
        event.preventDefault()
        sendFromRenderer('browser-tab-menu', tabId)
      }}
    >
      <Title
        type="button"
        id={id}
        role="tab"
        aria-selected={isActive}
        tabIndex={isReached ? 0 : -1}
        title={title}
        onClick={onActivate}
        onKeyDown={onKeyDown}
      >
        {favicon && favicon !== brokenIcon ? (
          <PageIcon
            src={favicon}
            alt=""
            referrerPolicy="no-referrer"
            onError={() => setBrokenIcon(favicon)}
          />
        ) : (
          <Icon name="search" sizeInPx={14} />
        )}
        <span>{title}</span>
      </Title>
      {tab.isPlayingAudio &&
        button(
          'speaker',
          t(`${texts}.${isMuted ? 'unmuteTab' : 'muteTab'}`),
          () => sendFromRenderer('browser-toggle-audio', tabId),
          isMuted,
        )}
      {button('close', t('common:close'), onClose)}
    </Shape>
  )
}
