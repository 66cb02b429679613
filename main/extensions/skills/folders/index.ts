/** Skills as they lie on the disk: a folder for each, which is there whole or not at all. */
export { KnownSkills } from './known-skills.ts'
export { SkillFiles } from './skill-files.ts'
export { filesBelow, isThere, locateSkillDir, readSkillDir } from './skill-folder.ts'
export { parseSkillMd, SKILL_MD, writeSkillMd } from './skill-md.ts'
export { RENAMED, writeRenamed } from './skill-rename.ts'
export { discard, inUnfinished, putInPlace, removeUnfinished, skillFolders } from './whole-folders.ts'
