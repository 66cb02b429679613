const withoutSigns = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, '')

/**
 * Whether the person keeps this button from the assistant. They may have given only a part of its name, and
 * programs find "delete all" also when somebody asks for "Delete-All".
 */
export const isDisabledButton = (name: string, disabled: readonly string[] = []): boolean =>
  disabled.some((entry) => {
    const part = withoutSigns(entry)
    // Some buttons are called by a sign alone.
    return part ? withoutSigns(name).includes(part) : entry.trim() !== '' && name.includes(entry.trim())
  })
