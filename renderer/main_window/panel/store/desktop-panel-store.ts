import { create } from 'zustand'
import type { PanelAttachment, PanelContextValue } from '#renderer/context'
import { readCopy, writeCopy } from '#renderer/session'
import { PANEL_OFFSET } from '#shared/session'
import {
  type CreateMode,
  DEFAULT_PANEL_MODE,
  isCreateMode,
  type PanelMode,
  type PanelTab,
  tabOfMode,
} from '../modes/index.ts'

interface SubmittedPrompt {
  readonly mode: PanelMode
  readonly prompt: string
}

interface HelpAnswer {
  readonly article: { readonly id: string; readonly title: string }
  /** In Markdown. */
  readonly section: { readonly text: string }
}

interface ComposerDraft {
  readonly attachments: readonly PanelAttachment[]
  readonly selectedSkillIds: readonly string[]
  readonly selectedMcpServerIds: readonly string[]
}

interface DesktopPanelValues {
  /** Expanded, or collapsed to its button. */
  isOpen: boolean
  /** Where it stands along the edge of the screen, in percent of the edge's length. */
  openButtonOffsetPercent: number
  isSettingsOpen: boolean
  /** Something of the composer floats above the panel, which has to take the pointer as long. */
  isComposerPopoverOpen: boolean
  /** The open tab; false while none is open. */
  activeTab: PanelTab | false

  isVoiceRunning: boolean
  isCameraRunning: boolean
  isCameraOpen: boolean
  /** Controls were pressed in the panel since it started. */
  isHotkeysOpen: boolean
  /** For this device voice and camera were started already, if it wants them. */
  initializedDeviceId: string | null

  panelMode: PanelMode
  /** The mode that wrote a text last, for which the tab "Create" stands. */
  writingMode: CreateMode
  /** What stands in the composer. It waits here while the panel is collapsed. */
  composerText: string
  /** The text that was sent last, which stays in the composer; nothing once somebody has changed it. */
  sentText: string | null
  /** What is being written below a result. It waits here while another tab is open. */
  followUpText: string
  panelContext: PanelContextValue | null
  composerDraft: ComposerDraft
  /** Decides whose results are shown. */
  lastSubmittedPanelMode: SubmittedPrompt
  continueFromSession: { readonly id: string; readonly title: string } | null
  hydratedHistorySessionId: string | null
  isRecordMode: boolean
  isRecordCoachRequested: boolean

  autoWorkflowUnavailable: boolean
  helpAnswer: HelpAnswer | null
  isKeyboardError: boolean
  keyboardErrorReason: 'worker' | 'permission' | null
  isPhiWarmed: boolean
  /** This window has opened the other one already. */
  hasLaunchedPanelWindow: boolean
  hasLaunchedCommandFeedWindow: boolean
}

type Setter<Name extends keyof DesktopPanelValues> = (value: DesktopPanelValues[Name]) => void

export interface DesktopPanelState extends DesktopPanelValues {
  setIsOpen: Setter<'isOpen'>
  /** As `setIsOpen`, for those outside the panel's own buttons. */
  updateIsOpen: Setter<'isOpen'>
  toggleOpen(): void
  setOpenButtonOffsetPercent(offset: number | ((before: number) => number)): void
  setIsSettingsOpen: Setter<'isSettingsOpen'>
  toggleSettings(): void
  setIsComposerPopoverOpen: Setter<'isComposerPopoverOpen'>
  /** Opens a tab, or none. The composer's mode follows, unless it finds out by itself what is meant. */
  setActiveTab: Setter<'activeTab'>

  setIsVoiceRunning: Setter<'isVoiceRunning'>
  toggleVoiceRunning(): void
  startVoice(): void
  setIsCameraRunning: Setter<'isCameraRunning'>
  toggleCameraRunning(): void
  startCamera(): void
  setIsCameraOpen: Setter<'isCameraOpen'>
  setIsHotkeysOpen: Setter<'isHotkeysOpen'>
  setInitializedDeviceId: Setter<'initializedDeviceId'>

  /** Chooses a mode, and opens its tab. */
  setPanelMode: Setter<'panelMode'>
  setComposerText: Setter<'composerText'>
  setSentText: Setter<'sentText'>
  setFollowUpText: Setter<'followUpText'>
  setPanelContext: Setter<'panelContext'>
  setComposerDraft: Setter<'composerDraft'>
  setLastSubmittedPanelMode: Setter<'lastSubmittedPanelMode'>
  setContinueFromSession: Setter<'continueFromSession'>
  setHydratedHistorySessionId: Setter<'hydratedHistorySessionId'>
  /** What auto mode made of a text. */
  recordAutoAction(mode: PanelMode, prompt: string): void
  /** Brings up the open panel with its composer in this mode. */
  launchComposer(launch: { readonly mode: PanelMode }): void
  setRecordMode(isOn: boolean): void
  requestRecordCoach(): void
  clearRecordCoachRequest(): void

  setAutoWorkflowUnavailable: Setter<'autoWorkflowUnavailable'>
  setHelpAnswer: Setter<'helpAnswer'>
  setIsKeyboardError: Setter<'isKeyboardError'>
  setKeyboardErrorReason: Setter<'keyboardErrorReason'>
  setIsPhiWarmed: Setter<'isPhiWarmed'>
  setHasLaunchedPanelWindow: Setter<'hasLaunchedPanelWindow'>
  setHasLaunchedCommandFeedWindow: Setter<'hasLaunchedCommandFeedWindow'>
}

