import type { ComponentType } from 'react'
import { styled } from 'styled-components'
import { ConnectionRestrictedBanner } from '#renderer/controls/hub-status'
import { ControlSection } from './control-section.tsx'

const Sections = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
`

/** What works on this computer only, from top to bottom. A subsystem joins with its own section. */
const localSections: readonly ComponentType[] = []

/** Everything that can be begun from here. */
export const HomeLaunchSections = ({ isRemote }: { isRemote: boolean }) => (
  <Sections>
    <ControlSection />
    <ConnectionRestrictedBanner isRestricted={isRemote && localSections.length > 0} borderless>
      {localSections.map((Section) => (
        <Section key={Section.displayName} />
      ))}
    </ConnectionRestrictedBanner>
  </Sections>
)
