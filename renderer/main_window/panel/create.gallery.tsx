import { useEffect, useRef } from 'react'
import { styled } from 'styled-components'
import { useShownRequestStore } from '#renderer/context'
import { useDeviceStore } from '#renderer/controls'
import { noDownload } from '#renderer/models'
import { sampleDevice, useSampleTexts } from '#renderer/testing'
import { usePhiStore } from '#renderer/text-generation'
import { PanelBody } from './body/index.ts'
import { useDesktopPanelStore } from './store/index.ts'

/** As wide as the panel is at a side of the screen. */
const Side = styled.div`
  width: 438px;
  max-width: 100%;
`

/** With all that is told of texts and models; at one time people see one of it. */
export const Writing = () => {
  const { sentence } = useSampleTexts()
  useEffect(() => {
    const own = sampleDevice('computer')
    useDeviceStore.setState({ devices: [own], virtualDeviceId: own.id })
    useDesktopPanelStore.setState({
      activeTab: 'create',
      panelMode: 'rewrite',
      panelContext: { source: 'highlighted' },
      composerText: sentence,
    })
    useShownRequestStore.getState().setLastSubmittedPanelMode({ mode: 'rewrite', prompt: sentence })
    usePhiStore.setState({
      isRunning: true,
      isLoadingPhiModel: true,
      downloadInfo: {
        ...noDownload,
        isDownloading: true,
        progress: 42.6,
        totalSize: '4.2 GB',
        speed: '12 MB/s',
        timeRemaining: '3 min',
      },
      chunkProgress: { currentChunk: 1, totalChunks: 3 },
      hasSkippedTyping: true,
      lastGeneratedText: sentence,
      error: sentence,
    })
  }, [sentence])
  return (
    <Side>
      <PanelBody panelRef={useRef(null)} />
    </Side>
  )
}