/** In the middle of its edge the button covers least of what people work with. */
const MIDDLE = 50

const storedOffset = (): number => {
  const offset = readCopy(PANEL_OFFSET)
  return typeof offset === 'number' && offset >= 0 && offset <= 100 ? offset : MIDDLE
}

/** What the panel shows and does. Every window has a store of its own. */
export const useDesktopPanelStore = create<DesktopPanelState>()((set, get) => ({
  isOpen: false,
  openButtonOffsetPercent: storedOffset(),
  isSettingsOpen: false,
  isComposerPopoverOpen: false,
  // Whoever opens the panel for the first time sees what can be said.
  activeTab: 'control',

  isVoiceRunning: false,
  isCameraRunning: false,
  isCameraOpen: false,
  isHotkeysOpen: false,
  initializedDeviceId: null,

  panelMode: DEFAULT_PANEL_MODE,
  writingMode: 'generate',
  composerText: '',
  sentText: null,
  followUpText: '',
  panelContext: null,
  composerDraft: { attachments: [], selectedSkillIds: [], selectedMcpServerIds: [] },
  lastSubmittedPanelMode: { mode: DEFAULT_PANEL_MODE, prompt: '' },
  continueFromSession: null,
  hydratedHistorySessionId: null,
  isRecordMode: false,
  isRecordCoachRequested: false,

  autoWorkflowUnavailable: false,
  helpAnswer: null,
  isKeyboardError: false,
  keyboardErrorReason: null,
  isPhiWarmed: false,
  hasLaunchedPanelWindow: false,
  hasLaunchedCommandFeedWindow: false,

  setIsOpen: (isOpen) => set({ isOpen }),
  updateIsOpen: (isOpen) => set({ isOpen }),
  toggleOpen: () => set({ isOpen: !get().isOpen }),
  setOpenButtonOffsetPercent(offset) {
    const openButtonOffsetPercent =
      typeof offset === 'function' ? offset(get().openButtonOffsetPercent) : offset
    set({ openButtonOffsetPercent })
    // People move it away from something that they need, and it should stay there.
    writeCopy(PANEL_OFFSET, openButtonOffsetPercent)
  },
  setIsSettingsOpen: (isSettingsOpen) => set({ isSettingsOpen }),
  toggleSettings: () => set({ isSettingsOpen: !get().isSettingsOpen }),
  setIsComposerPopoverOpen: (isComposerPopoverOpen) => set({ isComposerPopoverOpen }),
  setActiveTab(activeTab) {
    const { panelMode, writingMode } = get()
    const followsTab = activeTab !== false && panelMode !== 'auto'
    set({
      activeTab,
      ...(followsTab && { panelMode: activeTab === 'create' ? writingMode : activeTab }),
    })
  },

  setIsVoiceRunning: (isVoiceRunning) => set({ isVoiceRunning }),
  toggleVoiceRunning: () => set({ isVoiceRunning: !get().isVoiceRunning }),
  startVoice: () => set({ isVoiceRunning: true }),
  setIsCameraRunning: (isCameraRunning) => set({ isCameraRunning }),
  toggleCameraRunning: () => set({ isCameraRunning: !get().isCameraRunning }),
  startCamera: () => set({ isCameraRunning: true }),
  setIsCameraOpen: (isCameraOpen) => set({ isCameraOpen }),
  setIsHotkeysOpen: (isHotkeysOpen) => set({ isHotkeysOpen }),
  setInitializedDeviceId: (initializedDeviceId) => set({ initializedDeviceId }),

  setPanelMode: (panelMode) =>
    set({
      panelMode,
      activeTab: tabOfMode(panelMode) || get().activeTab,
      ...(isCreateMode(panelMode) && { writingMode: panelMode }),
    }),
  setComposerText: (composerText) => set({ composerText }),
  setSentText: (sentText) => set({ sentText }),
  setFollowUpText: (followUpText) => set({ followUpText }),
  setPanelContext: (panelContext) => set({ panelContext }),
  setComposerDraft: (composerDraft) => set({ composerDraft }),
  setLastSubmittedPanelMode: (lastSubmittedPanelMode) => set({ lastSubmittedPanelMode }),
  setContinueFromSession: (continueFromSession) => set({ continueFromSession }),
  setHydratedHistorySessionId: (hydratedHistorySessionId) => set({ hydratedHistorySessionId }),
  recordAutoAction: (mode, prompt) => set({ lastSubmittedPanelMode: { mode, prompt } }),
  launchComposer({ mode }) {
    get().setPanelMode(mode)
    set({ isOpen: true })
  },
  setRecordMode: (isRecordMode) => set({ isRecordMode }),
  requestRecordCoach: () => set({ isRecordCoachRequested: true }),
  clearRecordCoachRequest: () => set({ isRecordCoachRequested: false }),

  setAutoWorkflowUnavailable: (autoWorkflowUnavailable) => set({ autoWorkflowUnavailable }),
  setHelpAnswer: (helpAnswer) => set({ helpAnswer }),
  setIsKeyboardError: (isKeyboardError) => set({ isKeyboardError }),
  setKeyboardErrorReason: (keyboardErrorReason) => set({ keyboardErrorReason }),
  setIsPhiWarmed: (isPhiWarmed) => set({ isPhiWarmed }),
  setHasLaunchedPanelWindow: (hasLaunchedPanelWindow) => set({ hasLaunchedPanelWindow }),
  setHasLaunchedCommandFeedWindow: (hasLaunchedCommandFeedWindow) => set({ hasLaunchedCommandFeedWindow }),
}))
