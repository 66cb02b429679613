import { styled } from 'styled-components'
import { PlainIconButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { BodyLayout, ContentWrapper } from '#renderer/design-system/page'
import { SidebarContainer, type SidebarItem, useSidebarStore } from '#renderer/design-system/sidebar'
import { BodyMedium, DisplaySmall } from '#renderer/design-system/type'
import { useSampleTexts } from '#renderer/testing'

const Window = styled.div`
  width: 100%;
  height: 30rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  transform: scale(1);

  & > ${BodyLayout} {
    height: 100%;
  }
`

const useItems = (): SidebarItem[] => {
  const { name, action, title, longAction } = useSampleTexts()
  return [
    {
      icon: 'squaredMenu',
      label: name,
      href: '/',
      submenu: [
        { id: '1', label: title, href: '/projects' },
        { id: '2', label: action, href: '/', activeStateMatchCriteria: 'exact' },
      ],
    },
    { icon: 'idea', label: action, href: '/use-cases' },
    {
      icon: 'hub',
      label: title,
      href: '/extensions',
      submenu: [{ id: '3', label: name, href: '/extensions' }],
    },
    { icon: 'deviceManager', label: longAction, href: '/devices' },
    { icon: 'settings', label: 'Beta' },
  ]
}

export const InAWindow = () => {
  const { title, paragraph, name, action } = useSampleTexts()
  const { isCollapsed, toggleCollapsed } = useSidebarStore()
  return (
    <Window>
      <SidebarContainer
        managed
        topItems={useItems()}
        bottomItems={[{ icon: 'help', label: name, href: '/support' }]}
        headerContent={
          <PlainIconButton aria-label={action} aria-pressed={isCollapsed} onClick={toggleCollapsed}>
            <Icon name="sidebar" size={20} />
          </PlainIconButton>
        }
      >
        <ContentWrapper>
          <DisplaySmall as="h3">{title}</DisplaySmall>
          <BodyMedium>{paragraph}</BodyMedium>
        </ContentWrapper>
      </SidebarContainer>
    </Window>
  )
}

export const Loading = () => (
  <Window>
    <SidebarContainer isLoading>{null}</SidebarContainer>
  </Window>
)
