export const SKILLS_PATH = '/extensions/skills'
export const NEW_SKILL_PATH = `${SKILLS_PATH}/new`

export const skillPath = (id: string): string => `${SKILLS_PATH}/open/${encodeURIComponent(id)}`
export const skillEditorPath = (id: string): string => `${SKILLS_PATH}/edit/${encodeURIComponent(id)}`
export const shareSkillPath = (id: string): string => `${SKILLS_PATH}/share/${encodeURIComponent(id)}`
