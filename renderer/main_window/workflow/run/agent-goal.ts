import { type Attachment, isImageFilePath } from '#shared/files'
import type { WorkflowDisplayContext } from '#shared/workflow'

const contextNames: Readonly<Record<WorkflowDisplayContext['source'], string>> = {
  clipboard: "the user's clipboard contents",
  other: 'context the user supplied with this request',
  highlighted: 'the text the user has highlighted in the app they were working in',
}

const describeContext = ({ source, text }: WorkflowDisplayContext): string =>
  `The following is ${contextNames[source]}, already captured for you. Use it directly; do not call a tool to look it up again.\n\n${text}`

const isImage = ({ kind, path }: Attachment) => kind === 'file' && isImageFilePath(path)

/** The history finds the person's own words again by the first of these sentences. */
const describeFiles = (files: readonly Attachment[]): string[] => [
  'The user attached the following files and folders to use as context. Use your file tools (e.g. read_user_file, list_directory, search_in_files) to read them as needed:',
  ...files.map(({ kind, path }) => `- ${kind === 'folder' ? 'Folder' : 'File'}: ${path}`),
]

const describeImages = (images: readonly Attachment[]): string[] => [
  `The user also attached ${images.length === 1 ? 'this image' : 'these images'}, already provided to you with this message — do not call a tool to read them again:`,
  ...images.map(({ name, path }) => `- Image: ${name} (${path})`),
]

/** What the assistant gets: the person's words, with everything that belongs to them. */
export const describeGoal = (
  goal: string,
  context: WorkflowDisplayContext | undefined,
  attachments: readonly Attachment[],
): string => {
  const images = attachments.filter(isImage)
  const files = attachments.filter((attachment) => !isImage(attachment))
  return [
    goal,
    ...(context ? [describeContext(context)] : []),
    ...(files.length > 0 ? [describeFiles(files).join('\n')] : []),
    ...(images.length > 0 ? [describeImages(images).join('\n')] : []),
  ].join('\n\n')
}
