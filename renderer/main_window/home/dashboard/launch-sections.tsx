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

/** Side by side, with header and cards of both on the same lines, once there is room for two columns of cards. */
const Pair = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(18rem, 100%), 1fr));
  gap: 1rem;

  & > section {
    display: grid;
    grid-row: span 2;
    grid-template-rows: subgrid;
    row-gap: 0;
  }
`

/** Everything that can be begun from here. What stands in the banner works on this computer only. */
export const HomeLaunchSections = ({ isRemote }: { isRemote: boolean }) => (
  <Sections>
    <ControlSection isRemote={isRemote} />
    <ConnectionRestrictedBanner isRestricted={isRemote} borderless>
      <Pair>
        <CreateSection />
        <AutomateSection />
      </Pair>
    </ConnectionRestrictedBanner>
  </Sections>
)
