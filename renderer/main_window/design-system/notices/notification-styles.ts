import { css, styled } from 'styled-components'
import { type BannerColor, borderRadius } from '#shared/theme'
import { Button } from '../buttons/index.ts'
import { withAlpha } from '../theme/with-alpha.ts'
import { TextSize80, TextSize90 } from '../type/index.ts'

interface Colored {
  $color?: BannerColor
}

export const CenterWrap = styled.div`
  display: flex;
  align-items: center;
  justify-content: center;
  gap: 0.5rem;
`

/** The frame of a banner. */
export const AlertAccentWrapper = styled(CenterWrap)<Colored & { $borderless?: boolean }>`
  ${({ theme, $color = 'default', $borderless }) => css`
    color: ${theme.banner[$color].text};
    text-align: start;
    ${
      !$borderless &&
      css`
        padding: 0.75rem 1rem;
        border: 2px solid ${theme.banner[$color].border};
        border-radius: ${borderRadius.md};
        background: ${theme.banner[$color].background};
      `
    }
  `}
`

/** One notification; `data-isread` tells the read from the new. */
export const NotificationWrap = styled.div<Colored>`
  width: 100%;
  max-width: 1000px;
  margin-inline: auto;
  padding: 0.75rem 1rem;
  border: 2px solid ${({ theme }) => theme.color.secondary};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => withAlpha(theme.color.secondary, 0.15)};

  &[data-isread='true'] {
    border: 0;
    background: ${({ theme }) => theme.color.accentCard};
  }

  &[data-isread='true'],
  &[data-isread='true'] :not(.core-button, .core-button *) {
    color: ${({ theme }) => theme.color.textBody};
  }
`

export const NotificationAccentWrap = styled(NotificationWrap)`
  border: 1px solid ${({ theme, $color = 'default' }) => theme.banner[$color].border};
  background: ${({ theme, $color = 'default' }) => theme.banner[$color].background};
  color: ${({ theme, $color = 'default' }) => theme.banner[$color].text};
`

/** When a notification came, and whether it was read. */
export const NotificationStatusWrap = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.25rem 1rem;
`

export const NotificationListingWrap = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  padding: 1rem;
`

export const ContentNotificationWrap = styled(NotificationListingWrap)`
  margin-block: 1rem;
  padding: 0;
`

/** A banner in a colour of its own brings its buttons along. */
const recoloredButtons = css<Colored>`
  ${({ theme, $color = 'default' }) => {
    const { text, border, buttonText = text, linkText, linkHoverText } = theme.banner[$color]
    return (
      $color !== 'default' &&
      css`
        .core-button:not(.text-button, [aria-disabled='true']) {
          &,
          &:hover {
            border-color: transparent;
            background: ${border};
            color: ${buttonText};
          }

          &:hover {
            text-decoration: underline;
          }
        }

        .text-button:not([aria-disabled='true']) {
          color: ${linkText};

          &:hover {
            color: ${linkHoverText};
          }
        }
      `
    )
  }}
`

/** What can be done about a banner. */
export const NotificationContent = styled.div<Colored>`
  display: flex;
  flex-direction: column;
  flex-shrink: 0;
  gap: 0.5rem;
  max-width: 100%;
  ${recoloredButtons}
`

export const NotificationSubtitleAction = styled.div<Colored>`
  ${recoloredButtons}

  .text-button {
    margin-inline-start: 0.25rem;
    ${TextSize90}
  }
`

export const SubtitleActionTextButton = styled(Button).attrs({ $color: 'text' })`
  color: ${({ theme }) => theme.banner.default.text};
  ${TextSize90}

  &&:hover {
    text-decoration: none;
  }
`

export const PermissionWrap = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.5rem;
  text-align: center;
`

export const PermissionChip = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  padding: 0.375rem 0.75rem;
  border: 2px solid ${({ theme }) => theme.color.error};
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => withAlpha(theme.color.error, 0.19)};
  ${TextSize80}
`
