import { useEffect, useRef } from 'react'
import { styled } from 'styled-components'
import { useDeviceStore } from '#renderer/controls'
import { sampleDevice, useSampleTexts } from '#renderer/testing'
import { useWorkflowStore } from '#renderer/workflow/store'
import type { WorkflowStep } from '#shared/workflow'
import { PanelBody } from './body/index.ts'
import { useDesktopPanelStore } from './store/index.ts'

/** As wide as the panel is at a side of the screen. */
const Side = styled.div`
  width: 438px;
  max-width: 100%;
`

const step = (index: number, toolName: string, toolArgs: Record<string, unknown>): WorkflowStep => ({
  id: `${index}`,
  index,
  title: toolName,
  toolName,
  toolArgs,
  status: 'success',
  timestamp: Date.now(),
})

/** A run that needs somebody's consent, with an earlier turn above it. */
export const Automating = () => {
  const { sentence, paragraph, title } = useSampleTexts()
  useEffect(() => {
    const own = sampleDevice('computer')
    useDeviceStore.setState({ devices: [own], virtualDeviceId: own.id })
    useDesktopPanelStore.setState({ activeTab: 'automate', panelMode: 'automate', composerText: sentence })
    const timestamp = Date.now() - 1000
    useWorkflowStore.setState({
      status: { requestId: 'run', status: 'waitingForUser', timestamp },
      panelHistoryTurns: [{ prompt: title, reply: paragraph, steps: [], timestamp }],
      currentUserInput: { goal: sentence, continuation: true, timestamp },
      steps: [
        step(0, 'list_directory', { dirPath: 'C:\\Users\\Mia\\Downloads' }),
        step(1, 'delete_path', { path: 'C:\\Users\\Mia\\Downloads\\Old' }),
      ],
      pendingToolApproval: {
        requestId: 'approval',
        actionRequests: [
          {
            name: 'delete_path',
            args: { path: 'C:\\Users\\Mia\\Downloads\\Old' },
            consents: [{ to: 'delete', target: '~/Downloads', isLasting: true }],
          },
        ],
        reviewConfigs: [{ actionName: 'delete_path', allowedDecisions: ['approve', 'reject'] }],
        timestamp,
      },
    })
    return () => useWorkflowStore.setState(useWorkflowStore.getInitialState())
  }, [sentence, paragraph, title])
  return (
    <Side>
      <PanelBody panelRef={useRef(null)} />
    </Side>
  )
}
