import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MarkIcon } from '#renderer/design-system/brand'
import { VisuallyHidden } from '#renderer/design-system/type'
import { PanelDeviceSwitch } from '../device/index.ts'

const Header = styled.header`
  position: sticky;
  z-index: 1;
  /* Up to the panel's edge: whatever scrolls goes below it. */
  inset-block-start: -0.5rem;
  display: flex;
  flex-shrink: 0;
  align-items: center;
  gap: 0.5rem;
  margin-block-start: -0.5rem;
  padding-block-start: 0.5rem;
  background: inherit;

  & > svg {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }
`

const Buttons = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  margin-inline-start: auto;
`

/** Which device the panel controls, and the panel's own buttons. It stays in sight. */
export const PanelHeader = ({ children }: { children: ReactNode }) => (
  <Header>
    <VisuallyHidden as="h1">{useTranslation().t('common:panel.title')}</VisuallyHidden>
    <MarkIcon width="35px" height="35px" />
    <PanelDeviceSwitch />
    <Buttons>{children}</Buttons>
  </Header>
)
