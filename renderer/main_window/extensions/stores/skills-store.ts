import { useEffect, useMemo } from 'react'
import { create } from 'zustand'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import type {
  InstalledSkill,
  SkillBundle,
  SkillCreateInput,
  SkillFileEntry,
  SkillFileKind,
  SkillImportResult,
  SkillRemoteMeta,
  SkillSummary,
  SkillUpdate,
} from '#shared/extensions'
import type { ExportOutcome } from '#shared/ipc'
import { latestAnswer } from '#shared/lib'

interface SkillsState {
  skills: readonly SkillSummary[]
  /** A first answer has arrived, or failed to. */
  isLoaded: boolean
  isLoading: boolean

  load(): Promise<void>
  // What follows changes the library alone; the list comes anew once the main process says so.
  createSkill(input: SkillCreateInput): Promise<SkillSummary>
  updateSkill(change: SkillUpdate): Promise<SkillSummary>
  /** Switches them off. */
  disableSkills(ids: readonly string[]): Promise<void>
  duplicateSkill(id: string): Promise<SkillSummary>
  deleteSkill(id: string): Promise<void>
  /** Null when the person chose nothing. */
  importSkill(kind: 'folder' | 'zip'): Promise<SkillImportResult>
  saveArchive(id: string): Promise<ExportOutcome>
  revealSkill(id: string): Promise<void>
  getBody(id: string): Promise<string | null>
  listFiles(id: string): Promise<readonly SkillFileEntry[]>
  pickFiles(kind: SkillFileKind): Promise<readonly string[] | null>
  addFile(id: string, sourcePath: string, kind: SkillFileKind): Promise<SkillFileEntry>
  addFileContents(id: string, name: string, kind: SkillFileKind, contents: string): Promise<SkillFileEntry>
  deleteFile(id: string, relPath: string): Promise<void>
  openFile(id: string, relPath: string): Promise<void>
  /** The skill as a package for others. */
  exportBundle(id: string): Promise<SkillBundle>
  installFromUrl(url: string, meta: SkillRemoteMeta): Promise<InstalledSkill>
  setRemoteMeta(id: string, meta: SkillRemoteMeta): Promise<SkillSummary>
}

/** The skills of the person who is signed in, as the main process keeps them. */
export const useSkillsStore = create<SkillsState>()((set) => {
  const list = latestAnswer(() => invokeFromRenderer('skills-list'))
  return {
    skills: [],
    isLoaded: false,
    isLoading: false,

    async load() {
      set({ isLoading: true })
      const latest = await list()
      if (latest) set({ ...(latest.answer && { skills: latest.answer }), isLoaded: true, isLoading: false })
    },

    createSkill: (input) => invokeFromRenderer('skills-create', input),
    updateSkill: (change) => invokeFromRenderer('skills-update', change),
    disableSkills: (ids) => invokeFromRenderer('skills-disable', ids),
    duplicateSkill: (id) => invokeFromRenderer('skills-duplicate', id),
    deleteSkill: (id) => invokeFromRenderer('skills-delete', id),
    importSkill: (kind) => invokeFromRenderer('skills-import', kind),
    saveArchive: (id) => invokeFromRenderer('skills-save-archive', id),
    revealSkill: (id) => invokeFromRenderer('skills-open-folder', id),
    getBody: (id) => invokeFromRenderer('skills-body', id),
    listFiles: (id) => invokeFromRenderer('skills-files', id),
    pickFiles: (kind) => invokeFromRenderer('skills-pick-files', kind),
    addFile: (...file) => invokeFromRenderer('skills-add-file', ...file),
    addFileContents: (...file) => invokeFromRenderer('skills-add-file-contents', ...file),
    deleteFile: (...file) => invokeFromRenderer('skills-delete-file', ...file),
    openFile: (...file) => invokeFromRenderer('skills-open-file', ...file),
    exportBundle: (id) => invokeFromRenderer('skills-export', id),
    installFromUrl: (url, meta) => invokeFromRenderer('skills-install-from-url', url, meta),
    setRemoteMeta: (id, meta) => invokeFromRenderer('skills-set-remote-meta', id, meta),
  }
})

/** Keeps the list in step with the library as long as something shows it. */
export const useSkillsSync = (): void =>
  useEffect(() => {
    const { load } = useSkillsStore.getState()
    void load()
    return onRendererEvent('skills-changed', () => void load())
  }, [])

export const useEnabledSkills = (): readonly SkillSummary[] => {
  const skills = useSkillsStore((state) => state.skills)
  return useMemo(() => skills.filter(({ enabled }) => enabled), [skills])
}

/** The next user's skills are another list. */
export const skillsSignOut: SignOutStep = {
  name: 'skills',
  forget: () => useSkillsStore.setState({ skills: [], isLoaded: false }),
}
