import { styled } from 'styled-components'
import { ConnectionRestrictedBanner } from '#renderer/controls/hub-status'
import { AutomateSection } from './automate-section.tsx'
import { ControlSection } from './control-section.tsx'
import { CreateSection } from './create-section.tsx'

const Sections = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
`

/** Everything that can be begun from here. What stands in the banner works on this computer only. */
export const HomeLaunchSections = ({ isRemote }: { isRemote: boolean }) => (
  <Sections>
    <ControlSection />
    <ConnectionRestrictedBanner isRestricted={isRemote} borderless>
      <Sections>
        <CreateSection />
        <AutomateSection />
      </Sections>
    </ConnectionRestrictedBanner>
  </Sections>
)
