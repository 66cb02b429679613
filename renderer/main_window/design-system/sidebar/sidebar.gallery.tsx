import { PlainIconButton } from '#renderer/design-system/buttons'
import { HeaderContainer } from '#renderer/design-system/headings'
import { Icon } from '#renderer/design-system/icons'
import { ContentWrapper } from '#renderer/design-system/page'
import { SidebarContainer, type SidebarItem, useSidebarStore } from '#renderer/design-system/sidebar'
import { BodyMedium, DisplaySmall } from '#renderer/design-system/type'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

const useItems = (): SidebarItem[] => {
  const { topics, name, longAction } = useSampleTexts()
  const [first, second, third, fourth, fifth, sixth] = topics
  return [
    {
      icon: 'squaredMenu',
      label: name,
      href: '/',
      submenu: [
        { id: '1', label: first.title, href: '/projects' },
        { id: '2', label: second.title, href: '/', activeStateMatchCriteria: 'exact' },
      ],
    },
    { icon: third.icon, label: third.title, href: '/use-cases' },
    {
      icon: fourth.icon,
      label: fourth.title,
      href: '/extensions',
      submenu: [{ id: '3', label: fifth.title, href: '/extensions' }],
    },
    { icon: 'deviceManager', label: longAction, href: '/devices' },
    { icon: sixth.icon, label: sixth.title },
  ]
}

export const InAWindow = () => {
  const { title, paragraph, name, action } = useSampleTexts()
  const { isCollapsed, toggleCollapsed } = useSidebarStore()
  return (
    <SmallWindow>
      <SidebarContainer
        managed
        topItems={useItems()}
        bottomItems={[{ icon: 'help', label: name, href: '/support' }]}
        headerContent={
          <HeaderContainer style={{ padding: '0.5rem 1rem' }}>
            <PlainIconButton aria-label={action} aria-pressed={isCollapsed} onClick={toggleCollapsed}>
              <Icon name="sidebar" size={20} />
            </PlainIconButton>
          </HeaderContainer>
        }
      >
        <ContentWrapper>
          <DisplaySmall as="h3">{title}</DisplaySmall>
          <BodyMedium>{paragraph}</BodyMedium>
        </ContentWrapper>
      </SidebarContainer>
    </SmallWindow>
  )
}

export const Loading = () => (
  <SmallWindow>
    <SidebarContainer isLoading>{null}</SidebarContainer>
  </SmallWindow>
)
